#include "quitados.h"

#include "caras_muro.h"
#include "en_su_lugar.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "hueco_muro.h"
#include "muros.h"
#include "sitios_en_muros.h"

using namespace engine;

static Point medio(const EntityPtr &linea) {
    return curves::middle(linea->shape);
}

// What fills a piece of wall, of each hatch; it is still there while the step ends.
static std::vector<EntityPtr> tramasDe(const Document &documento, const EntityPtr &una, const EntityPtr &otra) {
    const Point aqui = midpoint(medio(una), medio(otra));
    Box tramo = documento.box(*una);
    tramo.add(documento.box(*otra));
    tramo = tramo.grown(distance(medio(una), medio(otra)));
    std::vector<EntityPtr> tramas;
    for (const Id id : documento.at(aqui, 0, {.kinds = {Kind::Hatch}})) {
        Entity trama = documento[id];
        std::erase_if(trama.as<Hatch>()->loops, [&](const Loop &lazo) {
            const Polyline borde{lazo.vertices, true, lazo.smooth};
            return lazo.cutOut || !tramo.contains(curves::box(borde)) || !curves::inside(borde, aqui);
        });
        if (!trama.as<Hatch>()->loops.empty()) tramas.push_back(EntityPtr(std::move(trama)));
    }
    return tramas;
}

// Of a piece of a wall, or of its gap, from jamb to jamb.
static std::array<Cara, 2> carasDe(const std::array<EntityPtr, 2> &quitado) {
    const Line &una = *quitado[0]->as<Line>(), &otra = *quitado[1]->as<Line>();
    return EsMocheta(*quitado[0]) ? EntreMochetas(una, otra).caras : std::array<Cara, 2>{una, otra};
}

static Line entera(const Document &documento, const Line &cara) {
    for (const Point fin : {cara.start, cara.end})
        for (const Id id : documento.at(fin, cerca, CarasTodas))
            if (EnLinea(*CaraDe(documento[id].shape), cara)) return CaraEntera(documento, id);
    return cara;
}

void Quitados::anota(const Document &documento, const Cambios &cambios) {
    std::vector<EntityPtr> inserciones, mochetas, caras;
    for (const auto &[antes, ahora, espacio] : cambios) {
        if (!antes || ahora) continue;
        std::erase_if(aberturas, [&](const Abertura &vieja) { // what went last counts
            return vieja.ahora == antes->id || vieja.insercion->id == antes->id;
        });
        std::erase_if(muros, [&](const Tramo &viejo) {
            return viejo.ahora == antes->id || std::ranges::count(viejo.lineas, antes->id, &Entity::id);
        });
        if (antes->as<Insert>())
            inserciones.push_back(antes);
        else if (antes->as<Line>() && EsMocheta(*antes))
            mochetas.push_back(antes);
        else if (antes->as<Line>() && EsCaraMuro(*antes))
            caras.push_back(antes);
    }
    if (inserciones.size() > 200 || caras.size() > 400) return; // whole plans go as they are
    const auto pareja = [](const std::vector<EntityPtr> &todas, const EntityPtr &una, const QString &enlace) {
        const Property *otra = una->properties().find(enlace);
        const auto hallada = otra ? std::ranges::find(todas, otra->handle(), &Entity::id) : todas.end();
        return hallada == todas.end() ? nullptr : *hallada;
    };
    for (const EntityPtr &insercion : inserciones)
        for (const EntityPtr &una : mochetas) {
            if (curves::nearest(una->shape, insercion->as<Insert>()->position)->distance > cerca) continue;
            if (const EntityPtr otra = pareja(mochetas, una, etiqueta::Mocheta))
                aberturas.push_back({insercion, {una, otra}});
        }
    // Where walls move aside, what is missing of others was not erased.
    if (caras.empty() || std::ranges::any_of(cambios, VaAparte)) return;
    const Document previo = beforeStep(documento, cambios);
    for (const auto &[lineas, enlace] : {std::pair(&caras, etiqueta::Muro), {&mochetas, etiqueta::Mocheta}})
        for (const EntityPtr &una : *lineas)
            if (const EntityPtr otra = pareja(*lineas, una, enlace);
                otra && una->id < otra->id && !MuroEnPunto(documento, midpoint(medio(una), medio(otra))))
                muros.push_back({{una, otra}, entera(previo, carasDe({una, otra})[0]), tramasDe(documento, una, otra)});
}

