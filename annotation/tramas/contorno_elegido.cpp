#include "tramas/contorno_elegido.h"

#include "ajustes.h"
#include "avisos.h"
#include "cara.h"
#include "caras_muro.h"
#include "figuras.h"
#include "geometry/curves.h"
#include "lectura/recinto.h"
#include "poligono.h"
#include "segnales.h"
#include "seleccion.h"
#include "textos_muros.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

bool esMuro(const Entity &entidad, bool mochetas) {
    return EsCaraMuro(entidad) || (mochetas && EsMocheta(entidad));
}

bool rodea(const Contorno &contorno, Point punto) {
    const Loop &borde = contorno.lazos.front();
    return curves::inside(Polyline{.vertices = borde.vertices, .closed = true, .smooth = borde.smooth}, punto);
}

// Walls that almost meet close too, as far as the user can see. Where short pieces are drawn, that goes astray: of both
// ways the one that encloses less is the room.
std::optional<Polyline> recinto(const Document &documento, Id lado, double holgura) {
    holgura = std::min(holgura, 0.02 / ajustes.metrosPorUnidad()); // seen from afar, walls are thinner than a pixel
    std::optional<Polyline> menor;
    for (const double esta : {0.0, holgura}) {
        auto contorno = ContornoRecinto(documento, lado, esta);
        if (!contorno || curves::area(*contorno) < holgura * curves::length(*contorno)) continue;
        if (!menor || curves::area(*contorno) < curves::area(*menor)) menor = std::move(contorno);
    }
    return menor;
}

// A wall has its room on the side away from its other face.
bool mira(const Document &documento, const Entity &cara, Point punto) {
    const EntityPtr otra = EsCaraMuro(cara) ? EntidadEnlazada(documento, cara) : nullptr;
    return !otra || curves::nearest(cara.shape, punto)->distance < curves::nearest(otra->shape, punto)->distance;
}

// What stands to the four sides of the point, the nearest first.
std::vector<Id> alrededor(const Document &documento, Point punto, const Filter &filtro, double alcance) {
    std::vector<std::pair<double, Id>> lados;
    for (const Point lado : {Point{-1, 0}, Point{1, 0}, Point{0, -1}, Point{0, 1}}) {
        const Point fin = punto + lado * alcance;
        for (const Id id : documento.in(Box(punto, fin), Reach::Crossing, filtro)) {
            if (!mira(documento, documento[id], punto)) continue;
            for (const Point cruce : curves::intersections(documento[id].shape, Line{punto, fin}))
                lados.emplace_back(distance(punto, cruce), id);
        }
    }
    std::ranges::sort(lados);
    std::vector<Id> ids;
    for (const auto &[lejos, id] : lados)
        if (!std::ranges::count(ids, id)) ids.push_back(id);
    return ids;
}

} // namespace

Loop Lazo(const Polyline &contorno) {
    return {.vertices = contorno.vertices, .smooth = contorno.smooth};
}

std::optional<Contorno> ContornoElegido(const Document &documento, Id lado, double holgura) {
    const EntityPtr entidad = documento.find(lado);
    if (!entidad) return {};
    if (const auto *trama = entidad->as<Hatch>()) return Contorno{trama->loops, lado};
    std::optional<Polyline> contorno;
    if (const auto *polilinea = entidad->as<Polyline>())
        contorno = *polilinea;
    else if (entidad->as<Line>() || entidad->as<Arc>())
        contorno = recinto(documento, lado, holgura);
    if (!contorno) contorno = ContornoDeFigura(entidad->shape);
    if (!contorno) return {};
    contorno->closed = true;
    if (!(std::abs(curves::area(*contorno)) > 0)) return {};
    return Contorno{{Lazo(*contorno)}};
}

// Walls before lines and closed figures: furniture is no room.
std::optional<Contorno> ContornoAlrededor(const Document &documento, Point punto, double holgura, double alcance) {
    const Filter muros{.tags = {etiqueta::Muro, etiqueta::MuroCurvo}},
        curvas{.kinds = {Kind::Line, Kind::Arc, Kind::Polyline, Kind::Rectangle, Kind::Circle, Kind::Ellipse}};
    constexpr std::size_t intentos = 40; // columns and short walls may stand nearer
    for (const Filter &filtro : {muros, curvas})
        for (const double parte : {1. / 64, 1. / 8, 1.}) { // most rooms are small
            std::vector<Id> ids = alrededor(documento, punto, filtro, alcance * parte);
            ids.resize(std::min(ids.size(), intentos));
            for (const Id id : ids)
                if (auto hallado = ContornoElegido(documento, id, holgura); hallado && rodea(*hallado, punto))
                    return hallado;
        }
    return {};
}

