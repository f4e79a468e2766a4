#include "ventana_estira.h"

#include "caras_muro.h"
#include "geometria_plana.h"
#include "hueco_muro.h"
#include "muros.h"
#include "piezas.h"
#include "sitio_pilar.h"
#include "traduccion.h"

#include <set>

using namespace engine;

namespace {

// The window's edge leaves what lies between both as its middle is.
void entera(Box &ventana, double Point::*eje, double una, double otra) {
    const double desde = std::min(una, otra), hasta = std::max(una, otra), medio = (desde + hasta) / 2;
    double &primero = ventana.min.*eje, &ultimo = ventana.max.*eje;
    if (primero > desde + cerca / 10 && primero < hasta + cerca / 10)
        primero = primero < medio ? desde - cerca : hasta + cerca;
    if (ultimo > desde - cerca / 10 && ultimo < hasta - cerca / 10)
        ultimo = ultimo > medio ? hasta + cerca : desde - cerca;
}

// A corner goes or stays as its middle does. To leave it the window's edge draws back to one side only: where it loses
// less.
Box conEsquina(const Document &documento, const Box &ventana, const Transform &derecha, Point una, Point otra) {
    Box entero = ventana, ancha = ventana, alta = ventana;
    const auto parte = [&](double Point::*eje) {
        const double antes = entero.min.*eje, despues = entero.max.*eje;
        entera(entero, eje, una.*eje, otra.*eje);
        return entero.min.*eje != antes || entero.max.*eje != despues;
    };
    const auto deja = [&](Box &caja, double Point::*eje) {
        const auto [desde, hasta] = std::minmax(una.*eje, otra.*eje);
        if (caja.min.*eje > desde)
            caja.min.*eje = hasta + cerca;
        else
            caja.max.*eje = desde - cerca;
    };
    const bool enX = parte(&Point::x), enY = parte(&Point::y);
    if (!enX || !enY || ventana.grown(-cerca).contains(midpoint(una, otra))) return entero;
    deja(ancha, &Point::x), deja(alta, &Point::y);
    const auto finales = [&](const Box &caja) {
        std::ptrdiff_t cuantos = 0;
        for (const Id id : documento.in(derecha.inverse()(caja), Reach::Crossing, CarasLibres))
            cuantos +=
                std::ranges::count_if(ExtremosCara(documento[id]), [&](Point p) { return caja.contains(derecha(p)); });
        return cuantos;
    };
    return finales(ancha) > finales(alta) ? ancha : alta;
}

// Whether another wall ends there with both its faces, too.
bool sonEsquina(const Document &documento, const Muro &muro, Point p, Point q) {
    return std::ranges::any_of(documento.at(p, cerca, CarasLibres), [&](Id id) {
        const EntityPtr otra = std::ranges::count(muro.ids, id) ? nullptr : EntidadEnlazada(documento, documento[id]);
        return otra && ExtremoEnPunto(p, documento[id]) && ExtremoEnPunto(q, *otra);
    });
}

// Whether it ends at the middle of a face there, and not between two walls whose opposite faces are in line.
bool acabaEnCara(const Document &documento, const Muro &muro, Point p, Point q) {
    const auto lado = [&](Id cara, Point rumbo) {
        const EntityPtr otra = EntidadEnlazada(documento, documento[cara]);
        const Point aqui = ExtremosCara(documento[cara])[0];
        return otra ? cross(rumbo, Pie(*CaraDe(otra->shape), aqui) - aqui) : 0;
    };
    return std::ranges::any_of(documento.at(p, cerca, CarasLibres), [&](Id una) {
        const Point rumbo = RumboEn(*CaraDe(documento[una].shape), p);
        return std::ranges::any_of(documento.at(q, cerca, CarasLibres), [&](Id otra) {
            return !std::ranges::count(muro.ids, una) && !std::ranges::count(muro.ids, otra) &&
                   EnLinea(*CaraDe(documento[una].shape), *CaraDe(documento[otra].shape)) &&
                   lado(una, rumbo) * lado(otra, rumbo) >= 0;
        });
    });
}

// Whether that wall or what goes on in its line is there, and not one that only runs flush with it.
bool pasaPorAhi(const Document &documento, const Muro &muro, Point p) {
    return std::ranges::any_of(documento.at(p, cerca, CarasLibres), [&](Id id) {
        const auto otro = MuroDe(documento, id);
        return otro && EnUnaLinea(muro, *otro);
    });
}

// Whether one other wall goes through both, and not two that only run flush with each other.
bool sonDeUnMuro(const Document &documento, const Muro &muro, Point p, Point q) {
    return std::ranges::any_of(documento.at(p, cerca, CarasLibres), [&](Id id) {
        const auto otro = std::ranges::count(muro.ids, id) ? std::nullopt : MuroDe(documento, id);
        return otro && SeCruzan(Direccion(*otro), Direccion(muro)) && pasaPorAhi(documento, *otro, q);
    });
}

// Whether a wall that ends there has nothing behind it, with its other face.
bool cortadoAhi(const Document &documento, Point p) {
    return std::ranges::any_of(documento.at(p, cerca, CarasLibres), [&](Id id) {
        const auto muro = MuroDe(documento, id);
        const auto extremo = ExtremoEnPunto(p, documento[id]);
        return muro && extremo && std::ranges::any_of(FinalDe(*muro, *extremo), [&](Point fin) {
                   return documento.at(fin, cerca, LineasDeMuro).size() == 1;
               });
    });
}

// Whether a wall that goes on behind that corner lies in the window from there to its other end: it is the front of one
// of two houses, which takes the end of the wall between them along.
bool frenteEntero(const Document &documento, const Muro &muro, Point p, const Box &ventana, const Transform &derecha) {
    return std::ranges::any_of(documento.at(p, cerca, CarasLibres), [&](Id id) {
        const auto extremo = ExtremoEnPunto(p, documento[id]);
        const auto frente = extremo && !std::ranges::count(muro.ids, id) ? MuroDe(documento, id) : std::nullopt;
        return frente && Largo(frente->caras[0]) > GruesoDe(muro) &&
               std::ranges::all_of(FinalDe(*frente, 1 - *extremo),
                                   [&](Point fin) { return ventana.contains(derecha(fin)); }) &&
               std::ranges::all_of(FinalDe(*frente, *extremo),
                                   [&](Point fin) { return documento.at(fin, cerca, CarasLibres).size() > 1; });
    });
}

// Whether a partition ends right at that end of a jamb: the jamb goes with it.
bool esEsquina(const Document &documento, const Entity &mocheta, Point p) {
    const std::array suyas = ExtremosCara(mocheta);
    return std::ranges::any_of(documento.at(p, cerca, CarasLibres), [&](Id cara) {
        return VanJuntos(RumboEn(*CaraDe(documento[cara].shape), p), Unidad(suyas[1] - suyas[0]));
    });
}

// A face of a wall as far as it goes: past its openings, or past what ends there, too, but not past what crosses it.
struct Trecho {
    Cara cara;
    std::array<std::array<Point, 2>, 2> finales; // of the wall
    Muros detras{};                              // in line behind those that cross it
    // Whether that one begins behind an opening, or with one of its faces right where this one ends.
    bool sigueEn(const Muro &otro) const {
        const auto hasta = [&](int extremo) {
            double menos = INFINITY;
            for (const auto &[p, q] : finales)
                for (const Point suyo : FinalDe(otro, extremo))
                    menos = std::min({menos, distance(suyo, p), distance(suyo, q)});
            return menos;
        };
        const int junto = hasta(1) < hasta(0);
        return otro.cerrado[junto] || hasta(junto) < cerca;
    }
};
Trecho trechoDe(const Document &documento, const Muro &muro, std::size_t lado, Tras tras) {
    Trecho todo{muro.caras[lado], {FinalDe(muro, 0), FinalDe(muro, 1)}};
    RecorrePiezas(documento, muro, tras, [&](const Muro &otro) {
        const auto suya = std::ranges::find_if(otro.caras, [&](const Cara &cara) { return EnLinea(todo.cara, cara); });
        if (suya == otro.caras.end()) return false;
        if (!todo.sigueEn(otro)) {
            todo.detras.push_back(otro);
            return false;
        }
        for (const int extremo : {0, 1}) {
            const Point p = ExtremoDe(*suya, extremo);
            const double donde = dot(p - todo.cara.start, Direccion(muro));
            if (donde < 0) todo.cara.start = p, todo.finales[0] = FinalDe(otro, extremo);
            if (donde > Largo(todo.cara)) todo.cara.end = p, todo.finales[1] = FinalDe(otro, extremo);
        }
        return true;
    });
    return todo;
}

// Whether the window takes only a part of what goes on in line behind that end of a wall. What begins beyond one that
// crosses it may stay.
bool tuerceDetras(const Document &documento, const Muro &muro, Point fin, Point otro,
                  const std::function<bool(Point)> &dentro) {
    bool van = false, quedan = false;
    const Point rumbo = Unidad(fin - otro);
    RecorrePiezas(documento, muro, Tras::Todo, [&](const Muro &pieza) {
        if (!EnLinea(muro.caras[0], pieza.caras[0]) && !EnLinea(muro.caras[0], pieza.caras[1])) return false;
        const std::array finales{FinalDe(pieza, 0), FinalDe(pieza, 1)};
        const auto lejos = [&](int k) { return dot(midpoint(finales[k][0], finales[k][1]) - fin, rumbo); };
        const auto queda = [&](int k) { // less than a quarter goes, too
            return std::ranges::none_of(finales[k], dentro) &&
                   !dentro(finales[k][0] + (finales[1 - k][0] - finales[k][0]) * 0.25);
        };
        const int junto = lejos(1) < lejos(0);
        if (queda(1 - junto) && acabaEnCara(documento, pieza, finales[junto][0], finales[junto][1])) return false;
        for (const int extremo : {0, 1}) {
            if (lejos(extremo) < -cerca) continue;
            van |= std::ranges::all_of(finales[extremo], dentro);
            quedan |= queda(extremo);
        }
        return true;
    });
    return van && quedan;
}

// Whether walls go with a window, or only faces, each as far as it goes: those make theirs thicker.
bool llevaMuros(const Document &documento, const Box &ventana, const Transform &derecha) {
    const std::vector<Id> caras = documento.in(derecha.inverse()(ventana), Reach::Crossing, CarasLibres);
    std::vector<Cara> enteras;
    for (const Id id : caras) {
        const auto muro = MuroDe(documento, id);
        const Cara cara = trechoDe(documento, *muro, muro->ids[1] == id, Tras::Todo).cara;
        if (ventana.contains(derecha(cara.start)) && ventana.contains(derecha(cara.end))) enteras.push_back(cara);
    }
    const auto acabaEnEntera = [&](Point p, Point q) { // or flush with its end
        return std::ranges::any_of(enteras, [&](const Cara &cara) {
            return Largo(cara) > cerca && MismoPunto(Pie(cara, p), p) && MismoPunto(Pie(cara, q), q) &&
                   (EstaEn(cara, p) || EstaEn(cara, q));
        });
    };
    return enteras.empty() || std::ranges::any_of(caras, [&](Id id) {
               const auto muro = MuroDe(documento, id);
               const auto dentro = [&](int extremo) {
                   return std::ranges::all_of(FinalDe(*muro, extremo),
                                              [&](Point p) { return ventana.contains(derecha(p)); });
               };
               const auto suelto = [&](int extremo) { // what just ends at the face that is pulled doesn't count
                   const auto [p, q] = FinalDe(*muro, extremo);
                   return dentro(extremo) && !acabaEnCara(documento, *muro, p, q) && !acabaEnEntera(p, q);
               };
               return muro && (suelto(0) || suelto(1) || (dentro(0) && dentro(1) && GruesoDe(*muro) > cerca));
           });
}

// Whether a wall that was torn down has left a step behind: a face without length, upon one of its layer that runs
// through.
bool esResto(const Document &documento, const Muro &muro) {
    return std::ranges::any_of(std::array{0, 1}, [&](int k) {
        const Point aqui = muro.caras[k].start;
        if (Largo(muro.caras[k]) > cerca) return false;
        std::vector<Id> suyas = documento.at(aqui, cerca, LineasDeMuro);
        std::erase_if(suyas,
                      [&](Id id) { return id == muro.ids[k] || documento[id].layer != documento[muro.ids[k]].layer; });
        return !suyas.empty() &&
               std::ranges::none_of(suyas, [&](Id id) { return ExtremoEnPunto(aqui, documento[id]).has_value(); });
    });
}

// The jambs of empty openings.
std::vector<EntityPtr> jambasVacias(const Document &documento, std::span<const Id> ids) {
    std::vector<EntityPtr> jambas;
    for (const Id id : ids)
        if (EsMocheta(documento[id]) && AberturasEntre(documento, {id}).empty()) jambas.push_back(documento.find(id));
    return jambas;
}

// Whether something lies in the one window, or a wall ends there, and not in the other one.
bool pierde(const Document &documento, const Box &antes, const Box &despues, const Transform &derecha) {
    if (despues.contains(antes)) return false;
    const Transform vuelta = derecha.inverse();
    const auto fuera = [&](Point p) { return antes.contains(derecha(p)) && !despues.contains(derecha(p)); };
    for (const Id id : documento.in(vuelta(antes), Reach::Crossing, CarasLibres))
        if (std::ranges::any_of(ExtremosCara(documento[id]), fuera)) return true;
    const std::vector<Id> quedan = documento.in(vuelta(despues), Reach::Inside);
    const std::set<Id> dentro(quedan.begin(), quedan.end());
    return std::ranges::any_of(documento.in(vuelta(antes), Reach::Inside), [&](Id id) { return !dentro.contains(id); });
}

} // namespace

