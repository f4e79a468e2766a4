#include "estirados.h"

#include "acortados.h"
#include "caras_muro.h"
#include "document/editing.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "hueco_muro.h"
#include "muros.h"
#include "piezas.h"
#include "tramo_estirado.h"

#include <ranges>
#include <set>

using namespace engine;

namespace {

struct Linea {
    std::size_t tramo = 0;
    int lado = 0;
    friend bool operator==(const Linea &, const Linea &) = default;
};
struct Esquina {
    Point antes{}, ahora{};
    Point hueco{};                                // the middle of the opening that ends there, or the corner itself
    std::vector<Linea> lineas{};                  // on which it lies
    std::vector<Linea> topes{};                   // at which it ends without opening them
    std::vector<std::size_t> enfrente{}, jamba{}; // across the wall, and beyond the opening
    bool hecha = false;
    bool corrida = false; // along a wall that stays, with its opening
    bool fija = false;    // another one that stays ends there
};

class Estirados {
public:
    Estirados(const Document &d, std::function<bool(Point)> que, Point b, std::span<const Id> ids,
              std::span<const Id> estas = {})
        : documento(d), dentro(std::move(que)), base(b), quietas(estas.begin(), estas.end()) {
        for (const Id id : ids) {
            const EntityPtr cara = documento.find(id);
            const auto muro = cara && EsCaraMuro(*cara) && !lineas.contains(id) ? MuroDe(documento, id) : std::nullopt;
            if (!muro) continue;
            const auto &[una, otra] = muro->caras;
            const auto cuantas = cuantasDentro(*muro);
            if (!cuantas || (cuantas == 4 && quietas.empty())) continue;
            const Muros suyos = Entero(*muro) ? Muros{*muro} : Siguientes(documento, *muro);
            const Cara &larga = Largo(una) > cerca ? una : otra;
            for (const Muro &suyo : suyos)
                if (Entero(suyo) && libre(suyo) && (EnLinea(suyo.caras[0], larga) || EnLinea(suyo.caras[1], larga)))
                    leeTramo(suyo);
        }
        for (const auto &[id, linea] : std::map(lineas))
            if (const Cara &cara = tramos[linea.tramo].antes[0]; dentro(cara.start) != dentro(cara.end)) leeTopes(id);
        for (int vez = 0; vez < 2; ++vez) // those that meet them may have to turn, too
            for (const auto &[id, linea] : std::map(lineas))
                leeEsquinas(id);
        for (const Esquina &esquina : esquinas) // where three meet in one point, that one leads
            for (const Linea &linea : esquina.lineas)
                if (esquina.lineas.size() > 2 && dentro(esquina.antes))
                    tramos[linea.tramo].pasaPor(esquina.antes, linea.lado);
        for (const auto &[sitio, esquina] : std::map(sitios))
            if (EsMocheta(documento[sitio.first])) leeHueco(documento[sitio.first]);
    }

    void calcula(Point paso) {
        // A wall that ends in the corner of two others turns with it.
        for (int vez = 0; vez < 8; ++vez) {
            coloca(paso);
            const std::size_t antes = llevados.size();
            for (const Esquina &esquina : esquinas)
                if (esquina.lineas.size() > 2 && esquina.hecha && !pasanTodas(esquina))
                    llevados.emplace_back(esquina.antes, esquina.ahora);
            if (const auto caida = llevados.size() == antes ? masCaida() : std::nullopt) llevados.push_back(*caida);
            if (llevados.size() == antes) return;
        }
    }

    // What lies in a wall that has turned; nothing where none has.
    std::optional<Transform> llevada(Point p, bool conVentana) const {
        for (const TramoEstirado &tramo : tramos)
            if (tramo.gira && ContieneMuro({.caras = tramo.antes}, p)) return lleva(tramo, p, conVentana);
        return {};
    }

