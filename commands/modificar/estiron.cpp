#include "estiron.h"

#include "acortados.h"
#include "cara.h"
#include "caras_muro.h"
#include "cotas/cota_continua.h"
#include "cotas/cotas_en_muros.h"
#include "document/editing.h"
#include "en_muro.h"
#include "encimados.h"
#include "estirados.h"
#include "frentes.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "hueco_muro.h"
#include "longitud.h"
#include "muros.h"
#include "piezas.h"
#include "schedule/recuento.h"
#include "siguen_muros.h"
#include "sitio_pilar.h"
#include "sitios_en_muros.h"
#include "tocados.h"
#include "ventana_estira.h"

#include <set>

using namespace engine;

namespace {

// Whether an end has gone into an opening. Along a wall that is a little askew it comes to stand beside that. What
// closes an old opening beside a new one, in a reform, was in one already.
bool acabaEnHueco(const Document &documento, const Document &previo, const std::vector<EntityPtr> &caras) {
    return std::ranges::any_of(caras, [&](const EntityPtr &antes) {
        const EntityPtr ahora = documento.find(antes->id);
        const auto fue = [&](Point desde, Point hasta) {
            return !MismoPunto(desde, hasta) && !EnHueco(previo, desde) &&
                   EnHueco(documento, hasta, RumboEn(*CaraDe(ahora->shape), hasta) * (distance(desde, hasta) / 20));
        };
        return ahora && (fue(PrimerExtremoCara(*antes), PrimerExtremoCara(*ahora)) ||
                         fue(SegundoExtremoCara(*antes), SegundoExtremoCara(*ahora)));
    });
}

// Whether a wall ends between the jambs of an opening.
bool hayFinalEntre(const Document &documento, Id mocheta) {
    const auto hueco = EntreMochetas(documento, mocheta);
    if (!hueco) return false;
    const auto dentro = [&](Point p) {
        return std::ranges::any_of(hueco->caras, [&](const Cara &cara) {
            return curves::nearest(FormaDe(cara), p)->distance < cerca && !MismoPunto(p, cara.start) &&
                   !MismoPunto(p, cara.end);
        });
    };
    return std::ranges::any_of(documento.in(CajaDe(*hueco).grown(cerca), Reach::Crossing, CarasLibres),
                               [&](Id id) { return std::ranges::any_of(ExtremosCara(documento[id]), dentro); });
}

// Whether an opening has gone to where one ends.
bool llegaAFinal(const Document &documento, const Document &previo) {
    return std::ranges::any_of(StepObserver::soFar(documento), [&](const auto &cambio) {
        return cambio.before && cambio.after && EsMocheta(*cambio.after) &&
               !(cambio.before->shape == cambio.after->shape) && hayFinalEntre(documento, cambio.after->id) &&
               !hayFinalEntre(previo, cambio.after->id);
    });
}

// Whether a wall has come to lie upon a part of one that runs beside it.
bool tapaAlLado(const Document &documento, const Document &antes, const std::vector<EntityPtr> &caras) {
    return std::ranges::any_of(caras, [&](const EntityPtr &cara) {
        const EntityPtr ahora = documento.find(cara->id);
        if (!ahora || EnLinea(*CaraDe(cara->shape), *CaraDe(ahora->shape))) return false;
        const EntityPtr pareja = EntidadEnlazada(documento, *ahora);
        const Point rumbo = RumboEn(*CaraDe(ahora->shape), {});
        const Box caja = pareja ? CajaDe({.caras = {*CaraDe(ahora->shape), *CaraDe(pareja->shape)}}) : Box();
        return std::ranges::any_of(documento.in(caja, Reach::Crossing, CarasLibres), [&](Id id) {
            return id != cara->id && id != pareja->id && VanJuntos(rumbo, RumboEn(*CaraDe(documento[id].shape), {})) &&
                   TapaUnaParte(documento, cara->id, id) && !TapaUnaParte(antes, cara->id, id);
        });
    });
}

// What measures or fills walls in the window follows those, as after any other tool: some stay. Floors that are not a
// room's go with the window, but for the corners on walls that stay.
void dejaASusMuros(Document &documento, const Document &antes, std::span<const Id> ids) {
    static const Filter deMuro{.tags = {etiqueta::Muro, etiqueta::MuroCurvo, etiqueta::Mocheta}};
    const auto vuelve = [&](Point &aqui, Point era) {
        if (!antes.at(era, cerca, deMuro).empty() || EnHueco(antes, era)) aqui = era;
    };
    const auto queda = [&](Id id) {
        const EntityPtr ahora = documento.find(id);
        return ahora && ahora->shape == antes[id].shape;
    };
    for (const Id id : ids) {
        const EntityPtr una = antes.find(id);
        if (!una || !documento.find(id)) continue;
        if (const Dimension *cota = una->as<Dimension>();
            cota && cota->kind != Dimension::Radius && cota->kind != Dimension::Diameter) {
            documento.change(id, [&](Entity &ahora) {
                vuelve(ahora.as<Dimension>()->first, cota->first);
                vuelve(ahora.as<Dimension>()->second, cota->second);
            });
            VuelveASuCadena(documento, antes, id);
        } else if (const Hatch *trama = una->as<Hatch>()) {
            documento.change(id, [&](Entity &ahora) {
                for (std::size_t i = 0; i < trama->loops.size(); ++i)
                    for (std::size_t j = 0; j < trama->loops[i].vertices.size(); ++j) {
                        const Point era = trama->loops[i].vertices[j].at;
                        Point &aqui = ahora.as<Hatch>()->loops[i].vertices[j].at;
                        const std::vector<Id> suyos = antes.at(era, cerca, deMuro);
                        const auto laLleva = [&](Id suyo) { // along the one that stays
                            const EntityPtr muro = queda(suyo) ? nullptr : documento.find(suyo);
                            return muro && ExtremoEnPunto(aqui, *muro);
                        };
                        if (std::ranges::any_of(suyos, queda) && std::ranges::none_of(suyos, laLleva)) aqui = era;
                    }
            });
        }
    }
}

// Whether the jambs of an opening are no longer parallel: partitions begin at both ends of one, and only one has gone.
bool tuerceJamba(const Document &documento, const Document &previo) {
    const auto paralelas = [](const Document &donde, Id mocheta) {
        const auto hueco = EntreMochetas(donde, mocheta);
        const auto rumbo = [&](int extremo) {
            return Unidad(FinalDe(*hueco, extremo)[1] - FinalDe(*hueco, extremo)[0]);
        };
        return hueco && std::abs(cross(rumbo(0), rumbo(1))) < 0.001;
    };
    return std::ranges::any_of(StepObserver::soFar(documento), [&](const auto &cambio) {
        return cambio.before && cambio.after && EsMocheta(*cambio.after) && paralelas(previo, cambio.after->id) &&
               !paralelas(documento, cambio.after->id);
    });
}

// A face of a straight wall, and its other one.
std::optional<std::pair<Line, Line>> conSuOtraCara(const Document &documento, Id cara) {
    const EntityPtr una = documento.find(cara);
    const EntityPtr otra = una && EsCaraMuro(*una) ? EntidadEnlazada(documento, *una) : nullptr;
    if (!otra || !una->as<Line>() || !otra->as<Line>()) return {};
    return std::pair{*una->as<Line>(), *otra->as<Line>()};
}

// Whether a face that goes alone comes to its other one or past that.
bool pasaSuOtraCara(const Document &documento, const Document &previo) {
    return std::ranges::any_of(StepObserver::soFar(documento), [&](const auto &cambio) {
        const auto eran = cambio.before && cambio.after ? conSuOtraCara(previo, cambio.after->id) : std::nullopt;
        const auto son = eran ? conSuOtraCara(documento, cambio.after->id) : std::nullopt;
        if (!son) return false;
        const Point rumbo = Unidad(eran->first.end - eran->first.start);
        const double antes = cross(rumbo, eran->second.start - eran->first.start);
        return dot(son->first.end - son->first.start, rumbo) > cerca && std::abs(antes) > cerca &&
               cross(rumbo, son->second.start - son->first.start) * (antes > 0 ? 1 : -1) < cerca;
    });
}

// Whether a wall ends there at a pillar from which others go on to both sides: none of them is a corner with it.
bool acabaEnPilar(const Document &documento, const Muro &muro, const std::function<bool(Point)> &alli) {
    const auto aAmbosLados = [&](Point fin) {
        const Id pilar = alli(fin) ? PilarEn(documento, fin) : Id{};
        bool aUno = false, aOtro = false;
        for (const Line &tomado : pilar ? TomadoPor(documento[pilar]) : std::vector<Line>())
            for (const Id id : documento.at(tomado.start, cerca, CarasTodas)) {
                const Point rumbo = Direccion(muro);
                if (VanJuntos(RumboEn(*CaraDe(documento[id].shape), tomado.start), rumbo)) continue;
                const double lado = cross(rumbo, tomado.start - documento[pilar].as<Insert>()->position);
                (lado < 0 ? aUno : aOtro) = true;
            }
        return aUno && aOtro;
    };
    return std::ranges::any_of(FinalDe(muro, 0), aAmbosLados) || std::ranges::any_of(FinalDe(muro, 1), aAmbosLados);
}

// Whether a wall has turned that has no end in the window: a corner has gone past where it ends, or the window holds
// only what lies between its ends.
bool arrastraOtro(const Document &documento, const Document &previo, const std::function<bool(Point)> &dentro) {
    return std::ranges::any_of(StepObserver::soFar(documento), [&](const auto &cambio) {
        const EntityPtr antes = cambio.after ? previo.find(cambio.after->id) : nullptr;
        if (!antes || !EsCaraMuro(*antes) || !antes->as<Line>() || !EsCaraMuro(*cambio.after)) return false;
        const Cara era = *CaraDe(antes->shape), es = *CaraDe(cambio.after->shape);
        if (Largo(era) < cerca || Largo(es) < cerca || EnLinea(era, es)) return false;
        const auto muro = MuroDe(previo, antes->id);
        return muro && (!LlegaA(previo, *muro, dentro) ||
                        (!VanJuntos(RumboEn(era, {}), RumboEn(es, {})) &&
                         (!TomaUnFinal(previo, *muro, dentro) || acabaEnPilar(previo, *muro, dentro))));
    });
}

bool giraAlguno(const Document &documento) {
    return std::ranges::any_of(StepObserver::soFar(documento), [](const auto &cambio) {
        const Line *era = cambio.before && EsCaraMuro(*cambio.before) ? cambio.before->template as<Line>() : nullptr;
        const Line *es = era && cambio.after ? cambio.after->template as<Line>() : nullptr;
        return es && Largo(*era) > cerca && Largo(*es) > cerca && !VanJuntos(RumboEn(*era, {}), RumboEn(*es, {}));
    });
}

// Whether a corner was torn: the faces of a wall run apart, or what closes a step lies askew to all that ends there.
bool rompeEsquina(const Document &documento, const Document &previo) {
    const auto derecha = [](const Document &donde, Id cara) {
        const auto caras = conSuOtraCara(donde, cara);
        if (!caras || Largo(caras->first) < cerca) return true;
        const auto &[una, otra] = *caras;
        const Point rumbo = RumboEn(una, {});
        if (Largo(otra) > cerca) return VanJuntos(rumbo, RumboEn(otra, {}));
        return std::ranges::any_of(std::array{una.start, una.end}, [&](Point p) {
            return std::ranges::any_of(donde.at(p, cerca, CarasTodas), [&](Id id) {
                const Point suyo = RumboEn(*CaraDe(donde[id].shape), {});
                return id != cara && (VanJuntos(rumbo, suyo) || std::abs(dot(rumbo, suyo)) < 0.01);
            });
        });
    };
    return std::ranges::any_of(StepObserver::soFar(documento), [&](const auto &cambio) {
        return cambio.after && !derecha(documento, cambio.after->id) && derecha(previo, cambio.after->id);
    });
}

// The end of the wall of a face that is farther from there, also behind openings.
std::pair<Id, int> otroFinal(const Document &documento, Id cara, Point desde) {
    std::vector<Id> piezas = PiezasDelMuro(documento, cara);
    piezas.push_back(cara);
    std::pair<Id, int> fin;
    double lejos = 0;
    for (const Id id : piezas)
        for (const int extremo : {0, 1}) {
            const Cara una = *CaraDe(documento[id].shape);
            const double hasta = distance(ExtremoDe(una, extremo), desde);
            if (hasta > lejos) fin = {id, extremo}, lejos = hasta;
        }
    return fin;
}

// The faces of two others that make a corner there, or none. What goes on in line with both faces is that wall itself.
std::vector<Id> esquinaEn(const Document &documento, const Muro &muro, Point p) {
    std::vector<Id> otras = documento.at(p, cerca, CarasLibres);
    std::erase_if(otras, [&](Id id) {
        const auto otro = ExtremoEnPunto(p, documento[id]) ? MuroDe(documento, id) : std::nullopt;
        return !otro || std::ranges::all_of(otro->caras, [&](const Cara &cara) {
            return EnLinea(cara, muro.caras[0]) || EnLinea(cara, muro.caras[1]);
        });
    });
    const auto rumbo = [&](Id id) { return RumboEn(*CaraDe(documento[id].shape), p); };
    const bool gira = std::ranges::any_of(otras, [&](Id id) { return !VanJuntos(rumbo(id), rumbo(otras[0])); });
    return gira ? otras : std::vector<Id>();
}

// The faces of a wall that stays, and of what is in line with it behind others outside the window.
std::vector<Id> fueraEnLinea(const Document &documento, const Muro &muro, const std::function<bool(Point)> &dentro) {
    std::vector<Id> caras(muro.ids.begin(), muro.ids.end());
    const auto queda = [&](const Cara &cara) {
        return !dentro(cara.start) && !dentro(cara.end) &&
               (EnLinea(muro.caras[0], cara) || EnLinea(muro.caras[1], cara));
    };
    RecorrePiezas(documento, muro, Tras::Todo, [&](const Muro &otro) {
        if (!std::ranges::all_of(otro.caras, queda)) return false;
        caras.insert(caras.end(), otro.ids.begin(), otro.ids.end());
        return true;
    });
    return caras;
}

// The faces of curved walls of which the window takes only one, at either end.
std::vector<Id> curvasPorUnaCara(const Document &documento, std::vector<Id> ids,
                                 const std::function<bool(Point)> &dentro) {
    std::erase_if(ids, [&](Id id) {
        const auto muro = documento[id].as<Arc>() && EsCaraMuro(documento[id]) ? MuroDe(documento, id) : std::nullopt;
        const auto cuantas = [&](int extremo) { return std::ranges::count_if(FinalDe(*muro, extremo), dentro); };
        return !muro || std::max(cuantas(0), cuantas(1)) != 1;
    });
    return AgrupaEnlazados(documento, ids);
}

// Between a straight face that has left the curve beside it and the end of that.
void cierraEscalon(Document &documento, Id recta, const Line &canto) {
    const EntityPtr otra = EntidadEnlazada(documento, documento[recta]);
    if (!otra) return;
    const auto [una, dos] = ExtremosCara(*otra);
    const Point enfrente = distance(una, canto.start) < distance(dos, canto.start) ? una : dos;
    AplicaMuros(documento, {}, {{.caras = {canto, Line{enfrente, enfrente}}, .modelo = recta}});
}

// Such a wall stays as thick as it was, with its openings: its faces end where the straight ones beside it have gone,
// or have a step there.
void cierraCurvas(Document &documento, const Document &previo, std::span<const Id> curvas,
                  const std::map<Id, bool> &sacadas) {
    std::vector<Id> mochetas, quedan;
    for (const Id id : curvas) {
        const Cara era = *CaraDe(previo[id].shape);
        Cara es = era;
        for (const int extremo : {0, 1}) {
            const Point fin = ExtremoDe(era, extremo);
            std::ranges::copy(previo.at(fin, cerca, MochetasLibres), std::back_inserter(mochetas));
            for (const Id vecina : previo.at(fin, cerca, CarasLibres)) {
                const EntityPtr recta = documento.find(vecina);
                const auto suyo = ExtremoEnPunto(fin, previo[vecina]);
                if (!recta || !recta->as<Line>() || !suyo) continue;
                const Cara ahora = *CaraDe(recta->shape);
                const bool queda = EnLinea(ahora, *CaraDe(previo[vecina].shape)); // a step there, too
                const std::vector<Point> enElla = Cortes(ahora, era);             // rather than to make it longer
                const auto corte = queda                ? std::optional(fin)
                                   : enElla.size() == 1 ? std::optional(enElla.front())
                                                        : CorteCaras(era, ahora, fin);
                const Point hasta = corte.value_or(Pie(ahora, fin));
                documento.change(vecina, [&](Entity &cara) { ExtremoDe(*cara.as<Line>(), *suyo) = hasta; });
                if (queda) continue;
                if (corte)
                    ExtremoDe(es, extremo) = hasta;
                else
                    cierraEscalon(documento, vecina, {hasta, fin});
            }
        }
        if (!(es == era)) documento.change(id, [&](Entity &cara) { cara.shape = FormaDe(es); });
        for (const auto &[abertura, queda] : sacadas)
            if (curves::nearest(previo[id].shape, previo[abertura].as<Insert>()->position)->distance < cerca)
                quedan.push_back(abertura);
    }
    std::ranges::copy(AberturasEntre(previo, mochetas), std::back_inserter(quedan));
    std::ranges::copy(mochetas, std::back_inserter(quedan));
    for (const Id id : quedan)
        documento.change(id, [&](Entity &una) { una.shape = previo[id].shape; });
}

// A step beside a curve of which nothing is left closes nothing any more.
void quitaEscalones(Document &documento, const std::vector<EntityPtr> &caras) {
    const auto nada = [](const Entity &cara) { return cara.as<Line>() && curves::length(cara.shape) < cerca; };
    for (const EntityPtr &antes : caras) {
        const EntityPtr una = nada(*antes) ? nullptr : documento.find(antes->id);
        const EntityPtr otra = una && nada(*una) ? EntidadEnlazada(documento, *una) : nullptr;
        const Filter curvas{.kinds = {Kind::Arc}, .tags = {etiqueta::MuroCurvo}};
        if (!otra || !nada(*otra) || documento.at(una->as<Line>()->start, cerca, curvas).empty()) continue;
        documento.remove(una->id);
        documento.remove(otra->id);
    }
}

std::vector<EntityPtr> carasRectas(const Document &documento, std::span<const Id> ids) {
    std::vector<EntityPtr> caras;
    for (const Id id : AgrupaEnlazados(documento, ids))
        if (EsCaraMuro(documento[id]) && documento[id].kind() == Kind::Line) caras.push_back(documento.find(id));
    return caras;
}

// What is in a window that has grown for the sake of walls: those, and what stands in them.
std::vector<Id> conEnteras(const Document &documento, std::span<const Id> ids, const std::function<bool(Point)> &dentro,
                           const Box &mayor) {
    std::set<Id> todas(ids.begin(), ids.end());
    std::erase_if(todas, [&](Id id) {
        const Insert *bloque = documento[id].as<Insert>();
        return bloque && !dentro(bloque->position);
    });
    std::vector<Id> mochetas;
    for (const Id id : documento.in(mayor, Reach::Crossing, LineasDeMuro))
        if (todas.insert(id).second && EsMocheta(documento[id]) && EntidadEnlazada(documento, documento[id]))
            mochetas.push_back(id);
    for (const Id id : AberturasEntre(documento, mochetas))
        todas.insert(id);
    return {todas.begin(), todas.end()};
}

// Whether anything is elsewhere: the wall at a door that stays was closed and cut again.
bool cambiaAlgo(const std::vector<StepObserver::Touched> &cambios, bool conSeguidores) {
    const auto igual = [](const EntityPtr &una, const EntityPtr &otra) {
        const Line *a = una->as<Line>(), *b = otra->as<Line>();
        return a && b ? MismoPunto(a->start, b->start) && MismoPunto(a->end, b->end) : una->shape == otra->shape;
    };
    std::vector<EntityPtr> idas, nuevas;
    for (const auto &[antes, ahora, espacio] : cambios) {
        if (antes && ahora && !igual(antes, ahora) &&
            (conSeguidores || !(antes->as<Dimension>() || antes->as<Hatch>())))
            return true;
        if (antes && !ahora) idas.push_back(antes);
        if (ahora && !antes) nuevas.push_back(ahora);
    }
    return !std::ranges::is_permutation(idas, nuevas, igual);
}

} // namespace

