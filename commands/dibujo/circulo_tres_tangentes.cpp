// CIRTG3R: circles that touch three lines, like the option 3T of CIRCULO.
#include "dibujo/circulo_tres_tangentes.h"

#include "dibujo/tangentes.h"
#include "ordenes.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "ventana_dibujo.h"

#include <QScopeGuard>

using namespace engine;

// Asks for three lines one after another and hands them, in the order picked, to
// CirculoTresTangentes. Each pick joins the highlighted ones, and the guard clears the highlight
// however the function ends. Without an answer to one of the questions the result is empty, and
// the loop in DibujaCirculoTresTangentes adds nothing for that round.
std::optional<Circle> PideCirculoTresTangentes(DrawingView &vista) {
    const auto sinResalte = qScopeGuard([&vista] { vista.setHighlight({}); });
    std::vector<Id> elegidas;
    std::vector<Line> lineas;
    for (const Texto &indicacion :
         {textos::IndiquePrimeraLinea, textos::IndiqueSegundaLinea, textos::IndiqueTerceraLinea}) {
        const auto elegida = PideLinea(vista, indicacion, elegidas);
        if (!elegida) return {};
        elegidas.push_back(elegida->id);
        lineas.push_back(elegida->linea);
        vista.setHighlight(elegidas);
    }
    return CirculoTresTangentes(lineas[0], lineas[1], lineas[2]);
}

void DibujaCirculoTresTangentes(TForm1 &dibujo) {
    while (dibujo.sigue())
        if (const auto circulo = PideCirculoTresTangentes(*dibujo.MotorDibujo)) dibujo.documento().add(*circulo);
}
