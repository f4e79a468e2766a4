// MCURVO: walls in an arc, through three points (P) or by centre, start and end (R); then the side to which they are
// thick. Each is joined with the walls at its ends.
#include "ajustes.h"
#include "comandos.h"
#include "geometry/curves.h"
#include "herramientas_muros.h"
#include "interprete.h"
#include "muros.h"
#include "opciones_trazado.h"
#include "seleccion.h"
#include "textos_muros.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "vista_previa.h"

using namespace engine;

namespace {

// Of three points: through them, or the second gives the radius and the third only the direction.
std::optional<Arc> arcoPor(const std::vector<Point> &puntos) {
    const Point &a = puntos[0], &b = puntos[1], &c = puntos[2];
    if (formaArco == "P") return curves::arcThrough(a, b, c);
    const double radio = distance(a, b);
    if (radio < cerca || distance(a, c) < cerca) return {};
    return Arc{a, radio, angle(a, b), angle(a, c)};
}

Trazo trazo(const Arc &arco, Point hacia) {
    const bool dentro = distance(arco.centre, hacia) < arco.radius;
    return {*CaraDe(arco), ajustes.GruesoParticion, dentro ? Lado::Izquierda : Lado::Derecha};
}

void pideMuro(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const QString porPuntos[] = {textos::IndiquePrimerPunto, textos::IndiqueSegundoPunto, textos::IndiqueUltimoPunto};
    const QString porCentro[] = {textos::IndiqueCentro, textos::IndiquePrimerPunto, textos::IndiqueUltimoPunto};
    std::vector<Point> puntos;
    while (puntos.size() < 3) {
        const auto muestra = [&](Point aqui) -> std::vector<Entity> {
            if (puntos.size() < 2) return {};
            const auto arco = arcoPor({puntos[0], puntos[1], aqui});
            return arco ? std::vector<Entity>{{.shape = *arco}} : std::vector<Entity>{};
        };
        PointPrompt pregunta{.prompt = (formaArco == "P" ? porPuntos : porCentro)[puntos.size()], .preview = muestra};
        if (!puntos.empty()) pregunta.from = formaArco == "P" ? puntos.back() : puntos.front();
        const auto punto = vista.askPoint(pregunta);
        if (!punto) return;
        puntos.push_back(*punto);
    }
    const std::optional<Arc> arco = arcoPor(puntos);
    if (!arco) return vista.refuse(Traduce("Por esos puntos no pasa ningún arco"));
    VistaPrevia previa(vista);
    const auto lado = vista.askPoint({.prompt = textos::LadoParalela,
                                      .band = Band::None,
                                      .preview = [&](Point aqui) { return previa.muestra(trazo(*arco, aqui)); },
                                      .snaps = SnapNone});
    previa.limpia();
    if (lado && !EjecutaAccionEnMuro(dibujo.documento(), trazo(*arco, *lado)))
        vista.refuse(textos::NoCabeEnArco);
}

void dibujaMuroCurvo(TForm1 &dibujo) {
    const SinOrto libre(dibujo.documento());
    while (dibujo.sigue())
        pideMuro(dibujo);
}

} // namespace

void RegistraMuroCurvo(Registro &registro) {
    registro.orden(comando::MuroCurvo, dibujaMuroCurvo);
    registro.opcion(comando::MuroCurvo, OpcionPalabra(formaArco, {"P", "R"}), textos::FormasArco);
}
