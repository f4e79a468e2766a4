/*
 * Lets a thick wall remember thinner ones that it covers, and draws those again when it goes. The
 * memory is a row of properties on a face: the name of a layer, then four points. When walls go,
 * their memories are read and sorted by layer, the places they leave are joined into longer
 * stretches, and each remembered wall is cut to those places. It is then added, its neighbours are
 * led to it, and pieces that were cut there become one again. Later entries count as drawn later,
 * so their order must be kept.
 */
#include "recuerdo_tapados.h"

#include "caras_muro.h"
#include "cierre.h"
#include "contorno.h"
#include "geometria_plana.h"
#include "geometry/curves.h"

#include <map>

using namespace engine;

namespace {

const QString memoria = "TAPADO"; // the layer of a wall, then the ends of its two faces

// As much of a wall as lies beside another one; none when that is hardly anything.
std::optional<Muro> recorta(Muro muro, const Muro &sitio) {
    const auto &[a, b] = sitio.caras;
    const Point rumbo = Direccion(sitio);
    const auto avance = [&](Point p) { return dot(p - a.start, rumbo); };
    // The two faces of a mitred wall differ in length, so the range runs from the first start to
    // the last end of either.
    const double desde = std::min(0., avance(b.start)), hasta = std::max(avance(a.end), avance(b.end));
    for (Cara &cara : muro.caras) {
        // Both ends are reckoned on the uncut face. One from -2 to 8 in a place from 0 to 5 is cut
        // at 0.2 and 0.7 of its length; had the start been moved already, the second share would
        // be wrong.
        const Cara entera = cara;
        const double uno = avance(entera.start), otro = avance(entera.end);
        for (Point *fin : {&cara.start, &cara.end})
            if (const double aqui = avance(*fin), dentro = std::clamp(aqui, desde, hasta);
                std::abs(aqui - dentro) > cerca)
                *fin = entera.start + (entera.end - entera.start) * ((dentro - uno) / (otro - uno));
        // One face that fails is enough to drop the wall: too short after the cut, or with its
        // middle outside the place.
        if (Largo(cara) < cerca || !ContieneMuro(sitio, midpoint(cara.start, cara.end))) return {};
    }
    return muro;
}

// What ended at the thick wall reaches the thin one again.
void alcanza(Document &documento, const Muro &fino, const Muro &sitio) {
    const auto &[a, b] = sitio.caras;
    // The corners of the place and the wall ends inside it are the points from which the
    // neighbours are gathered.
    std::vector<Point> finales{a.start, a.end, b.start, b.end};
    for (const Id id : documento.in(CajaDe(sitio).grown(cerca), Reach::Crossing, CarasLibres))
        for (const Point p : ExtremosCara(documento[id]))
            if (ContieneMuro(sitio, p)) finales.push_back(p);
    Muros muros = MurosJunto(documento, finales);
    const Contorno contorno(muros, muros.size());
    for (std::size_t m = 0; m < muros.size(); ++m)
        for (const int cual : {0, 1}) {
            const Esquina fin{m, 0, cual};
            const Point una = contorno.en(fin), otra = contorno.en(fin.otraCara()), donde = midpoint(una, otra);
            // One of the two corners in the place is enough, as a slanted wall may reach it with
            // one face only. Ends that are not free are left alone.
            if ((!ContieneMuro(sitio, una) && !ContieneMuro(sitio, otra)) || !contorno.libre(fin)) continue;
            // It may have gone through while the thick one was parted.
            const Point medio = curves::middle(FormaDe(muros[m].caras[0]));
            // Measured from the middle of the arriving wall, so that it stops at the near face.
            // With faces at 0 and 10 and that middle at 100, the second is nearer, 90 against 100.
            const auto lejos = [&](const Cara &cara) { return distance(medio, Pie(cara, medio)); };
            const Cara &cara = fino.caras[lejos(fino.caras[1]) < lejos(fino.caras[0])];
            const std::array cortes{CorteCaras(contorno.cara(fin), cara, donde),
                                    CorteCaras(contorno.cara(fin.otraCara()), cara, donde)};
            // It must really arrive at the thin wall: a wall that would pass beyond its end keeps
            // the end it has.
            if (!cortes[0] || !cortes[1] || (!ContieneMuro(fino, *cortes[0]) && !ContieneMuro(fino, *cortes[1])))
                continue;
            for (const int k : {0, 1})
                documento.change(muros[m].ids[k], [&](Entity &e) {
                    Cara entera = *CaraDe(e.shape); // both of its ends may be there
                    ExtremoDe(entera, cual) = *cortes[k];
                    e.shape = FormaDe(entera);
                });
            // Only after both faces have their new ends, since the joint is made of the two
            // together.
            RehaceUniones(documento, muros[m].ids[0], cual);
        }
}

// A wall that was cut there is whole again.
void funde(Document &documento, const std::array<Point, 2> &corte) {
    const Muros muros = MurosJunto(documento, corte);
    std::vector<Extremo> finales;
    for (std::size_t m = 0; m < muros.size(); ++m)
        for (const int cual : {0, 1}) {
            // Looks for walls whose end is just this cut, with both faces there.
            const Line fin{ExtremoDe(muros[m].caras[0], cual), ExtremoDe(muros[m].caras[1], cual)};
            if (Entero(muros[m]) && MismosExtremos(fin, {corte[0], corte[1]})) finales.push_back({m, cual});
        }
    // The faces of two pieces may be stored in opposite order, so the first is compared with both.
    const auto enLinea = [](const Muro &a, const Muro &b) {
        return EnLinea(a.caras[0], b.caras[0]) || EnLinea(a.caras[0], b.caras[1]);
    };
    // Exactly two ends in line make one wall. With one there is nothing to join, and with three it
    // would not be clear which go together.
    if (finales.size() == 2 && enLinea(muros[finales[0].muro], muros[finales[1].muro]))
        AplicaMuros(documento, muros, Funde(muros, finales[0], finales[1]));
}

// Where others ended a wall is in pieces, which have at least one face in common there.
void anadeTramo(Muros &muros, Muro tramo) {
    const Point rumbo = Direccion(tramo);
    const auto avance = [&](Point p) { return dot(p, rumbo); };
    // Brings the other piece into the same order of faces and the same direction, so that the ends
    // can be compared one by one. The swaps stay even when the answer is no; they change only how
    // the piece is written down.
    const auto sigue = [&](Muro &otro) {
        if (!EnLinea(otro.caras[0], tramo.caras[0])) std::swap(otro.caras[0], otro.caras[1]);
        if (!EnLinea(otro.caras[0], tramo.caras[0]) || !EnLinea(otro.caras[1], tramo.caras[1])) return false;
        if (dot(Direccion(otro), rumbo) < 0)
            for (Cara &cara : otro.caras)
                std::swap(cara.start, cara.end);
        return std::ranges::any_of(std::array{0, 1}, [&](int k) {
            const Cara &suya = otro.caras[k], &mia = tramo.caras[k];
            return avance(suya.start) < avance(mia.end) + cerca && avance(mia.start) < avance(suya.end) + cerca;
        });
    };
    for (auto otro = muros.begin(); otro != muros.end();) {
        if (!sigue(*otro)) {
            ++otro;
            continue;
        }
        for (const int k : {0, 1}) {
            Cara &mia = tramo.caras[k];
            mia.start =
                std::min(mia.start, otro->caras[k].start, [&](Point p, Point q) { return avance(p) < avance(q); });
            mia.end = std::max(mia.end, otro->caras[k].end, [&](Point p, Point q) { return avance(p) < avance(q); });
        }
        muros.erase(otro);
        // A stretch from 0 to 4 skips a piece from 7 to 9, then takes one from 4 to 7 and reaches
        // 7; only from the beginning again does it find the first one and end at 9.
        otro = muros.begin(); // it may reach farther ones now
    }
    muros.push_back(tramo);
}

// How far two of different thickness lie upon each other.
double juntos(const Muro &uno, const Muro &otro) {
    const Point rumbo = Direccion(uno), lado{-rumbo.y, rumbo.x};
    // The shared length of two ranges; below zero it is the gap between them.
    const auto comun = [](Point hacia, std::array<Point, 2> unos, std::array<Point, 2> otros) {
        const auto [desde, hasta] = std::minmax({dot(unos[0], hacia), dot(unos[1], hacia)});
        const auto [aqui, alli] = std::minmax({dot(otros[0], hacia), dot(otros[1], hacia)});
        return std::min(hasta, alli) - std::max(desde, aqui);
    };
    const auto &[a, b] = uno.caras;
    const auto &[c, d] = otro.caras;
    const double ancho = comun(lado, {a.start, b.start}, {c.start, d.start});
    // Shared over the full thickness of the thicker one, they are pieces of the same wall and not
    // rivals, so the answer is 0. Two of 10 on the same lines share 10 and count as equal; one of
    // 10 within one of 20 does not.
    const bool iguales = ancho > std::max(GruesoDe(uno), GruesoDe(otro)) - cerca;
    return ancho < cerca || iguales ? 0 : comun(rumbo, {a.start, a.end}, {c.start, c.end});
}

// The order matters: first the faces, then the neighbours that end at them, then the joints at
// both ends, and last the joining of pieces, for which the ends must be final.
void devuelve(Document &documento, const Entity &aspecto, const Muro &muro, const Muro &sitio) {
    std::array caras{aspecto, aspecto};
    for (int k = 0; k < 2; ++k)
        caras[k].shape = FormaDe(muro.caras[k]);
    const std::array ids = AnadeCaras(documento, caras);
    alcanza(documento, muro, sitio);
    for (const int extremo : {0, 1}) {
        const Point aqui = ExtremoDe(muro.caras[0], extremo);
        std::vector<Id> suyas = documento.at(aqui, cerca, CarasLibres);
        std::erase_if(suyas, [&](Id id) { return !EnLinea(*CaraDe(documento[id].shape), muro.caras[0]); });
        if (suyas.empty()) continue;
        const Id cara = std::ranges::count(suyas, ids[0]) ? ids[0] : suyas.back(); // what ended in between has cut it
        RehaceUniones(documento, cara, MismoPunto(CaraDe(documento[cara].shape)->end, aqui));
    }
    for (const int extremo : {0, 1}) // cut for a corner with a wall that is no longer there
        if (const auto suyo = documento.find(ids[0]) ? MuroDe(documento, ids[0]) : std::nullopt) {
            const std::array fin = FinalDe(*suyo, extremo);
            const Point hacia = Direccion(*suyo) * (extremo ? 1 : -1);
            // The face that stops short, seen outwards. With ends at 10 and 8 the difference is
            // -2, so the second face is the one drawn out to 10, square to the other.
            const int corta = dot(fin[1] - fin[0], hacia) < 0;
            if (std::ranges::all_of(fin, [&](Point p) { return documento.at(p, cerca, CarasLibres).size() == 1; }))
                documento.change(suyo->ids[std::size_t(corta)], [&](Entity &cara) {
                    ExtremoDe(*cara.as<Line>(), extremo) = Pie(suyo->caras[corta], fin[1 - corta]);
                });
        }
    for (const int extremo : {0, 1})
        funde(documento, FinalDe(muro, extremo));
}

// Who erases a room wants nothing back there: those at an end of which a wall has gone for good, and none stays.
void quitaSueltos(Muros &sitios, const Gruesos &idos, std::span<const Point> quedan) {
    // A gone wall counts as coming back when a place runs along it and holds its middle.
    const auto vuelve = [&](const Muro &ido) {
        return std::ranges::any_of(sitios, [&](const Muro &sitio) {
            return VanJuntos(Direccion(ido), Direccion(sitio)) &&
                   ContieneMuro(sitio, midpoint(ido.caras[0].start, ido.caras[0].end));
        });
    };
    const auto suelto = [&](const Muro &sitio) {
        return std::ranges::any_of(std::array{0, 1}, [&](int extremo) {
            const auto aqui = [fin = FinalDe(sitio, extremo)](Point p) {
                return std::ranges::any_of(fin, [&](Point q) { return distance(p, q) < cerca; });
            };
            return std::ranges::none_of(quedan, aqui) && std::ranges::any_of(idos, [&](const auto &ido) {
                       const auto &[a, b] = ido.second.caras;
                       return std::ranges::any_of(std::array{a.start, a.end, b.start, b.end}, aqui) &&
                              !vuelve(ido.second);
                   });
        });
    };
    // Searched from the beginning each time: a place that is dropped no longer brings its wall
    // back, which may leave the next one loose.
    for (auto uno = sitios.begin(); (uno = std::ranges::find_if(sitios, suelto)) != sitios.end();)
        sitios.erase(uno);
}

// The order is what the reader relies on: the layer opens an entry, then come start and end of the
// first face, and start and end of the second.
void anota(Properties &recuerdo, const QString &capa, const Muro &muro) {
    recuerdo.add(memoria, capa);
    for (const Cara &cara : muro.caras)
        for (const Point fin : {cara.start, cara.end})
            recuerdo.add(memoria, fin, Property::MovingPosition);
}

} // namespace