    // Faces, jambs and what stands between those, as they are to be.
    std::vector<Entity> cambiadas() const {
        std::map<Id, Entity> todas;
        for (const auto &[sitio, cual] : sitios)
            ponExtremo(todas.try_emplace(sitio.first, documento[sitio.first]).first->second, sitio.second,
                       esquinas[cual].ahora);
        for (const Hueco &hueco : huecos)
            if (tramos[hueco.cara.tramo].gira || esquinas[hueco.esquina].corrida)
                for (const EntityPtr &abertura : hueco.aberturas) {
                    Entity llevada = *abertura;
                    llevada.shape = curves::transformed(abertura->shape, movimiento(hueco));
                    todas.emplace(llevada.id, llevada);
                }
        std::vector<Entity> cambiadas;
        for (const auto &[id, entidad] : todas)
            if (!(entidad == documento[id])) cambiadas.push_back(entidad);
        return cambiadas;
    }
    // What was measured from a corner.
    std::vector<Entity> cotas() const {
        std::map<Id, Entity> llevadas;
        for (const Esquina &esquina : esquinas) {
            const Box aqui = Box(esquina.antes, esquina.antes).grown(cerca);
            if (esquina.ahora == esquina.antes) continue;
            for (const Id id : documento.concerning(aqui, {.kinds = {Kind::Dimension}, .locked = false})) {
                Shape &cota = llevadas.try_emplace(id, documento[id]).first->second.shape;
                cota = curves::stretched(cota, aqui, esquina.ahora - esquina.antes);
            }
        }
        std::vector<Entity> cambiadas;
        for (const auto &[id, cota] : llevadas)
            if (!(cota == documento[id])) cambiadas.push_back(cota);
        return cambiadas;
    }

private:
    struct Hueco {
        Linea cara{};            // from which it was placed
        std::size_t esquina = 0; // of one of its jambs, on that face
        std::vector<EntityPtr> aberturas{};
    };

    Transform movimiento(const Hueco &hueco) const {
        const Esquina &esquina = esquinas[hueco.esquina];
        return Transform::move(esquina.ahora) *
               Transform::rotate({}, tramos[hueco.cara.tramo].giro(esquina.antes, esquina.ahora, hueco.cara.lado)) *
               Transform::move(Point{} - esquina.antes);
    }
    std::ptrdiff_t cuantasDentro(const Muro &muro) const {
        const auto &[una, otra] = muro.caras;
        return std::ranges::count_if(std::array{una.start, una.end, otra.start, otra.end}, dentro);
    }
    Point movido(Point p, Point paso) const {
        if (dentro(p)) return p + paso;
        for (const auto &[antes, ahora] : std::views::reverse(llevados))
            if (MismoPunto(antes, p)) return ahora;
        return p;
    }
    // The wall that has slid farthest off the end of the one at which it ended: that end takes it along.
    std::optional<std::pair<Point, Point>> masCaida() const {
        std::optional<std::pair<Point, Point>> hallada;
        double mayor = cerca;
        const auto falta = [](const Cara &cara, Point p) { return curves::nearest(FormaDe(cara), p)->distance; };
        const auto enNada = [&](Point p) {
            return std::ranges::none_of(
                esquinas, [&](const Esquina &otra) { return otra.lineas.size() > 1 && MismoPunto(otra.antes, p); });
        };
        for (const Esquina &esquina : esquinas)
            for (const auto &[cual, lado] : esquina.lineas) {
                const TramoEstirado &tramo = tramos[cual];
                const Cara &antes = tramo.antes[lado];
                const double desde = distance(esquina.antes, antes.start), hasta = distance(esquina.antes, antes.end);
                const auto sigueEnElla = [&, &antes = antes, &ahora = tramo.ahora[lado]](std::size_t otra) {
                    return falta(antes, esquinas[otra].antes) < cerca && falta(ahora, esquinas[otra].ahora) < cerca;
                };
                if (!esquina.hecha || dentro(esquina.antes) || esquina.lineas.size() != 2 ||
                    std::min(desde, hasta) < cerca || falta(antes, esquina.antes) > cerca ||
                    (enNada(ExtremoDe(antes, hasta < desde)) && // the free end makes a corner with it
                     std::ranges::any_of(esquina.enfrente, sigueEnElla)))
                    continue;
                if (const double fuera = falta(tramo.ahora[lado], esquina.ahora); fuera > mayor) {
                    mayor = fuera;
                    hallada = {esquina.antes, tramo.lleva(esquina.antes, hasta < desde)(esquina.antes)};
                }
            }
        return hallada;
    }
    bool pasanTodas(const Esquina &esquina) const {
        return std::ranges::all_of(esquina.lineas, [&](const Linea &linea) {
            return distance(Pie(tramos[linea.tramo].ahora[linea.lado], esquina.ahora), esquina.ahora) <
                   Redondeo(esquina.ahora);
        });
    }
    void coloca(Point paso) {
        for (TramoEstirado &tramo : tramos)
            tramo.mueve([&](Point p) { return movido(p, paso); });
        for (Esquina &esquina : esquinas) {
            esquina.ahora = movido(esquina.antes, paso);
            esquina.hecha = cruza(esquina);
            esquina.corrida = false;
        }
        for (const Hueco &hueco : huecos)
            corre(hueco);
        sigue(&Esquina::enfrente);
        sigue(&Esquina::jamba);
        for (Esquina &esquina : esquinas)
            if (!esquina.hecha && !esquina.lineas.empty())
                if (const auto &[cual, lado] = esquina.lineas.front(); tramos[cual].gira)
                    esquina.ahora = Pie(tramos[cual].ahora[lado],
                                        lleva(tramos[cual], esquina.antes, dentro(esquina.hueco))(esquina.antes));
    }

