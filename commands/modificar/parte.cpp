// PARTE: takes out what lies between two points of a line or curve; of a wall on both faces.
#include "parte.h"
#include "borra.h"
#include "caras_muro.h"
#include "corte_muro.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "hueco_muro.h"
#include "muros.h"
#include "ocultos.h"
#include "ordenes.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

using namespace engine;

std::vector<Id> EnlazaRestos(Document &documento, std::vector<Id> unas, std::vector<Id> otras) {
    const auto ida = [&](Id pieza) { return !documento.find(pieza); };
    std::erase_if(unas, ida);
    std::erase_if(otras, ida);
    if (unas.size() == 1 && otras.size() == 1) return {}; // as they were
    for (const Id una : unas) {
        const auto enfrente = [&](Id otra) {
            return TramoEnfrentado({una, *CaraDe(documento[una].shape), *CaraDe(documento[otra].shape)}).largo();
        };
        const auto otra = std::ranges::max_element(otras, {}, enfrente);
        if (otra == otras.end() || enfrente(*otra) < cerca) continue;
        (EsMocheta(documento[una]) || EsMocheta(documento[*otra]) ? EnlazaMochetas : EnlazaCarasMuro)(documento, una,
                                                                                                      *otra);
        otras.erase(otra);
    }
    for (const Id sola : unas)
        if (const EntityPtr pareja = EntidadEnlazada(documento, documento[sola]);
            !pareja || EntidadEnlazada(documento, *pareja)->id != sola)
            otras.push_back(sola);
    for (const Id sola : otras)
        documento.change(sola, SueltaEnlazada);
    return otras;
}

// Beside a wall that ends there a face goes on as that of the next wall; at a corner it closes the end of that one.
static bool esDeOtro(const Document &documento, Id pieza) {
    const auto suya = CaraDe(documento[pieza].shape);
    return suya && std::ranges::any_of(std::array{suya->start, suya->end}, [&](Point fin) {
               return std::ranges::any_of(documento.at(fin, cerca, CarasLibres), [&](Id id) {
                   return EnLinea(*suya, *CaraDe(documento[id].shape)) || ExtremoEnPunto(fin, documento[id]);
               });
           });
}

// Where others ended at the end that was cut off, they close again as if it had been erased. `quedan`: what is left.
static void cierraJunto(Document &documento, const std::array<EntityPtr, 2> &caras,
                        const std::array<std::vector<Id>, 2> &quedan) {
    std::array<Entity, 2> idas{*caras[0], *caras[1]};
    for (int k = 0; k < 2; ++k) {
        Entity &ida = idas[k];
        if (!quedan[k].empty()) {
            const Line antes = *ida.as<Line>(), ahora = *documento[quedan[k][0]].as<Line>();
            ida.shape =
                MismoPunto(antes.start, ahora.start) ? Line{ahora.end, antes.end} : Line{antes.start, ahora.start};
        }
        ida.editProperties([](Properties &p) { p.items.clear(); });
    }
    std::ranges::sort(idas, {}, &Entity::id); // whichever was picked
    RehaceExtremosMuro(documento, AnadeCaras(documento, idas)[0]);
}

// A wall that was picked, with all its pieces: others that end at it part it, and so do openings and pillars.
class MuroEntero {
public:
    MuroEntero(const Document &documento, const Picked &elegida) : aqui(elegida.at) {
        if (!EsCaraMuro(documento[elegida.id])) return;
        cara = *CaraDe(documento[elegida.id].shape);
        for (const Id id : documento.all(CarasLibres, documento.space()))
            if (documento[id].layer == documento[elegida.id].layer && EnLinea(cara, *CaraDe(documento[id].shape)))
                if (const auto muro = MuroDe(documento, id)) piezas.push_back({id, *muro});
        const auto suya = std::ranges::find(piezas, elegida.id, &Pieza::first);
        const bool izquierda = suya != piezas.end() && vaALaIzquierda(*suya);
        std::erase_if(piezas, [&](const Pieza &pieza) { return vaALaIzquierda(pieza) != izquierda; });
    }
    std::vector<Id> entre(Point desde, Point hasta) const { // the faces in line with the picked one
        std::vector<Id> caras;
        const auto [inicio, fin] = std::minmax({lugar(desde), lugar(hasta)});
        for (const auto &[id, pieza] : piezas) {
            Tramo comun{inicio, fin}; // where both faces stand opposite
            for (const Cara &una : pieza.caras) {
                const double medio = lugar(curves::middle(FormaDe(una)));
                const double mitad = Largo(una) / 2 * (cara.radio ? cara.radio / una.radio : 1);
                comun = {std::max(comun.desde, medio - mitad), std::min(comun.hasta, medio + mitad)};
            }
            if (comun.largo() > Rendija()) caras.push_back(id);
        }
        return caras;
    }
    // What stands in the openings that lie between them whole, or else their jambs.
    std::vector<Id> huecosEntre(const Document &documento, Point desde, Point hasta) const {
        std::vector<Id> huecos;
        if (piezas.empty()) return huecos;
        const auto [inicio, fin] = std::minmax({lugar(desde), lugar(hasta)});
        const auto dentro = [&](const Entity &mocheta) {
            return std::ranges::any_of(
                std::array{curves::start(mocheta.shape), curves::end(mocheta.shape)}, [&](Point p) {
                    return distance(Pie(cara, p), p) < cerca && lugar(p) > inicio - cerca && lugar(p) < fin + cerca;
                });
        };
        for (const Id id : documento.in(Box(desde, hasta).grown(cerca), Reach::Crossing, MochetasTodas)) {
            const EntityPtr otra = EntidadEnlazada(documento, documento[id]);
            if (!otra || otra->id < id || !dentro(documento[id]) || !dentro(*otra)) continue;
            const std::vector<Id> suyas = AberturasEntre(documento, {id});
            huecos.insert(huecos.end(), suyas.begin(), suyas.end());
            if (suyas.empty()) huecos.insert(huecos.end(), {id, otra->id});
        }
        return huecos;
    }

private:
    using Pieza = std::pair<Id, Muro>;              // by its face in line with that one
    bool vaALaIzquierda(const Pieza &pieza) const { // where its other face is
        const auto &[una, otra] = pieza.second.caras;
        const Cara &detras = pieza.second.ids[0] == pieza.first ? otra : una;
        if (cara.radio) return detras.radio < cara.radio;
        return cross(cara.end - cara.start, Pie(detras, cara.start) - cara.start) > 0;
    }
    double lugar(Point p) const { // along the line or circle
        return cara.radio ? cara.radio * std::remainder(angle(cara.centro, p) - angle(cara.centro, aqui), 2 * pi)
                          : dot(p - aqui, Unidad(cara.end - cara.start));
    }
    Point aqui;
    Cara cara;
    std::vector<Pieza> piezas;
};

