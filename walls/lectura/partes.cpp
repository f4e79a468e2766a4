#include "lectura/partes.h"

#include "cara.h"
#include "caras_muro.h"
#include "geometry/curves.h"

#include <unordered_set>

using namespace engine;

namespace {

Polyline contorno(const Cara &una, const Cara &otra) {
    const auto comba = [](const Cara &cara) { return cara.radio ? std::tan(Largo(cara) / cara.radio / 4) : 0; };
    return {{{una.start, comba(una)}, {una.end}, {otra.end, -comba(otra)}, {otra.start}}, true};
}

} // namespace

PartesMuros PartesDe(const Document &documento, std::span<const Id> ids) {
    PartesMuros todo;
    std::unordered_set<Id> vistas;
    for (const Id id : ids) {
        const EntityPtr una = documento.find(id);
        if (!una || (!EsCaraMuro(*una) && !EsMocheta(*una)) || !vistas.insert(id).second) continue;
        const EntityPtr otra = EntidadEnlazada(documento, *una);
        const auto a = CaraDe(una->shape), b = otra ? CaraDe(otra->shape) : std::nullopt;
        if (!a || !b) {
            todo.sinPareja.push_back(id);
            continue;
        }
        vistas.insert(otra->id);
        ParteMuro parte{.caras = {id, otra->id}, .contorno = contorno(*a, *b), .hueco = EsMocheta(*una)};
        parte.curva = a->radio > 0;
        parte.grueso = parte.hueco ? Largo(*a) : GruesoDe({{*a, *b}});
        const double rumbo = angle(a->start, a->end) * 180 / pi + (parte.hueco ? 90 : 0);
        parte.orientacion = std::fmod(std::round(rumbo * 1e5) / 1e5, 180);
        todo.partes.push_back(std::move(parte));
    }
    return todo;
}