Quitados::Cambios Quitados::con(const Document &documento, Cambios cambios) {
    anota(documento, cambios);
    if (!aberturas.empty()) ponAberturas(documento, cambios);
    if (!muros.empty()) ponMuros(documento, cambios);
    return cambios;
}

void Quitados::ponAberturas(const Document &documento, Cambios &cambios) {
    for (const auto &[antes, nueva, espacio] : Cambios(cambios)) {
        const EntityPtr una = !antes && nueva->as<Insert>() ? MochetaDe(documento, *nueva->as<Insert>()) : nullptr;
        const EntityPtr otra = una ? EntidadEnlazada(documento, *una) : nullptr;
        if (!otra) continue;
        const Point desde = medio(una), rumbo = Unidad(medio(otra) - desde);
        const double ancho = distance(desde, medio(otra));
        for (Abertura &quitada : aberturas) {
            if (documento.find(quitada.ahora)) continue;
            std::array<double, 2> donde{}; // along the new one
            bool enLinea = true;
            for (const int i : {0, 1}) {
                const Point va = medio(quitada.mochetas[i]) - desde;
                enLinea = enLinea && std::abs(cross(rumbo, va)) <= cerca;
                donde[i] = dot(rumbo, va);
            }
            const auto [primera, ultima] = std::ranges::minmax(donde);
            const double comun = std::min(ultima, ancho) - std::max(primera, 0.0);
            if (!enLinea || comun < std::min(ultima - primera, ancho) / 2) continue; // it is another one
            Entity vieja = *quitada.insercion;                                       // as if it began on the same side
            vieja.as<Insert>()->position = medio(quitada.mochetas[std::abs(donde[0]) < std::abs(donde[1]) ? 0 : 1]);
            cambios.push_back({EntityPtr(std::move(vieja)), nueva, espacio});
            for (const EntityPtr &mocheta : quitada.mochetas)
                cambios.push_back({mocheta, nullptr, espacio});
            quitada.ahora = nueva->id;
        }
    }
}

// Whether both run along a wall as thick as that, on either side.
static bool esElMismo(const Line &una, const Line &otra, const std::array<Cara, 2> &caras) {
    return distance(curves::middle(una), curves::middle(otra)) <
           2 * distance(caras[0].start, Pie(caras[1], caras[0].start));
}

void Quitados::ponMuros(const Document &documento, Cambios &cambios) {
    for (const auto &[antes, nueva, espacio] : Cambios(cambios)) {
        const auto muro = !antes && nueva && EsCaraMuro(*nueva) ? MuroDe(documento, nueva->id) : std::nullopt;
        if (!muro) continue;
        std::optional<Line> alguno; // one of several that stood beside it
        for (const auto &enVez : {EnSuLugar, JuntoASuLugar})
            for (Tramo &quitado : muros) {
                const auto &[una, otra] = quitado.lineas;
                if (documento.find(quitado.ahora) || documento.find(una->id) || documento.find(otra->id)) continue;
                const auto caras = carasDe(quitado.lineas);
                if (alguno && enVez == JuntoASuLugar && !esElMismo(*alguno, quitado.entera, caras)) continue;
                if (!enVez(*muro, enVez == JuntoASuLugar ? quitado.entera : Line(caras[0]), caras[1])) continue;
                cambios.push_back({una, nullptr, espacio});
                cambios.push_back({otra, nullptr, espacio});
                for (const EntityPtr &trama : quitado.tramas)
                    cambios.push_back({trama, nullptr, espacio});
                quitado.ahora = nueva->id;
                alguno = quitado.entera;
            }
    }
}
