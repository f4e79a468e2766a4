// PIVOTA: turns a line about its far end until the other one lies where the user says. A wall is built anew there, and
// those that it met close again. With Shift one face goes alone.
#include "ajustes.h"
#include "atraccion.h"
#include "caras_muro.h"
#include "document/editing.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "hasta_marca.h"
#include "hueco_muro.h"
#include "muros.h"
#include "ordenes.h"
#include "piezas.h"
#include "recubrimiento.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "ventana_dibujo.h"
#include "vista_previa.h"

using namespace engine;

namespace {

// Those of the wall and of its pieces behind them, each by one jamb.
std::vector<Id> huecosDe(const Document &documento, Id cara) {
    const Cara linea = *CaraDe(documento[cara].shape);
    std::vector<Id> huecos, piezas = PiezasDelMuro(documento, cara);
    piezas.push_back(cara);
    for (const Id pieza : piezas)
        for (const int extremo : {0, 1})
            for (const auto &[mocheta, sitio] : HuecosEn(documento, *MuroDe(documento, pieza), extremo))
                if (EnLinea(linea, sitio.caras[0]) || EnLinea(linea, sitio.caras[1])) // else in a wall across
                    huecos.push_back(std::min(mocheta, EntidadEnlazada(documento, documento[mocheta])->id));
    std::ranges::sort(huecos);
    huecos.erase(std::ranges::unique(huecos).begin(), huecos.end());
    return huecos;
}

// Those without joinery, by both jambs: where they lie they cut their wall again.
std::vector<std::array<Entity, 2>> huecosVacios(const Document &documento, const std::vector<Id> &huecos) {
    std::vector<std::array<Entity, 2>> vacios;
    for (const Id hueco : huecos)
        if (AberturasEntre(documento, {hueco}).empty())
            vacios.push_back({documento[hueco], *EntidadEnlazada(documento, documento[hueco])});
    return vacios;
}
Entity girada(Entity mocheta, const Transform &vuelta) {
    mocheta.id = {};
    mocheta.shape = curves::transformed(mocheta.shape, vuelta);
    return mocheta;
}

// The wall whole, without its openings.
Id entera(Document &documento, Id cara, Point en, const std::vector<Id> &huecos) {
    for (const Id hueco : huecos)
        CierraHueco(documento, hueco);
    if (documento.find(cara)) return cara;
    const auto muro = MuroEnPunto(documento, en);
    return muro ? muro->ids[0] : Id{};
}

} // namespace

void PivotaEntidad(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    while (dibujo.sigue()) {
        const auto elegida = PideEntidad(vista, textos::SeleccioneEntidad, {.kinds = {Kind::Line}, .locked = false});
        if (!elegida) continue;
        const bool muro = EsCaraMuro(documento[elegida->id]) && !ConTecla(vista, Qt::ShiftModifier);
        // The openings make way meanwhile: in a copy as long as the user is asked.
        const std::vector<Id> huecos = muro ? huecosDe(documento, elegida->id) : std::vector<Id>();
        const auto copia = huecos.empty() ? nullptr : std::make_unique<Document>(documento);
        Document &prueba = copia ? *copia : documento;
        const Id id = entera(prueba, elegida->id, elegida->at, huecos);
        if (!id) continue;
        const Entity cara = prueba[id];
        const Line linea = *cara.as<Line>();
        const bool final = distance(elegida->at, linea.end) < distance(elegida->at, linea.start);
        const Point eje = final ? linea.start : linea.end, movil = final ? linea.end : linea.start;
        const EntityPtr pareja = muro ? EntidadEnlazada(prueba, cara) : nullptr;
        Trazo trazo;
        if (pareja) {
            trazo.grueso = GruesoMuro(cara, *pareja);
            if (trazo.grueso < cerca) trazo.grueso = ajustes.GruesoParticion; // it closed a step
            trazo.lado = LadoDeRecta(eje, movil, midpoint(PrimerExtremoCara(*pareja), SegundoExtremoCara(*pareja))) < 0
                             ? Lado::Derecha
                             : Lado::Izquierda;
        }
        const auto giro = pareja ? std::optional<GiroMuro>(std::in_place, prueba, cara.id, eje) : std::nullopt;
        const auto plan = [&](Point hasta) {
            trazo.linea = {eje, hasta};
            return giro->planea(trazo);
        };
        VistaPrevia previa(vista);
        const auto muestra = [&](Point aqui) -> std::vector<Entity> {
            if (!pareja || MismoPunto(eje, aqui)) return {{.shape = Line{eje, aqui}}};
            return previa.muestra(std::array{plan(aqui)});
        };
        std::optional<Atraccion> atraccion;
        if (pareja) atraccion.emplace(vista).desde = eje;
        const auto punto = vista.askPoint(HastaMarca({.prompt = textos::AlPunto, .from = eje, .preview = muestra}));
        if (!punto || MismoPunto(eje, *punto) || !documento.find(elegida->id)) continue;
        Undo paso(documento, "Pivotar");
        if (pareja) {
            const std::vector<Id> aberturas = AberturasEntre(documento, huecos);
            const Transform vuelta = Transform::rotate(eje, angle(eje, *punto) - angle(eje, movil));
            const auto vacios = huecosVacios(documento, huecos);
            const Id suya = entera(documento, elegida->id, elegida->at, huecos);
            trazo.linea = {eje, *punto};
            const PlanMuro hecho = GiroMuro(documento, suya, eje).planea(trazo);
            AplicaMuros(documento, hecho.antes, hecho.despues);
            editing::transform(documento, aberturas, vuelta);
            for (const auto &[una, otra] : vacios)
                EnlazaMochetas(documento, documento.add(girada(una, vuelta)), documento.add(girada(otra, vuelta)));
        } else
            documento.change(cara.id, [&](Entity &e) { e.shape = final ? Line{eje, *punto} : Line{*punto, eje}; });
        paso.commit();
    }
}
