/*
 * Keeps walls joined to a wall that is moved sideways, by lengthening or shortening those that end
 * on it. AcabanEnMovido must see the document before the move: it finds these ends and works out
 * their targets. SueltaEnfrentados and LlevaFinales then work from that list, the first pulling
 * some ends back, the second setting each to its target where nothing is in the way.
 * EsquinasRedondas finds the curved walls at the corners of those that move, and FinalesAbiertos
 * counts the ends that a finished change has left touching nothing.
 */
#include "acaban_en_movido.h"

#include "caras_muro.h"
#include "en_su_lugar.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "hueco_muro.h"
#include "muros.h"
#include "piezas.h"
#include "sitio_pilar.h"

#include <set>

using namespace engine;

// Whether it comes to another one that runs beside it, or passes that: it has gone to another place.
static bool alcanzaOtro(const Document &documento, const std::vector<Id> &caras, Point rumbo, Point paso) {
    // Turns the drawing so that the moved wall lies along x; boxes round its faces are then thin,
    // and a box round old and new place covers just the strip swept.
    const Transform derecha = Transform::rotate({}, -angle({}, rumbo));
    const auto caja = [&](Id id, Point por) {
        const Cara cara = *CaraDe(documento[id].shape);
        return Box(derecha(cara.start + por), derecha(cara.end + por));
    };
    Box barrido;
    for (const Id id : caras)
        barrido.add(caja(id, {})), barrido.add(caja(id, paso));
    // Shortened at both ends, so that a wall which only touches the strip end to end does not
    // count.
    barrido.min.x += cerca, barrido.max.x -= cerca;
    // Turned back, the strip's box may be much larger than the strip, so each face found is tested
    // again in the turned drawing. Faces in line with one of the moved ones are passed over, as
    // they continue the same wall.
    return std::ranges::any_of(documento.in(derecha.inverse()(barrido), Reach::Crossing, CarasTodas), [&](Id id) {
        const Cara otra = *CaraDe(documento[id].shape);
        const auto enLinea = [&](Id cara) { return EnLinea(*CaraDe(documento[cara].shape), otra); };
        return Largo(otra) > cerca && VanJuntos(RumboEn(otra, {}), rumbo) && barrido.meets(caja(id, {})) &&
               std::ranges::none_of(caras, enLinea);
    });
}

// The part of the step that lies along the wall must be under a millimetre. A step of zero passes
// too, so callers that need a real move must check its length.
bool VaDeTraves(const Muro &muro, Point paso) {
    return std::abs(dot(paso, Direccion(muro))) < 0.001_m;
}

// From each straight wall that moves sideways, goes over a curve that continues it smoothly to a
// straight wall that crosses it, and gives the faces of the curve. Curves already among the ids
// are left out.
std::vector<Id> EsquinasRedondas(const Document &documento, const std::vector<Id> &ids, Point paso) {
    std::vector<Id> redondas;
    const auto sigue = [&](const Muro &muro, int extremo, bool curva) { // the next one there, a curve or a straight one
        const Point fin = ExtremoDe(muro.caras[0], extremo);
        for (const Id id : documento.at(fin, cerca, CarasLibres))
            if (const auto otro = std::ranges::count(muro.ids, id) ? std::nullopt : MuroDe(documento, id);
                otro && (otro->caras[0].radio > 0) == curva &&
                VanJuntos(RumboEn(muro.caras[0], fin), RumboEn(*CaraDe(documento[id].shape), fin)))
                return otro;
        return std::optional<Muro>();
    };
    for (const Id id : ids) {
        const auto muro = EsCaraMuro(documento[id]) ? MuroDe(documento, id) : std::nullopt;
        // A wall is looked at only through its first face, so one with both faces in the list is
        // not handled twice.
        if (!muro || muro->ids[0] != id || muro->caras[0].radio || !VaDeTraves(*muro, paso)) continue;
        for (const int extremo : {0, 1}) {
            const auto curva = sigue(*muro, extremo, true);
            if (!curva || std::ranges::count(ids, curva->ids[0])) continue;
            // Both ends of the curve are tried: the near one leads back to the same wall, which
            // does not cross itself, so only the far one can add the curve.
            for (const int otro : {0, 1})
                if (const auto recto = sigue(*curva, otro, false);
                    recto && SeCruzan(Direccion(*recto), Direccion(*muro)))
                    redondas.insert(redondas.end(), curva->ids.begin(), curva->ids.end());
        }
    }
    return redondas;
}

