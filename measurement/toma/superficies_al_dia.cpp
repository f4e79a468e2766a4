#include "superficies_al_dia.h"

#include "ajustes.h"
#include "cara.h"
#include "caras_muro.h"
#include "document/editing.h"
#include "elementos_activos.h"
#include "en_su_lugar.h"
#include "espera.h"
#include "estado_medido.h"
#include "figuras.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "grupos_capas.h"
#include "hueco_muro.h"
#include "lugares.h"
#include "pilares.h"
#include "sitios_en_muros.h"
#include "superficies_en_hojas.h"
#include "texto_entidad.h"
#include "texto_superficie.h"
#include "tramas/contorno_elegido.h"
#include "tramas/recinto_seguido.h"

#include <map>
#include <set>

using namespace engine;

namespace {

using Cambio = StepObserver::Touched;

const QString esquina = "ESQUINA"; // of an area that was given by points

std::vector<Point> esquinasDe(const Entity &texto) {
    std::vector<Point> puntos;
    for (const Property &dato : texto.properties().items)
        if (const Point *punto = std::get_if<Point>(&dato.value); punto && dato.tag == esquina)
            puntos.push_back(*punto);
    return puntos;
}
void ponEsquinas(Properties &p, const std::vector<Point> &puntos) {
    p.removeAll(esquina);
    for (const Point punto : puntos)
        p.add(esquina, punto, Property::MovingPosition);
}
double areaDe(const std::vector<Point> &puntos) {
    return curves::area(curves::ring(puntos));
}

// What is left of a figure on the side of that point, when a line goes across it from edge to edge. None: it does not.
std::optional<std::vector<Point>> parteCon(const std::vector<Point> &puntos, const Line &linea, Point suya) {
    const auto lado = [&](Point p) {
        std::size_t i = 0;
        while (i < puntos.size() &&
               curves::nearest(Line{puntos[i], puntos[(i + 1) % puntos.size()]}, p)->distance > cerca)
            ++i;
        return i;
    };
    const Polyline borde = curves::ring(puntos);
    const Point medio = curves::middle(linea);
    if (lado(linea.start) == puntos.size() || lado(linea.end) == puntos.size() || !curves::inside(borde, medio) ||
        curves::nearest(borde, medio)->distance < cerca)
        return {};
    for (const auto &[desde, hasta] : {std::pair(linea.start, linea.end), std::pair(linea.end, linea.start)}) {
        std::vector<Point> parte{desde};
        for (std::size_t i = lado(desde), fin = lado(hasta); i != fin;)
            parte.push_back(puntos[i = (i + 1) % puntos.size()]);
        parte.push_back(hasta);
        parte.erase(std::ranges::unique(parte, MismoPunto).begin(), parte.end());
        if (curves::inside(curves::ring(parte), suya)) return parte;
    }
    return {};
}

// Walls that have come across what the corners enclose, or over which those have gone, part it: the text tells of its
// side. None: it lies under one.
std::optional<std::vector<Point>> partidas(const Document &documento, const std::vector<Cambio> &cambios,
                                           const std::vector<Point> &antes, std::vector<Point> puntos, Point texto) {
    const auto recta = [](const EntityPtr &e) { return e && EsCaraMuro(*e) ? e->as<Line>() : nullptr; };
    std::unordered_map<Id, EntityPtr> eran;
    for (const Cambio &cambio : cambios)
        if (cambio.after) eran.emplace(cambio.after->id, cambio.before);
    for (const Id id : documento.in(curves::box(curves::ring(puntos)), Reach::Crossing, CarasTodas)) {
        const EntityPtr cara = documento.find(id);
        const auto suya = eran.find(id);
        const Line *era = recta(suya == eran.end() ? cara : suya->second);
        if (!recta(cara) || (era && parteCon(antes, *era, texto))) continue;
        const auto parte = parteCon(puntos, *recta(cara), texto);
        if (!parte) continue;
        const Line *otra = recta(EntidadEnlazada(documento, *cara));
        if (otra && curves::nearest(curves::ring(*parte), curves::middle(*otra))->distance < cerca) return {};
        puntos = *parte;
    }
    return puntos;
}

// Whether a wall that stood along one of its sides is gone from there, and that side has not followed it.
bool quedaSinMuro(const Document &documento, const std::vector<Cambio> &cambios, const std::vector<Point> &antes,
                  const std::vector<Point> &ahora) {
    const auto enMuro = [&](Point p, Point rumbo) { // there may be a door, or the end of another wall
        const std::vector<Id> junto = documento.in(Box(p, p).grown(0.5_m), Reach::Crossing, CarasTodas);
        return EnHueco(documento, p) || std::ranges::any_of(junto, [&](Id id) {
                   const Cara cara = *CaraDe(documento[id].shape);
                   const Point pie = Pie(cara, p);
                   return distance(pie, p) < cerca && VanJuntos(RumboEn(cara, pie), rumbo);
               });
    };
    return std::ranges::any_of(cambios, [&](const Cambio &cambio) {
        if (!cambio.before || cambio.space != documento.model() || !EsCaraMuro(*cambio.before)) return false;
        const Point medio = curves::middle(cambio.before->shape);
        for (std::size_t i = 0; i < antes.size(); ++i) {
            const std::size_t j = (i + 1) % antes.size();
            if (MismoPunto(antes[i], antes[j]) || curves::nearest(Line{antes[i], antes[j]}, medio)->distance > cerca)
                continue;
            const double parte = distance(antes[i], medio) / distance(antes[i], antes[j]);
            if (const Point va = ahora[j] - ahora[i]; !enMuro(ahora[i] + va * parte, Unidad(va))) return true;
        }
        return false;
    });
}

// Whether the walls at the corners have gone the way of the text, and not only one end of them. A front that runs on
// past the corners, as that of a row of houses, need only be there, too.
bool vanJuntos(const Document &documento, const std::vector<Cambio> &cambios, const std::vector<Point> &antes,
               const std::vector<Point> &ahora) {
    const Point u = antes[1] - antes[0], v = antes[2] - antes[0];
    const auto llevado = [&](Point p) {
        const Point d = p - antes[0];
        return ahora[0] + (ahora[1] - ahora[0]) * (cross(d, v) / cross(u, v)) +
               (ahora[2] - ahora[0]) * (cross(u, d) / cross(u, v));
    };
    const auto pasa = [](const Shape &cara, Point p) { return curves::nearest(cara, p)->distance < cerca; };
    bool alguno = false, delante = false;
    for (const Cambio &cambio : cambios) {
        const auto una = cambio.before && EsCaraMuro(*cambio.before) ? CaraDe(cambio.before->shape) : std::nullopt;
        if (!una || std::ranges::none_of(antes, [&](Point p) { return pasa(FormaDe(*una), p); })) continue;
        const auto otra = cambio.after ? CaraDe(cambio.after->shape) : std::nullopt;
        if (!otra) return false;
        const bool entera = MismoPunto(llevado(una->start), otra->start) && MismoPunto(llevado(una->end), otra->end);
        for (std::size_t i = 0; i < antes.size() && !entera; ++i)
            if (pasa(FormaDe(*una), antes[i]) && !pasa(FormaDe(*otra), ahora[i])) return false;
        alguno |= entera;
        delante |= !entera;
    }
    for (std::size_t i = 0; i < antes.size() && delante; ++i) // what has stayed at a corner holds it
        for (const Id id : documento.at(antes[i], cerca, CarasLibres))
            if (!pasa(documento[id].shape, ahora[i])) return false;
    return alguno;
}

// Whether the user has stretched some of them, and not moved the text with all.
bool estiradas(const std::vector<Point> &antes, const std::vector<Point> &ahora) {
    Point va{};
    bool quieta = false;
    for (std::size_t i = 0; i < antes.size(); ++i) {
        const Point suya = ahora[i] - antes[i];
        quieta |= MismoPunto(suya, {});
        if (!MismoPunto(suya, {}) && !MismoPunto(va, {}) && !MismoPunto(suya, va)) return false;
        if (!MismoPunto(suya, {})) va = suya;
    }
    return quieta && !MismoPunto(va, {});
}

// Where the corners are now. With a text that is moved they go when its walls do, or when there are none.
std::vector<Point> llevadas(const Document &documento, const std::vector<Cambio> &cambios,
                            const std::vector<Point> &antes, const std::vector<Point> &conTexto,
                            const SitiosEnMuros &sitios) {
    if (estiradas(antes, conTexto)) return sitios.esquinas(antes, conTexto);
    if (conTexto != antes && vanJuntos(documento, cambios, antes, conTexto)) return conTexto;
    const std::vector<Point> ahora = sitios.esquinas(antes, antes);
    const auto sujeta = [&](Point p) {
        return !documento.at(p, cerca, CarasLibres).empty() || !documento.at(p, cerca, PilaresTodos).empty();
    };
    bool todas = true; // those at walls have gone where the text has taken them
    for (std::size_t i = 0; i < antes.size(); ++i)
        todas &= MismoPunto(ahora[i], conTexto[i]) || (MismoPunto(ahora[i], antes[i]) && !sujeta(antes[i]));
    return todas || std::ranges::none_of(ahora, sujeta) ? conTexto : ahora;
}

void sigueEsquinas(Document &documento, Id id, const EntityPtr &antes, const std::vector<Cambio> &cambios,
                   const SitiosEnMuros &sitios, SuperficiesAlDia &hecho) {
    const EntityPtr ahora = documento.find(id);
    if (!ahora || !antes) return; // a copy has brought its own
    const std::vector<Point> estaban = esquinasDe(*antes), conTexto = esquinasDe(*ahora);
    if (estaban.size() < 3 || estaban.size() != conTexto.size()) return;
    const std::vector<Point> siguen = llevadas(documento, cambios, estaban, conTexto, sitios);
    const auto parte = partidas(documento, cambios, estaban, siguen, documento.box(*ahora).centre());
    if (!parte || quedaSinMuro(documento, cambios, estaban, siguen)) ++hecho.dudosas;
    const std::vector<Point> estan = parte.value_or(siguen);
    if (estan == estaban && estan == conTexto) return;
    const QString dice = TextoDe(*ahora)->string, dira = ConSuperficie(dice, areaDe(estan));
    const bool vale = ConSuperficie(dice, areaDe(estaban)) == dice;
    if (vale && dira != dice) ++(documento.layers()[ahora->layer].locked ? hecho.dudosas : hecho.nuevas);
    if (documento.layers()[ahora->layer].locked) return;
    documento.change(id, [&](Entity &entidad) {
        entidad.editProperties([&](Properties &p) { ponEsquinas(p, estan); });
        if (vale) entidad.as<Text>()->string = dira;
    });
}

// What is hidden here follows the walls that the sheet shows with it.
void siguenEsquinasOcultas(Document &documento, const SitiosEnMuros &todos, SuperficiesAlDia &hecho) {
    std::vector<Id> ocultos =
        documento.all({.kinds = {Kind::Text}, .tags = {esquina}, .unseen = true}, documento.model());
    std::erase_if(ocultos, [&](Id id) { return !documento.layers()[documento[id].layer].frozen; });
    for (const Layout &hoja : documento.layouts()) {
        if (hoja.space == documento.model() || ocultos.empty()) continue;
        const SitiosEnMuros sitios = todos.en(hoja);
        std::erase_if(ocultos, [&](Id id) {
            if (OcultaEn(documento, hoja.id, documento[id].layer)) return false;
            sigueEsquinas(documento, id, documento.find(id), sitios.todos(), sitios, hecho);
            return true;
        });
    }
}

SuperficiesAlDia siguenEsquinas(Document &documento, const std::vector<Cambio> &cambios, const SitiosEnMuros &sitios) {
    SuperficiesAlDia hecho;
    const bool conMuros = // one may have come across any of them
        std::ranges::any_of(cambios, [](const Cambio &cambio) { return cambio.after && EsCaraMuro(*cambio.after); });
    const Filter conEsquinas{.kinds = {Kind::Text}, .tags = {esquina}};
    const std::vector<Id> suyos = conMuros ? documento.all(conEsquinas, documento.model())
                                           : documento.concerning(sitios.donde(), conEsquinas, documento.model());
    std::set<Id> textos(suyos.begin(), suyos.end());
    std::unordered_map<Id, EntityPtr> tocados; // as they were before
    for (const Cambio &cambio : cambios)
        if (cambio.after && cambio.after->as<Text>() && cambio.space == documento.model()) {
            tocados.emplace(cambio.after->id, cambio.before);
            if (cambio.after->properties().has(esquina)) textos.insert(cambio.after->id);
        }
    for (const Id id : textos) {
        const auto tocado = tocados.find(id);
        sigueEsquinas(documento, id, tocado == tocados.end() ? documento.find(id) : tocado->second, cambios, sitios,
                      hecho);
    }
    if (conMuros) siguenEsquinasOcultas(documento, sitios, hecho);
    return hecho;
}

// An area that is written, changed, moved or erased.
bool cambiaArea(const Cambio &cambio) {
    return std::ranges::any_of(std::array{cambio.before, cambio.after}, [](const EntityPtr &entidad) {
        const Text *texto = entidad ? TextoDe(*entidad) : nullptr;
        return texto && LeeSuperficie(texto->string);
    });
}

// Where something has changed that can bound a room: walls, jambs, pillars, also those of a plan that is shown there,
// and lines that were there before; and areas in rooms.
struct Zona {
    Box caja{};
    std::vector<LayerId> capas{};
};
Zona zonaDe(const Document &documento, const std::vector<Cambio> &cambios) {
    Zona zona;
    for (const Box &plano : medicion::PlanosCambiados(documento, cambios))
        zona.caja.add(plano);
    for (const Cambio &cambio : cambios) {
        const auto &[antes, ahora, espacio] = cambio;
        const Entity &una = antes ? *antes : *ahora;
        if (espacio != documento.model()) continue;
        if (cambiaArea(cambio))
            for (const EntityPtr &entidad : {antes, ahora})
                if (const Text *texto = entidad ? TextoDe(*entidad) : nullptr) zona.caja.add(texto->position);
        const auto pilar = [&](const EntityPtr &e) { return e && medicion::PuedeSerPilar(documento, *e); };
        const bool nueva = EsCaraMuro(una) || EsMocheta(una) || pilar(antes) || pilar(ahora);
        if (!nueva && !(antes && curves::isCurve(una.shape))) continue;
        for (const EntityPtr &forma : {antes, ahora})
            if (forma) zona.caja.add(documento.box(*forma));
        if (!std::ranges::count(zona.capas, una.layer)) zona.capas.push_back(una.layer);
    }
    return zona;
}

// The model as the sheets show it that hide some of what has changed, as that of a reform does with the walls that go.
std::vector<Document> enHojas(const Document &documento, const std::vector<LayerId> &cambiadas) {
    std::vector<Document> hojas;
    for (const Layout &hoja : documento.layouts())
        if (hoja.space != documento.model() &&
            std::ranges::any_of(cambiadas, [&](LayerId capa) { return OcultaEn(documento, hoja.id, capa); }))
            hojas.push_back(ComoEnHoja(documento, hoja));
    return hojas;
}

bool rotula(const Entity &texto, const std::optional<Contorno> &recinto) {
    const Text &uno = *TextoDe(texto);
    return LeeSuperficie(uno.string) && Contiene(recinto, uno.position) && DiceArea(texto, recinto);
}

// A room was copied with its area, which is another one where it has come, or still open there: nothing else tells it.
// In the table of a plan, whose cells have no walls, it stays as it is.
bool vinoConSuRecinto(const Document &antes, const Document &ahora, const Entity &copia,
                      const std::optional<Contorno> &recinto, const std::vector<Id> &textos) {
    const Text &texto = *TextoDe(copia);
    if (recinto && CarasAlrededor(ahora, Pieza(recinto->lazos.front())).empty()) return false;
    if (std::ranges::any_of(textos, [&](Id id) { return rotula(ahora[id], recinto); })) return false;
    return std::ranges::any_of(antes.all({.kinds = {copia.kind()}}, antes.model()), [&](Id id) {
        const Text &otro = *TextoDe(antes[id]);
        const auto vale = [&] { return DiceArea(antes[id], ContornoAlrededor(antes, otro.position)); };
        return otro.string == texto.string && !EsperaAparte(antes[id]) && (Espera(antes[id]) || vale());
    });
}

struct Rotulo { // an area, and the room where it stands, which has another one
    Id id;
    Point donde;
    std::optional<Contorno> ahora, antes{};
    Point va{}; // back into its room
    bool esperaba = false, llevado = false, deFigura = false;
    bool eraConOculto = false; // until now it told of its room with the walls that are hidden
};

// Another area has come into a part of the room with walls of its own, as that of a copied bathroom does.
bool vinoOtra(const Contorno &parte, const Rotulo &rotulo, const Document &antes, const Document &vista) {
    const Box caja = Pieza(parte.lazos.front()).caja;
    const std::vector<Id> textos = vista.concerning(caja, {.kinds = {Kind::Text, Kind::MultilineText}}, vista.model());
    return std::ranges::any_of(textos, [&](Id id) {
        const Text &texto = *TextoDe(vista[id]);
        if (id == rotulo.id || !LeeSuperficie(texto.string) || !Contiene(parte, texto.position)) return false;
        const EntityPtr vieja = antes.find(id);
        return !vieja || !Contiene(rotulo.antes, TextoDe(*vieja)->position);
    });
}

// With what stands right above or below it in its room.
std::vector<Id> conSuNombre(const Document &documento, const Rotulo &rotulo) {
    const Entity &texto = documento[rotulo.id];
    std::vector<Id> textos = documento.in(documento.box(texto).grown(TextoDe(texto)->height), Reach::Crossing,
                                          {.kinds = {Kind::Text, Kind::MultilineText}, .locked = false});
    std::erase_if(textos, [&](Id id) {
        return id == rotulo.id || LeeSuperficie(TextoDe(documento[id])->string) ||
               !Contiene(rotulo.antes, documento.box(documento[id]).centre());
    });
    textos.push_back(rotulo.id);
    return textos;
}

// A wall has come past the text or upon it, and its room is there still: it goes back to where it stood in that.
void vuelve(Rotulo &rotulo, const Document &antes, const Document &vista) {
    const Pieza era(rotulo.antes->lazos.front());
    std::vector<Contorno> son = RecintosDe(vista, CarasAlrededor(antes, era));
    QuitaAjenos(son, era, antes, vista);
    std::erase_if(son, [&](const Contorno &parte) {
        return (parte.conLineas && !rotulo.deFigura) || vinoOtra(parte, rotulo, antes, vista);
    });
    const auto enMuros = [](const Document &documento, const Box &caja) {
        return !documento.in(caja, Reach::Crossing, CarasTodas).empty();
    };
    const Box texto = vista.box(vista[rotulo.id]);
    const auto loPisan = [&] { // and not only the walls over which the user has put it
        return std::ranges::any_of(vista.in(texto, Reach::Crossing, CarasTodas), [&](Id id) {
            return antes.at(curves::nearest(vista[id].shape, texto.centre())->point, cerca, CarasTodas).empty();
        });
    };
    if (son.empty() || (son.size() > 1 && !loPisan())) return;
    if (son.size() > 1) son = {*std::ranges::max_element(son, {}, AreaDe)}; // it was parted there
    const auto cabe = [&](const Box &caja) { return Contiene(son.front(), caja.centre()) && !enMuros(vista, caja); };
    if (!era.tiene(texto.centre()) || cabe(texto)) return;
    if (Contiene(son.front(), texto.centre()) && enMuros(antes, texto)) return; // as the user wants it
    Box todo;
    for (const Id id : conSuNombre(vista, rotulo))
        todo.add(vista.box(vista[id]));
    const Box alli = Pieza(son.front().lazos.front()).caja;
    const Point medio = todo.centre(), parte = medio - era.caja.min;
    const Point antiguo = era.caja.max - era.caja.min, nuevo = alli.max - alli.min;
    Point va = alli.min + Point{parte.x * nuevo.x / antiguo.x, parte.y * nuevo.y / antiguo.y} - medio;
    if (!cabe({todo.min + va, todo.max + va})) va = EnMedio(son.front().lazos) - medio;
    if (!Contiene(son.front(), texto.centre() + va)) va = EnMedio(son.front().lazos) - texto.centre();
    rotulo.va = va;
    rotulo.donde = texto.centre() + va;
    rotulo.ahora = std::move(son.front());
}

// Whether it told of a room before the step, and of which. A wall that has come across its beginning leaves it to the
// room where its middle stands.
bool deciaUno(Rotulo &rotulo, const Entity &era, const Entity &es, const Document &antes, const Document &vista) {
    const Point estaba = TextoDe(era)->position, esta = TextoDe(es)->position;
    const Point medioAntes = antes.box(era).centre(), medio = vista.box(es).centre();
    const auto decia = LoQueDice(era, antes, {estaba, medioAntes});
    if (!decia) return false;
    rotulo.antes = decia->contorno;
    rotulo.ahora = decia->que(vista, esta);
    rotulo.deFigura = decia->contorno.conLineas;
    const bool movidoEnEl = !MismoPunto(estaba, esta) && Contiene(rotulo.antes, esta) && Contiene(rotulo.ahora, estaba);
    if (!movidoEnEl && Contiene(rotulo.antes, medioAntes) && !Contiene(rotulo.ahora, medio))
        if (auto recinto = decia->que(vista, medio)) rotulo.donde = medio, rotulo.ahora = std::move(recinto);
    if (MismoPunto(estaba, esta)) vuelve(rotulo, antes, vista);
    return true;
}

// Whether a wall that is hidden now closes the room it tells of: what is torn down was shown when that was measured.
// `entero`: the drawing with all that is hidden, made for the first text that asks.
bool diceConLoOculto(const Entity &texto, const Document &documento, std::optional<Document> &entero) {
    if (!entero) entero.emplace(ConLoOculto(documento));
    return DiceArea(texto, SalaAlrededor(*entero, TextoDe(texto)->position));
}

// What only some sheets show, such as that of a reform.
bool deUnEstado(const Document &documento, LayerId capa) {
    for (const Layout &hoja : documento.layouts())
        if (hoja.space != documento.model() && OcultaEn(documento, hoja.id, capa)) return true;
    return false;
}

// The areas among the texts follow their rooms as `vista` shows them: the drawing itself, or as a sheet has its layers.
// Gives those that told of none of them before.
std::vector<Id> siguenRecintos(Document &documento, const Document &vista, const std::vector<Id> &textos,
                               const std::vector<Cambio> &cambios, const Box &zona, const std::vector<Document> &hojas,
                               SuperficiesAlDia &hecho) {
    const bool soloTextos = std::ranges::all_of( // written, or copied alone
        cambios, [](const Cambio &cambio) { return TextoDe(cambio.after ? *cambio.after : *cambio.before); });
    const bool conMuros = std::ranges::any_of(cambios, VaAparte); // then a part of the plan goes, open as it may be
    std::vector<Rotulo> rotulos;
    std::vector<Id> ajenos, acertados, figuras;
    for (const Id id : textos) {
        const Text &texto = *TextoDe(documento[id]);
        if (!zona.contains(texto.position) || !LeeSuperficie(texto.string)) continue;
        if (documento[id].properties().has(esquina)) continue;
        const Point medio = vista.box(documento[id]).centre(); // where a wall stands upon its beginning
        if (const auto dice = LoQueDice(documento[id], vista, {texto.position, medio})) {
            if (dice->contorno.conLineas) figuras.push_back(id);
            if (Espera(documento[id]) || deUnEstado(documento, documento[id].layer)) acertados.push_back(id);
            continue;
        }
        Rotulo &nuevo = rotulos.emplace_back(id, texto.position, ContornoAlrededor(vista, texto.position));
        if (!nuevo.ahora) nuevo.donde = medio, nuevo.ahora = ContornoAlrededor(vista, medio);
    }
    if (std::ranges::none_of(cambios, [](const Cambio &c) { return EsCaraMuro(c.before ? *c.before : *c.after); }))
        figuras.clear();
    if (rotulos.empty() && acertados.empty() && figuras.empty()) return ajenos;
    const Document antes = beforeStep(vista, cambios);
    for (const Id id : figuras) { // where its wall is open now, a desk may close the room as it was
        const Text &texto = *TextoDe(documento[id]);
        const EntityPtr viejo = antes.find(id);
        if (viejo && DiceArea(*viejo, SalaAlrededor(antes, TextoDe(*viejo)->position)))
            rotulos.emplace_back(id, texto.position, SalaAlrededor(vista, texto.position));
    }
    for (const Id id : acertados) {
        const EntityPtr viejo = antes.find(id);
        if (!viejo || viejo->shape != documento[id].shape ||
            LoQueDice(*viejo, antes, {TextoDe(*viejo)->position, antes.box(*viejo).centre()}))
            continue;
        if (!Espera(*viejo)) {
            ajenos.push_back(id); // its room may be as large as another now
        } else if (!EsperaAparte(*viejo)) {
            PonEspera(documento, id, false); // it is right again
        }
    }
    std::optional<Document> entero, enteroAhora;
    const bool vienenMuros = !MurosDibujados(vista, cambios).empty();
    std::erase_if(rotulos, [&](Rotulo &rotulo) {
        const EntityPtr viejo = antes.find(rotulo.id);
        const Text *texto = viejo ? TextoDe(*viejo) : nullptr, &escrito = *TextoDe(documento[rotulo.id]);
        if (texto && texto->string == escrito.string) { // not written in this step
            rotulo.llevado = !conMuros && !MismoPunto(texto->position, escrito.position);
            if (deciaUno(rotulo, *viejo, documento[rotulo.id], antes, vista)) {
                if (rotulo.ahora || !(rotulo.llevado || Espera(*viejo))) return false;
                PonEspera(documento, rotulo.id, true, true);
                return true;
            }
            if (EsperaAparte(*viejo) && !rotulo.llevado) return true;
            ajenos.push_back(rotulo.id);
            rotulo.eraConOculto = !Espera(*viejo) && diceConLoOculto(*viejo, antes, entero) &&
                                  !diceConLoOculto(documento[rotulo.id], vista, enteroAhora);
            rotulo.esperaba = Espera(*viejo) || diceConLoOculto(*viejo, antes, entero);
            rotulo.deFigura = ParteEnEspera(*viejo) == esperaFigura;
            // A room takes neither the cell of a table nor a part of a hall, and such a part not the whole hall. Beside
            // what is hidden an area follows its room as the floor of that does.
            if (rotulo.eraConOculto && !vienenMuros)
                rotulo.ahora = SalaAlrededor(*enteroAhora, rotulo.donde);
            else
                rotulo.ahora =
                    (rotulo.llevado || !rotulo.deFigura ? SalaAlrededor : FiguraAlrededor)(vista, rotulo.donde);
        } else if (!viejo && !soloTextos) {
            rotulo.esperaba = vinoConSuRecinto(antes, vista, documento[rotulo.id], rotulo.ahora, textos);
            rotulo.llevado = rotulo.esperaba && rotulo.ahora;
        }
        if (!rotulo.esperaba) PonEspera(documento, rotulo.id, false);
        return !rotulo.esperaba;
    });
    const QStringList ocultos = CapasDeMurosOcultos(vista);
    for (const Rotulo &uno : rotulos) {
        const Layer &capa = documento.layers()[documento[uno.id].layer];
        const bool valeAlli = std::ranges::any_of(hojas, [&](const Document &hoja) {
            return !hoja.layers()[capa.id].frozen && DiceArea(documento[uno.id], ContornoAlrededor(hoja, uno.donde));
        });
        const bool sigue = !capa.locked && !valeAlli;
        const bool ocupado = (uno.esperaba || !Contiene(uno.antes, uno.donde)) && // by the area of that room
                             std::ranges::any_of(textos, [&](Id id) { return rotula(vista[id], uno.ahora); });
        const bool vale = sigue && uno.ahora && !ocupado && std::ranges::none_of(rotulos, [&](const Rotulo &otro) {
                              return &otro != &uno && Contiene(uno.ahora, otro.donde) && // of another room
                                     !Contiene(uno.antes, otro.donde);
                          });
        if (vale)
            ++hecho.nuevas;
        else if ((!uno.esperaba || uno.eraConOculto) && !valeAlli)
            ++hecho.dudosas;
        if (vale && !MismoPunto(uno.va, {}))
            editing::transform(documento, AgrupaEnlazados(documento, conSuNombre(documento, uno)),
                               Transform::move(uno.va));
        if (vale)
            documento.change(uno.id, [&](Entity &entidad) {
                auto *lineas = entidad.as<MultilineText>();
                Text &texto = lineas ? lineas->text : *entidad.as<Text>();
                texto.string = ConSuperficie(texto.string, Superficie(*uno.ahora));
                if (!uno.eraConOculto || vienenMuros)
                    entidad.editProperties([&](Properties &p) { AnotaOcultos(p, ocultos); });
            });
        const bool aparte = !vale && !uno.ahora && uno.llevado;
        if (sigue && !vale && !aparte && uno.deFigura)
            PonEspera(documento, uno.id, esperaFigura);
        else if (sigue)
            PonEspera(documento, uno.id, !vale, aparte);
    }
    return ajenos;
}

// Where a room gets an area of its own, the one that stood there before may be that of the next room, from which a wall
// has parted it: moved there, it tells of that.
void cedenSitio(Document &documento, const std::vector<Cambio> &cambios) {
    for (const auto &[antes, ahora, espacio] : cambios) {
        const Text *nuevo = !antes && espacio == documento.model() ? TextoDe(*ahora) : nullptr;
        if (!nuevo || !LeeSuperficie(nuevo->string)) continue;
        const auto recinto = ContornoAlrededor(documento, nuevo->position);
        if (!DiceArea(*ahora, recinto)) continue;
        const Box caja = Pieza(recinto->lazos.front()).caja;
        for (const Id id :
             documento.in(caja, Reach::Crossing, {.kinds = {Kind::Text, Kind::MultilineText}, .locked = false}))
            if (id != ahora->id && rotula(documento[id], recinto)) PonEspera(documento, id, true);
    }
}

} // namespace