std::optional<std::size_t> Estiron::haz(Document &documento, Point por) const {
    const auto dentro = [&](Point p) { return ventana.contains(derecha(p)); };
    std::vector<Point> quedanAhi = jambas;
    if (const Box mayor = ConEnteros(documento, ventana, derecha, por, quedanAhi); !(mayor == ventana)) {
        const Box alli = derecha.inverse()(mayor);
        return Estiron{mayor, derecha, base, conEnteras(documento, ids, dentro, alli), quedanAhi}.haz(documento, por);
    }
    const std::vector<OtroFrente> otros = OtrosFrentes(documento, dentro, ids, por);
    for (const OtroFrente &otro : otros)
        if (otro.falta > 0 && otro.falta < length(por) - cerca) return hazPasando(documento, por, otro.falta);
    const Document previo(documento);
    Undo paso(documento);
    // A door on the window's edge moves or stays as a whole: its wall is stretched without it, and cut again.
    const auto partidas = SacaDeMuros(documento, ids, dentro);
    const auto finales = FinalesSueltos(documento, dentro, ahora(documento, partidas), por);
    for (const FinalSuelto &final : finales)
        Suelta(documento, final);
    for (const OtroFrente &otro : otros)
        if (otro.esquina && documento.find(otro.movido.first))
            LimpiaUniones(documento, otro.movido.first, otro.movido.second);
    std::set<Id> quedan;
    std::vector<Point> puntas = jambas; // so that their walls stay straight also beyond a crossing
    std::ranges::copy(FinalesEnPilares(documento, ahora(documento, partidas), dentro, por), std::back_inserter(puntas));
    std::vector<Id> sueltas;                      // but the corner of two others goes without them
    std::vector<std::pair<Id, int>> otrosFinales; // of what goes whole with such a corner
    for (const auto &[id, extremo, queda] : finales) {
        const Muro muro = *MuroDe(documento, id);
        const bool seVa = queda == FinalSuelto::LoQueEncuentra;
        if (!seVa) quedan.insert(muro.ids.begin(), muro.ids.end());
        for (const Point p : FinalDe(muro, extremo))
            if (seVa)
                for (const Id otra : documento.at(p, cerca, CarasLibres)) {
                    if (std::ranges::count(muro.ids, otra)) continue;
                    const std::array suyas{otra, EntidadEnlazada(documento, documento[otra])->id};
                    quedan.insert(suyas.begin(), suyas.end());
                    sueltas.insert(sueltas.end(), suyas.begin(), suyas.end());
                }
            else if (const std::vector<Id> esquina = esquinaEn(documento, muro, p);
                     queda == FinalSuelto::SuMuro || !esquina.empty()) {
                std::ranges::copy(fueraEnLinea(documento, muro, dentro), std::back_inserter(sueltas));
                for (const Id otra : esquina)
                    if (const auto fin = otroFinal(documento, otra, p); fin.first) {
                        const Muro suyo = *MuroDe(documento, fin.first);
                        if (!suyo.cerrado[fin.second] && std::ranges::all_of(FinalDe(suyo, fin.second), dentro))
                            otrosFinales.push_back(fin);
                    }
            } else {
                puntas.push_back(p);
            }
    }
    for (const OtroFrente &otro : otros)
        for (const Point p : otro.final) {
            if (!otro.esquina) break;
            puntas.push_back(p);
            for (const Id id : documento.at(p, cerca, CarasLibres))
                if (const auto muro = MuroDe(documento, id)) quedan.insert(muro->ids.begin(), muro->ids.end());
        }
    for (const auto &[id, extremo] : otrosFinales)
        LimpiaUniones(documento, id, extremo, true);
    const auto vaCon = [&](Point p) {
        return dentro(p) && std::ranges::none_of(puntas, [&](Point punta) { return MismoPunto(punta, p); });
    };
    // A pillar that stays keeps its covering, of which the window may have taken an edge.
    for (const Id pilar : documento.in(derecha.inverse()(ventana), Reach::Crossing, PilaresTodos))
        if (!dentro(documento[pilar].as<Insert>()->position))
            for (const Id linea : RecubrimientoDe(documento, documento[pilar]))
                quedan.insert(linea);
    std::vector<Id> suyas = ahora(documento, partidas);
    std::erase_if(suyas, [&](Id id) { // also a wall of which the window has taken nothing but an end that stays
        const auto muro = !puntas.empty() && EsCaraMuro(documento[id]) ? MuroDe(documento, id) : std::nullopt;
        const auto nada = [&](const Cara &cara) { return !vaCon(cara.start) && !vaCon(cara.end); };
        const auto algo = [&](const Cara &cara) { return dentro(cara.start) || dentro(cara.end); };
        return quedan.contains(id) ||
               (muro && std::ranges::all_of(muro->caras, nada) && std::ranges::any_of(muro->caras, algo));
    });
    const std::vector<Id> curvas = curvasPorUnaCara(documento, suyas, vaCon);
    std::vector<Id> quietas = SoloTocados(documento, dentro, suyas);
    quietas.insert(quietas.end(), curvas.begin(), curvas.end());
    std::ranges::copy(TrasCruces(documento, suyas, vaCon), std::back_inserter(quietas));
    const std::set<Id> firmes(quietas.begin(), quietas.end());
    std::erase_if(suyas, [&](Id id) { return firmes.contains(id); });
    quietas.insert(quietas.end(), sueltas.begin(), sueltas.end());
    const std::vector<EntityPtr> caras = carasRectas(documento, suyas);
    const auto enteros = curvas.empty() ? nullptr : std::make_unique<const Document>(documento); // without the openings
    EstiraMuros(documento, vaCon, base, por, partidas, suyas, quietas,
                [&] { editing::stretch(documento, suyas, ventana, por, derecha); });
    if (enteros) cierraCurvas(documento, *enteros, curvas, partidas);
    if (TapaLoQueSigue(documento, caras, {.kinds = {Kind::Line}, .tags = {etiqueta::Muro, etiqueta::Mocheta}}))
        return {};
    for (const auto &[id, extremo, queda] : finales)
        RehaceUniones(documento, id, extremo);
    for (const auto &[id, extremo] : otrosFinales)
        RehaceUniones(documento, id, extremo);
    for (const OtroFrente &otro : otros)
        if (otro.esquina && documento.find(otro.movido.first))
            RehaceUniones(documento, otro.movido.first, otro.movido.second);
    const auto sinSitio =
        std::ranges::count_if(partidas, [&](const auto &p) { return !MeteEnMuro(documento, p.first); });
    if (acabaEnHueco(documento, previo, caras) || llegaAFinal(documento, previo) ||
        tapaAlLado(documento, previo, caras) || tuerceJamba(documento, previo) || pasaSuOtraCara(documento, previo) ||
        arrastraOtro(documento, previo, dentro) || rompeEsquina(documento, previo))
        return {};
    quitaEscalones(documento, caras);
    dejaASusMuros(documento, previo, suyas);
    paso.commit();
    return std::size_t(sinSitio);
}

