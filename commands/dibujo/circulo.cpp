// CIRCULO: by centre and radius (R), two points of a diameter (2P), three points (3P) or three lines that it touches
// (3T). The option is typed at any time and holds until another one is. CIRTG3R is the last one as a command.
#include "comandos.h"
#include "dibujo/tangentes.h"
#include "geometry/curves.h"
#include "interprete.h"
#include "ordenes.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "ventana_dibujo.h"

#include <QScopeGuard>

using namespace engine;

namespace {

// Draws circles in a loop: dibujaCirculo asks pideCirculo for one circle at a time and adds it to
// the document. This word is the state they share, and it selects the function that asks for the
// points, the radius or the lines. An empty result adds nothing, and the loop goes on until
// sigue() ends it.
QString opcion = "R";

// Only complete answers come here, so a prompt left without one ends quietly, while an empty
// circle or a radius of 0 is refused aloud.
std::optional<Circle> valido(DrawingView &vista, const std::optional<Circle> &circulo) {
    if (circulo && circulo->radius > 0) return circulo;
    vista.refuse(textos::DatosErroneos);
    return {};
}

std::optional<Circle> porRadio(DrawingView &vista) {
    const auto centro = vista.askPoint({.prompt = textos::IndiqueCentro});
    if (!centro) return {};
    const auto circulo = [centro](Point aqui) { return Circle{*centro, distance(*centro, aqui)}; };
    const auto radio =
        vista.askDistance({.prompt = textos::IndiqueRadio, .from = centro, .preview = circulo, .straight = false});
    return radio ? valido(vista, Circle{*centro, *radio}) : std::nullopt;
}

std::optional<Circle> porDiametro(DrawingView &vista) {
    const auto a = vista.askPoint({.prompt = textos::IndiquePrimerPunto});
    if (!a) return {};
    // The preview and the final circle share this formula: from (0,0) to (6,8) the centre is (3,4)
    // and the radius 5. The same point twice gives radius 0, which valido refuses.
    const auto circulo = [a](Point b) { return Circle{midpoint(*a, b), distance(*a, b) / 2}; };
    const auto b =
        vista.askPoint({.prompt = textos::IndiqueSegundoPunto, .from = a, .preview = circulo, .straight = false});
    return b ? valido(vista, circulo(*b)) : std::nullopt;
}

std::optional<Circle> porTresPuntos(DrawingView &vista) {
    const auto a = vista.askPoint({.prompt = textos::IndiquePrimerPunto});
    if (!a) return {};
    const auto b = vista.askPoint({.prompt = textos::IndiqueSegundoPunto, .from = a, .straight = false});
    if (!b) return {};
    const auto circulo = [a, b](Point c) { return curves::circleThrough(*a, *b, c); };
    const auto c =
        vista.askPoint({.prompt = textos::IndiqueUltimoPunto, .from = b, .preview = circulo, .straight = false});
    return c ? valido(vista, circulo(*c)) : std::nullopt;
}

std::optional<Circle> porTresRectas(DrawingView &vista) {
    // Clears the highlight on every way out, also when the second or third line is not given.
    const auto sinResalte = qScopeGuard([&vista] { vista.setHighlight({}); });
    std::vector<Id> elegidas;
    std::vector<Line> lineas;
    for (const Texto &indicacion :
         {textos::IndiquePrimeraLinea, textos::IndiqueSegundaLinea, textos::IndiqueTerceraLinea}) {
        // The lines picked so far go along with each question.
        const auto elegida = PideLinea(vista, indicacion, elegidas);
        if (!elegida) return {};
        elegidas.push_back(elegida->id);
        lineas.push_back(elegida->linea);
        vista.setHighlight(elegidas);
    }
    return CirculoTresTangentes(lineas[0], lineas[1], lineas[2]);
}

std::optional<Circle> pideCirculo(DrawingView &vista) {
    if (opcion == "2P") return porDiametro(vista);
    if (opcion == "3P") return porTresPuntos(vista);
    if (opcion == "3T") return porTresRectas(vista);
    // R has no test of its own: a word added in RegistraCirculo without a branch here would draw
    // by radius.
    return porRadio(vista);
}

void dibujaCirculo(TForm1 &dibujo) {
    while (dibujo.sigue())
        if (const auto circulo = pideCirculo(*dibujo.MotorDibujo)) dibujo.documento().add(*circulo);
}

} // namespace

void DibujaCirculoTresTangentes(TForm1 &dibujo) {
    while (dibujo.sigue())
        if (const auto circulo = porTresRectas(*dibujo.MotorDibujo)) dibujo.documento().add(*circulo);
}

void RegistraCirculo(Registro &registro) {
    registro.orden(comando::Circulo, dibujaCirculo);
    registro.opcion(comando::Circulo, OpcionPalabra(opcion, {"R", "2P", "3P", "3T"}), textos::FormasCirculo);
}
