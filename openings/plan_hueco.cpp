#include "plan_hueco.h"

#include "ajustes.h"
#include "caras_muro.h"
#include "figuras_carpinteria.h"

using namespace engine;

namespace {

bool cabeEn(const CarasMuro &muro, const AjustesCarpinteria &elegida) {
    return !muro.cara.radio || elegida.pagina != AjustesCarpinteria::Armarios;
}

// An opening is measured from a point or mark, if there is one within the pick box of the place that was clicked.
Point enMarca(const DrawingView &vista, Point punto) {
    static const Filter marcas{.kinds = {Kind::Point}};
    const std::vector<Id> halladas = vista.at(punto, marcas);
    return halladas.empty() ? punto : vista.document()[halladas.front()].as<PointMark>()->position;
}

// A fixed distance likewise begins at a mark beside the face's end.
Modo desdeMarca(const DrawingView &vista, const Cara &cara, Modo modo, Point puntero) {
    if (modo.tipo != Modo::ADistancia) return modo;
    const bool alFinal = distance(puntero, cara.end) < distance(puntero, cara.start);
    const Point extremo = alFinal ? cara.end : cara.start;
    const double corrido = dot(enMarca(vista, extremo) - extremo, RumboEn(cara, extremo));
    modo.distancia = modo.distancia + corrido * (alFinal ? -1 : 1);
    return modo;
}

std::vector<Entity> figuras(const Document &documento, const Carpinteria &pieza, const Placement &donde) {
    if (const auto *propia = std::get_if<Propia>(&pieza))
        return {{.shape = Insert{.block = documento.blocks().id(propia->nombre),
                                 .position = donde.at,
                                 .xScale = donde.xScale,
                                 .rotation = donde.rotation}}};
    std::vector<Entity> dibujadas = Figuras(pieza, MetrosPorUnidad());
    for (Entity &figura : dibujadas)
        figura = transformed(figura, donde.transform());
    return dibujadas;
}

Entity entre(const Cara &cara, const std::array<Point, 2> &puntos) {
    return {.shape = FormaDe(Entre(cara, puntos[0], puntos[1]))};
}

} // namespace

PlanHueco PlaneaHueco(const DrawingView &vista, const AjustesCarpinteria &elegida, Point aqui, const Mano &mano) {
    const auto muro = CarasEn(vista, aqui);
    if (muro && cabeEn(*muro, elegida)) {
        const Carpinteria pieza = Mide(elegida, &*muro);
        const Modo modo = desdeMarca(vista, muro->cara, ModoDe(elegida), aqui);
        const Point punto = modo.tipo == Modo::Libre ? enMarca(vista, aqui) : aqui;
        if (const auto hueco = Situa(*muro, pieza, modo, punto, mano.espejo)) return {pieza, muro, hueco};
    }
    return {Mide(elegida, nullptr), muro, {}};
}

Dibujo MuestraHueco(const Document &documento, const PlanHueco &plan, Point aqui, const Mano &mano) {
    if (!plan.hueco) return {.nuevo = figuras(documento, plan.pieza, EnMano(aqui, {.espejo = mano.espejo}))};
    const Hueco &hueco = *plan.hueco;
    Dibujo dibujo{.quita = {entre(plan.muro->cara, hueco.cara), entre(plan.muro->opuesta, hueco.opuesta)}};
    if (!std::holds_alternative<Vano>(plan.pieza)) dibujo.nuevo = figuras(documento, plan.pieza, hueco.bloque);
    for (int i = 0; i < 2; ++i)
        dibujo.nuevo.push_back({.shape = Line{hueco.cara[i], hueco.opuesta[i]}});
    return dibujo;
}

void CreaCarpinteria(Document &documento, const PlanHueco &plan) {
    Undo paso(documento);
    const auto &[cara, opuesta, bloque] = *plan.hueco;
    Entity mocheta = documento[plan.muro->id]; // looks like the wall
    mocheta.id = {};
    mocheta.editProperties([](Properties &p) { p.items.clear(); });
    QuitaDeMuro(documento, plan.muro->id, {Quitado({cara[0], cara[1]}), Quitado({opuesta[0], opuesta[1]})},
                Restos::SinLargo);
    std::array<Id, 2> mochetas;
    for (int i = 0; i < 2; ++i) {
        mocheta.shape = Line{cara[i], opuesta[i]};
        mochetas[i] = documento.add(mocheta);
    }
    EnlazaMochetas(documento, mochetas[0], mochetas[1]);
    if (!std::holds_alternative<Vano>(plan.pieza)) { // the cut wall is all there is of a gap
        const Id puesta = documento.add(Insert{.block = DefineCarpinteria(documento, plan.pieza),
                                               .position = bloque.at,
                                               .xScale = bloque.xScale,
                                               .rotation = bloque.rotation});
        if (std::holds_alternative<Propia>(plan.pieza))
            documento.change(puesta, [](Entity &entidad) {
                entidad.editProperties([](Properties &p) { p.add(etiqueta::CarpinteriaUsuario, QString(" ")); });
            });
    }
    paso.commit();
}
