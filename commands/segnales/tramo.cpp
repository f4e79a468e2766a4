// SPIGUALES and SDMAXIMA: marks along a segment, in equal parts: as many as typed, or no longer than typed. With Shift
// at the first point SPIGUALES divides the entity there.
#include "comandos.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "interprete.h"
#include "longitud.h"
#include "opciones_trazado.h"
#include "ordenes.h"
#include "segnales.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "view/tools.h"

using namespace engine;

namespace {

Longitud distanciaMaxima = 1.0_m;

bool leeDivisiones(TForm1 &dibujo, const QString &texto) {
    const std::optional<int> n = LeeEntero(texto);
    // An empty optional compares as less than any number, so text that isn't an integer ends in
    // the else branch together with 0, 1 and negatives.
    if (n >= 2) {
        numeroDivisiones = std::min(*n, 1'000'000);
        FIni->AnadeHistorial(textos::Divisiones + QString::number(numeroDivisiones));
        dibujo.MotorDibujo->askAgain();
    } else {
        FIni->AnadeHistorial(textos::NumeroDivisionesErroneo);
    }
    return true;
}

// Returns partes + 1 points with both ends: a length of 10 in 4 parts gives 0, 2.5, 5, 7.5 and 10.
// The ends are a and b themselves, free of rounding, and one part gives just these two.
std::vector<Point> divide(Point a, Point b, int partes) {
    std::vector<Point> puntos{a};
    // The length is multiplied first, so the sum is done in floating point; i / partes alone would
    // be an integer division and give 0.
    for (int i = 1; i < partes; ++i)
        puntos.push_back(PuntoADistancia(a, b, distance(a, b) * i / partes));
    puntos.push_back(b);
    return puntos;
}

// partes turns the length of a segment into its number of parts. It is called anew for each
// segment, so a number typed while the command runs counts from the next marks on.
void colocaSenalesEnSegmento(TForm1 &dibujo, bool tambienEntidades, const std::function<int(double)> &partes) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    while (dibujo.sigue()) {
        const auto a = vista.askPoint({.prompt = textos::DelPunto});
        if (!a) continue;
        if (tambienEntidades && ConTecla(vista, Qt::ShiftModifier)) {
            // No length is measured for an entity, so partes gets 0. That works for partesIguales,
            // whose function ignores its argument; sinPasarDistancia would get a single part from
            // it and therefore passes false.
            const std::vector<Id> halladas = vista.at(*a, {.kinds = tools::curveKinds});
            if (!halladas.empty())
                ColocaSegnales(documento, curves::divide(documento[halladas.front()].shape, partes(0)));
            continue;
        }
        const auto b = vista.askPoint({.prompt = textos::AlPunto, .from = a, .toMarker = true});
        if (b) ColocaSegnales(documento, divide(*a, *b, partes(distance(*a, *b))));
    }
}

void partesIguales(TForm1 &dibujo) {
    FIni->AnadeHistorial(textos::Divisiones + QString::number(numeroDivisiones));
    colocaSenalesEnSegmento(dibujo, /*tambienEntidades=*/true, [](double) { return numeroDivisiones; });
}

void sinPasarDistancia(TForm1 &dibujo) {
    FIni->AnadeHistorial(textos::DistanciaMaxima + FormatoFijo(distanciaMaxima, 3));
    colocaSenalesEnSegmento(dibujo, /*tambienEntidades=*/false, [](double longitud) {
        // With a maximum of 1 m, 2.5 m gives 3 parts. The 0.0001 taken off keeps a length of 3 m
        // with a little rounding noise at 3 parts instead of 4. The limits give a segment of no
        // length one part and keep the number within an int before the cast.
        return static_cast<int>(std::clamp(std::ceil((longitud - 0.0001_m) / distanciaMaxima), 1., 1e6));
    });
}

} // namespace

void RegistraSegnalesEnTramo(Registro &registro) {
    registro.orden(comando::SegnalesPartesIguales, partesIguales);
    registro.opcion(comando::SegnalesPartesIguales, leeDivisiones, textos::EscribaDivisiones);
    registro.orden(comando::SegnalesDistanciaMaxima, sinPasarDistancia);
    // A new drawing starts again with 2 parts and 1 m, whatever was typed before.
    registro.dibujoCreado += [](TForm1 &) {
        numeroDivisiones = 2;
        distanciaMaxima = 1.0_m;
    };
    registro.opcion(comando::SegnalesDistanciaMaxima, OpcionDistancia(distanciaMaxima, textos::DistanciaMaxima),
                    textos::EscribaDistancia);
}
