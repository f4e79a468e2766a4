// ACOCONTINUA: a chain of linear dimensions on one line, each from the end of the one before. It begins at a point, or
// goes on from a dimension that the user picks.
#include "cotas/cota_continua.h"

#include "cara.h"
#include "cotas/cota_lineal.h"
#include "deshacer.h"
#include "document/dimension_parts.h"
#include "document/paper.h"
#include "geometria_plana.h"
#include "hasta_marca.h"
#include "ordenes.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "unidades.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

struct Eslabon {
    Id cota;
    Point hasta;
};

// From the end of a clicked dimension that is nearer. Properties may name other points to go on from.
std::optional<Eslabon> desdeCota(const DrawingView &vista) {
    const Point punto = vista.rawPoint();
    const std::vector<Id> halladas = vista.at(punto, {.kinds = {Kind::Dimension}});
    if (vista.typed() || halladas.empty()) return {};
    const auto fuera = [&](Id id) { // of one that lies farther out, the line from what it measures may pass there
        const Dimension &cota = *vista.document()[id].as<Dimension>();
        return distance(punto, onItsLine(cota, punto));
    };
    const Entity &entidad = vista.document()[*std::ranges::min_element(halladas, {}, fuera)];
    const auto &cota = *entidad.as<Dimension>();
    if (cota.kind != Dimension::Linear && cota.kind != Dimension::Aligned) return {};
    const auto lejos = [&](Point medido) { return distance(punto, onItsLine(cota, medido)); };
    const bool primero = lejos(cota.first) < lejos(cota.second);
    const Property *propio = entidad.properties().find(primero ? u"PUNTO1" : u"PUNTO2");
    const Point *punto1 = propio ? std::get_if<Point>(&propio->value) : nullptr;
    return Eslabon{entidad.id, punto1 ? *punto1 : primero ? cota.first : cota.second};
}

// From where the total runs that the dimension shows, seen from the end at which the chain goes on. Of a typed one so
// far back as it says.
Point origen(const Document &documento, const Entity &antes, Point desde, Point hacia) {
    const auto &cota = *antes.as<Dimension>();
    if (const Leido escrito = cota.own->text.isEmpty() ? Leido() : LeeNumero(cota.own->text))
        return polar(desde, angle(hacia, desde), *escrito / styleOf(documento, cota).scaleFactor);
    const Property *propio = antes.properties().find(runsFrom);
    if (const Point *punto = propio ? std::get_if<Point>(&propio->value) : nullptr) return *punto;
    return distance(desde, cota.first) < distance(desde, cota.second) ? cota.second : cota.first;
}

// The next one of the chain. With running totals it counts from where the first one begins.
Entity siguiente(const Document &documento, const Entity &anterior, Point desde, Point hasta) {
    const auto &antes = *anterior.as<Dimension>();
    Dimension cota{.first = desde,
                   .second = hasta,
                   .line = antes.line,
                   .rotation = antes.kind == Dimension::Linear ? antes.rotation : angle(antes.first, antes.second)};
    cota.kind = Dimension::Linear;
    setStyle(documento, cota, documento.current().dimensionStyle);
    Entity nueva{.shape = cota};
    if (CintaCorrida) {
        const Point eje = polar({}, cota.rotation, 1), hacia = desde + eje * dot(hasta - desde, eje);
        const Point inicio = origen(documento, anterior, desde, hacia);
        nueva.editProperties([&](Properties &p) { p.add(runsFrom, inicio, Property::MovingPosition); });
    }
    return nueva;
}

Id anade(Document &documento, const Entity &cota) {
    Undo paso(documento, "Cota continua");
    const Id id = documento.add(cota.shape);
    documento.change(id, [&](Entity &entidad) { entidad.extras = cota.extras; });
    paso.commit();
    return id;
}

} // namespace

void AcotaContinua(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    const PreguntaTrasDeshacer trasDeshacer(dibujo);
    std::vector<Eslabon> cadena; // the first one without a dimension when the chain begins at a point
    while (dibujo.sigue()) {
        while (!cadena.empty() && cadena.back().cota && !documento.find(cadena.back().cota))
            cadena.pop_back();
        if (cadena.empty()) {
            const auto punto = vista.askPoint({.prompt = textos::DelPunto + textos::OCotaParaContinuar});
            if (punto) cadena.push_back(desdeCota(vista).value_or(Eslabon{{}, *punto}));
            continue;
        }
        const Point desde = cadena.back().hasta;
        const EntityPtr anterior = documento.find(cadena.back().cota);
        const auto cotaHasta = [&](Point aqui) { return siguiente(documento, *anterior, desde, aqui); };
        // Square to the clicked one, which stands at the same corner, another chain begins.
        const auto sigueLinea = [&](Point aqui) {
            return anterior && (cadena.size() > 1 || measurement(*cotaHasta(aqui).as<Dimension>()) > cerca);
        };
        PointPrompt como = HastaMarca({.prompt = textos::AlPunto, .from = desde});
        if (anterior)
            como.preview = [&](Point aqui) {
                return sigueLinea(aqui) ? std::vector{cotaHasta(aqui)} : std::vector<Entity>();
            };
        const auto hasta = vista.askPoint(como);
        if (!hasta || *hasta == desde) continue;
        const Id cota =
            sigueLinea(*hasta) ? anade(documento, cotaHasta(*hasta)) : ColocaCotaLineal(dibujo, desde, *hasta);
        if (cota) cadena.push_back({cota, *hasta});
    }
}

