// SELECPOL: adds to the selection what lies within a polygon; what crosses it too, when Ctrl is held at its first
// point.
#include "caras_muro.h"
#include "geometry/curves.h"
#include "ordenes.h"
#include "poligono.h"
#include "seleccion.h"
#include "ventana_dibujo.h"

using namespace engine;

void SeleccionaPoligono(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const Document &documento = dibujo.documento();
    const auto poligono = PidePoligonoSeleccion(dibujo);
    if (!poligono) return;
    std::vector<Id> elegidas = vista.grips();
    for (const Id id : documento.in(curves::box(poligono->contorno), Reach::Crossing, SelectionPrompt::unlocked()))
        if (const auto posicion = PosicionEnContorno(documento, documento[id], poligono->contorno);
            posicion ? posicion == Posicion::Dentro : poligono->conControl)
            elegidas.push_back(id);
    vista.setGrips(AgrupaEnlazados(documento, elegidas));
}