    bool libre(const Muro &muro) const {
        return !lineas.contains(muro.ids[0]) && !quietas.contains(muro.ids[0]) && !quietas.contains(muro.ids[1]);
    }

    // Whether a wall that ends there between its corners goes along whole.
    bool llevaTabique(const TramoEstirado &tramo, std::size_t cual) const {
        if (!dentro(tramo.antes[0].start) && !dentro(tramo.antes[0].end)) return false; // that one slides along it
        for (const auto &[id, linea] : lineas) {
            if (linea.tramo != cual) continue;
            for (const Point p : ExtremosCara(documento[id])) {
                const Cara &cara = tramo.antes[std::size_t(linea.lado)];
                if (!dentro(p) || MismoPunto(p, cara.start) || MismoPunto(p, cara.end)) continue;
                for (const Id otra : documento.at(p, cerca, CarasLibres)) {
                    const auto tabique = lineas.contains(otra) ? std::nullopt : MuroDe(documento, otra);
                    if (tabique && Entero(*tabique) && cuantasDentro(*tabique) == 4) return true;
                }
            }
        }
        return false;
    }

    // Whether a wall goes along whole, up to one that lies across, and what is in line with it behind that stays. One
    // that is pulled by the corner with another goes on through the wall that it crosses.
    bool acabaEnCruce(const TramoEstirado &tramo, std::size_t cual) const {
        const auto esSuya = [&](Id id) {
            const auto suya = lineas.find(id);
            return suya != lineas.end() && suya->second.tramo == cual;
        };
        const auto corta = [&](Point p) {
            const std::vector<Id> aqui = documento.at(p, cerca, LineasDeMuro);
            return std::ranges::count_if(aqui, esSuya) == 1 && aqui.size() > 1 &&
                   std::ranges::none_of(aqui, [&](Id id) { return EsMocheta(documento[id]); });
        };
        for (const int extremo : {0, 1}) {
            const std::array punta{ExtremoDe(tramo.antes[0], extremo), ExtremoDe(tramo.antes[1], extremo)};
            for (const Id id : dentro(punta[0]) ? documento.at(punta[0], cerca, CarasLibres) : std::vector<Id>{})
                if (const EntityPtr otra = esSuya(id) ? nullptr : EntidadEnlazada(documento, documento[id]);
                    otra && ExtremoEnPunto(punta[1], *otra))
                    return false;
        }
        const auto esPunta = [&](Point p) {
            return std::ranges::any_of(
                tramo.antes, [&](const Cara &cara) { return MismoPunto(p, cara.start) || MismoPunto(p, cara.end); });
        };
        bool hay = false;
        for (const auto &[id, linea] : lineas) {
            const auto muro = linea.tramo == cual && !linea.lado ? MuroDe(documento, id) : std::nullopt;
            const auto cuantas = muro ? cuantasDentro(*muro) : 0;
            if (!cuantas) continue;
            if (cuantas != 4) return false;
            const auto &[una, otra] = muro->caras;
            for (const Point p : {una.start, una.end}) {
                const Point enfrente = distance(p, otra.start) < distance(p, otra.end) ? otra.start : otra.end;
                hay = hay || (!esPunta(p) && !esPunta(enfrente) && corta(p) && corta(enfrente));
            }
        }
        return hay;
    }

