// SDISTANCIA: a mark at the typed distance from a point, in a direction.
#include "segnales/distancia.h"

#include "comandos.h"
#include "geometria_plana.h"
#include "hasta_marca.h"
#include "interprete.h"
#include "ordenes.h"
#include "segnales.h"
#include "textos_ordenes.h"
#include "unidades.h"
#include "ventana_dibujo.h"

namespace {

void colocaSegnal(TForm1 &dibujo) {
    engine::DrawingView &vista = *dibujo.MotorDibujo;
    const auto conDistancia = [](const QString &indicacion) {
        return textos::Dist1 + ' ' + FormateaLongitud(DistanciaSegnal) + "  " + indicacion;
    };
    std::optional<engine::Point> desde;
    while (dibujo.sigue()) {
        if (!desde) {
            desde = vista.askPoint({.prompt = conDistancia(textos::IndiquePunto)});
            continue;
        }
        const auto hacia = vista.askPoint(HastaMarca({.prompt = conDistancia(textos::Direccion), .from = desde}));
        if (!hacia) continue;
        ColocaSegnales(dibujo.documento(), std::array{PuntoADistancia(*desde, *hacia, DistanciaSegnal)});
        desde.reset();
    }
}

} // namespace

void RegistraSegnalADistancia(Registro &registro) {
    registro.orden(comando::SegnalesADistancia, colocaSegnal);
    registro.opcion(comando::SegnalesADistancia, OpcionDistancia(DistanciaSegnal, textos::NuevaDistancia, true),
                    textos::EscribaDistancia);
}