Properties EsquinasMedidas(const Document &documento, const Contorno &contorno) {
    Properties esquinas;
    if (documento.space() != documento.model() || contorno.lazos.empty()) return esquinas;
    std::vector<Point> puntos;
    for (const Vertex &vertice : contorno.lazos.front().vertices)
        puntos.push_back(vertice.at);
    ponEsquinas(esquinas, puntos);
    return esquinas;
}

SuperficiesAlDia SiguenSuperficies(Document &documento, const std::vector<Cambio> &cambios,
                                   const SitiosEnMuros &sitios) {
    if (std::ranges::count(cambios, documento.model(), &Cambio::space) > 5000) return {}; // whole plans go as they are
    SuperficiesAlDia hecho = siguenEsquinas(documento, cambios, sitios);
    const auto [cambiada, capas] = zonaDe(documento, cambios);
    const Box zona = cambiada.grown(20 / ajustes.metrosPorUnidad()); // as far as a room reaches
    SiguenEnHojas(documento, cambios, zona, hecho);
    if (zona.empty()) return hecho;
    cedenSitio(documento, cambios);
    const std::vector<Document> hojas = enHojas(documento, capas);
    std::vector<Id> textos =
        documento.concerning(zona, {.kinds = {Kind::Text, Kind::MultilineText}}, documento.model());
    std::map<QStringList, std::vector<Id>> deOtroEstado; // by what is hidden there
    std::erase_if(textos, [&](Id id) {
        const QStringList ocultos = OcultosAlMedir(documento, documento[id]);
        if (!ocultos.empty()) deOtroEstado[ocultos].push_back(id);
        return !ocultos.empty();
    });
    const std::vector<Id> ajenos = siguenRecintos(documento, documento, textos, cambios, zona, hojas, hecho);
    for (const auto &[ocultos, suyos] : deOtroEstado)
        siguenRecintos(documento, SinMurosDe(documento, ocultos), suyos, cambios, zona, hojas, hecho);
    std::vector<Id> ocultos =
        documento.concerning(zona, {.kinds = {Kind::Text, Kind::MultilineText}, .unseen = true}, documento.model());
    std::erase_if(ocultos, [&](Id id) {
        return !documento.layers()[documento[id].layer].frozen || !LeeSuperficie(TextoDe(documento[id])->string);
    });
    for (const Layout &hoja : documento.layouts()) { // what is hidden here follows as the sheet that shows it does
        if (hoja.space == documento.model()) continue;
        const auto ensena = [&](Id id) { return !OcultaEn(documento, hoja.id, documento[id].layer); };
        std::vector<Id> suyos;
        std::ranges::copy_if(ocultos, std::back_inserter(suyos), ensena);
        const bool otros = std::ranges::any_of(ajenos, ensena);
        if (suyos.empty() && !otros) continue;
        const Document vista = ComoEnHoja(documento, hoja);
        if (otros) { // and what is right only there, without the walls that stand in its room here
            const Document antes = beforeStep(vista, cambios);
            std::ranges::copy_if(ajenos, std::back_inserter(suyos), [&](Id id) {
                return ensena(id) && DiceArea(antes[id], ContornoAlrededor(antes, TextoDe(antes[id])->position));
            });
        }
        siguenRecintos(documento, vista, suyos, cambios, zona, hojas, hecho);
    }
    return hecho;
}
