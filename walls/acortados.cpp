#include "acortados.h"

#include "caras_muro.h"
#include "geometria_plana.h"
#include "muros.h"

using namespace engine;

using Cambios = std::vector<StepObserver::Touched>;

bool AcabaEnSuUnion(const Document &documento, const Line &antes, const Line &ahora, const Muro &muro) {
    const bool fijo = MismoPunto(antes.end, ahora.end);
    const Point rumbo = ExtremoDe(antes, !fijo) - ExtremoDe(antes, fijo), fin = ExtremoDe(ahora, !fijo);
    if (muro.cerrado[0] || muro.cerrado[1] || fijo == MismoPunto(antes.start, ahora.start) ||
        dot(fin - ExtremoDe(ahora, fijo), rumbo) > cerca * length(rumbo))
        return false;
    for (const Point p : FinalDe(muro, fijo))
        for (const Id id : documento.at(p, cerca, CarasLibres)) {
            const auto otro = std::ranges::count(muro.ids, id) ? std::nullopt : MuroDe(documento, id);
            if (otro && !otro->caras[0].radio && SeCruzan(Direccion(*otro), Unidad(rumbo)) &&
                distance(fin, Pie(otro->caras[0], fin)) + distance(fin, Pie(otro->caras[1], fin)) <
                    GruesoDe(*otro) + cerca)
                return true;
        }
    return false;
}

bool TapaLoQueSigue(const Document &documento, const std::vector<EntityPtr> &caras, const Filter &lineas) {
    return std::ranges::any_of(caras, [&](const EntityPtr &antes) {
        const Line *suya = antes->as<Line>(), *nueva = documento[antes->id].as<Line>();
        const Point rumbo = suya->end - suya->start, ahora = nueva->end - nueva->start;
        const double largos = length(rumbo) * length(ahora);
        if (dot(rumbo, ahora) > -0.999 * largos || length(ahora) < cerca || length(rumbo) < cerca) return false;
        const bool desde = MismoPunto(suya->start, nueva->start);
        const Point fija = ExtremoDe(*suya, !desde), movil = ExtremoDe(*nueva, desde);
        const auto esMocheta = [&](Id id) { return EsMocheta(documento[id]); };
        if (!MismoPunto(fija, ExtremoDe(*nueva, !desde))) return false;
        return std::ranges::any_of(documento.at(movil, cerca, lineas), esMocheta) ||
               std::ranges::any_of(documento.at(fija, cerca, lineas), [&](Id id) {
                   const Line &otra = *documento[id].as<Line>();
                   return id != antes->id &&
                          (esMocheta(id) || std::abs(cross(otra.end - otra.start, rumbo)) <
                                                0.001 * length(otra.end - otra.start) * length(rumbo));
               });
    });
}

Cambios QuitaAcortados(Document &documento, const Cambios &cambios) {
    if (cambios.size() > 1000) return cambios; // whole plans go as they are
    std::vector<std::array<EntityPtr, 2>> acortados;
    for (const auto &[antes, ahora, espacio] : cambios) {
        if (!antes || !ahora || espacio != documento.space() || !EsCaraMuro(*ahora) || !antes->as<Line>()) continue;
        const auto muro = documento.find(ahora->id) ? MuroDe(documento, ahora->id) : std::nullopt;
        const auto otra = muro ? std::ranges::find_if(cambios,
                                                      [&](const auto &cambio) {
                                                          return cambio.before && cambio.after &&
                                                                 cambio.after->id != ahora->id &&
                                                                 std::ranges::count(muro->ids, cambio.after->id);
                                                      })
                               : cambios.end();
        if (otra != cambios.end() && ahora->as<Line>() &&
            AcabaEnSuUnion(documento, *antes->as<Line>(), *ahora->as<Line>(), *muro) &&
            std::ranges::none_of(acortados, [&](const auto &caras) { return caras[1]->id == antes->id; }))
            acortados.push_back({antes, otra->before});
    }
    if (acortados.empty()) return cambios;
    Undo paso(documento);
    for (const auto &caras : acortados) {
        for (const EntityPtr &cara : caras) // it goes from where it was
            documento.put(*cara);
        RehaceExtremosMuro(documento, caras[0]->id);
    }
    paso.commit();
    return StepObserver::soFar(documento);
}
