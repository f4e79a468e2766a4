// ARCO: through three points (P), or by centre, start and end (R). The horizontal and vertical mode rests meanwhile.
#include "comandos.h"
#include "geometry/curves.h"
#include "interprete.h"
#include "opciones_trazado.h"
#include "ordenes.h"
#include "seleccion.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

// Counter-clockwise from the start to the direction of the end.
std::optional<Arc> arcoDesdeCentro(Point centro, Point inicio, Point final) {
    const double radio = distance(centro, inicio), desde = angle(centro, inicio), hasta = angle(centro, final);
    if (radio == 0 || hasta == desde) return {};
    return Arc{centro, radio, desde, hasta < desde ? hasta + 2 * pi : hasta};
}

void dibujaArco(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const SinOrto libre(dibujo.documento());
    while (dibujo.sigue()) {
        const bool porPuntos = formaArco == "P";
        const auto a = vista.askPoint({.prompt = porPuntos ? textos::IndiquePrimerPunto : textos::IndiqueCentro});
        if (!a) continue;
        const auto b =
            vista.askPoint({.prompt = porPuntos ? textos::IndiqueSegundoPunto : textos::IndiquePrimerPunto, .from = a});
        if (!b) continue;
        const auto arco = [&](Point c) {
            return porPuntos ? curves::arcThrough(*a, *b, c) : arcoDesdeCentro(*a, *b, c);
        };
        const auto c =
            vista.askPoint({.prompt = textos::IndiqueUltimoPunto, .from = porPuntos ? b : a, .preview = arco});
        if (!c) continue;
        if (const auto nuevo = arco(*c))
            dibujo.documento().add(*nuevo);
        else
            vista.refuse(); // three points in a row make no arc
    }
}

} // namespace

void RegistraArco(Registro &registro) {
    registro.orden(comando::Arco, dibujaArco);
    registro.opcion(comando::Arco, OpcionPalabra(formaArco, {"P", "R"}), textos::FormasArco);
}