bool LlegaA(const Document &documento, const Muro &muro, const std::function<bool(Point)> &alli) {
    const auto sale = [&](const Cara &cara) { return alli(cara.start) || alli(cara.end); };
    if (std::ranges::any_of(muro.caras, sale)) return true;
    bool hay = false;
    RecorrePiezas(documento, muro, Tras::Todo, [&](const Muro &otro) {
        const bool sigue = !hay && std::ranges::any_of(otro.caras, [&](const Cara &suya) {
            return EnLinea(suya, muro.caras[0]) || EnLinea(suya, muro.caras[1]);
        });
        hay |= sigue && std::ranges::any_of(otro.caras, sale);
        return sigue;
    });
    return hay;
}

bool TomaUnFinal(const Document &documento, const Muro &muro, const std::function<bool(Point)> &alli) {
    return std::ranges::any_of(std::array{0, 1}, [&](int lado) { // beside another wall one face goes farther
        const Trecho todo = trechoDe(documento, muro, std::size_t(lado), Tras::Todo);
        return std::ranges::any_of(todo.finales, [&](const auto &fin) { return std::ranges::all_of(fin, alli); });
    });
}

Box SinPartirMuros(const Document &documento, Box ventana, const Transform &derecha) {
    const Transform vuelta = derecha.inverse();
    if (!llevaMuros(documento, ventana, derecha)) return ventana;
    for (int vez = 0; vez < 4; ++vez) {
        const Box antes = ventana;
        for (const Id id : documento.in(vuelta(ventana), Reach::Crossing, CarasLibres)) {
            const auto muro = MuroDe(documento, id);
            if (!muro || muro->caras[0].radio || esResto(documento, *muro)) continue;
            const Point a = derecha(muro->caras[0].start), b = derecha(muro->caras[0].end),
                        enfrente = derecha(Pie(muro->caras[1], muro->caras[0].start));
            for (const auto &[eje, largo] : {std::pair{&Point::x, &Point::y}, std::pair{&Point::y, &Point::x}}) {
                const auto [una, otra] = std::minmax(a.*largo, b.*largo);
                const auto fuera = [&](Point p) {
                    return derecha(p).*largo < ventana.min.*largo || derecha(p).*largo > ventana.max.*largo;
                };
                if (std::abs(a.*eje - b.*eje) > cerca || una < ventana.min.*largo || otra > ventana.max.*largo)
                    continue;
                Box conMuro = ventana;
                entera(conMuro, eje, a.*eje, enfrente.*eje);
                if (!(conMuro == ventana) && !LlegaA(documento, *muro, fuera)) ventana = conMuro;
            }
            for (const int extremo : {0, 1}) {
                const Point p = ExtremoDe(muro->caras[0], extremo), q = ExtremoDe(muro->caras[1], extremo);
                const Point una = derecha(p), otra = derecha(q);
                if (ventana.contains(una) == ventana.contains(otra)) continue;
                const bool enCara = acabaEnCara(documento, *muro, p, q) && sonDeUnMuro(documento, *muro, p, q);
                if (enCara && frenteEntero(documento, *muro, ventana.contains(una) ? p : q, ventana, derecha))
                    ventana.add(Box(una, otra).grown(cerca));
                else if ((enCara && !cortadoAhi(documento, p)) || sonEsquina(documento, *muro, p, q))
                    ventana = conEsquina(documento, ventana, derecha, una, otra);
            }
        }
        for (const Id id : documento.in(vuelta(ventana), Reach::Crossing, PilaresTodos)) {
            Box suyo;
            for (const Id linea : RecubrimientoDe(documento, documento[id]))
                for (const Point p : ExtremosCara(documento[linea]))
                    suyo.add(derecha(p));
            const Point medio = suyo.centre();
            for (double Point::*eje : {&Point::x, &Point::y})
                if (ventana.contains(medio))
                    entera(ventana, eje, suyo.min.*eje, suyo.max.*eje);
                else if (ventana.max.*eje < medio.*eje) // only walls leave it, from its outline
                    ventana.max.*eje = std::min(ventana.max.*eje, suyo.min.*eje + cerca);
                else if (ventana.min.*eje > medio.*eje)
                    ventana.min.*eje = std::max(ventana.min.*eje, suyo.max.*eje - cerca);
        }
        if (ventana == antes) break;
    }
    for (const EntityPtr &jamba : jambasVacias(documento, documento.in(vuelta(ventana), Reach::Crossing, LineasDeMuro)))
        for (const auto &[p, q] : {ExtremosCara(*jamba), std::array{ExtremosCara(*jamba)[1], ExtremosCara(*jamba)[0]}})
            if (ventana.contains(derecha(p)) && esEsquina(documento, *jamba, p) && !esEsquina(documento, *jamba, q))
                ventana.add(Box(derecha(q), derecha(q)).grown(cerca));
    return ventana;
}

