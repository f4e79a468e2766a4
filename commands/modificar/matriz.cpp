// MATRIZ: five rows and columns of what is selected.
#include "ordenes.h"
#include "seleccion.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

void CopiaEnMatriz(TForm1 &dibujo) {
    engine::DrawingView &vista = *dibujo.MotorDibujo;
    const std::vector<engine::Id> ids = SeleccionaEntidades(vista);
    engine::tools::array(vista, ids, 5, 5, textos::NuevaDistancia, textos::NuevaDistancia);
}
