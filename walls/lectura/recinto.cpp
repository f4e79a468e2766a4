// The room is kept on the left all the way round.
#include "lectura/recinto.h"

#include "cara.h"
#include "caras_muro.h"
#include "geometry/curves.h"

#include <set>

using namespace engine;

namespace {

struct Tramo {
    Id id{}; // none: across an opening, or round the open end of a wall
    Cara cara{};
    bool alReves = false;

    Point desde() const { return alReves ? cara.end : cara.start; }
    Point hasta() const { return alReves ? cara.start : cara.end; }
    Point rumbo(Point p) const { return RumboEn(cara, p) * (alReves ? -1 : 1); }
    Vertex vertice() const {
        const double comba = cara.radio ? std::tan(Largo(cara) / cara.radio / 4) : 0;
        return {desde(), alReves ? -comba : comba};
    }
};

class Recorrido {
public:
    Recorrido(const Document &d, double h) : documento(d), holgura(std::max(h, cerca)) {}

    std::optional<Polyline> desde(const Tramo &primero) {
        std::vector<Tramo> tramos{primero};
        std::set<std::pair<Id, bool>> vistos;
        while (vistos.insert({tramos.back().id, tramos.back().alReves}).second) {
            if (!sigue(tramos)) return {};
            if (tramos.back().id != primero.id || tramos.back().alReves != primero.alReves) continue;
            tramos.pop_back();
            return contorno(tramos);
        }
        return {};
    }

private:
    // What ends at a point, as one that leads away from it; the one that turns most towards the room, straight back
    // last.
    std::optional<Tramo> salida(Point p, Point llegada, Id aparte) const {
        // What ends right here comes first: beside a wardrobe between two walls a face is as short as the gap.
        const auto exacta = salida(p, llegada, aparte, 1e-6);
        return exacta ? exacta : salida(p, llegada, aparte, holgura);
    }

    std::optional<Tramo> salida(Point p, Point llegada, Id aparte, double lejos) const {
        static const Filter filtro{.kinds = {Kind::Line, Kind::Arc}};
        std::optional<Tramo> mejor;
        double mayor = -10;
        for (const Id id : documento.at(p, lejos, filtro)) {
            const Cara cara = *CaraDe(documento[id].shape);
            if (id == aparte || Largo(cara) < lejos) continue;
            for (const bool alReves : {false, true}) {
                const Tramo tramo{id, cara, alReves};
                if (distance(tramo.desde(), p) > lejos) continue;
                const Point rumbo = tramo.rumbo(tramo.desde());
                const double giro = std::atan2(cross(llegada, rumbo), dot(llegada, rumbo));
                if (const double cuenta = giro > pi - 1e-6 ? -pi : giro; cuenta > mayor) mayor = cuenta, mejor = tramo;
            }
        }
        return mejor;
    }

    bool sigue(std::vector<Tramo> &tramos) const {
        const Tramo ultimo = tramos.back();
        const Point p = ultimo.hasta(), llegada = ultimo.rumbo(p);
        const auto siguiente = salida(p, llegada, ultimo.id);
        const EntityPtr una = documento.find(siguiente ? siguiente->id : ultimo.id);
        const EntityPtr otra = una ? EntidadEnlazada(documento, *una) : nullptr;
        if (siguiente && !(otra && EsMocheta(*una))) return tramos.push_back(*siguiente), true;
        const auto enfrente = otra ? CaraDe(otra->shape) : std::nullopt;
        if (!enfrente) return false;
        if (siguiente) { // across the opening, and on from its other jamb
            const Point q = siguiente->alReves ? enfrente->end : enfrente->start;
            const auto tras = salida(q, Unidad(q - p), otra->id);
            if (!tras) return false;
            const Cara &cara = ultimo.cara; // in a curved wall the opening is curved too
            const bool curvo = cara.radio && EnLinea(cara, tras->cara), gira = curvo && ultimo.alReves;
            tramos.push_back(
                {{}, curvo ? Cara(gira ? q : p, gira ? p : q, cara.centro, cara.radio) : Cara(p, q), gira});
            return tramos.push_back(*tras), true;
        }
        const Point q = ultimo.alReves ? enfrente->start : enfrente->end; // round the open end of a wall
        tramos.push_back({{}, Line{p, q}});
        return tramos.push_back({otra->id, *enfrente, !ultimo.alReves}), true;
    }

    static Polyline contorno(const std::vector<Tramo> &tramos) {
        Polyline linea{{}, true};
        for (const Tramo &tramo : tramos) {
            auto &puntos = linea.vertices;
            const Vertex nuevo = tramo.vertice();
            if (puntos.size() > 1 && distance(puntos[puntos.size() - 2].at, nuevo.at) < cerca && !nuevo.bulge &&
                !puntos.back().bulge && !puntos[puntos.size() - 2].bulge)
                puntos.pop_back(), puntos.pop_back(); // there and back
            puntos.push_back(nuevo);
        }
        linea.vertices.push_back({linea.vertices.front().at});
        return linea;
    }

    const Document &documento;
    const double holgura;
};

} // namespace

std::optional<Polyline> ContornoRecinto(const Document &documento, Id linea, double holgura) {
    const EntityPtr elegida = documento.find(linea);
    const auto cara = elegida ? CaraDe(elegida->shape) : std::nullopt;
    if (!cara) return {};
    const EntityPtr pareja = EsCaraMuro(*elegida) ? EntidadEnlazada(documento, *elegida) : nullptr;
    const auto otra = pareja ? CaraDe(pareja->shape) : std::nullopt;
    std::optional<Polyline> menor;
    for (const bool alReves : {false, true}) {
        const Tramo primero{linea, *cara, alReves};
        if (otra) { // the room lies on the side away from the other face
            const Point medio = midpoint(otra->start, otra->end) - primero.desde();
            const double lado = cara->radio ? (cara->radio - otra->radio) * (alReves ? -1 : 1)
                                            : cross(primero.rumbo(primero.desde()), medio);
            if (lado > 0) continue;
        }
        auto contorno = Recorrido(documento, holgura).desde(primero);
        if (contorno && (!menor || curves::area(*contorno) < curves::area(*menor))) menor = std::move(contorno);
    }
    return menor;
}