QString PorqueQueda(const Document &documento, const Box &pedida, const Transform &derecha) {
    const auto dentro = [&](Point p) { return pedida.contains(derecha(p)); };
    for (const Id id : documento.in(derecha.inverse()(pedida), Reach::Crossing, LineasDeMuro)) {
        const Entity &una = documento[id];
        const EntityPtr otra = EntidadEnlazada(documento, una);
        const auto muro = EsCaraMuro(una) ? MuroDe(documento, id) : std::nullopt;
        if (muro && std::ranges::any_of(std::array{0, 1}, [&](int extremo) {
                const auto [p, q] = FinalDe(*muro, extremo);
                return dentro(p) != dentro(q);
            }))
            return Traduce("Esa ventana toma solo una parte de una cara de muro. Para darle ahí otro grueso, dibuje "
                           "encima el muro nuevo");
        if (EsMocheta(una) && otra && std::ranges::all_of(ExtremosCara(una), dentro) &&
            std::ranges::none_of(ExtremosCara(*otra), dentro) && !AberturasEntre(documento, {id}).empty())
            return Traduce("Una puerta o ventana no cambia de ancho al estirarla: bórrela y coloque la nueva");
    }
    return {};
}

std::vector<Id> TrasCruces(const Document &documento, std::span<const Id> ids,
                           const std::function<bool(Point)> &dentro) {
    const auto fuera = [&](const Cara &cara) { return !dentro(cara.start) && !dentro(cara.end); };
    std::vector<Id> quedan;
    for (const Id id : ids) {
        const auto muro = EsCaraMuro(documento[id]) ? MuroDe(documento, id) : std::nullopt;
        const std::size_t lado = muro && muro->ids[1] == id;
        if (!muro || muro->caras[0].radio || !fuera(muro->caras[1 - lado])) continue;
        const Trecho todo = trechoDe(documento, *muro, lado, Tras::Todo);
        if (!dentro(todo.cara.start) || !dentro(todo.cara.end)) continue;
        for (const Muro &otro : todo.detras)
            if (std::ranges::all_of(otro.caras, fuera)) quedan.insert(quedan.end(), otro.ids.begin(), otro.ids.end());
    }
    return quedan;
}