// Gives one record for each wall end that must follow, with the places where its two corners come
// to lie. Changes nothing; an empty result means that no end is to be carried, also when the move
// is not of the kind handled here.
std::vector<FinalLlevado> AcabanEnMovido(const Document &documento, const std::vector<Id> &caras, Point paso,
                                         const std::set<LayerId> &aparte) {
    // Arcs may be in the list too, as rounded corners, but only a straight face can give the
    // direction.
    const auto recta = std::ranges::find_if(caras, [&](Id id) { return documento[id].as<Line>() != nullptr; });
    const auto primera = recta == caras.end() ? std::nullopt : MuroDe(documento, *recta);
    if (!primera || length(paso) < cerca) return {};
    const Point rumbo = Direccion(*primera), traves{-rumbo.y, rumbo.x};
    const auto suya = [&](Id id) {
        const Cara cara = *CaraDe(documento[id].shape);
        return EnLinea(primera->caras[0], cara) || EnLinea(primera->caras[1], cara);
    };
    const auto laRedondea = [&](Id id) { // at the corner with the next one
        const Entity &arco = documento[id];
        return arco.as<Arc>() && std::ranges::any_of(caras, [&](Id cara) {
                   return suya(cara) && std::ranges::any_of(ExtremosCara(arco), [&](Point fin) {
                              return ExtremoEnPunto(fin, documento[cara]).has_value();
                          });
               });
    };
    // All or nothing: the faces must belong to one line of wall with its rounded corners, go
    // sideways, and not reach another wall beside it.
    if (!VaDeTraves(*primera, paso) || !std::ranges::all_of(caras, [&](Id id) { return suya(id) || laRedondea(id); }) ||
        alcanzaOtro(documento, caras, rumbo, paso))
        return {};
    const auto enCaras = [&](Point p) {
        return std::ranges::any_of(caras, [&](Id id) {
            const auto pasa = [&](Id cara, Point aqui) {
                return curves::nearest(documento[cara].shape, aqui)->distance < cerca;
            };
            if (pasa(id, p)) return true;
            // Where the face itself does not pass, the point's foot on the linked face opposite
            // may still lie on the moved wall.
            const EntityPtr pareja = EntidadEnlazada(documento, documento[id]); // between two side by side it is open
            return pareja && EstaEn(*CaraDe(documento[id].shape), p) &&
                   pasa(pareja->id, Pie(*CaraDe(pareja->shape), p));
        });
    };
    const auto va = [&](Point p) { // or on a short piece between two of its own, at whose sides others end
        return enCaras(p) || std::ranges::any_of(documento.at(p, cerca, CarasLibres), [&](Id id) {
                   const auto muro = suya(id) ? MuroDe(documento, id) : std::nullopt;
                   return muro && !Entero(*muro) && enCaras(muro->caras[0].start) && enCaras(muro->caras[0].end);
               });
    };
    // Beyond its own thickness the wall leaves its old strip: one of 0.25 m moved by 0.2 still
    // overlaps it, moved by 0.3 it does not. Only then may an end that also touches a piece
    // staying in line let go of that piece.
    const bool separa = length(paso) > GruesoDe(*primera) + cerca;
    // Or on what stays in line with it, and lets go of it; not on a thicker wall flush with it.
    const auto sigue = [&](Point p) {
        return va(p) || (separa && std::ranges::any_of(documento.at(p, cerca, CarasLibres), [&](Id id) {
                             const EntityPtr otra = EntidadEnlazada(documento, documento[id]);
                             return suya(id) && (!otra || suya(otra->id));
                         }));
    };
    std::vector<FinalLlevado> finales;
    for (const Id cara : caras)
        for (const Id id : documento.in(CajaConPareja(documento, cara).grown(cerca), Reach::Crossing, CarasTodas)) {
            const Layer &capa = documento.layers()[documento[id].layer];
            // Walls on a locked layer stay, unless the caller has named that layer in `aparte`.
            const bool fija = capa.locked && !aparte.contains(capa.id);
            const auto muro = fija || std::ranges::count(caras, id) ? std::nullopt : MuroDe(documento, id);
            if (!muro || muro->caras[0].radio || !Entero(*muro) || !SeCruzan(Direccion(*muro), rumbo)) continue;
            for (const int extremo : {0, 1}) {
                // The same end turns up through both faces of its wall and near several moved
                // faces, but is to be listed once.
                const auto es = [&](const FinalLlevado &otro) {
                    return otro.cara == muro->ids[0] && otro.extremo == extremo;
                };
                const std::array fin = FinalDe(*muro, extremo);
                // One corner on the moved wall is enough to begin with, but the other must at
                // least lie on something in line with it. An end that is closed is not taken.
                if (muro->cerrado[extremo] || std::ranges::none_of(fin, va) || !std::ranges::all_of(fin, sigue) ||
                    std::ranges::any_of(finales, es))
                    continue;
                // The end slides along its own wall until it has gone as far across as the step.
                // With the moved wall along x, a step of (0, 1) and a wall in direction (0.6,
                // 0.8), the advance is (0.75, 1). The divisor is not zero, since walls that do not
                // cross the moved one were dropped above.
                const Point suyo = Direccion(*muro), avance = suyo * (dot(paso, traves) / dot(suyo, traves));
                // `crece` holds when end 1 goes forward or end 0 backward, so the wall gets
                // longer. `enMedio` needs both corners on the moved wall itself.
                finales.push_back({muro->ids[0],
                                   extremo,
                                   suyo,
                                   {fin[0] + avance, fin[1] + avance},
                                   (dot(avance, suyo) > 0) == bool(extremo),
                                   std::ranges::all_of(fin, va)});
            }
        }
    return finales;
}