void SigueCintaCorrida(Document &documento, const std::vector<StepObserver::Touched> &cambios) {
    const auto cambiada = [&](Id id) {
        return std::ranges::any_of(cambios, [&](const auto &c) { return c.after && c.after->id == id; });
    };
    const Filter corridas{.kinds = {Kind::Dimension}, .tags = {runsFrom}, .locked = false};
    for (const auto &[antes, ahora, espacio] : cambios) {
        const Dimension *vieja = antes && ahora ? antes->as<Dimension>() : nullptr,
                        *nueva = vieja && espacio == documento.space() ? ahora->as<Dimension>() : nullptr;
        if (!nueva || vieja->kind != Dimension::Linear ||
            (vieja->first == nueva->first) == (vieja->second == nueva->second))
            continue;
        const bool primero = vieja->second == nueva->second;
        const Point desde = primero ? vieja->first : vieja->second, hasta = primero ? nueva->first : nueva->second;
        for (const Id id : documento.concerning(Box(desde, desde).grown(cerca), corridas)) {
            const Dimension &otra = *documento[id].as<Dimension>();
            const Point *inicio = std::get_if<Point>(&documento[id].properties().find(runsFrom)->value);
            const bool enLinea = std::abs(cross(polar({}, vieja->rotation, 1), otra.line - vieja->line)) < cerca;
            if (!inicio || !MismoPunto(*inicio, desde) || !enLinea || cambiada(id)) continue;
            documento.change(id, [&](Entity &entidad) {
                entidad.editProperties([&](Properties &p) { p.set({runsFrom, Property::MovingPosition, hasta}); });
            });
        }
    }
}

// Those on one line that follow each other; their ends go to `puntos`.
static std::vector<Id> cadenaDe(const Document &documento, Id una, SpaceId espacio, std::vector<Point> &puntos) {
    static const Filter sueltas{.kinds = {Kind::Dimension}, .locked = false};
    const Dimension &primera = *documento[una].as<Dimension>();
    const Point recto = polar({}, primera.rotation, 1);
    const auto enLinea = [&](const Dimension &otra) {
        return otra.kind == Dimension::Linear && std::abs(cross(recto, polar({}, otra.rotation, 1))) < 1e-6 &&
               std::abs(cross(recto, otra.line - primera.line)) < cerca;
    };
    std::vector<Id> cadena{una};
    for (std::size_t i = 0; i < cadena.size(); ++i) {
        const Dimension &esta = *documento[cadena[i]].as<Dimension>();
        for (const Point punto : {esta.first, esta.second}) {
            if (std::ranges::any_of(puntos, [&](Point p) { return MismoPunto(p, punto); })) continue;
            puntos.push_back(punto);
            for (const Id id : documento.concerning(Box(punto, punto).grown(cerca), sueltas, espacio))
                if (enLinea(*documento[id].as<Dimension>()) && !documento[id].properties().has(runsFrom) &&
                    !std::ranges::count(cadena, id))
                    cadena.push_back(id);
        }
    }
    return cadena;
}

void OrdenaCadenas(Document &documento, const std::vector<StepObserver::Touched> &cambios) {
    for (const auto &[antes, ahora, espacio] : cambios) {
        const Dimension *vieja = antes && ahora ? antes->as<Dimension>() : nullptr;
        if (!vieja || vieja->kind != Dimension::Linear) continue;
        const Point recto = polar({}, vieja->rotation, 1);
        const Point eje = recto * (dot(vieja->second - vieja->first, recto) < 0 ? -1 : 1);
        const Dimension &nueva = *documento[ahora->id].as<Dimension>();
        if (dot(nueva.second - nueva.first, eje) > -cerca) continue; // its ends have not passed each other
        std::vector<Point> puntos;
        std::vector<Id> cadena = cadenaDe(documento, ahora->id, espacio, puntos);
        if (puntos.size() != cadena.size() + 1) continue; // it has branches
        std::ranges::sort(puntos, {}, [&](Point p) { return dot(p, eje); });
        std::ranges::sort(cadena, {}, [&](Id id) {
            const Dimension &una = *documento[id].as<Dimension>();
            return dot(una.first + una.second, eje);
        });
        for (std::size_t i = 0; i < cadena.size(); ++i)
            documento.change(cadena[i], [&](Entity &entidad) {
                Dimension &una = *entidad.as<Dimension>();
                una.first = puntos[i];
                una.second = puntos[i + 1];
            });
    }
}

void VuelveASuCadena(Document &documento, const Document &antes, Id cota) {
    const Dimension &era = *antes[cota].as<Dimension>(), &es = *documento[cota].as<Dimension>();
    if (era.kind != Dimension::Linear || es.first != era.first || es.second != era.second) return;
    const auto queda = [&](Id id) {
        const EntityPtr otra = documento.find(id);
        return otra && std::abs(cross(polar({}, era.rotation, 1), otra->as<Dimension>()->line - era.line)) < cerca;
    };
    std::vector<Point> puntos;
    if (!queda(cota) && std::ranges::any_of(cadenaDe(antes, cota, antes.space(), puntos), queda))
        documento.change(cota, [&](Entity &entidad) { entidad.as<Dimension>()->line = era.line; });
}
