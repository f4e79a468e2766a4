// Runs the commands, one after the other, in ONE loop. A command's way:
//   asked for: boton() or accion() say which, at any time. A transparent one runs at once, on top of the running one.
//   waits: in `siguiente`, until the running one has ended.
//   runs: the loop, never the one who asked, announces it and calls its procedure.
//   ends: when the procedure returns. If it must end earlier, its inputs end without a value and sigue() is false.
#pragma once

#include "registro.h"

#include <QDateTime>
#include <QObject>
#include <QPointer>
#include <QTimer>

class QDialog;
struct Accion;

class Ejecutor : public QObject {
    Q_OBJECT
public:
    explicit Ejecutor(const Registro &registro);

    int comandoActual() const { return actual; }            // number in the command table; 0: none runs
    const Rasgos &rasgos() const;                           // what it is like
    int comandoAnterior() const { return anterior; }        // the last one of a drawing; a right click repeats it
    bool enMarcha() const { return corriendo; }             // a command or a menu item's procedure
    bool sigue() const;                                     // nobody ended it
    bool empezara() const { return siguiente.has_value(); } // a command has been asked for
    bool trabajaEnDibujo() const { return corriendo && deDibujo; } // not what opens and closes drawings
    QString tema; // what F1 explains; a dialog may put its own name here while it is open

    // Asks for that command. `comando::Nada` only ends the running one; its own number changes nothing.
    void boton(int numero);
    void accion(const QString &nombre);        // the same for menu items without a number
    void ejecuta(std::function<void()> orden); // and for anything else that ends the running command
    void cancela();                            // Escape: ends what lies on top, the command itself when nothing does
    // The user has finished: the view ends the input that waits, and the command goes no further than what he gave.
    void terminaConLoDado();
    bool aceptaTexto(); // what is being typed in the drawing, as a click beside it does; false: nothing is
    bool encima() const { return niveles > 1; } // a view command or a dialog's pick lies on top of the command

    // Shows a dialog and waits for it inside the running command; modeless ones too. What QDialog::result() gives.
    // When the command is ended from outside, the dialog is rejected.
    int espera(QDialog &dialogo, bool modal = true);

    void cambiaDibujo(const TForm1 *activa); // another drawing is in front: the command of the one before ends
    void pasaA(TForm1 &otra);                // the command itself goes on in another drawing

signals:
    void empieza();           // a command that takes turns, before its procedure runs
    void termina(int numero); // nothing runs any more, or the next one follows

private:
    friend class EligeEnDibujo;
    friend class EntradaPorPasos;
    struct Pedido {
        int numero = 0;
        QString nombre;
        Registro::Entrada entrada;
        const Accion *herramienta() const; // null: it has none
    };
    void recibe(Pedido pedido);
    void ejecutaComando();
    void anuncia(const Pedido &pedido);
    void llamaProcedimiento(const Pedido &pedido);
    void mandaTerminar();
    void copiaSeguridad(); // of each changed drawing, when its time has come

    const Registro &registro;
    int actual = 0, anterior = 0, niveles = 0;
    bool corriendo = false, debeTerminar = false, deDibujo = false; // the running one works in a drawing
    QDateTime ultimaCopia;
    QTimer reloj; // a command may go on for hours
    std::optional<Pedido> siguiente;
    QPointer<TForm1> dibujo; // where the command runs
    QList<QPointer<QDialog>> dialogos;
};

// Hides a dialog of the running command while the user picks in the drawing, and brings it back.
class EligeEnDibujo {
public:
    explicit EligeEnDibujo(QDialog &dialogo);
    ~EligeEnDibujo();
    EligeEnDibujo(const EligeEnDibujo &) = delete;
    EligeEnDibujo &operator=(const EligeEnDibujo &) = delete;

private:
    QDialog &dialogo;
};

// An input of several steps inside a command: Escape and the right button end it alone.
class EntradaPorPasos {
public:
    EntradaPorPasos();
    ~EntradaPorPasos();
    EntradaPorPasos(const EntradaPorPasos &) = delete;
    EntradaPorPasos &operator=(const EntradaPorPasos &) = delete;
};
