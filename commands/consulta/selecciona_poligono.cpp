// SELECPOL: adds to the selection what lies within a polygon; what crosses it too, when Ctrl is held at its first
// point.
#include "caras_muro.h"
#include "geometry/curves.h"
#include "ordenes.h"
#include "poligono.h"
#include "seleccion.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

namespace {
const QString ultima = "SELPOLIG"; // the selection with what the last polygon took
}

void SeleccionaPorPoligono(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const Document &documento = dibujo.documento();
    const auto poligono = PidePoligonoSeleccion(dibujo);
    if (!poligono) return;
    Selection &suya = dibujo.documento().selection(ultima);
    suya.clear();
    for (const Id id : documento.in(curves::box(poligono->contorno), Reach::Crossing, SelectionPrompt::unlocked()))
        if (const auto posicion = PosicionEnContorno(documento, documento[id], poligono->contorno);
            posicion ? posicion == Posicion::Dentro : poligono->conControl)
            suya.add(id);
    if (suya.ids().empty()) return FIni->AnadeHistorial(Traduce("En ese polígono no hay nada"));
    std::vector<Id> elegidas = vista.grips();
    std::ranges::copy(suya.ids(), std::back_inserter(elegidas));
    vista.setGrips(AgrupaEnlazados(documento, elegidas));
}

void QuitaSeleccionPoligono(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    std::vector<Id> quedan = dibujo.MotorDibujo->grips();
    if (quedan.empty()) return;
    const std::vector<Id> sobran = AgrupaEnlazados(documento, documento.selection(ultima).ids());
    std::erase_if(quedan, [&](Id id) { return std::ranges::count(sobran, id) > 0; });
    documento.selection(ultima).clear();
    dibujo.MotorDibujo->setGrips(quedan);
}
