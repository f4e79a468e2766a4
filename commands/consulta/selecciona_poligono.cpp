// SELECPOL: adds to the selection what lies within a polygon; what crosses it too, when Ctrl is held at its first
// point.
#include "caras_muro.h"
#include "geometry/curves.h"
#include "ordenes.h"
#include "poligono.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

namespace {
// What the last polygon took, and in which drawing.
const TForm1 *dondeUltimo = nullptr;
std::vector<Id> ultimas;
} // namespace

void SeleccionaPorPoligono(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const Document &documento = dibujo.documento();
    const auto poligono = PidePoligonoSeleccion(dibujo);
    if (!poligono) return;
    dondeUltimo = &dibujo;
    ultimas.clear();
    for (const Id id : documento.in(curves::box(poligono->contorno), Reach::Crossing, SelectionPrompt::unlocked()))
        if (const auto posicion = PosicionEnContorno(documento, documento[id], poligono->contorno);
            posicion ? posicion == Posicion::Dentro : poligono->conControl)
            ultimas.push_back(id);
    if (ultimas.empty()) return FIni->AnadeHistorial(Traduce("En ese polígono no hay nada"));
    std::vector<Id> elegidas = vista.grips();
    std::ranges::copy(ultimas, std::back_inserter(elegidas));
    vista.setGrips(AgrupaEnlazados(documento, elegidas));
}

void QuitaSeleccionPoligono(TForm1 &dibujo) {
    std::vector<Id> quedan = dibujo.MotorDibujo->grips();
    if (quedan.empty() || dondeUltimo != &dibujo) return;
    const std::vector<Id> sobran = AgrupaEnlazados(dibujo.documento(), ultimas);
    std::erase_if(quedan, [&](Id id) { return std::ranges::count(sobran, id) > 0; });
    ultimas.clear();
    dibujo.MotorDibujo->setGrips(quedan);
}
