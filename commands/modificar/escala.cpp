// ESCALA: makes what is selected larger or smaller. With Ctrl at the base point the factor comes from a distance in the
// drawing and what it is to be.
#include "ordenes.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "view/tools.h"

using namespace engine;

namespace {

std::optional<double> pideDistancia(const TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    while (dibujo.sigue()) {
        const auto a = vista.askPoint({.prompt = textos::IndiquePrimerPunto});
        if (!a) continue;
        const auto b = vista.askPoint({.prompt = textos::IndiqueSegundoPunto, .from = a, .straight = false});
        if (!b) continue;
        const double longitud = distance(*a, *b);
        FIni->AnadeHistorial(longitud > 0 ? textos::Distancia + FormateaLongitud(longitud)
                                          : QString(textos::DistanciaErronea));
        if (longitud > 0) return longitud;
    }
    return {};
}

// Only a typed one counts.
std::optional<double> pideNuevaDistancia(const TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    while (dibujo.sigue()) {
        const auto tecleada = vista.askDistance({.prompt = textos::NuevaDistancia, .band = Band::None});
        if (!tecleada || !vista.typed()) continue;
        FIni->AnadeHistorial(*tecleada > 0 ? textos::NuevaDistancia + FormateaLongitud(*tecleada)
                                           : QString(textos::DistanciaErronea));
        if (*tecleada > 0) return *tecleada;
    }
    return {};
}

} // namespace

// False: nothing was selected.
static bool escalaUna(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const std::vector<Id> ids = SeleccionaEntidades(vista);
    if (ids.empty()) return false;
    const auto base = PideBase(vista, ids, textos::IndicarPuntoBase);
    if (!base) return true;
    if (!ConTecla(vista, Qt::ControlModifier)) {
        while (!tools::scale(vista, ids, *base, textos::IndiqueNuevoFactor) && vista.typed())
            FIni->AnadeHistorial(textos::DatosErroneos); // by 0, nothing would be left
    } else if (const auto medida = pideDistancia(dibujo)) {
        if (const auto ahora = pideNuevaDistancia(dibujo)) tools::scale(vista, ids, *base, *ahora / *medida);
    }
    return true;
}

// With "Sel 1" one after the other.
void EscalaSeleccion(TForm1 &dibujo) {
    while (escalaUna(dibujo) && SeleccionaUna && dibujo.sigue()) {
    }
}
