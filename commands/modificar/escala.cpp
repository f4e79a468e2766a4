// ESCALA: makes what is selected larger or smaller. With Ctrl at the base point the user gives a distance in the
// drawing and its new length in place of the factor.
#include "comandos.h"
#include "opciones_trazado.h"
#include "ordenes.h"
#include "registro.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "traduccion.h"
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
        FIni->AnadeHistorial(longitud > 0 ? textos::Distancia + FormatoFijo(longitud, 3)
                                          : QString(textos::DistanciaErronea));
        if (longitud > 0) return longitud;
    }
    return {};
}

// Only a typed distance counts, no picked one. The next parallel is drawn at it, too.
std::optional<double> pideNuevaDistancia(const TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    while (dibujo.sigue()) {
        const auto tecleada = vista.askDistance({.prompt = textos::NuevaDistancia, .band = Band::None});
        if (!tecleada || !vista.typed()) continue;
        FIni->AnadeHistorial(*tecleada > 0 ? textos::NuevaDistancia + FormateaLongitud(*tecleada)
                                           : QString(textos::DistanciaErronea));
        if (*tecleada <= 0) continue;
        distanciaParalela = *tecleada;
        return *tecleada;
    }
    return {};
}

// False: nothing was selected.
bool escalaUnaVez(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const std::vector<Id> ids = SeleccionaEntidades(vista);
    if (ids.empty()) return false;
    const auto base = PideBase(vista, ids, Traduce("Indicar Punto Base"));
    if (!base) return true;
    if (!ConTecla(vista, Qt::ControlModifier)) {
        while (!tools::scale(vista, ids, *base, textos::IndiqueNuevoFactor) && vista.typed())
            FIni->AnadeHistorial(textos::DatosErroneos); // a factor of 0
    } else if (const auto medida = pideDistancia(dibujo)) {
        if (const auto ahora = pideNuevaDistancia(dibujo)) {
            const double factor = *ahora / *medida;
            editing::transform(dibujo.documento(), ids, Transform::scale(*base, factor, factor));
        }
    }
    return true;
}

// With "Sel 1" it goes on with the next entity.
void escala(TForm1 &dibujo) {
    while (escalaUnaVez(dibujo) && SeleccionaUna && dibujo.sigue()) {
    }
}

// While the new distance is asked, no typed text is a command.
bool rechazaPalabras(TForm1 &dibujo, const QString &texto) {
    if (dibujo.MotorDibujo->asks() != Asks::Distance || LeeLongitud(texto)) return false;
    FIni->AnadeHistorial(textos::DistanciaErronea);
    return true;
}

} // namespace

void RegistraEscala(Registro &registro) {
    registro.orden(comando::Escala, escala);
    registro.opciones.emplace(comando::Escala, rechazaPalabras);
}
