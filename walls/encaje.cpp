#include "encaje.h"

#include "ajustes.h"
#include "cara.h"
#include "caras_muro.h"
#include "document/editing.h"
#include "geometria_plana.h"

#include <unordered_set>

using namespace engine;

namespace {

struct Pareja {
    Line llegada, esta; // in line, or nearly
    Point rumbo() const { return Unidad(esta.end - esta.start); }
    double aparte(Point p) const { return cross(rumbo(), p - esta.start); }
    double error(const Transform &paso = {}) const {
        return std::max(std::abs(aparte(paso(llegada.start))), std::abs(aparte(paso(llegada.end))));
    }
};

std::vector<Pareja> parejas(const Document &documento, const std::vector<Id> &copias) {
    const double casi = 0.001 / ajustes.metrosPorUnidad();
    const auto cara = [&](Id id) {
        const Line *linea = EsCaraMuro(documento[id]) ? documento[id].as<Line>() : nullptr;
        return linea && distance(linea->start, linea->end) > 100 * casi ? linea : nullptr;
    };
    const std::unordered_set<Id> suyas(copias.begin(), copias.end());
    std::vector<Pareja> halladas;
    for (const Id id : copias)
        if (const Line *una = cara(id))
            for (const Id otra : documento.in(documento.box(documento[id]).grown(casi), Reach::Crossing, CarasLibres))
                if (const Line *quieta = suyas.contains(otra) ? nullptr : cara(otra))
                    if (const Pareja pareja{*una, *quieta}; pareja.error() < casi) halladas.push_back(pareja);
    return halladas;
}

// Turned and moved so that all of them lie in line.
std::optional<Transform> encaje(const std::vector<Pareja> &todas) {
    const auto largo = [](const Pareja &p) { return distance(p.llegada.start, p.llegada.end); };
    const auto primera = std::ranges::max_element(todas, {}, largo);
    if (primera == todas.end() || std::ranges::all_of(todas, [](const Pareja &p) { return p.error() < cerca / 1000; }))
        return {};
    const Point eje = primera->rumbo(), normal{-eje.y, eje.x}, desde = primera->llegada.start;
    const double giro =
        std::remainder(angle(primera->esta.start, primera->esta.end) - angle(desde, primera->llegada.end), pi);
    const Transform girada = Transform::rotate(desde, giro);
    Point hasta = normal * -primera->aparte(desde);
    const auto cruzada =
        std::ranges::find_if(todas, [&](const Pareja &p) { return std::abs(cross(eje, p.rumbo())) > 0.5; });
    if (cruzada != todas.end()) { // along the first one as far as this one asks
        const double falta = -cruzada->aparte(girada(cruzada->llegada.start) + hasta);
        hasta = hasta + eje * (falta / cross(cruzada->rumbo(), eje));
    }
    const Transform paso = Transform::move(hasta) * girada;
    const bool todo = std::ranges::all_of(todas, [&](const Pareja &p) { return p.error(paso) < cerca; });
    return todo ? std::optional(paso) : std::nullopt;
}

} // namespace

std::vector<Id> Encajadas(Document &documento, const std::function<std::vector<Id>()> &copia) {
    Undo paso(documento);
    const std::vector<Id> copias = copia();
    if (copias.empty()) return copias;
    if (copias.size() < 5000)
        if (const auto movida = encaje(parejas(documento, copias))) editing::transform(documento, copias, *movida);
    paso.commit();
    return copias;
}
