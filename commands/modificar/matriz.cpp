// MATRIZ: five rows and columns of what is selected, at two distances. No menu, button or word starts it.
#include "ordenes.h"
#include "seleccion.h"
#include "ventana_dibujo.h"

using namespace engine;

void CopiaEnMatriz(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const std::vector<Id> ids = SeleccionaEntidades(vista);
    const auto entreFilas = vista.askDistance({.prompt = textos::NuevaDistancia});
    const auto entreColumnas = entreFilas ? vista.askDistance({.prompt = textos::NuevaDistancia}) : std::nullopt;
    if (!entreColumnas) return;
    Undo paso(dibujo.documento());
    for (int fila = 0; fila < 5; ++fila)
        for (int columna = 0; columna < 5; ++columna)
            if (fila > 0 || columna > 0)
                dibujo.documento().copy(ids, Transform::move({columna * *entreColumnas, fila * *entreFilas}));
    paso.commit();
}
