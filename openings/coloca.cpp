// The command CARPINTERIA: doors, windows, wardrobes and the user's own joinery go into walls. While one hangs on the
// pointer it is shown as it will be, the gap in the wall included; a click off a wall turns it over.
#include "ordenes_carpinteria.h"

#include "ajustes.h"
#include "caras_muro.h"
#include "colocacion.h"
#include "elige_carpinteria.h"
#include "figuras_carpinteria.h"
#include "seleccion.h"
#include "situacion.h"
#include "textos.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

struct Plan {
    Carpinteria pieza;
    std::optional<CarasMuro> muro;
    std::optional<Hueco> hueco; // none: it hangs free, or doesn't fit there
};

bool cabeEn(const CarasMuro &muro, const AjustesCarpinteria &elegida) {
    return !muro.cara.radio || elegida.pagina != AjustesCarpinteria::Armarios;
}

// A mark within the pick box of the place from which it is measured counts as that place.
Point enMarca(const DrawingView &vista, Point punto) {
    static const Filter marcas{.kinds = {Kind::Point}, .tags = {etiqueta::Segnal}};
    const std::vector<Id> halladas = vista.at(punto, marcas);
    return halladas.empty() ? punto : vista.document()[halladas.front()].as<PointMark>()->position;
}

Plan planea(const DrawingView &vista, const AjustesCarpinteria &elegida, Point aqui, const Mano &mano) {
    if (const auto muro = CarasEn(vista, aqui); muro && cabeEn(*muro, elegida)) {
        const Carpinteria pieza = Mide(elegida, &*muro);
        const Modo modo = ModoDe(elegida);
        const Point desde = modo.tipo == Modo::Libre ? enMarca(vista, aqui) : aqui;
        if (const auto hueco = Situa(*muro, pieza, modo, desde, mano.espejo)) return {pieza, muro, hueco};
    }
    return {Mide(elegida, nullptr), {}, {}};
}

// ---- As it is shown

std::vector<Entity> figuras(const Document &documento, const Carpinteria &pieza, const Placement &donde) {
    if (const auto *propia = std::get_if<Propia>(&pieza))
        return {{.shape = Insert{.block = documento.blocks().id(propia->nombre),
                                 .position = donde.at,
                                 .xScale = donde.xScale,
                                 .rotation = donde.rotation}}};
    std::vector<Entity> dibujadas = Figuras(pieza, ajustes.metrosPorUnidad());
    for (Entity &figura : dibujadas)
        figura = transformed(figura, donde.transform());
    return dibujadas;
}

Entity entre(const Cara &cara, const std::array<Point, 2> &puntos) {
    Cara tramo(puntos[0], puntos[1], cara.centro, cara.radio);
    if (cara.radio && Largo(tramo) > pi * cara.radio) std::swap(tramo.start, tramo.end);
    return {.shape = FormaDe(tramo)};
}

Dibujo muestra(const DrawingView &vista, const AjustesCarpinteria &elegida, Point aqui, const Mano &mano) {
    const Plan plan = planea(vista, elegida, aqui, mano);
    const Document &documento = vista.document();
    if (!plan.hueco) return {.nuevo = figuras(documento, plan.pieza, EnMano(aqui, {.espejo = mano.espejo}))};
    const Hueco &hueco = *plan.hueco;
    Dibujo dibujo{.quita = {entre(plan.muro->cara, hueco.cara), entre(plan.muro->opuesta, hueco.opuesta)}};
    if (!std::holds_alternative<Vano>(plan.pieza)) dibujo.nuevo = figuras(documento, plan.pieza, hueco.bloque);
    for (int i = 0; i < 2; ++i)
        dibujo.nuevo.push_back({.shape = Line{hueco.cara[i], hueco.opuesta[i]}});
    return dibujo;
}

// ---- As it is written

void pon(Document &documento, const Plan &plan) {
    Undo paso(documento, "Carpintería");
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

void coloca(TForm1 &dibujo, const AjustesCarpinteria &pieza) {
    const DrawingView &vista = *dibujo.MotorDibujo;
    Mano mano;
    const Colgado colgado{.indicacion = textos::IndiquePunto,
                          .muestra = [&](Point aqui, Mano &) { return muestra(vista, pieza, aqui, mano); },
                          .teclas = false,
                          .snaps = SnapNone};
    while (const auto punto = PideLugar(dibujo, colgado, mano)) {
        const Plan plan = planea(vista, pieza, *punto, mano);
        if (plan.hueco) pon(dibujo.documento(), plan);
        mano.espejo = plan.hueco ? plan.hueco->bloque.xScale < 0 : !mano.espejo;
    }
}

// As the user left it; the leaves also from one run of the program to the next.
AjustesCarpinteria &elegida() {
    static AjustesCarpinteria ultima = [] {
        const double metros = ajustes.metrosPorUnidad();
        AjustesCarpinteria primera;
        primera.puerta.hoja1 = ajustes.HojaPuerta1 * metros;
        primera.puerta.hoja2 = ajustes.HojaPuerta2 * metros;
        primera.armario.hoja = ajustes.HojaArmario * metros;
        return primera;
    }();
    return ultima;
}
void recuerdaHojas() {
    const double metros = ajustes.metrosPorUnidad();
    ajustes.HojaPuerta1 = elegida().puerta.hoja1 / metros;
    ajustes.HojaPuerta2 = elegida().puerta.hoja2 / metros;
    ajustes.HojaArmario = elegida().armario.hoja / metros;
}

} // namespace

void ColocaCarpinterias(TForm1 &dibujo) {
    if (const std::vector<Id> &marcadas = dibujo.MotorDibujo->grips(); marcadas.size() == 1)
        CaptaCarpinteria(dibujo.documento(), marcadas.front());
    while (EligeCarpinteria(dibujo, elegida())) {
        recuerdaHojas();
        if (!elegida().modifica) return coloca(dibujo, elegida());
        ModificaCarpinterias(dibujo, elegida());
    }
}

void CaptaCarpinteria(const Document &documento, Id id) {
    const EntityPtr entidad = documento.find(id);
    if (const Insert *abertura = entidad ? entidad->as<Insert>() : nullptr) Capta(elegida(), documento, *abertura);
}
