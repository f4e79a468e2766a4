// The dialog of the hatches: what fills them, and how their boundary is found.
#pragma once

#include "document/document.h"

#include <QDialog>
#include <memory>

class TForm1;
namespace Ui {
class FTramas;
}

struct AjustesTrama {
    engine::Fill relleno{.kind = engine::Fill::Solid, .outline = false};
    enum Modo { Recinto, Puntos, Particiones } modo = Recinto;
    bool excluir = false; // cut out of the hatches that are there, in place of a new one
};

// A strip of the pattern, so large that its strokes can be told apart.
QPixmap MuestraPatron(const engine::Document &documento, const engine::HatchPattern &patron, const QWidget &donde);

class TFTramas : public QDialog {
    Q_OBJECT
public:
    TFTramas(TForm1 &dibujo, const AjustesTrama &valores, bool editando = false);
    ~TFTramas() override;

    AjustesTrama valores() const;
    bool modifica() const; // the fill that is edited, not new ones

private:
    AjustesTrama::Modo modo() const;
    QString nombre(engine::Fill::Kind clase) const; // of the image, block or pattern
    void muestraCampos();
    void eligePatron();

    TForm1 &dibujo;
    const std::unique_ptr<Ui::FTramas> ui;
    QString archivo, patron = "ANGLE"; // the last of each kind
    bool mascara = false;              // of the fill that is edited
};
