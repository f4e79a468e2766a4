// The window for texts of several lines, beside the dialog that places them. That one waits while this is open; to
// accept here accepts both.
#pragma once

#include <QDialog>
#include <memory>

namespace Ui {
class Fmemo;
}

class TFmemo : public QDialog {
    Q_OBJECT
public:
    explicit TFmemo(QDialog &colocaTexto); // hears of the end through finished()
    ~TFmemo() override;

    void muestra(const QString &fuente); // in the letters of the current text style; what was written is still there
    void pon(const QStringList &lineas, bool ajusta);
    QStringList lineas() const;
    bool ajustaLineas() const;
    void abre(const QString &ruta); // a text file, in place of what is there

protected:
    bool eventFilter(QObject *campo, QEvent *evento) override;

private:
    void creaMenus();
    void agranda(int pixeles);

    std::unique_ptr<Ui::Fmemo> ui;
    int tamano = 13; // pixels
};
