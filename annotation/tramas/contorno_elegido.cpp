/*
 * Turns a click, a selection of walls or a series of corners into loops. For a click, PideRecinto
 * runs one search both for the preview and for the answer: first the entities under the cursor
 * through contornoElegido, then whatever closes around the point, walls before other lines.
 * Outlines travel as Polyline and become loops in Lazo. SeleccionaPartesMuro goes another way,
 * from faces to wall parts, and refuses the lot when a face has no partner.
 */
#include "tramas/contorno_elegido.h"

#include "avisos.h"
#include "cara.h"
#include "caras_muro.h"
#include "figuras.h"
#include "geometry/curves.h"
#include "lectura/recinto.h"
#include "poligono.h"
#include "segnales.h"
#include "seleccion.h"
#include "textos_anotacion.h"
#include "textos_muros.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <ranges>
#include <unordered_set>

using namespace engine;

namespace {

// An outline that the measurement has left is no room.
std::optional<Polyline> contornoDeFigura(const Entity &entidad) {
    if (entidad.properties().has(etiqueta::Recinto)) return {};
    const auto *polilinea = entidad.as<Polyline>();
    if (polilinea && polilinea->smooth && !polilinea->closed) { // an open curve closes with a corner
        // The second argument of sample grows with the curve, so that large and small ones are
        // treated alike: a length of 2000 gets 0.02, one of 20 gets 0.0002.
        Polyline anillo = curves::ring(curves::sample(*polilinea, 1e-5 * curves::length(*polilinea)));
        anillo.smooth = curves::isClosed(*polilinea); // one that ends where it began is still one line
        return anillo;
    }
    // A copy, so that closing it leaves the entity as it is. An open polyline gets the side from
    // its last corner to its first; a shape for which ContornoDeFigura gives nothing stays without
    // an outline.
    auto contorno = polilinea ? *polilinea : ContornoDeFigura(entidad.shape);
    if (contorno) contorno->closed = true;
    return contorno;
}

// A line that was clicked may have a room on either side: the one with the click counts first. A figure that meets
// nothing closes by itself.
std::optional<Polyline> contornoElegido(const Document &documento, const Entity &entidad, Point punto, double holgura) {
    const auto cercano = curves::nearest(entidad.shape, punto);
    if (!cercano) return {};
    // lado stands square to the line at the nearest place and is very short, so that the point
    // handed to junto lies just beside the line.
    const Point aqui = cercano->point,
                lado = polar({}, curves::tangentAt(entidad.shape, cercano->along) + pi / 2, 10 * cerca);
    // A negative product puts the click opposite to lado, and the search starts there. A click
    // exactly on the line gives 0 and starts with the side of lado.
    const double suyo = dot(lado, punto - aqui) < 0 ? -1 : 1;
    Recintos recintos(documento, holgura);
    for (const double sentido : {suyo, -suyo})
        if (auto contorno = recintos.junto(entidad.id, aqui, aqui + lado * sentido)) return contorno;
    return EsCaraMuro(entidad) ? std::nullopt : contornoDeFigura(entidad);
}

} // namespace

// Whether the polyline was closed is not carried over, since a loop closes anyway; cutOut keeps
// its default.
Loop Lazo(const Polyline &contorno) {
    return {.vertices = contorno.vertices, .smooth = contorno.smooth};
}

// Tries the lines near the point, nearest first, and widens the reach fourfold while no outline
// holds the point: 1 m, 4 m, 16 m and so on to 4096 m, as the next step would pass 10000 m. It
// also gives up once 200 entities have been tried; that limit is tested between rounds, so a round
// under way is finished.
std::optional<Polyline> ContornoAlrededor(const Document &documento, Point punto, double holgura, bool deMuros) {
    const Filter curvas{.kinds = {Kind::Line, Kind::Arc, Kind::Polyline, Kind::Rectangle, Kind::Circle, Kind::Ellipse}};
    Recintos recintos(documento, holgura);
    constexpr std::size_t intentos = 200; // columns and short walls may stand nearer
    std::unordered_set<Id> probadas;
    for (double alcance = 1.0_m; probadas.size() < intentos && alcance < 10000.0_m; alcance *= 4) { // most are small
        std::vector<std::pair<curves::Nearest, Id>> cercanas;
        // A wider round meets the earlier entities again; insert lets through just those not tried
        // yet.
        for (const Id id : documento.at(punto, alcance, deMuros ? CarasTodas : curvas) | std::views::take(intentos))
            if (probadas.insert(id).second) cercanas.emplace_back(*curves::nearest(documento[id].shape, punto), id);
        std::ranges::sort(cercanas, {}, [](const auto &una) { return una.first.distance; }); // a room may lie in a hall
        for (const auto &[lugar, id] : cercanas) {
            const Entity &entidad = documento[id];
            if (!deMuros && EsCaraMuro(entidad)) continue; // no room of walls was there
            // A closed shape is its own boundary. From an open one the room is traced on the side
            // that faces the point, starting where the line comes nearest.
            const auto contorno =
                curves::isClosed(entidad.shape) ? contornoDeFigura(entidad) : recintos.junto(id, lugar.point, punto);
            // A closed figure may stand beside the point, as a column does, so the outline counts
            // only if the point lies in it.
            if (contorno && curves::inside(*contorno, punto)) return contorno;
        }
    }
    return {};
}

