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

using namespace engine;

namespace {

bool esMuro(const Entity &entidad, bool mochetas) {
    return EsCaraMuro(entidad) || (mochetas && EsMocheta(entidad));
}

// An outline that the measurement has left is no room.
std::optional<Polyline> contornoDeFigura(const Entity &entidad) {
    if (entidad.properties().has(etiqueta::Recinto)) return {};
    const auto *polilinea = entidad.as<Polyline>();
    if (polilinea && polilinea->smooth && !polilinea->closed) { // an open curve closes with a corner
        Polyline anillo = curves::ring(curves::sample(*polilinea, 1e-5 * curves::length(*polilinea)));
        anillo.smooth = curves::isClosed(*polilinea); // one that ends where it began is still one line
        return anillo;
    }
    auto contorno = polilinea ? *polilinea : ContornoDeFigura(entidad.shape);
    if (contorno) contorno->closed = true;
    return contorno;
}

// Of a closed figure, or of the room beside a line at its point `en`.
std::optional<Polyline> contornoDe(const Document &documento, Id id, Point en, Point hacia, double holgura,
                                   TramosSeguidos &seguidos) {
    const Entity &entidad = documento[id];
    if (curves::isClosed(entidad.shape)) return contornoDeFigura(entidad);
    return ContornoRecinto(documento, id, en, hacia, holgura, seguidos);
}

// A line that was clicked may have a room on either side: the one with the click counts, else the smaller one. An open
// figure that meets nothing closes by itself.
std::optional<Polyline> contornoElegido(const Document &documento, Id id, Point punto, double holgura) {
    const Entity &entidad = documento[id];
    const auto cercano = curves::nearest(entidad.shape, punto);
    if (!cercano) return {};
    const Point lado = polar({}, curves::tangentAt(entidad.shape, cercano->along) + pi / 2, 10 * cerca);
    const auto orden = [&](const Polyline &p) { return std::pair(!curves::inside(p, punto), curves::area(p)); };
    std::optional<Polyline> mejor;
    TramosSeguidos seguidos;
    for (const Point hacia : {cercano->point + lado, cercano->point - lado}) {
        auto contorno = contornoDe(documento, id, cercano->point, hacia, holgura, seguidos);
        if (contorno && (!mejor || orden(*contorno) < orden(*mejor))) mejor = std::move(contorno);
    }
    return mejor || EsCaraMuro(entidad) ? mejor : contornoDeFigura(entidad);
}

} // namespace

Loop Lazo(const Polyline &contorno) {
    return {.vertices = contorno.vertices, .smooth = contorno.smooth};
}

// Walls before lines and closed figures: furniture is no room.
std::optional<Polyline> ContornoAlrededor(const Document &documento, Point punto, double holgura, double alcance) {
    const Filter muros{.tags = {etiqueta::Muro, etiqueta::MuroCurvo}},
        curvas{.kinds = {Kind::Line, Kind::Arc, Kind::Polyline, Kind::Rectangle, Kind::Circle, Kind::Ellipse}};
    TramosSeguidos seguidos;
    constexpr std::size_t intentos = 200; // columns and short walls may stand nearer
    for (const Filter &filtro : {muros, curvas})
        for (const double parte : {1. / 64, 1. / 8, 1.}) { // most rooms are small
            std::vector<Id> cercanos = documento.at(punto, alcance * parte, filtro);
            cercanos.resize(std::min(cercanos.size(), intentos));
            for (const Id id : cercanos) {
                const auto cercano = curves::nearest(documento[id].shape, punto);
                if (!cercano) continue;
                if (auto contorno = contornoDe(documento, id, cercano->point, punto, holgura, seguidos);
                    contorno && curves::inside(*contorno, punto))
                    return contorno;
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
        std::optional<Contorno> otro; // counts where no room closes around the click
        for (const Id id : vista.at(punto)) // a wall may lie below furniture
            if (documento[id].properties().has(etiqueta::Recinto)) {
                continue;
            } else if (const auto *rayado = documento[id].as<Hatch>()) {
                if (!paredes) return Contorno{rayado->loops, id};
                if (!otro) otro = Contorno{rayado->loops, id};
            } else if (const auto contorno = contornoElegido(documento, id, punto, holgura)) {
                if (!EsMocheta(documento[id]) || curves::inside(*contorno, punto)) return Contorno{{Lazo(*contorno)}};
                if (!otro) otro = Contorno{{Lazo(*contorno)}}; // a jamb stands between two rooms
            }
        const auto contorno = ContornoAlrededor(documento, punto, holgura, vista.pixelSize() * vista.width());
        return contorno ? Contorno{{Lazo(*contorno)}} : otro;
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
    const auto contorno = contornoEn(*elegido);
    if (!contorno) FIni->AnadeHistorial(textos::NadaSeCierra);
    return contorno ? contorno : Contorno{};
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