    // Whether the user took out what was between two pieces: on one side their faces end in the open.
    bool cortado(const std::array<Cara, 2> &unas, const std::array<Cara, 2> &otras, int extremo) const {
        return std::ranges::any_of(std::array{0, 1}, [&](int lado) {
            const Point fin = ExtremoDe(unas[lado], extremo);
            return !MismoPunto(fin, ExtremoDe(otras[lado], 1 - extremo)) &&
                   documento.at(fin, cerca, {.kinds = LineasDeMuro.kinds, .tags = LineasDeMuro.tags}).size() == 1;
        });
    }

    void leeTramo(const Muro &muro, Tras tras = Tras::Todo) {
        TramoEstirado tramo{.antes = muro.caras, .enteras = muro.caras};
        const std::size_t cual = tramos.size();
        for (const std::size_t lado : {0, 1})
            lineas[muro.ids[lado]] = {cual, int(lado)};
        RecorrePiezas(documento, muro, tras, [&](const Muro &otro) {
            const std::size_t lado = !EnLinea(tramo.antes[0], otro.caras[0]);
            std::array caras{otro.caras[lado], otro.caras[1 - lado]};
            if (!libre(otro) || !EnLinea(tramo.antes[0], caras[0]) || !EnLinea(tramo.antes[1], caras[1])) return false;
            const Cara &larga = caras[Largo(caras[0]) < cerca];
            if (!larga.radio && dot(RumboEn(larga, {}), RumboEn(tramo.antes[0], {})) < 0)
                for (Cara &cara : caras)
                    std::swap(cara.start, cara.end);
            const bool detras =
                distance(caras[0].start, tramo.antes[0].end) < distance(caras[0].end, tramo.antes[0].start);
            if (cortado(tramo.antes, caras, detras)) return false;
            lineas[otro.ids[lado]] = {cual, 0};
            lineas[otro.ids[1 - lado]] = {cual, 1};
            for (const std::size_t cara : {0, 1})
                ExtremoDe(tramo.antes[cara], detras) = ExtremoDe(caras[cara], detras);
            if (Entero(otro))
                for (const std::size_t cara : {0, 1})
                    ExtremoDe(tramo.enteras[cara], detras) = ExtremoDe(caras[cara], detras);
            return true;
        });
        if (tras == Tras::Todo && // half a house: it bends where the other half begins
            (llevaTabique(tramo, cual) || acabaEnCruce(tramo, cual))) {
            std::erase_if(lineas, [&](const auto &suya) { return suya.second.tramo == cual; });
            return leeTramo(muro, Tras::Huecos);
        }
        tramo.firme = MismoPunto(tramo.antes[1].start, base) || MismoPunto(tramo.antes[1].end, base);
        tramos.push_back(tramo);
    }

    // The walls that end at this face without opening it, as new ones do where the old ones were locked.
    void leeTopes(Id id) {
        const Entity cara = documento[id];
        for (const Id otra : documento.in(documento.box(cara), Reach::Crossing, CarasLibres)) {
            const auto acaba = [&](Point p) {
                return !ExtremoEnPunto(p, cara) && curves::nearest(cara.shape, p)->distance < cerca;
            };
            if (lineas.contains(otra) || std::ranges::none_of(ExtremosCara(documento[otra]), acaba)) continue;
            if (const auto muro = MuroDe(documento, otra); muro && Entero(*muro) && libre(*muro)) leeTramo(*muro);
        }
    }