// The walls with which it makes a corner there; none where it goes on, or ends at an opening. Those that have gone by
// their own thickness may lie there now.
static std::optional<std::vector<std::pair<Id, int>>> esquinaDe(const Document &documento, const Muro &muro,
                                                                int extremo, const std::vector<Id> &idos) {
    // An empty list means that the end is free. Returning {} below is different: it gives no value
    // at all, and LlevaFinales then leaves the end alone.
    std::vector<std::pair<Id, int>> otros;
    for (const Point p : FinalDe(muro, extremo))
        for (const Id id : documento.at(p, cerca, LineasDeMuro)) {
            if (std::ranges::count(muro.ids, id) || std::ranges::count(idos, id)) continue;
            const auto suyo = EsCaraMuro(documento[id]) ? ExtremoEnPunto(p, documento[id]) : std::nullopt;
            const auto otro = suyo ? MuroDe(documento, id) : std::nullopt;
            if (!otro || !SeCruzan(RumboEn(*CaraDe(documento[id].shape), p), Direccion(muro))) return {};
            // Both corners can lead to the same end of a neighbour, through either of its faces.
            const std::pair final{otro->ids[0], *suyo};
            if (!std::ranges::count(otros, final)) otros.push_back(final);
        }
    return otros;
}

// Whether the wall would have no length left, measured outwards from the opposite end on each
// face. A wall from x = 0 to 4 whose end 1 is to go to 0 has 0 left, and one going to -1 has -1.
// `hasta` must be in the order of the faces.
static bool sinLargo(const Muro &muro, const FinalLlevado &llevado) {
    const Point rumbo = Direccion(muro) * (llevado.extremo ? 1 : -1);
    return std::ranges::any_of(std::array{0, 1}, [&](int k) {
        return dot(llevado.hasta[std::size_t(k)] - ExtremoDe(muro.caras[k], 1 - llevado.extremo), rumbo) < cerca;
    });
}

