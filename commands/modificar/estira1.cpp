// ESTIRA1: moves one end of a line or an arc along it; of a wall on both faces. The walls that it leaves are whole
// again, and it joins those that it reaches. With Shift one face goes alone.
#include "acortados.h"
#include "avisos.h"
#include "caras_muro.h"
#include "cotas/cotas_en_muros.h"
#include "deshacer.h"
#include "geometria_caras.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "hueco_muro.h"
#include "muros.h"
#include "ordenes.h"
#include "piezas.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

using namespace engine;

namespace {

Point extremoDe(const Entity &cara, int extremo) {
    return extremo ? SegundoExtremoCara(cara) : PrimerExtremoCara(cara);
}

Entity conExtremo(Entity cara, int extremo, Point punto) {
    if (auto *linea = cara.as<Line>()) {
        (extremo ? linea->end : linea->start) = PiePerpendicular(linea->start, linea->end, punto);
    } else {
        auto &arco = *cara.as<Arc>();
        (extremo ? arco.end : arco.start) = angle(arco.centre, punto);
        arco.end = arco.start + normalAngle(arco.end - arco.start);
    }
    return cara;
}

// The end of one line or wall on its way.
class Estirado {
public:
    Estirado(const DrawingView &v, Id id, int cual, bool muro) : vista(v), extremo(cual) {
        const EntityPtr cara = vista.document().find(id);
        caras = {*cara};
        if (const EntityPtr pareja = muro ? EntidadEnlazada(vista.document(), *cara) : nullptr)
            caras.push_back(*pareja);
    }
    Point desde() const { return extremoDe(caras[0], extremo); }

    // What the pointer is on: the faces end there, each at its own crossing. Not what runs along them there, such as
    // the outline of a room.
    EntityPtr limite(Point punto) const {
        Filter filtro{.kinds = tools::curveKinds};
        for (const Entity &cara : caras)
            filtro.except.push_back(cara.id);
        const auto rumbo = [&](const Shape &curva) {
            const double lleva = curves::tangentAt(curva, curves::nearest(curva, punto)->along);
            return Point{std::cos(lleva), std::sin(lleva)};
        };
        for (const Id id : vista.at(punto, filtro))
            if (SeCruzan(rumbo(caras[0].shape), rumbo(vista.document()[id].shape))) return vista.document().find(id);
        return {};
    }
    std::vector<Entity> hasta(Point punto) const {
        const EntityPtr donde = limite(punto);
        std::vector<Entity> nuevas;
        for (const Entity &cara : caras) {
            std::vector<Point> cortes;
            if (donde) cortes = curves::intersections(cara.shape, donde->shape, curves::Extend::Both);
            const auto cerca =
                std::ranges::min_element(cortes, {}, [&](Point corte) { return distance(corte, punto); });
            if (cerca != cortes.end()) punto = *cerca;
            nuevas.push_back(conExtremo(cara, extremo, punto));
        }
        return nuevas;
    }

private:
    const DrawingView &vista;
    const int extremo;
    std::vector<Entity> caras;
};

bool sinLongitud(const Entity &cara) {
    const auto *linea = cara.as<Line>();
    return linea && distance(linea->start, linea->end) < 0.001_m;
}

// Whether it would go over the door at which it ends.
bool tapaAbertura(const Document &documento, const Muro &muro, int extremo, Point hasta) {
    return std::ranges::any_of(HuecosEn(documento, muro, extremo), [&](const HuecoMuro &hueco) {
        const Cara &cara = hueco.sitio.caras[0];
        return dot(hasta - cara.end, cara.end - cara.start) > -cerca * Largo(cara) &&
               !AberturasEntre(documento, {hueco.mocheta}).empty();
    });
}

} // namespace

void EstiraAcorta(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    const SinOrto libre(documento);
    const PreguntaTrasDeshacer trasDeshacer(dibujo);
    while (dibujo.sigue()) {
        const auto elegida =
            PideEntidad(vista, textos::SeleccioneEntidad, {.kinds = {Kind::Line, Kind::Arc}, .locked = false});
        if (!elegida) continue;
        const Entity cara = documento[elegida->id];
        const int extremo =
            distance(elegida->at, SegundoExtremoCara(cara)) < distance(elegida->at, PrimerExtremoCara(cara));
        const bool muro = EsCaraMuro(cara) && !ConTecla(vista, Qt::ShiftModifier);

        const Estirado estirado(vista, cara.id, extremo, muro);
        const auto punto = vista.askPoint(
            {.prompt = textos::AlPunto, .from = estirado.desde(), .band = Band::None, .preview = [&](Point aqui) {
                 return estirado.hasta(aqui);
             }});
        if (!punto) continue;
        const std::vector<Entity> nuevas = estirado.hasta(*punto);
        const auto entero = muro ? MuroDe(documento, cara.id) : std::nullopt; // it may end where it goes on as another
        if (std::ranges::all_of(nuevas, sinLongitud) &&
            (!entero || Siguientes(documento, *entero).empty() ||
             !AcabaEnSuUnion(documento, *cara.as<Line>(), *nuevas.front().as<Line>(), *entero)))
            return Avisa(textos::LongitudNoCero);
        if (entero && tapaAbertura(documento, *entero, extremo, ExtremosCara(nuevas.front())[std::size_t(extremo)]))
            return Avisa(Traduce("Ahí taparía otro muro o un hueco: no se ha estirado"));
        Undo paso(documento, "Estirar");
        std::vector<EntityPtr> caras;
        for (const Entity &nueva : nuevas) {
            if (muro)
                SiguenCotas(documento, {nuevas.front().id, nuevas.back().id}, extremoDe(documento[nueva.id], extremo),
                            extremoDe(nueva, extremo));
            if (muro && nueva.kind() == Kind::Line) caras.push_back(documento.find(nueva.id));
            documento.put(nueva);
        }
        if (TapaLoQueSigue(documento, caras, {.kinds = {Kind::Line}, .tags = {etiqueta::Muro, etiqueta::Mocheta}}))
            return Avisa(Traduce("Ahí taparía otro muro o un hueco: no se ha estirado"));
        paso.commit();
    }
}