// As if they had been erased, with the openings between them.
static void quitaPiezas(Document &documento, const Picked &elegida, Point desde, Point hasta) {
    Undo paso(documento, "Partir");
    for (const Point corte : {desde, hasta})
        for (const Id id : MuroEntero(documento, elegida).entre(desde, hasta)) {
            const CarasMuro muro = *CarasDe(documento, id);
            const Point una = Pie(muro.cara, corte), otra = Pie(muro.opuesta, corte);
            const auto parte = [](const Cara &cara, Point p) { // at an end it would leave a part of a corner
                return curves::nearest(FormaDe(cara), p)->distance < cerca && !MismoPunto(cara.start, p) &&
                       !MismoPunto(cara.end, p);
            };
            if (parte(muro.cara, una) && parte(muro.opuesta, otra))
                QuitaDeMuro(documento, id, {Quitado({una, una}), Quitado({otra, otra})}, Restos::Ninguno);
        }
    const MuroEntero muro(documento, elegida);
    std::vector<Id> idas = muro.huecosEntre(documento, desde, hasta);
    std::ranges::copy(muro.entre(desde, hasta), std::back_inserter(idas));
    Borra(documento, ParaBorrar(documento, AgrupaEnlazados(documento, idas)));
    paso.commit();
}

void ParteEntidad(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    while (dibujo.sigue()) {
        const auto elegida =
            PideEntidad(vista, textos::SeleccioneEntidad, {.kinds = tools::curveKinds, .locked = false});
        if (!elegida) continue;
        const auto desde = vista.askPoint({.prompt = textos::IndiquePrimerPunto});
        if (!desde || !documento.find(elegida->id)) continue;
        const EntityPtr cara = documento.find(elegida->id), pareja = EntidadEnlazada(documento, *cara);
        const MuroEntero muro(documento, *elegida);
        Undo paso(documento, "Partir");
        const auto partida = tools::breakAt(vista, *elegida, *desde, textos::IndiqueSegundoPunto);
        if (!partida.done && vista.word().isEmpty() && !vista.comesBack() && dibujo.sigue())
            vista.refuse(Traduce("Entre esos puntos no hay nada que quitar"));
        if (!partida.done) continue;
        const Point hasta = documento.settings().lastPoint;
        const std::vector<Id> caras = muro.entre(*desde, hasta);
        if (std::ranges::any_of(caras, [&](Id id) { return id != elegida->id; }) ||
            !muro.huecosEntre(documento, *desde, hasta).empty()) {
            paso.rollBack();
            quitaPiezas(documento, *elegida, *desde, hasta);
            continue;
        }
        editing::Broken otra;
        if (pareja) {
            const auto [inicio, fin] = tools::aroundPicked(pareja->shape, elegida->at, *desde, hasta);
            otra = editing::breakAt(documento, pareja->id, inicio, fin);
        }
        if (pareja && MismoPunto(*desde, hasta) && !partida.rest != !otra.rest) {
            paso.rollBack(); // another wall ends there and has parted this one
            vista.refuse(Traduce("Entre esos puntos no hay nada que quitar"));
            continue;
        }
        std::array<std::vector<Id>, 2> piezas{{{elegida->id, partida.rest}, {pareja ? pareja->id : Id{}, otra.rest}}};
        for (const Id sola : EnlazaRestos(documento, piezas[0], piezas[1]))
            if (esDeOtro(documento, sola)) documento.remove(sola);
        for (std::vector<Id> &suyas : piezas) {
            std::erase_if(suyas, [&](Id pieza) { return !documento.find(pieza); });
            LimpiaEnlaces(documento, suyas);
        }
        if (pareja && EsCaraMuro(*cara) && cara->as<Line>() && piezas[0].size() == piezas[1].size() &&
            piezas[0].size() < 2)
            cierraJunto(documento, {cara, pareja}, piezas);
        paso.commit();
    }
}