// Where one wall shortens on one side of the moved wall and a parallel one lengthens on the other,
// nearly opposite, the shortened one is first pulled back to the middle of its length. Its final
// place is not lost: LlevaFinales sets the end from `hasta`, wherever it is now. Each face in the
// list must still belong to a wall. Gives the ends it has loosened.
std::vector<std::pair<Id, int>> SueltaEnfrentados(Document &documento, const std::vector<FinalLlevado> &finales) {
    std::vector<std::pair<Id, int>> sueltos;
    for (const FinalLlevado &corto : finales) {
        const Muro antes = *MuroDe(documento, corto.cara);
        const auto enfrente = [&](const FinalLlevado &largo) {
            const Muro otro = *MuroDe(documento, largo.cara);
            const double ancho = std::max(GruesoDe(antes), GruesoDe(otro));
            // Nearly opposite means less than four thicknesses apart sideways, by the thicker of
            // the two: under 0.4 m for walls of 0.1 m.
            return largo.crece && largo.enMedio && VanJuntos(Direccion(otro), Direccion(antes)) &&
                   std::abs(cross(otro.caras[0].start - antes.caras[0].start, Direccion(antes))) < 4 * ancho;
        };
        if (corto.crece || !corto.enMedio || sinLargo(antes, corto) || std::ranges::none_of(finales, enfrente))
            continue;
        LimpiaUniones(documento, corto.cara, corto.extremo, true);
        Muro muro = antes;
        for (Cara &cara : muro.caras)
            ExtremoDe(cara, corto.extremo) = midpoint(cara.start, cara.end);
        // The wall is read again, as clearing its joints may have altered the faces, while the new
        // ones are built from the state before.
        AplicaMuros(documento, {*MuroDe(documento, corto.cara)}, {muro});
        sueltos.emplace_back(corto.cara, corto.extremo);
    }
    return sueltos;
}

// What is left of a wall before an opening may be too short for that way: the opening steps aside.
static void abrePaso(Document &documento, FinalLlevado &llevado) {
    // Closes one opening at a time and tries again with the wall that results, until there is
    // length enough, no opening remains or the wall is gone.
    while (const auto muro = documento.find(llevado.cara) ? MuroDe(documento, llevado.cara) : std::nullopt) {
        const auto huecos = HuecosEn(documento, *muro, 1 - llevado.extremo);
        if (huecos.empty() || !sinLargo(*muro, llevado)) return;
        const Point fin = ExtremoDe(muro->caras[0], llevado.extremo);
        CierraPorAhora(documento, huecos[0].mocheta);
        // Closing the opening may leave the wall under another id, so it is found again by the end
        // that stayed in place, and the record is pointed at it.
        for (const Id id : documento.at(fin, cerca, CarasLibres)) {
            const auto extremo = ExtremoEnPunto(fin, documento[id]);
            const auto entero = extremo ? MuroDe(documento, id) : std::nullopt;
            if (!entero || !EnLinea(*CaraDe(documento[id].shape), muro->caras[0])) continue;
            // The first face of the wall found may be the former second one; the targets must
            // follow that order.
            if (!EstaEn(entero->caras[0], llevado.hasta[0])) std::swap(llevado.hasta[0], llevado.hasta[1]);
            llevado.cara = entero->ids[0];
            llevado.extremo = *extremo;
            break;
        }
    }
}

