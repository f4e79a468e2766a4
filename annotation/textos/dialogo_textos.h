// The dialog for texts, new ones and one that is edited.
#pragma once

#include "textos/ajustes_texto.h"

#include <QDialog>

namespace Ui {
class FColocaTexto;
}
class QButtonGroup;
class QCheckBox;
class TFmemo;
class TForm1;

class TFColocaTexto : public QDialog {
    Q_OBJECT
public:
    // Editing begins with "Modificar", which the user may clear to place another text.
    TFColocaTexto(TForm1 &dibujo, AjustesTexto &valores, bool editando);
    ~TFColocaTexto() override;

    bool modifica() const;
    // Texts that hang on the pointer are placed while the dialog is hidden; then it is back.
    std::function<void()> cuelga;
    void accept() override; // also of the window for several lines

private:
    void muestra();
    bool lee(); // false: a value can't be, and is marked
    void aplicaReglas();
    bool enHoja() const; // and not in the model through a window
    void proponAlturaFija();
    void actualizaEstilos(const QString &elegido);

    TForm1 &dibujo;
    AjustesTexto &valores;
    const bool editando;
    std::unique_ptr<Ui::FColocaTexto> ui;
    QButtonGroup *modos, *interlineados; // one at most, or none
    TFmemo *memo;
};
