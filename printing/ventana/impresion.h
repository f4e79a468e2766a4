// The print window: what is printed, where it lies on the sheet, and with which pens. The command IMPRIMIR waits for it
// inside one undo step.
#pragma once

#include "ajustes_impresion.h"
#include "plumillas.h"
#include "render/renderer.h"

#include <QDialog>

namespace Ui {
class Fimpresion;
}
class RejillaPlumillas;
class TForm1;

void Imprime(TForm1 &dibujo);

class TFimpresion : public QDialog {
    Q_OBJECT
public:
    explicit TFimpresion(TForm1 &dibujo);
    ~TFimpresion() override;

    // Leaves in the drawing what belongs there. False: the user has only looked.
    bool termina();

protected:
    bool eventFilter(QObject *objeto, QEvent *evento) override;

private:
    template <class Cambio>
    void cambia(Cambio edita); // the user has changed something: edita(AjustesImpresion &)
    void actualiza();
    void muestra();
    void pinta();
    void conecta();
    void conectaCampos();

    Plano planea();
    engine::Box extension(double unidadesPorMm); // of the drawing, as it is turned on the paper
    void cambiaPlumillas();
    void eligeVentana();
    void eligeBloque();
    void eligeImpresora(bool papel);
    void recupera();
    void graba();
    void imprime();

    const std::unique_ptr<Ui::Fimpresion> ui;
    TForm1 &dibujo;
    engine::Document &documento;
    const engine::LayoutId presentacion;
    engine::Renderer pintor; // keeps what it has worked out from one picture to the next
    RejillaPlumillas *rejilla = nullptr;

    AjustesImpresion elegido;
    Puestos puestos;
    bool cambiado = false, mostrando = false;
};