// Carries each end to its target and gives the neighbours' ends whose corners were undone for it,
// so that the caller can join them again. An end that cannot go is skipped, and the others go on.
std::vector<std::pair<Id, int>> LlevaFinales(Document &documento, const std::vector<FinalLlevado> &finales,
                                             const std::vector<Id> &caras) {
    std::vector<std::pair<Id, int>> esquinas;
    // A copy, because abrePaso may point the record at another wall while the list is still
    // searched below.
    for (FinalLlevado llevado : finales) {
        // One Undo for each end, committed only once the wall has its new shape; the ways out
        // before that leave it uncommitted.
        Undo paso(documento);
        // The wall may run the other way than when it was recorded; then its ends have changed
        // numbers.
        if (const auto muro = documento.find(llevado.cara) ? MuroDe(documento, llevado.cara) : std::nullopt;
            muro && dot(Direccion(*muro), llevado.rumbo) < 0)
            llevado.extremo = 1 - llevado.extremo;
        if (!llevado.crece) abrePaso(documento, llevado);
        const auto &[cara, extremo, rumbo, hasta, crece, enMedio] = llevado;
        const auto suelto = documento.find(cara) ? MuroDe(documento, cara) : std::nullopt;
        const auto esquina = suelto ? esquinaDe(documento, *suelto, extremo, caras) : std::nullopt;
        // A wall that grows may take its corner apart, but one that shrinks goes only if its end
        // is free.
        if (!esquina || (!crece && !esquina->empty())) continue;
        const std::array fin = FinalDe(*suelto, extremo);
        const Point alli = midpoint(fin[0], fin[1]), hastaAlli = midpoint(hasta[0], hasta[1]);
        const double margen = 1.5 * GruesoDe(*suelto);
        const Transform derecha = Transform::rotate({}, -angle(alli, hastaAlli));
        // The way from the old end to the new, turned along x and widened by the margin, 0.15 m
        // for a wall of 0.1 m. It begins just past the present end, so what touches the wall there
        // is no obstacle.
        Box delante = Box(derecha(alli), derecha(hastaAlli)).grown(margen);
        delante.min.x = derecha(alli).x + cerca;
        const auto sigue = [&](Id id) { // or goes on behind one that does, beside this one
            return std::ranges::any_of(finales, [&](const FinalLlevado &otro) {
                const auto muro = documento.find(otro.cara) ? MuroDe(documento, otro.cara) : std::nullopt;
                const bool alLado =
                    muro && !EnLinea(muro->caras[0], suelto->caras[0]) && !EnLinea(muro->caras[0], suelto->caras[1]);
                return otro.cara == id || (alLado && EnLinea(muro->caras[0], *CaraDe(documento[id].shape)));
            });
        };
        const auto estorba = [&](Id id) { // those that follow it, too, run beside one another as before
            const auto otro = MuroDe(documento, id);
            return otro && !std::ranges::any_of(otro->ids, sigue) && !std::ranges::count(caras, id) &&
                   delante.meets(curves::box(curves::transformed(documento[id].shape, derecha))) &&
                   std::ranges::none_of(*esquina, [&](const auto &suyo) { return suyo.first == otro->ids[0]; });
        };
        // Only growth can run into something. The search takes an upright box, which is too large
        // for a slanting way; estorba then tests against the turned one.
        if (crece && std::ranges::any_of(documento.in(Box(alli, hastaAlli).grown(margen), Reach::Crossing, CarasLibres),
                                         estorba))
            continue;
        if (!esquina->empty()) LimpiaUniones(documento, cara, extremo, true);
        // Read after the joints are cleared, since that may change the faces to be replaced.
        const Muro antes = *MuroDe(documento, cara);
        Muro muro = antes;
        for (const int k : {0, 1})
            ExtremoDe(muro.caras[k], extremo) = hasta[std::size_t(k)];
        // Measured along the old direction, so a wall that would turn round gives a negative
        // length and is refused as well.
        if (std::ranges::any_of(muro.caras,
                                [&](const Cara &una) { return dot(una.end - una.start, Direccion(antes)) < cerca; }))
            continue;
        AplicaMuros(documento, {antes}, {muro});
        paso.commit();
        std::ranges::copy(*esquina, std::back_inserter(esquinas));
    }
    return esquinas;
}