// A front that goes past that of the next house stands in line with it first: from there on they share a corner.
std::optional<std::size_t> Estiron::hazPasando(Document &documento, Point por, double hasta) const {
    const Point antes = Unidad(por) * hasta;
    Undo paso(documento);
    const auto unas = haz(documento, antes);
    const Point suyo = derecha(antes) - derecha(Point{});
    Box alli = ventana;
    alli.add(Box(ventana.min + suyo, ventana.max + suyo));
    const Estiron despues{alli, derecha, base + antes, ahora(documento, {}), jambas};
    const auto otras = unas ? despues.haz(documento, por - antes) : std::nullopt;
    if (!otras || giraAlguno(documento)) return {};
    paso.commit();
    return *unas + *otras;
}

// What is in the window once walls have been opened and closed. The mark of an opening follows that, wherever it goes.
std::vector<Id> Estiron::ahora(const Document &documento, const std::map<Id, bool> &partidas) const {
    const std::set<Id> suyas(ids.begin(), ids.end());
    std::set<Id> todas = suyas;
    std::erase_if(todas, [&](Id id) { return documento.find(id) && suyas.contains(AberturaRotulada(documento[id])); });
    for (const auto &[antes, despues, espacio] : StepObserver::soFar(documento))
        if (despues) todas.insert(despues->id);
    std::erase_if(todas, [&](Id id) { return partidas.contains(id) || !documento.find(id); });
    return {todas.begin(), todas.end()};
}

bool Estiron::mueveAlgo(const Document &documento, bool conSeguidores) const {
    const Transform vuelta = derecha.inverse();
    const auto mueve = [&](Point por) {
        Document copia(documento);
        Undo paso(copia);
        return !haz(copia, vuelta(por) - vuelta(Point{})) || cambiaAlgo(StepObserver::soFar(copia), conSeguidores);
    };
    // A wall that the window hardly misses goes only straight across.
    return mueve({0.01_m, 0.01_m}) || mueve({0.01_m, 0}) || mueve({0, 0.01_m});
}

std::vector<StepObserver::Touched> Estiron::prueba(const Document &documento, Point por) const {
    Document copia(documento);
    Undo paso(copia);
    if (!haz(copia, por)) return {};
    SiguenAlPaso(copia);
    return StepObserver::soFar(copia);
}

void SiguenAlPaso(Document &documento) {
    SiguenMuros(documento, StepObserver::soFar(documento));
    const auto todos = StepObserver::soFar(documento);
    SiguenCotas(documento, todos, {documento, todos});
}
