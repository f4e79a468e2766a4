// Viewports.
#include "ventanas_papel.h"

#include "avisos.h"
#include "bloques.h"
#include "figuras.h"
#include "seleccion.h"
#include "textos.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

namespace {

// Shows the whole model; an empty one at 1/100.
Viewport ventanaSobre(const Document &documento, const Box &marco) {
    Viewport ventana{.centre = marco.centre(), .width = marco.width(), .height = marco.height()};
    const Box modelo = documento.extents(documento.model());
    ventana.viewCentre = modelo.empty() ? Point{} : modelo.centre();
    const double cabe = std::min(modelo.width() > 0 ? marco.width() / modelo.width() : INFINITY,
                                 modelo.height() > 0 ? marco.height() / modelo.height() : INFINITY);
    ventana.scale = std::isfinite(cabe) ? cabe * 0.95 : EscalaVentana(documento, 100);
    return ventana;
}

// The outline stays as an entity and clips the window; a rectangle becomes a polyline.
void hazViewport(Document &documento, Id contorno) {
    Undo paso(documento);
    if (documento[contorno].as<Rectangle>())
        documento.change(contorno, [](Entity &e) { e.shape = *ContornoDeFigura(e.shape); });
    Viewport nueva = ventanaSobre(documento, documento.box(documento[contorno]));
    nueva.outline = contorno;
    documento.add(nueva);
    paso.commit();
}

} // namespace

void NuevaVentana(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    documento.activateViewport({});
    const auto primera = dibujo.MotorDibujo->askPoint({.prompt = textos::IndiquePrimeraEsquina});
    if (!primera) return;
    if (!dibujo.MotorDibujo->at(*primera, {}, 0).empty()) // close to the frame is not on it
        return FIni->AnadeHistorial(Traduce("Empiece la ventana en un sitio vacío, no sobre una línea"));
    const auto segunda = dibujo.MotorDibujo->askCorner(*primera, textos::IndiqueSegundaEsquina);
    if (!segunda) return;
    if (primera->x == segunda->x || primera->y == segunda->y)
        return FIni->AnadeHistorial(Traduce("Una ventana necesita una figura con anchura y altura."));
    const Box marco(*primera, *segunda);
    Undo paso(documento);
    hazViewport(documento, documento.add(Rectangle{marco.min, marco.width(), marco.height()}));
    paso.commit();
}

void VentanaReferencia(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    documento.activateViewport({});
    const auto elegida = PideEntidad(*dibujo.MotorDibujo, textos::IndiqueEntidad);
    if (!elegida) return;
    const Box marco = documento.box(documento[elegida->id]);
    if (marco.width() > 0 && marco.height() > 0)
        hazViewport(documento, elegida->id);
    else
        Avisa(Traduce("Una ventana necesita una figura con anchura y altura."));
}