// One face of each covered wall is enough, but its opposite face must still be found, so this has
// to be called before the covered walls are removed.
std::vector<Property> RecuerdoDe(const Document &documento, std::span<const Id> tapados) {
    Properties recuerdo;
    for (const Id id : tapados)
        anota(recuerdo, documento.layers()[documento[id].layer].name, *MuroDe(documento, id));
    return {recuerdo.items.begin(), recuerdo.items.end()};
}

// For a thin wall drawn where thick ones already stand; it is noted under the current layer. Thick
// ones that are no longer in the document are passed over.
void RecuerdanNuevo(Document &documento, const Muros &gruesos, const Muro &nuevo) {
    Properties recuerdo;
    anota(recuerdo, documento.layers()[documento.current().layer].name, nuevo);
    for (const Muro &grueso : gruesos)
        if (documento.find(grueso.ids[0]))
            Recuerda(documento, grueso.ids[0], {recuerdo.items.begin(), recuerdo.items.end()});
}

// Added behind what the face remembers already, never in between, so that each entry stays
// together and the newest is last.
void Recuerda(Document &documento, Id cara, const std::vector<Property> &recuerdo) {
    documento.change(cara, [&](Entity &e) {
        e.extras.items.edit(
            [&](std::vector<Property> &suyos) { suyos.insert(suyos.end(), recuerdo.begin(), recuerdo.end()); });
    });
}