std::vector<Point> FinalesQuietos(const Document &documento, const Box &pedida, const Box &ventana,
                                  const std::vector<Id> &ids, const Transform &derecha) {
    std::vector<Point> puntas;
    for (const EntityPtr &jamba : jambasVacias(documento, ids)) {
        const std::array suyas = ExtremosCara(*jamba);
        const auto cuantas = [&](const Box &caja) {
            return std::ranges::count_if(suyas, [&](Point p) { return caja.contains(derecha(p)); });
        };
        const auto enEsquina = [&](Point p) { return esEsquina(documento, *jamba, p); };
        if ((!cuantas(pedida) || cuantas(ventana) == 1) && std::ranges::none_of(suyas, enEsquina))
            puntas.insert(puntas.end(), suyas.begin(), suyas.end());
    }
    if (!llevaMuros(documento, ventana, derecha)) return puntas;
    for (const Id id : ids) {
        const auto muro = EsCaraMuro(documento[id]) ? MuroDe(documento, id) : std::nullopt;
        for (const int extremo : {0, 1}) {
            const std::array fin = muro ? FinalDe(*muro, extremo) : std::array<Point, 2>{};
            const auto suelta = [&](Point p) { // or with what goes on in line, as beside an old door that is closed
                return std::ranges::all_of(documento.at(p, cerca, LineasDeMuro), [&](Id otra) {
                    const auto cara = EsCaraMuro(documento[otra]) ? CaraDe(documento[otra].shape) : std::nullopt;
                    return cara && std::ranges::any_of(muro->caras, [&](const Cara &suya) { // one may be a mere point
                               return Largo(suya) > cerca && EnLinea(*cara, suya);
                           });
                });
            };
            if (ventana.contains(derecha(fin[0])) != ventana.contains(derecha(fin[1])) &&
                std::ranges::all_of(fin, suelta))
                puntas.insert(puntas.end(), fin.begin(), fin.end());
        }
    }
    return puntas;
}

