// ESTIRA1: moves one end of a line or an arc along it; of a wall on both faces. The walls that it leaves are whole
// again, and it joins those that it reaches. With Shift one face goes alone.
#include "avisos.h"
#include "cara.h"
#include "caras_muro.h"
#include "deshacer.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "muros.h"
#include "ordenes.h"
#include "seleccion.h"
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

// A line, an arc or a wall while one of its ends is moved.
class Estirado {
public:
    Estirado(const DrawingView &v, Id id, int cual, bool muro) : vista(v), extremo(cual) {
        const EntityPtr cara = vista.document().find(id);
        caras = {*cara};
        if (const EntityPtr pareja = muro ? EntidadEnlazada(vista.document(), *cara) : nullptr)
            caras.push_back(*pareja);
    }
    Point desde() const { return extremoDe(caras[0], extremo); }

    // The line or curve under the pointer, at which the faces end; or through the point that was typed. One that runs
    // along them is none, such as the jamb of a door that begins beside the wall.
    EntityPtr limite(Point punto) const {
        Filter filtro{.kinds = tools::curveKinds};
        for (const Entity &cara : caras)
            filtro.except.push_back(cara.id);
        const auto rumbo = [&](const Shape &curva) {
            return polar({}, curves::tangentAt(curva, curves::nearest(curva, punto)->along), 1);
        };
        for (const Id id : vista.typed() ? vista.document().at(punto, cerca, filtro) : vista.at(punto, filtro))
            if (!VanJuntos(rumbo(caras[0].shape), rumbo(vista.document()[id].shape))) return vista.document().find(id);
        return nullptr;
    }
    // The faces as they will be. At a limit each ends where it crosses that.
    std::vector<Entity> hasta(Point punto) const {
        const EntityPtr borde = limite(punto);
        std::vector<Entity> nuevas;
        for (const Entity &cara : caras) {
            std::vector<Point> cortes;
            if (borde) cortes = curves::intersections(cara.shape, borde->shape, curves::Extend::Both);
            const auto cercano =
                std::ranges::min_element(cortes, {}, [&](Point corte) { return distance(corte, punto); });
            if (cercano != cortes.end()) punto = *cercano;
            nuevas.push_back(conExtremo(cara, extremo, punto));
        }
        return nuevas;
    }

private:
    const DrawingView &vista;
    const int extremo;
    std::vector<Entity> caras;
};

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

        Undo paso(documento); // without an end for it, the walls stay as they were
        if (muro) LimpiaUniones(documento, cara.id, extremo);
        const Estirado estirado(vista, cara.id, extremo, muro);
        const auto punto = vista.askPoint(
            {.prompt = textos::AlPunto, .from = estirado.desde(), .band = Band::None, .preview = [&](Point aqui) {
                 return estirado.hasta(aqui);
             }});
        if (!punto) continue;
        const std::vector<Entity> nuevas = estirado.hasta(*punto);
        if (const auto *linea = nuevas.front().as<Line>(); linea && distance(linea->start, linea->end) < 0.001_m)
            return Avisa(Traduce("La longitud no puede ser 0.00"));
        const EntityPtr limite = estirado.limite(*punto);
        for (const Entity &nueva : nuevas)
            documento.put(nueva);
        if (muro && limite && EsCaraMuro(*limite))
            RehaceUniones(documento, cara.id, extremo, extremoDe(nuevas.front(), extremo));
        paso.commit();
    }
}
