// STRIANGULA: a mark at typed distances from two points, to the left of the way from the first to the second.
#include "barra_distancias.h"
#include "comandos.h"
#include "geometria_plana.h"
#include "ordenes.h"
#include "registro.h"
#include "segnales.h"
#include "segnales/distancia.h"
#include "tecleado.h"
#include "textos_ordenes.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

namespace {

bool pideSegunda = false; // a typed number is the distance from the second point

bool leeDistancia(TForm1 &dibujo, const QString &texto) {
    const Leido distancia = LeeLongitud(texto);
    // Only distances above zero are taken here, though SDISTANCIA can leave a negative one in the
    // shared DistanciaSegnal.
    if (distancia > 0.0) {
        (pideSegunda ? SegundaDistancia : DistanciaSegnal) = *distancia;
        dibujo.MotorDibujo->interrupt();
    } else {
        FIni->AnadeHistorial(textos::DistanciaErronea);
    }
    return true;
}

void triangula(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    BarraDistancias barra(textos::Distancias, vista,
                          {ValorLargo(textos::Dist1, DistanciaSegnal), ValorLargo(textos::Dist2, SegundaDistancia)});
    std::optional<Point> a;
    while (dibujo.sigue()) {
        barra.muestra();
        // Set before each question, because leeDistancia handles what is typed while that question
        // is open and must know which of the two distances is meant.
        pideSegunda = a.has_value();
        if (!a) {
            a = vista.askPoint({.prompt = textos::IndiquePrimerPunto});
            continue;
        }
        const auto b = vista.askPoint({.prompt = textos::IndiqueSegundoPunto, .from = a, .toMarker = true});
        if (!b) continue;
        // A radius can't be negative, so the sign that SDISTANCIA uses to go back is dropped.
        const std::vector<Point> cortes =
            CorteCirculos({*a, std::abs(DistanciaSegnal)}, {*b, std::abs(SegundaDistancia)});
        // The cross product is positive to the left of the way from a to b. With a at (0,0), b at
        // (4,0) and distances 3 and 5 the circles meet at (0,3) and (0,-3); the products are 12
        // and -12, so (0,3) is chosen. Without crossings the result is end().
        const auto izquierda =
            std::ranges::max_element(cortes, {}, [&](Point corte) { return cross(*b - *a, corte - *a); });
        if (izquierda != cortes.end())
            ColocaSegnales(dibujo.documento(), std::array{*izquierda});
        else
            vista.refuse(Traduce("Con esos radios no hay ningún punto"));
        // Cleared after a refusal too, so the next turn begins with the first point again.
        a.reset();
    }
}

} // namespace

void RegistraSegnalTriangulada(Registro &registro) {
    registro.orden(comando::SegnalTriangulada, triangula);
    registro.opcion(comando::SegnalTriangulada, leeDistancia, textos::EscribaRadio);
}