// The memory may be on either face. If the second has none the first is returned, whether it has
// one or not.
EntityPtr CaraQueRecuerda(const Document &documento, const Muro &muro) {
    const EntityPtr segunda = documento.find(muro.ids[1]);
    return segunda && segunda->properties().has(memoria) ? segunda : documento.find(muro.ids[0]);
}

void DevuelveTapados(Document &documento, const Gruesos &idos, std::span<const Point> quedan) {
    struct Recuerdo {
        Entity aspecto;
        Muros muros{};
    };
    // Walls of one layer share one look, that of the first gone face that remembers the layer.
    std::map<QString, Recuerdo> capas;
    Muros sitios;
    for (const auto &[cara, sitio] : idos) {
        std::vector<Point> puntos;
        Recuerdo *suyo = nullptr;
        for (const Property &dato : cara->properties().items) {
            if (dato.tag != memoria) continue;
            if (const Point *punto = std::get_if<Point>(&dato.value)) {
                puntos.push_back(*punto);
            } else {
                suyo = &capas.try_emplace(dato.text(), Recuerdo{*cara}).first->second;
                // A new layer name begins a new entry, and points left from an unfinished one are
                // dropped.
                puntos.clear();
            }
            if (suyo && puntos.size() == 4)
                suyo->muros.push_back({.caras = {Line{puntos[0], puntos[1]}, Line{puntos[2], puntos[3]}}});
        }
        // Only walls that remember something make a place at first; the others join below if they
        // are in line with one.
        if (suyo) anadeTramo(sitios, {.caras = sitio.caras});
    }
    // A piece of one of them may have been cut off since, as by a door, without what it remembers.
    const auto sigueAUno = [&](const Muro &otro) {
        return std::ranges::any_of(sitios, [&](const Muro &sitio) {
            return EnLinea(otro.caras[0], sitio.caras[0]) || EnLinea(otro.caras[0], sitio.caras[1]);
        });
    };
    for (const auto &[cara, sitio] : idos)
        if (!cara->properties().has(memoria) && sigueAUno(sitio)) anadeTramo(sitios, {.caras = sitio.caras});
    quitaSueltos(sitios, idos, quedan);
    for (auto &[capa, recuerdo] : capas) {
        // The look comes from the thick wall, and its memory must not go on to the thin ones.
        recuerdo.aspecto.editProperties([](Properties &p) { p.items.clear(); });
        // A layer that is no longer there leaves them on the one of the gone wall.
        if (const LayerId suya = documento.layers().id(capa)) recuerdo.aspecto.layer = suya;
        for (const Muro &sitio : sitios) {
            Muros enteros;
            for (const Muro &tramo : recuerdo.muros)
                if (const auto muro = recorta(tramo, sitio)) {
                    // The last one that was drawn, if it is as long; else the one before still covers it.
                    const auto ocupa = [&](const Muro &otro) {
                        // An earlier wall gives way when the new one lies upon nearly all of it,
                        // short of the new one's thickness. With a length of 300 and a thickness
                        // of 10, a shared 295 is enough, but 200 is not.
                        return juntos(*muro, otro) > std::max<double>(cerca, Largo(otro.caras[0]) - GruesoDe(*muro));
                    };
                    std::erase_if(enteros, ocupa);
                    // Where an earlier wall has stayed and still overlaps, the new piece is left
                    // out, so that two thicknesses never lie on each other here. Equal ones share
                    // 0 by this measure and are joined.
                    if (std::ranges::none_of(enteros, [&](const Muro &otro) { return juntos(*muro, otro) > cerca; }))
                        anadeTramo(enteros, *muro);
                }
            for (const Muro &muro : enteros)
                devuelve(documento, recuerdo.aspecto, muro, sitio);
        }
    }
}

// Asks first, so that a face without a memory is not changed for nothing.
void OlvidaTapados(Document &documento, Id cara) {
    if (documento[cara].properties().has(memoria))
        documento.change(cara, [](Entity &e) { e.editProperties([](Properties &p) { p.removeAll(memoria); }); });
}