    void leeEsquinas(Id id) {
        const EntityPtr cara = documento.find(id), otra = EntidadEnlazada(documento, *cara);
        for (const int extremo : {0, 1}) {
            const std::size_t aqui = esquinaEn(ExtremosCara(*cara)[extremo]),
                              alli = esquinaEn(ExtremosCara(*otra)[extremo]);
            esquinas[aqui].enfrente.push_back(alli);
        }
    }
    std::size_t esquinaEn(Point p) {
        Esquina esquina{.antes = p, .hueco = p};
        std::vector<std::pair<Id, int>> acaban;
        for (const Id id : documento.at(p, cerca, LineasDeMuro)) {
            if (const auto suya = lineas.find(id); suya != lineas.end() && !ExtremoEnPunto(p, documento[id]))
                esquina.topes.push_back(suya->second);
            for (const int extremo : {0, 1}) {
                if (!MismoPunto(ExtremosCara(documento[id])[extremo], p)) continue;
                if (quietas.contains(id)) {
                    esquina.fija = !dentro(p);
                    continue;
                }
                if (const auto conocida = sitios.find({id, extremo}); conocida != sitios.end()) return conocida->second;
                acaban.emplace_back(id, extremo);
                if (!EsCaraMuro(documento[id])) continue;
                if (!lineas.contains(id))
                    if (const auto muro = MuroDe(documento, id); muro && Entero(*muro)) leeTramo(*muro);
                if (const auto suya = lineas.find(id);
                    suya != lineas.end() && !std::ranges::count(esquina.lineas, suya->second))
                    esquina.lineas.push_back(suya->second);
            }
        }
        for (const auto &sitio : acaban)
            sitios[sitio] = esquinas.size();
        esquinas.push_back(std::move(esquina));
        return esquinas.size() - 1;
    }

    void leeHueco(const Entity &mocheta) {
        const EntityPtr otra = EntidadEnlazada(documento, mocheta);
        if (!otra || otra->kind() != Kind::Line || otra->id < mocheta.id) return;
        const auto [a, b] = ExtremosCara(mocheta);
        auto [c, d] = ExtremosCara(*otra);
        if (dot(b - a, d - c) < 0) std::swap(c, d);
        const Point medio = midpoint(midpoint(a, b), midpoint(c, d));
        const std::array aqui{esquinaEn(a), esquinaEn(b)}, alli{esquinaEn(c), esquinaEn(d)};
        for (const int k : {0, 1}) {
            esquinas[aqui[k]].hueco = esquinas[alli[k]].hueco = medio;
            esquinas[aqui[k]].jamba.push_back(alli[k]);
            esquinas[alli[k]].jamba.push_back(aqui[k]);
        }
        const auto suyo = std::ranges::find_if(esquinas[aqui[0]].lineas, [&](const Linea &linea) {
            return std::ranges::count(esquinas[aqui[1]].lineas, Linea{linea.tramo, 1 - linea.lado});
        });
        if (suyo == esquinas[aqui[0]].lineas.end()) return;
        huecos.push_back({*suyo, aqui[0], {}});
        for (const Id id : AberturasEntre(documento, {mocheta.id}))
            huecos.back().aberturas.push_back(documento.find(id));
    }

    // With the end inside the window, or the other one.
    Transform lleva(const TramoEstirado &tramo, Point p, bool conVentana) const {
        return tramo.lleva(p, dentro(ExtremoDe(tramo.antes[tramo.firme], 0)) != conVentana);
    }

    // Whether a wall that goes whole still ends on that face, which stays: it may be a slanted one.
    bool vaALoLargo(const Esquina &esquina, const Cara &fija) const {
        return std::ranges::any_of(esquina.lineas, [&](const Linea &linea) {
            const Cara &suya = tramos[linea.tramo].antes[linea.lado], &nueva = tramos[linea.tramo].ahora[linea.lado];
            const auto corte = CorteCaras(nueva, fija, esquina.ahora);
            const auto llega = [&](const Cara &c) { return curves::nearest(FormaDe(c), *corte)->distance < cerca; };
            const auto sigue = [&](Id id) { // behind others that end there
                const EntityPtr otra = documento.find(id);
                return otra && EnLinea(fija, *CaraDe(otra->shape)) && llega(*CaraDe(otra->shape));
            };
            return dentro(suya.start) && dentro(suya.end) && corte &&
                   (llega(fija) || std::ranges::any_of(quietas, sigue));
        });
    }