std::optional<Contorno> PideRecinto(TForm1 &dibujo, const MuestraContorno &muestra, bool paredes) {
    const Document &documento = dibujo.documento();
    DrawingView &vista = *dibujo.MotorDibujo;
    const auto contorno = [&](Point punto) -> std::optional<Contorno> {
        std::optional<Contorno> trama;
        for (const Id id : vista.at(punto)) { // a wall may lie below furniture
            auto hallado = ContornoElegido(documento, id, vista.pixelSize());
            if (hallado && (!hallado->trama || !paredes)) return hallado;
            if (hallado && !trama) trama = std::move(hallado);
        }
        auto hallado = ContornoAlrededor(documento, punto, vista.pixelSize(), vista.pixelSize() * vista.width());
        return hallado ? hallado : trama;
    };
    const auto antes = [&](Point punto) {
        auto hallado = contorno(punto);
        return hallado ? muestra(std::move(*hallado)) : std::vector<Entity>();
    };
    const auto elegido = vista.askPoint(
        {.prompt = textos::IndiqueLineaPerimetro, .band = Band::None, .preview = antes, .snaps = 0, .straight = false});
    if (!elegido) return {};
    auto hallado = contorno(*elegido);
    return hallado ? hallado : Contorno{};
}

std::optional<PartesMuros> SeleccionaPartesMuro(TForm1 &dibujo, bool mochetas) {
    Document &documento = dibujo.documento();
    DrawingView &vista = *dibujo.MotorDibujo;
    Filter muros = SelectionPrompt::unlocked();
    muros.tags = {etiqueta::Muro, etiqueta::MuroCurvo};
    if (mochetas) muros.tags.insert(muros.tags.end(), {etiqueta::Mocheta, etiqueta::MochetaCurva});
    std::vector<Id> elegidos = vista.grips(); // selected before
    vista.setGrips({});
    std::erase_if(elegidos, [&](Id id) { return !esMuro(documento[id], mochetas); });
    if (elegidos.empty())
        elegidos = vista
                       .askSelection({.prompt = textos::SeleccioneEntidades,
                                      .filter = muros,
                                      .linked = [&](Id id) { return Acompanantes(documento, id); }})
                       .value_or(elegidos);
    if (elegidos.empty()) return {};

    PartesMuros partes = PartesDe(documento, elegidos);
    std::vector<Id> sinGrueso = partes.sinPareja;
    for (const ParteMuro &parte : partes.partes)
        if (parte.grueso < cerca) sinGrueso.insert(sinGrueso.end(), parte.caras.begin(), parte.caras.end());
    if (sinGrueso.empty()) return partes;
    std::vector<Point> puntas;
    for (const Id id : sinGrueso)
        puntas.insert(puntas.end(), {curves::start(documento[id].shape), curves::end(documento[id].shape)});
    ColocaSegnales(documento, puntas);
    Avisa(partes.sinPareja.empty() ? textos::Grueso0 : textos::LineaConProblemas);
    return partes.sinPareja.empty() ? partes : PartesMuros();
}

std::vector<Entity> Borde(Contorno contorno) {
    std::vector<Entity> lineas;
    for (Loop &lazo : contorno.lazos)
        lineas.push_back(
            {.weight = 1,
             .shape = Polyline{.vertices = std::move(lazo.vertices), .closed = true, .smooth = lazo.smooth}});
    return lineas;
}

std::vector<Entity> Rayado(Contorno contorno, Color color) {
    return {{.shape = Hatch{std::move(contorno.lazos), Fill{.kind = Fill::Slash, .color = color}}}};
}

std::optional<Contorno> PidePuntos(TForm1 &dibujo) {
    const auto poligono = PidePoligonoSegnales(dibujo);
    return poligono ? std::optional(Contorno{{Lazo(*poligono)}}) : std::nullopt;
}