std::vector<Point> FinalesEnPilares(const Document &documento, std::span<const Id> ids,
                                    const std::function<bool(Point)> &dentro, Point paso) {
    const auto queda = [&](Point p) {
        const Id pilar = dentro(p) ? PilarEn(documento, p) : Id{};
        return pilar && !dentro(documento[pilar].as<Insert>()->position) &&
               std::ranges::any_of(TomadoPor(documento[pilar]), [&](const Line &tomado) {
                   return MismoPunto(tomado.start, p) || MismoPunto(tomado.end, p);
               });
    };
    std::vector<Point> puntas;
    for (const Id id : ids) {
        const auto muro = EsCaraMuro(documento[id]) ? MuroDe(documento, id) : std::nullopt;
        if (!muro || muro->caras[0].radio || !VanJuntos(Direccion(*muro), Unidad(paso))) continue;
        for (const int extremo : {0, 1})
            std::ranges::copy_if(FinalDe(*muro, extremo), std::back_inserter(puntas), queda);
    }
    return puntas;
}

Box SinTorcer(const Document &documento, const Box &pedida, const Box &ventana, const Transform &derecha, Point paso) {
    const Transform vuelta = derecha.inverse();
    const auto fuera = [&](Point p) { return !ventana.contains(derecha(p)); };
    const std::vector<Id> caras = documento.in(vuelta(ventana), Reach::Crossing, CarasLibres);
    Box menor = ventana;
    for (const Id id : caras) {
        const auto muro = MuroDe(documento, id);
        if (!muro || muro->caras[0].radio || std::abs(dot(Direccion(*muro), Unidad(paso))) > 0.001 ||
            !LlegaA(documento, *muro, fuera))
            continue;
        const Point una = derecha(muro->caras[0].start), otra = derecha(Pie(muro->caras[1], muro->caras[0].start));
        for (double Point::*eje : {&Point::x, &Point::y}) {
            const auto [desde, hasta] = std::minmax(una.*eje, otra.*eje);
            if (std::abs(una.*eje - otra.*eje) < GruesoDe(*muro) - cerca) continue;
            if (desde < pedida.min.*eje && pedida.min.*eje < hasta)
                menor.min.*eje = std::max(menor.min.*eje, hasta + cerca);
            if (desde < pedida.max.*eje && pedida.max.*eje < hasta)
                menor.max.*eje = std::min(menor.max.*eje, desde - cerca);
        }
    }
    const auto entero = [&](Id id) {
        const auto muro = MuroDe(documento, id);
        const auto dentro = [&](Point p) { return menor.contains(derecha(p)); };
        return muro && GruesoDe(*muro) > cerca && std::ranges::all_of(FinalDe(*muro, 0), dentro) &&
               std::ranges::all_of(FinalDe(*muro, 1), dentro);
    };
    return menor == ventana || std::ranges::none_of(caras, entero) ? ventana : menor;
}

