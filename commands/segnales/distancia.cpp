// SDISTANCIA: a mark at the typed distance from a point, in a direction. A negative one goes back.
#include "segnales/distancia.h"

#include "barra_distancias.h"
#include "comandos.h"
#include "geometria_plana.h"
#include "interprete.h"
#include "ordenes.h"
#include "segnales.h"
#include "textos_ordenes.h"
#include "ventana_dibujo.h"

namespace {

void colocaSegnal(TForm1 &dibujo) {
    engine::DrawingView &vista = *dibujo.MotorDibujo;
    BarraDistancias::Valor segunda = ValorLargo(textos::Dist2, SegundaDistancia);
    segunda.lee = {}; // only STRIANGULA needs it
    BarraDistancias barra(textos::Distancias, vista, {ValorLargo(textos::Dist1, DistanciaSegnal), segunda});
    // Kept outside the loop, so that a turn without a direction repeats only that question and the
    // first point isn't lost.
    std::optional<engine::Point> desde;
    while (dibujo.sigue()) {
        barra.muestra();
        if (!desde) {
            desde = vista.askPoint({.prompt = textos::IndiquePunto});
            continue;
        }
        const auto hacia = vista.askPoint({.prompt = textos::Direccion, .from = desde, .toMarker = true});
        if (!hacia) continue;
        ColocaSegnales(dibujo.documento(), std::array{PuntoADistancia(*desde, *hacia, DistanciaSegnal)});
        // Only a placed mark clears the start; the next turn then asks for a new one.
        desde.reset();
    }
}

} // namespace

void RegistraSegnalADistancia(Registro &registro) {
    // The distance is the same variable that STRIANGULA uses for its first point, so a number
    // typed in one command is also the current one in the other.
    registro.orden(comando::SegnalesADistancia, colocaSegnal);
    registro.opcion(comando::SegnalesADistancia, OpcionDistancia(DistanciaSegnal), textos::EscribaDistancia);
}
