// UNIR: one line out of two, from far end to far end, or one arc; of walls on both faces. The first one stays.
#include "cara.h"
#include "caras_muro.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "ordenes.h"
#include "segunda_entidad.h"
#include "seleccion.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

// From one to the other of the ends that lie farthest apart. Both may belong to one line, when the other lies within
// it.
Line unida(const Line &a, const Line &b) {
    const std::array lineas{a, Line{a.end, b.end}, Line{a.end, b.start}, Line{a.start, b.end}, Line{a.start, b.start},
                            b};
    return *std::ranges::max_element(lineas, {}, [](const Line &linea) { return distance(linea.start, linea.end); });
}

// The sweep from the start of the first arc that covers both, up to a full turn.
double alcance(const Arc &primero, const Arc &segundo) {
    const double hasta = normalAngle(segundo.start - primero.start + 1e-9) - 1e-9 + segundo.end - segundo.start;
    return std::min(std::max(primero.end - primero.start, hasta), 2 * pi);
}

Arc unido(Arc arco, const Arc &otro, bool desdeOtro) {
    const double giro = desdeOtro ? alcance(otro, arco) : alcance(arco, otro);
    if (desdeOtro) arco.start = otro.start;
    arco.end = arco.start + giro;
    return arco;
}

// Whether the joined arc starts where the second one does. Of the two gaps between them, the shorter one closes, or the
// one beside which both were clicked.
bool empiezaEnOtro(const Entity &primera, Point enPrimera, const Entity &segunda, Point enSegunda) {
    const auto *arco = primera.as<Arc>(), *otro = segunda.as<Arc>();
    if (!arco || !otro) return false;
    const auto camino = [](const Arc &una, Point enUna, const Arc &siguiente, Point enSiguiente) {
        return una.radius * alcance(una, siguiente) + distance(curves::end(una), enUna) +
               distance(curves::start(siguiente), enSiguiente);
    };
    return camino(*otro, enSegunda, *arco, enPrimera) < camino(*arco, enPrimera, *otro, enSegunda) + cerca;
}

// The distance from one face's endless line or whole circle to the other face.
double separacion(const Entity &cara, const Entity &otra) {
    const Point punto = PrimerExtremoCara(otra);
    if (const auto *linea = cara.as<Line>()) return DistanciaPuntoRecta(linea->start, linea->end, punto);
    const Arc &arco = *cara.as<Arc>();
    return std::abs(distance(arco.centre, punto) - arco.radius);
}

// Each entity that stays, as it will be, with the one that goes into it.
std::vector<std::pair<Entity, Id>> une(const Document &documento, const Entity &primera, Point enPrimera,
                                       const Entity &segunda, Point enSegunda) {
    const bool desdeOtro = empiezaEnOtro(primera, enPrimera, segunda, enSegunda);
    std::vector<std::pair<Entity, Id>> cambios;
    const auto anade = [&](Entity queda, const Entity &sobra) {
        if (const auto *linea = queda.as<Line>())
            queda.shape = unida(*linea, *sobra.as<Line>());
        else
            queda.shape = unido(*queda.as<Arc>(), *sobra.as<Arc>(), desdeOtro);
        cambios.emplace_back(std::move(queda), sobra.id);
    };
    const EntityPtr a = EntidadEnlazada(documento, primera), b = EntidadEnlazada(documento, segunda);
    if (a && b && a->kind() == primera.kind() && b->kind() == segunda.kind()) {
        // Join the faces on the same side of both walls, also when the user picked one on each side.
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
        Undo paso(documento);
        const EntityPtr suelta =
            EntidadEnlazada(documento, documento[b->id]); // when a wall's face is joined to a plain line
        for (const auto &[queda, sobra] : con(*b)) {
            documento.put(queda);
            documento.remove(sobra);
        }
        if (suelta) LimpiaEnlaces(documento, std::array{suelta->id});
        paso.commit();
    }
}