std::optional<Contorno> PideRecinto(TForm1 &dibujo, const VistaPreviaContorno &vistaPrevia, bool paredes) {
    const Document &documento = dibujo.documento();
    DrawingView &vista = *dibujo.MotorDibujo;
    const auto contornoEn = [&](Point punto) -> std::optional<Contorno> {
        // Walls that almost meet close too, as far as the user can see: from afar they are thinner than a pixel.
        const double holgura = std::min<double>(vista.pixelSize(), 0.02_m);
        std::optional<Contorno> otro;         // counts where no walls close around the click
        for (const Id id : vista.at(punto)) { // a wall may lie below furniture
            const Entity &entidad = documento[id];
            if (entidad.properties().has(etiqueta::Recinto)) continue;
            if (const auto *rayado = entidad.as<Hatch>()) {
                // The id goes along so that the caller can tell which hatch was picked. With
                // `paredes` the hatch is merely held back in otro, and walls around the click go
                // first.
                if (!paredes) return Contorno{rayado->loops, id};
                if (!otro) otro = Contorno{rayado->loops, id};
            } else if (const auto contorno = contornoElegido(documento, entidad, punto, holgura)) {
                // A figure that is neither wall face nor opening settles the matter. An outline
                // found from a wall is kept while the entities below are looked at, and the first
                // one kept stays.
                if (!EsCaraMuro(entidad) && !EsMocheta(entidad)) return Contorno{{Lazo(*contorno)}};
                if (!otro) otro = Contorno{{Lazo(*contorno)}};
            }
        }
        auto contorno = ContornoAlrededor(documento, punto, holgura);
        if (!contorno && otro) return otro;
        if (!contorno) contorno = ContornoAlrededor(documento, punto, holgura, false); // furniture is no room
        return contorno ? std::optional(Contorno{{Lazo(*contorno)}}) : std::nullopt;
    };
    const auto muestra = [&](Point punto) {
        auto contorno = contornoEn(punto);
        return contorno ? vistaPrevia(std::move(*contorno)) : std::vector<Entity>();
    };
    const auto elegido = vista.askPoint({.prompt = textos::IndiqueLineaPerimetro,
                                         .band = Band::None,
                                         .preview = muestra,
                                         .snaps = 0,
                                         .straight = false});
    if (!elegido) return {};
    // The preview keeps no result, so the search runs again at the point that was chosen.
    const auto contorno = contornoEn(*elegido);
    if (!contorno) FIni->AnadeHistorial(textos::NadaSeCierra);
    return contorno ? contorno : Contorno{};
}

std::optional<PartesMuros> SeleccionaPartesMuro(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    DrawingView &vista = *dibujo.MotorDibujo;
    Filter muros = SelectionPrompt::unlocked();
    muros.tags = {etiqueta::Muro, etiqueta::MuroCurvo, etiqueta::Mocheta, etiqueta::MochetaCurva};
    // What was selected beforehand replaces the question. Without it the user is asked; when he
    // breaks off, value_or hands back the list, which is empty at this point.
    std::vector<Id> elegidos = vista.grips(); // selected before
    vista.setGrips({});
    if (elegidos.empty())
        elegidos = vista
                       .askSelection({.prompt = textos::SeleccioneEntidades,
                                      .filter = muros,
                                      .linked = [&](Id id) { return Acompanantes(documento, id); }})
                       .value_or(elegidos);
    if (elegidos.empty()) return {};

    PartesMuros partes = PartesDe(documento, elegidos);
    // Lone faces and both faces of parts without thickness are marked at their ends. If no face is
    // alone, the parts are still returned after the warning; a single lone face empties the
    // result.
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

// Takes the outline by value so that the vertices can be moved out. Holes become closed lines like
// the rest, since cutOut is not looked at.
std::vector<Entity> Borde(Contorno contorno) {
    std::vector<Entity> lineas;
    for (Loop &lazo : contorno.lazos)
        lineas.push_back(
            {.weight = 1,
             .shape = Polyline{.vertices = std::move(lazo.vertices), .closed = true, .smooth = lazo.smooth}});
    return lineas;
}

// The loops go in whole, with their cutOut, unlike in Borde.
std::vector<Entity> Rayado(Contorno contorno, Color color) {
    return {{.shape = Hatch{std::move(contorno.lazos), Fill{.kind = Fill::Slash, .color = color}}}};
}

std::optional<Contorno> PidePuntos(TForm1 &dibujo) {
    const auto poligono = PidePoligonoSegnales(dibujo);
    return poligono ? std::optional(Contorno{{Lazo(*poligono)}}) : std::nullopt;
}