    // Where walls of different directions meet, or one ends on the face of a locked one, or without opening it.
    bool cruza(Esquina &esquina) const {
        std::vector<Cara> suyas;
        for (const Linea &linea : esquina.lineas)
            suyas.push_back(tramos[linea.tramo].ahora[linea.lado]);
        std::vector<Cara> todas = suyas;
        for (const Linea &tope : esquina.topes)
            if (tramos[tope.tramo].gira) todas.push_back(tramos[tope.tramo].ahora[tope.lado]);
        for (const Id id : documento.at(esquina.antes, cerca, CarasTodas))
            if (const Cara fija = *CaraDe(documento[id].shape);
                (documento.layers()[documento[id].layer].locked || quietas.contains(id) ||
                 !ExtremoEnPunto(esquina.antes, documento[id])) &&
                (!lineas.contains(id) || !tramos[lineas.at(id).tramo].gira) && // it is elsewhere now
                (EstaEn(fija, esquina.ahora) || vaALoLargo(esquina, fija)))
                todas.push_back(fija);
        double abierto = 0.02;
        std::optional<Point> corte;
        for (const Cara &a : suyas)
            for (const Cara &b : todas) {
                const double angulo = std::abs(cross(RumboEn(a, esquina.ahora), RumboEn(b, esquina.ahora)));
                if (angulo <= abierto) continue;
                abierto = angulo;
                corte = CorteCaras(a, b, esquina.ahora);
            }
        if (corte && distance(*corte, esquina.ahora) > Redondeo(esquina.ahora)) esquina.ahora = *corte;
        return corte.has_value();
    }

    // An opening that is moved off its wall goes along it instead.
    void corre(const Hueco &hueco) {
        Esquina &esquina = esquinas[hueco.esquina];
        const TramoEstirado &tramo = tramos[hueco.cara.tramo];
        const Point pie = Pie(tramo.ahora[hueco.cara.lado], esquina.ahora);
        if (esquina.hecha || tramo.gira || distance(pie, esquina.ahora) < Redondeo(pie)) return;
        esquina.ahora = pie;
        esquina.hecha = esquina.corrida = true;
    }

    // What has a place beside a corner keeps it.
    void sigue(std::vector<std::size_t> Esquina::*cuales) {
        std::vector<std::size_t> nuevas;
        for (std::size_t i = 0; i < esquinas.size(); ++i) {
            Esquina &esquina = esquinas[i];
            const Esquina *junto = nullptr;
            for (const std::size_t otra : esquina.*cuales)
                if (const Esquina &suya = esquinas[otra];
                    suya.hecha &&
                    (!junto || distance(suya.antes, esquina.antes) < distance(junto->antes, esquina.antes)))
                    junto = &suya;
            if (esquina.hecha || esquina.fija || !junto || esquina.lineas.empty()) continue;
            const TramoEstirado &tramo = tramos[esquina.lineas.front().tramo];
            if (!tramo.gira && MismoPunto(junto->ahora - junto->antes, esquina.ahora - esquina.antes)) continue;
            if (!tramo.gira && !junto->corrida && cuales == &Esquina::jamba &&
                dentro(junto->antes) != dentro(esquina.antes)) // the opening becomes wider or narrower
                continue;
            const Point suya = junto->ahora + Transform::rotate({}, tramo.giro(junto->antes, junto->ahora))(
                                                  esquina.antes - junto->antes);
            esquina.ahora = Pie(tramo.ahora[esquina.lineas.front().lado], suya);
            nuevas.push_back(i);
        }
        for (const std::size_t i : nuevas)
            esquinas[i].hecha = true;
    }