Box ConEnteros(const Document &documento, const Box &ventana, const Transform &derecha, Point paso,
               std::vector<Point> &quietas) {
    const auto dentro = [&](Point p) { return ventana.contains(derecha(p)); };
    std::vector<Box> enteros;
    std::vector<Point> suyas; // where those end
    bool unaCara = false;
    for (const Id id : documento.in(derecha.inverse()(ventana), Reach::Crossing, CarasLibres)) {
        const auto muro = MuroDe(documento, id);
        if (!muro || muro->caras[0].radio || !Entero(*muro) || std::abs(dot(Direccion(*muro), Unidad(paso))) > 0.001)
            continue;
        const Cara &suya = muro->caras[muro->ids[1] == id];
        if (!muro->cerrado[0] && !muro->cerrado[1] && dentro(suya.start) == dentro(suya.end)) continue;
        const auto [cara, finales, detras] = trechoDe(documento, *muro, muro->ids[1] == id, Tras::Huecos);
        const bool final = dentro(cara.start);
        const Point fuera = ExtremoDe(cara, final), fin = ExtremoDe(cara, !final);
        if (final == dentro(cara.end) || !dentro(fuera + (fin - fuera) * 0.25) ||
            tuerceDetras(documento, *muro, fin, fuera, dentro))
            continue;
        Box entero(derecha(fin), derecha(fuera));
        if (std::ranges::all_of(finales[!final], dentro))
            entero.add(Box(derecha(finales[final][0]), derecha(finales[final][1])));
        else
            unaCara = true; // it goes alone
        suyas.insert(suyas.end(), finales[final].begin(), finales[final].end());
        for (const Point p : finales[final])
            for (const Id otra : documento.at(p, cerca, CarasLibres)) {
                const auto extremo = ExtremoEnPunto(p, documento[otra]);
                const auto medianera = extremo ? MuroDe(documento, otra) : std::nullopt;
                if (!medianera || !VanJuntos(Direccion(*medianera), Unidad(paso))) continue;
                const std::array suyo = FinalDe(*medianera, *extremo);
                const auto queda = [&](Point q) { // its other end
                    return !dentro(q) && !MismoPunto(q, suyo[0]) && !MismoPunto(q, suyo[1]);
                };
                if (acabaEnCara(documento, *medianera, suyo[0], suyo[1]) && LlegaA(documento, *medianera, queda) &&
                    pasaPorAhi(documento, *muro, suyo[0]) && pasaPorAhi(documento, *muro, suyo[1]))
                    entero.add(Box(derecha(suyo[0]), derecha(suyo[1])));
            }
        enteros.push_back(entero.grown(cerca));
    }
    if (enteros.empty()) return ventana;
    Box mayor = ventana, juntos;
    for (const Box &entero : enteros)
        mayor.add(entero), juntos.add(entero);
    const Box todo = mayor;
    std::vector<Point> otras;
    // What else ends there stays: the window draws back from it on that side, unless it would leave something out.
    const Point rumbo = Unidad(derecha(paso) - derecha(Point{}));
    double Point::*eje = std::abs(rumbo.x) > std::abs(rumbo.y) ? &Point::x : &Point::y;
    for (const Id id : documento.in(derecha.inverse()(mayor), Reach::Crossing, CarasLibres))
        for (const Point p : ExtremosCara(documento[id])) {
            const Point aqui = derecha(p);
            if (!mayor.contains(aqui) || dentro(p) ||
                std::ranges::any_of(enteros, [&](const Box &entero) { return entero.contains(aqui); }))
                continue;
            otras.push_back(p);
            if (aqui.*eje < juntos.min.*eje)
                mayor.min.*eje = aqui.*eje + cerca;
            else if (aqui.*eje > juntos.max.*eje)
                mayor.max.*eje = aqui.*eje - cerca;
            else
                return ventana;
        }
    // Nor does it part the end of another front, which stands back by about a wall's thickness.
    std::vector<Point> finales;
    for (const Id id : documento.in(derecha.inverse()(mayor), Reach::Crossing, CarasLibres)) {
        const auto muro = unaCara ? std::nullopt : MuroDe(documento, id);
        if (!muro || VanJuntos(Direccion(*muro), Unidad(paso))) continue;
        const auto comun = [&](Point p) {
            return std::ranges::any_of(suyas, [&](Point suya) { return MismoPunto(p, suya); });
        };
        const auto cuantas = [&](int extremo) {
            return std::ranges::count_if(FinalDe(*muro, extremo), [&](Point p) { return mayor.contains(derecha(p)); });
        };
        for (const int extremo : {0, 1})
            if (cuantas(extremo) == 1 && !cuantas(1 - extremo) && std::ranges::none_of(FinalDe(*muro, extremo), comun))
                std::ranges::copy(FinalDe(*muro, extremo), std::back_inserter(finales));
    }
    if (!finales.empty()) {
        mayor = todo;
        for (const Point p : finales)
            mayor.add(Box(derecha(p), derecha(p)).grown(cerca));
        return mayor;
    }
    if (!pierde(documento, ventana, mayor, derecha)) return mayor;
    quietas.insert(quietas.end(), otras.begin(), otras.end());
    return todo;
}
