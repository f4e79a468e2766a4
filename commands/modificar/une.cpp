// UNIR: one line out of two, from far end to far end, or one arc; of walls on both faces. The first one stays.
#include "caras_muro.h"
#include "geometria_plana.h"
#include "ordenes.h"
#include "segunda_entidad.h"
#include "seleccion.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

// Which ends of the first and of the second one the whole has.
struct Extremos {
    bool finalPrimera, finalSegunda;
};

// Lines: the ends that lie farthest apart.
Extremos extremosLineas(const Line &a, const Line &b) {
    const bool finalB = distance(b.end, a.start) >= distance(b.start, a.start);
    const Point lejos = finalB ? b.end : b.start;
    return {distance(a.end, lejos) >= distance(a.start, lejos), finalB};
}

bool cercaDelFinal(const Entity &arco, Point punto) {
    return distance(SegundoExtremoCara(arco), punto) <= distance(PrimerExtremoCara(arco), punto);
}

Shape unida(const Shape &a, const Shape &b, const Extremos &extremos) {
    if (const auto *primera = std::get_if<Line>(&a)) {
        const auto &segunda = std::get<Line>(b);
        return Line{extremos.finalPrimera ? primera->end : primera->start,
                    extremos.finalSegunda ? segunda.end : segunda.start};
    }
    Arc arco = std::get<Arc>(a);
    const Arc &segundo = std::get<Arc>(b);
    (extremos.finalPrimera ? arco.start : arco.end) = extremos.finalSegunda ? segundo.end : segundo.start;
    arco.end = arco.start + normalAngle(arco.end - arco.start);
    return arco;
}

// How far a face lies from where the other one would go on.
double separacion(const Entity &cara, const Entity &otra) {
    const Point punto = PrimerExtremoCara(otra);
    if (const auto *linea = cara.as<Line>()) return DistanciaPuntoRecta(linea->start, linea->end, punto);
    const Arc &arco = *cara.as<Arc>();
    return std::abs(distance(arco.centre, punto) - arco.radius);
}

// Entities that stay, as they will be, and those that go.
std::vector<std::pair<Entity, Id>> une(const Document &documento, const Entity &primera, Point enPrimera,
                                       const Entity &segunda, Point enSegunda) {
    const Extremos extremos = primera.kind() == Kind::Line
                                  ? extremosLineas(std::get<Line>(primera.shape), std::get<Line>(segunda.shape))
                                  : Extremos{!cercaDelFinal(primera, enPrimera), !cercaDelFinal(segunda, enSegunda)};
    std::vector<std::pair<Entity, Id>> cambios;
    const auto anade = [&](Entity queda, const Entity &sobra) {
        queda.shape = unida(queda.shape, sobra.shape, extremos);
        cambios.emplace_back(std::move(queda), sobra.id);
    };
    const EntityPtr a = EntidadEnlazada(documento, primera), b = EntidadEnlazada(documento, segunda);
    if (a && b && a->kind() == primera.kind() && b->kind() == segunda.kind()) {
        // Faces of one side, whichever was picked.
        const bool cruzadas = separacion(primera, *b) < separacion(primera, segunda);
        anade(primera, cruzadas ? *b : segunda);
        anade(*a, cruzadas ? segunda : *b);
    } else {
        anade(primera, segunda);
    }
    return cambios;
}

} // namespace

void UneLineas(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    while (dibujo.sigue()) {
        const auto a =
            PideEntidad(vista, textos::IndiquePrimeraLinea, {.kinds = {Kind::Line, Kind::Arc}, .locked = false});
        if (!a) continue;
        const EntityPtr primera = documento.find(a->id), pareja = EntidadEnlazada(documento, *primera);
        const auto con = [&](const Picked &b) { return une(documento, *primera, a->at, documento[b.id], b.at); };
        const auto vistaPrevia = [&](const Picked &b) {
            std::vector<Entity> unidas;
            for (const auto &[queda, sobra] : con(b))
                unidas.push_back(queda);
            return unidas;
        };
        const auto b = PideSegundaEntidad(
            dibujo, a->id,
            {.prompt = textos::IndiqueSegundaLinea,
             .filter = {.kinds = {primera->kind()}, .except = {a->id, pareja ? pareja->id : Id{}}, .locked = false},
             .preview = vistaPrevia});
        if (!b || !documento.find(a->id)) continue;
        Undo paso(documento, "Unir");
        const EntityPtr suelta = EntidadEnlazada(documento, documento[b->id]); // of a wall joined to a plain line
        for (const auto &[queda, sobra] : con(*b)) {
            documento.put(queda);
            documento.remove(sobra);
        }
        if (suelta) LimpiaEnlaces(documento, std::array{suelta->id});
        paso.commit();
    }
}