// Counts ends that have come loose in two ways: those of walls that moved away from what they
// touched, and those of walls that stayed while their neighbour left. `cambios` serves only for
// its number; the changes examined are those of the step so far.
std::size_t FinalesAbiertos(const Document &documento, const std::vector<StepObserver::Touched> &cambios) {
    if (cambios.size() > 1000) return 0; // whole plans go as they are
    // Both ends must have changed place: a face from (0, 0)-(4, 0) to (0, 0)-(5, 0) is only
    // stretched, one to (0, 1)-(4, 1) has moved.
    const auto mueve = [](const Entity &antes, const Entity &ahora) {
        const std::array eran = ExtremosCara(antes), son = ExtremosCara(ahora);
        return !MismoPunto(eran[0], son[0]) && !MismoPunto(eran[1], son[1]);
    };
    std::set<Id> movidas; // also where joinery has parted them anew
    const std::vector<StepObserver::Touched> hechos = StepObserver::soFar(documento);
    for (const auto &[antes, ahora, espacio] : hechos)
        if (ahora && EsCaraMuro(*ahora) && (!antes || !EsCaraMuro(*antes) || mueve(*antes, *ahora)))
            movidas.insert(ahora->id);
    const auto seQueda = [&](const Muro &muro) {
        return !movidas.contains(muro.ids[0]) && !movidas.contains(muro.ids[1]);
    };
    // A set, because several changes can lead to the same end.
    std::set<std::pair<Id, int>> abiertos;
    // The one line found is the wall's own; a second line or a pillar there means that the end
    // still meets something.
    const auto suelto = [&](Point p) {
        return documento.at(p, cerca, LineasDeMuro).size() == 1 && !PilarEn(documento, p);
    };
    const auto seHaSoltado = [&](const Muro &muro, int extremo, Point estaba) { // and not the other one, too
        // Both corners must be free here and neither at the other end, and a face that has not
        // moved must still be where this end was.
        return std::ranges::all_of(FinalDe(muro, extremo), suelto) &&
               std::ranges::none_of(FinalDe(muro, 1 - extremo), suelto) &&
               std::ranges::any_of(documento.at(estaba, cerca, CarasLibres),
                                   [&](Id id) { return !movidas.contains(id); });
    };
    for (const auto &cambio : hechos) { // also the pieces that went along
        // A changed entity may since have been deleted, so it is looked up before its wall is
        // read.
        const auto movido = cambio.before && cambio.after && movidas.contains(cambio.after->id) &&
                                    documento.find(cambio.after->id) && cambio.space == documento.space()
                                ? MuroDe(documento, cambio.after->id)
                                : std::nullopt;
        for (const int extremo : {0, 1})
            if (movido && EsCaraMuro(*cambio.before) &&
                seHaSoltado(*movido, extremo, ExtremosCara(*cambio.before)[std::size_t(extremo)]))
                abiertos.emplace(movido->ids[0], extremo);
        // From here `before` is read without a check, so VaAparte must accept only changes that
        // have one.
        if (!VaAparte(cambio) || cambio.space != documento.space()) continue;
        const Shape &estaba = cambio.before->shape;
        const auto enElla = [&](Point p) { return curves::nearest(estaba, p)->distance < cerca; };
        // Looks along the old place of what has left for walls that stayed, with both corners free
        // now and at least one on the old shape.
        for (const Id id : documento.in(curves::box(estaba).grown(cerca), Reach::Crossing, CarasLibres))
            if (const auto muro = MuroDe(documento, id); muro && seQueda(*muro))
                for (const int extremo : {0, 1})
                    if (const std::array fin = FinalDe(*muro, extremo);
                        std::ranges::all_of(fin, suelto) && std::ranges::any_of(fin, enElla))
                        abiertos.emplace(muro->ids[0], extremo);
    }
    return abiertos.size();
}