    void ponExtremo(Entity &entidad, int extremo, Point donde) const {
        if (auto *linea = entidad.as<Line>()) {
            ExtremoDe(*linea, extremo) = donde;
            return;
        }
        const auto suya = lineas.find(entidad.id);
        Cara cara = *CaraDe(entidad.shape);
        if (suya == lineas.end() || (!tramos[suya->second.tramo].gira && MismoPunto(ExtremoDe(cara, extremo), donde)))
            return;
        const Cara &entera = tramos[suya->second.tramo].ahora[suya->second.lado];
        cara.centro = entera.centro;
        cara.radio = entera.radio;
        ExtremoDe(cara, extremo) = donde;
        entidad.shape = FormaDe(cara);
    }

    const Document &documento;
    const std::function<bool(Point)> dentro;
    const Point base;
    const std::set<Id> quietas;
    std::vector<TramoEstirado> tramos{};
    std::map<Id, Linea> lineas{}; // of each face
    std::vector<Esquina> esquinas{};
    std::map<std::pair<Id, int>, std::size_t> sitios{}; // of the ends of faces and jambs
    std::vector<Hueco> huecos{};
    std::vector<std::pair<Point, Point>> llevados{}; // ends of walls that follow a corner
};

// An opening whose wall is still there goes along it.
Point enSuMuro(const Document &documento, Id abertura, Point paso) {
    const Insert &suya = *documento[abertura].as<Insert>();
    for (const Id id : documento.at(suya.position, cerca, CarasTodas))
        if (const Point rumbo = RumboEn(*CaraDe(documento[id].shape), suya.position);
            !SeCruzan(rumbo, polar({}, suya.rotation, 1)))
            return rumbo * dot(rumbo, paso);
    return paso;
}

} // namespace

void EstiraMuros(Document &documento, const std::function<bool(Point)> &dentro, Point base, Point paso,
                 const std::map<Id, bool> &sacadas, std::span<const Id> ids, std::span<const Id> quietas,
                 const std::function<void()> &estira) {
    Estirados muros(documento, dentro, base, ids, quietas);
    estira();
    muros.calcula(paso);
    for (const Entity &cambiada : muros.cambiadas())
        documento.put(cambiada);
    for (const auto &[id, conVentana] : sacadas) {
        const auto llevada = muros.llevada(documento[id].as<Insert>()->position, conVentana);
        if (llevada || conVentana)
            editing::transform(documento, std::array{id},
                               llevada ? *llevada : Transform::move(enSuMuro(documento, id, paso)));
    }
}

// What a wall meets there, and what is in line with it behind that.
static std::vector<Id> deAhiEnAdelante(const Document &documento, const Muro &muro, int extremo) {
    std::vector<Id> caras;
    const std::array fin = FinalDe(muro, extremo);
    const auto suma = [&](const Muro &otro) { caras.insert(caras.end(), otro.ids.begin(), otro.ids.end()); };
    for (const Point p : fin)
        for (const Id id : documento.at(p, cerca, CarasLibres))
            if (const auto otro = std::ranges::count(muro.ids, id) ? std::nullopt : MuroDe(documento, id)) suma(*otro);
    const Point medio = midpoint(fin[0], fin[1]), fuera = Direccion(muro) * (extremo ? 1 : -1);
    RecorrePiezas(documento, muro, Tras::Todo, [&](const Muro &otro) {
        if (!EnLinea(muro.caras[0], otro.caras[0]) && !EnLinea(muro.caras[0], otro.caras[1])) return false;
        if (dot(midpoint(otro.caras[0].start, otro.caras[0].end) - medio, fuera) > 0) suma(otro);
        return true;
    });
    return caras;
}

