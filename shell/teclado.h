// Who has the keyboard. The drawing has it; a field of the bars only borrows it, from a click until Enter, Escape or a
// choice, or until the pointer is back in the drawing. A key that the field has no use for is the drawing's too.
#pragma once

#include <QObject>

class TFIni;

class Teclado : public QObject {
public:
    explicit Teclado(TFIni &principal);

    // A field that loses it applies what was typed there. False: the control that has it has keys of its own.
    bool devuelveTeclas();

protected:
    bool eventFilter(QObject *objeto, QEvent *evento) override;

private:
    bool tecla(QWidget &control, QEvent &evento);
    void listaCerrada();
    TFIni &principal;
};
