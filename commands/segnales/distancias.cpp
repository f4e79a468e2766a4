// SDISTANCIA: a mark at the typed distance from a point, in a direction. A negative one goes back. STRIANGULA: a mark
// at typed distances from two points, to the left of the way from the first to the second.
#include "barra_distancias.h"
#include "comandos.h"
#include "geometria_plana.h"
#include "interprete.h"
#include "ordenes.h"
#include "segnales.h"
#include "tecleado.h"
#include "textos_ordenes.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

namespace {

Longitud distancia, segundaDistancia; // this one from the second point of STRIANGULA
bool pideSegunda = false;             // a typed number is meant for that one

void colocaSegnal(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    BarraDistancias::Valor segunda = ValorLargo(textos::Dist2, segundaDistancia);
    segunda.lee = {}; // only STRIANGULA needs it
    BarraDistancias barra(textos::Distancias, vista, {ValorLargo(textos::Dist1, distancia), segunda});
    while (dibujo.sigue()) {
        barra.muestra();
        const auto desde = vista.askPoint({.prompt = textos::IndiquePunto});
        if (!desde) continue;
        const auto hacia = vista.askPoint({.prompt = Traduce("Dirección: "), .from = desde, .toMarker = true});
        if (hacia) ColocaSegnales(dibujo.documento(), std::array{PuntoADistancia(*desde, *hacia, distancia)});
    }
}

bool leeDistancia(TForm1 &dibujo, const QString &texto) {
    const Leido leida = LeeLongitud(texto);
    if (leida > 0.0) {
        (pideSegunda ? segundaDistancia : distancia) = *leida;
        dibujo.MotorDibujo->askAgain();
    } else {
        FIni->AnadeHistorial(textos::DistanciaErronea);
    }
    return true;
}

void triangula(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    BarraDistancias barra(textos::Distancias, vista,
                          {ValorLargo(textos::Dist1, distancia), ValorLargo(textos::Dist2, segundaDistancia)});
    while (dibujo.sigue()) {
        barra.muestra();
        pideSegunda = false;
        const auto a = vista.askPoint({.prompt = textos::IndiquePrimerPunto});
        if (!a) continue;
        pideSegunda = true;
        const auto b = vista.askPoint({.prompt = textos::IndiqueSegundoPunto, .from = a, .toMarker = true});
        if (!b) continue;
        const std::vector<Point> cortes = CorteCirculos({*a, std::abs(distancia)}, {*b, std::abs(segundaDistancia)});
        const auto izquierda =
            std::ranges::max_element(cortes, {}, [&](Point corte) { return cross(*b - *a, corte - *a); });
        if (izquierda != cortes.end())
            ColocaSegnales(dibujo.documento(), std::array{*izquierda});
        else
            vista.refuse(Traduce("Con esos radios no hay ningún punto"));
    }
}

} // namespace

void RegistraSegnalesADistancia(Registro &registro) {
    registro.orden(comando::SegnalesADistancia, colocaSegnal);
    registro.opcion(comando::SegnalesADistancia, OpcionDistancia(distancia), textos::EscribaDistancia);
    registro.orden(comando::SegnalTriangulada, triangula);
    registro.opcion(comando::SegnalTriangulada, leeDistancia, textos::EscribaRadio);
}