static std::vector<Entity> conEsquinas(const Document &documento, Id cara, int extremo, Point hasta,
                                       bool sola = false) {
    const auto muro = MuroDe(documento, cara);
    if (!muro) return {};
    const std::array fin = FinalDe(*muro, extremo);
    const Point desde = fin[cara == muro->ids[1]];
    std::vector<Point> esquinas(fin.begin(), fin.end());
    std::vector<Id> aberturas;
    for (const auto &[mocheta, sitio] : HuecosEn(documento, *muro, extremo)) {
        const std::array enfrente = FinalDe(sitio, 1);
        const Point eje = Unidad(enfrente[0] - sitio.caras[0].start);
        const std::vector<Id> suyas = AberturasEntre(documento, {mocheta});
        hasta = desde + eje * dot(hasta - desde, eje); // both sides of the opening stay in line
        if (MismoPunto(hasta, desde) || (suyas.empty() && dot(hasta - enfrente[0], eje) > -cerca))
            return {documento[cara]};
        if (suyas.empty()) continue;
        aberturas = suyas; // a door keeps its width: it goes along
        esquinas.insert(esquinas.end(), enfrente.begin(), enfrente.end());
    }
    const auto dentro = [&](Point p) {
        return std::ranges::any_of(esquinas, [&](Point esquina) { return MismoPunto(p, esquina); });
    };
    std::vector<Id> ids;
    for (const Point esquina : esquinas)
        std::ranges::copy(documento.at(esquina, cerca, CarasLibres), std::back_inserter(ids));
    Estirados muros(documento, dentro, desde, ids,
                    sola ? deAhiEnAdelante(documento, *muro, extremo) : std::vector<Id>());
    muros.calcula(hasta - desde);
    std::vector<Entity> todas = muros.cambiadas();
    std::erase_if(todas, [&](const Entity &una) { // reckoned again, an askew corner is hardly ever quite the same
        if (una.kind() != Kind::Line) return false;
        const std::array antes = ExtremosCara(documento[una.id]), ahora = ExtremosCara(una);
        return distance(antes[0], ahora[0]) < Redondeo(antes[0]) && distance(antes[1], ahora[1]) < Redondeo(antes[1]);
    });
    if (todas.empty()) return todas;
    Document copia(documento);
    std::vector<EntityPtr> caras;
    for (const Entity &cambiada : todas) {
        if (EsCaraMuro(cambiada) && cambiada.kind() == Kind::Line) caras.push_back(documento.find(cambiada.id));
        copia.put(cambiada);
    }
    // Past the end of another wall it parts that one anew.
    if (TapaLoQueSigue(copia, caras, MochetasTodas)) return {documento[cara]};
    for (const Id id : aberturas) {
        todas.push_back(documento[id]);
        todas.back().shape = curves::transformed(documento[id].shape, Transform::move(hasta - desde));
    }
    std::ranges::move(muros.cotas(), std::back_inserter(todas));
    return todas;
}

std::vector<Entity> ConEsquinaEn(const Document &documento, Id cara, int extremo, Point hasta) {
    const std::vector<Entity> juntas = conEsquinas(documento, cara, extremo, hasta);
    if (juntas.empty()) return conEsquinas(documento, cara, extremo, hasta, true); // it goes on behind another wall
    const auto llega = [&](const std::vector<Entity> &todas) {
        const auto suya = std::ranges::find(todas, cara, &Entity::id);
        return suya != todas.end() && distance(ExtremosCara(*suya)[std::size_t(extremo)], hasta) < Rendija();
    };
    if (!MuroDe(documento, cara) || llega(juntas) || (juntas.size() == 1 && juntas.front() == documento[cara]))
        return juntas;
    Document suelta(documento); // it leaves the wall that it met, unless it would have to turn in a jamb
    LimpiaUniones(suelta, cara, extremo);
    const std::vector<Entity> solas = conEsquinas(suelta, cara, extremo, hasta);
    for (const Entity &una : solas)
        suelta.put(una);
    const auto ancho = [&](const Document &donde, int final) {
        const Muro muro = *MuroDe(donde, cara);
        const Point fin = FinalDe(muro, final)[1];
        return distance(Pie(muro.caras[0], fin), fin);
    };
    const auto igual = [&](int final) { return std::abs(ancho(suelta, final) - ancho(documento, 0)) < cerca; };
    return llega(solas) && igual(0) && igual(1) ? solas : juntas;
}
