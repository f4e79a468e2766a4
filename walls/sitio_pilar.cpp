/*
 * Lets a pillar take its place in walls and gives that place back. RecortaPilar cuts the faces
 * that run through the pillar's outline and writes on the pillar three points for each of them;
 * DevuelveSitio reads these and joins the pieces again. The queries read the same record, so they
 * depend on the order of its points and on faces coming in pairs. A pillar holds its place while
 * the recorded posture equals its present placement. The points on the faces move with the pillar
 * and the posture does not; AsientaPilar brings the posture up to date after a move.
 */
#include "sitio_pilar.h"

#include "ajustes.h"
#include "caras_muro.h"
#include "geometria_caras.h"
#include "geometry/curves.h"
#include "muros.h"

using namespace engine;

namespace {

const QString memoria = "SITIOPILAR"; // three points for each face, both faces of a wall after each other,
                                      // and fixed ones: where the pillar stood then, and where its axes led

struct Dentro {
    Quitado tramo;
    // Set, with `tramo` empty, when the outline swallows the face from end to end. Without it such
    // a face would look like one that misses the outline.
    bool toda = false;
};

// Sorts the crossings by their distance along the face and tests the middle of each piece between
// them. A face 10 long that is crossed at 3 and 5 has the pieces 0-3, 3-5 and 5-10, and the second
// is returned. Only the first piece inside is reported; later ones wait for another pass of
// RecortaPilar.
Dentro dentroDe(const Cara &cara, const Shape &contorno) {
    const Shape forma = FormaDe(cara);
    std::vector<std::pair<double, Point>> cortes{{0, cara.start}, {Largo(cara), cara.end}};
    for (const Point p : curves::intersections(forma, contorno))
        cortes.emplace_back(curves::nearest(forma, p)->along, p);
    std::ranges::sort(cortes, {}, [](const auto &corte) { return corte.first; });
    for (std::size_t i = 1; i < cortes.size(); ++i) {
        const auto &[desde, a] = cortes[i - 1];
        const auto &[hasta, b] = cortes[i];
        // A crossing at an end of the face leaves a piece with no length, whose middle tells
        // nothing.
        if (hasta - desde < cerca) continue;
        const Point medio = curves::pointAt(forma, (desde + hasta) / 2);
        // A piece that runs along the edge of the outline has its middle on that edge and does not
        // count as inside.
        if (!curves::inside(contorno, medio) || curves::nearest(contorno, medio)->distance < cerca) continue;
        if (desde < cerca && hasta > Largo(cara) - cerca) return {{}, true};
        return {{{a, b}}};
    }
    return {};
}

bool acabaEn(const Cara &cara, Point p) {
    return distance(cara.start, p) < cerca || distance(cara.end, p) < cerca;
}
// Returns a reference into `cara`, through which callers move that end. On a face without length
// the distances tie and `end` is chosen, so `start` stays where it is.
Point &extremoEn(Cara &cara, Point p) {
    return distance(cara.start, p) < distance(cara.end, p) ? cara.start : cara.end;
}

// Another pillar has taken the other face there.
bool quedaSola(const Document &documento, const Cara &cara, const Quitado &tramo, const Cara &opuesta,
               const Shape &contorno) {
    // `tramo` must hold a value, with its points in the order of the face; the overlap below
    // relies on both.
    const auto &[a, b] = *tramo;
    // With its foot under this same outline the other face is covered by this pillar too, so the
    // cut is not a lone one.
    if (curves::inside(contorno, Pie(opuesta, midpoint(a, b)))) return false;
    const Shape forma = FormaDe(cara);
    const auto hasta = [&](Point p) { return curves::nearest(forma, Pie(cara, p))->along; };
    return std::ranges::any_of(TomadoEn(documento, {Pie(opuesta, a), Pie(opuesta, b)}), [&](const Line &tomado) {
        // Only stretches that lie on the opposite face count, not those of other walls that the
        // box also caught.
        const auto enfrente = [&](Point p) { return distance(Pie(opuesta, p), p) < cerca; };
        const auto [desde, fin] = std::minmax({hasta(tomado.start), hasta(tomado.end)});
        // Both stretches are compared as lengths along `cara`: one taken from 2 to 6 and a cut
        // from 4 to 9 share 2 and count, while stretches that just touch do not.
        return enfrente(tomado.start) && enfrente(tomado.end) &&
               std::min(fin, hasta(b)) - std::max(desde, hasta(a)) > cerca;
    });
}

// Opposite a gap in the other face the wall is parted, so that there is one on each side of the pillar.
Quitado partida(const Cara &cara, const Quitado &enfrente, const Cara &otra) {
    // A gap that reaches an end of the other face leaves wall on one side only, so there is
    // nothing to part. `enfrente` must hold a value.
    if (acabaEn(otra, enfrente->first) || acabaEn(otra, enfrente->second)) return {};
    const Point pie = Pie(cara, enfrente->first);
    if (!PasaPor(cara, pie) || acabaEn(cara, pie)) return {};
    // The same point twice is a cut without width: the face ends there and begins again.
    return {{pie, pie}};
}

// From where the face ends now, over the pillar's place, to where it ended before. Of a face that stays whole the point
// opposite: an opening may part it later.
std::array<Point, 3> recuerda(const Cara &cara, const Quitado &quitado, const Quitado &enfrente) {
    // For a face from 0 to 10, a cut from 3 to 5 gives 3, 5, 10; one from 6 to 10 gives 6, 10, 10;
    // one from 0 to 4 gives 4, 0, 0. Equal second and third points thus mean that no wall went on
    // beyond the pillar.
    if (!quitado) {
        const Shape forma = FormaDe(cara);
        // Near an end the later search could pick a neighbouring face. Half the length as the
        // upper limit keeps the range of the clamp valid on very short faces.
        const double aparte = std::min(10 * cerca, Largo(cara) / 2); // of the faces that meet it at its ends
        const double aqui = curves::nearest(forma, midpoint(enfrente->first, enfrente->second))->along;
        const Point punto = curves::pointAt(forma, std::clamp(aqui, aparte, Largo(cara) - aparte));
        return {punto, punto, punto};
    }
    const auto &[a, b] = *quitado;
    if (distance(a, cara.start) < cerca) return {b, cara.start, cara.start};
    return {a, b, cara.end};
}

// The piece of a face that is there; those of walls before plain lines.
Id busca(const Document &documento, Point en, Id menos, const std::function<bool(const Cara &)> &vale) {
    // The first wall face that fits ends the search; a plain line or arc is kept only as a
    // fallback. `menos` is passed over, and an empty id means that nothing fits.
    const Point margen{cerca, cerca};
    Id hallada{};
    for (const Id id : documento.in({en - margen, en + margen}, Reach::Crossing, {.kinds = {Kind::Line, Kind::Arc}})) {
        const Entity &entidad = documento[id];
        if (id == menos || !vale(*CaraDe(entidad.shape))) continue;
        if (EsCaraMuro(entidad)) return id;
        hallada = id;
    }
    return hallada;
}

// Closes the gap in one face and returns the face that spans it now, or an empty id if no piece
// ends at the first point any more. With 3, 5, 10 the piece that ends at 3 is stretched to the far
// end of the piece that begins at 5, and that second piece is removed.
Id rellena(Document &documento, const std::array<Point, 3> &puntos) {
    const auto &[a, b, fin] = puntos;
    // Three equal points stand for a face that was never cut, so it is only looked up. The exact
    // comparison works because recuerda writes one point three times.
    if (a == fin) return busca(documento, a, {}, [&](const Cara &cara) { return PasaPor(cara, a); });
    const auto sinLargo = [](const Cara &cara) { return Largo(cara) < cerca; }; // an opening begins there
    // The piece must end at `a` and lie in line with the old end, unless it has no length and so
    // no direction to compare. One that already runs through `fin` is not taken.
    const Id una = busca(documento, a, {}, [&](const Cara &cara) {
        return acabaEn(cara, a) && (sinLargo(cara) || EstaEn(cara, fin)) && !PasaPor(cara, fin);
    });
    if (!una) return {};
    Cara entera = *CaraDe(documento[una].shape);
    Point hasta = b;
    // With `b` at the old end nothing lay beyond the pillar, and the face simply grows to `b`.
    if (distance(b, fin) > cerca)
        if (const Id otra = busca(documento, b, una, [&](const Cara &cara) {
                return acabaEn(cara, b) && (sinLargo(cara) || EnLinea(cara, entera));
            })) {
            // Copied before the piece is removed. The end away from `b` becomes the new end of the
            // face, whichever way the piece was drawn; it may lie short of `fin` if the piece was
            // cut again since.
            Cara resto = *CaraDe(documento[otra].shape);
            hasta = &extremoEn(resto, b) == &resto.start ? resto.end : resto.start;
            documento.remove(otra);
        }
    extremoEn(entera, a) = hasta;
    documento.change(una, [&](Entity &cara) { cara.shape = FormaDe(entera); });
    return una;
}

// Where it stood when it took its place, and a metre along its axes.
std::array<Point, 3> postura(const Transform &donde) {
    const double metro = 1 / MetrosPorUnidad();
    // Three images settle the whole transform, turns and mirroring included. Where a unit is 0.001
    // metres the axis points lie 1000 units out.
    return {donde(Point{}), donde({metro, 0}), donde({0, metro})};
}
// Undoes postura: axes a metre long are scaled back to those of the transform, as 1000 units times
// 0.001 make 1.
Transform desdePostura(const std::array<Point, 3> &puntos) {
    Point x = puntos[1] - puntos[0], y = puntos[2] - puntos[0];
    if (std::abs(length(x) - 1) > 0.0001) // older drawings have one unit there
        x = x * MetrosPorUnidad(), y = y * MetrosPorUnidad();
    return {x.x, x.y, y.x, y.y, puntos[0].x, puntos[0].y};
}

// The search also returns inserts that merely reach over the point, so their insertion points are
// measured. Only those with a record of their own count.
bool hayOtroPilar(const Document &documento, Point en, Id menos) {
    const Point margen{cerca, cerca};
    const auto piezas = documento.in({en - margen, en + margen}, Reach::Crossing, {.kinds = {Kind::Insert}});
    return std::ranges::any_of(piezas, [&](Id id) {
        return id != menos && documento[id].properties().has(memoria) &&
               distance(documento[id].as<Insert>()->position, en) < cerca;
    });
}

std::vector<Id> recubrimientoDe(const Document &documento, const Pilar &pilar, const Transform &donde) {
    // The search box comes from the outline grown by a metre, because the thickness of the
    // covering is not known yet; each line found brings its own.
    const Box alrededor = curves::box(curves::transformed(ContornoPilar(pilar, 1 / MetrosPorUnidad()), donde));
    std::vector<Id> lineas =
        documento.in(alrededor, Reach::Crossing, {.kinds = {Kind::Line}, .tags = {etiqueta::Recubrimiento}});
    std::erase_if(lineas, [&](Id id) {
        const Entity &entidad = documento[id];
        const double grueso = entidad.properties().find(etiqueta::Recubrimiento)->real();
        const Shape contorno = curves::transformed(ContornoPilar(pilar, grueso), donde);
        const auto sobre = [&](Point p) { return curves::nearest(contorno, p)->distance < cerca; };
        const Line &linea = *entidad.as<Line>();
        // The middle is tested as well, since a line between two different sides of a rectangular
        // outline has both ends on it but crosses the inside.
        return !sobre(linea.start) || !sobre(linea.end) || !sobre(midpoint(linea.start, linea.end));
    });
    return lineas;
}
void quitaRecubrimiento(Document &documento, const Pilar &pilar, const Transform &donde) {
    for (const Id id : recubrimientoDe(documento, pilar, donde))
        documento.remove(id);
}

// Empty for an entity that is no Insert or whose block gives no measures. A value therefore also
// proves that it is an Insert, which callers use when they dereference as<Insert>() afterwards.
std::optional<Pilar> medidasDe(const Document &documento, const Entity &pilar) {
    const Insert *insercion = pilar.as<Insert>();
    return insercion ? LeePilar(documento, insercion->block) : std::nullopt;
}

// What was taken, which moves with the pillar, and where it stood then.
struct Memoria {
    std::vector<Point> puntos;
    // Empty unless exactly three fixed points were found.
    std::optional<Transform> antes;
};
Memoria memoriaDe(const Entity &pilar) {
    Memoria recordada;
    std::vector<Point> fijos;
    // The points are taken in the order in which they were added, as nothing else says which face
    // one belongs to. The property type alone tells points on faces from those of the posture.
    for (const Property &dato : pilar.properties().items)
        if (const Point *punto = std::get_if<Point>(&dato.value); punto && dato.tag == memoria)
            (dato.type == Property::MovingPosition ? recordada.puntos : fijos).push_back(*punto);
    if (fijos.size() == 3) recordada.antes = desdePostura({fijos[0], fijos[1], fijos[2]});
    return recordada;
}
bool mismoSitio(const Transform &uno, const Transform &otro) {
    // A pillar turned on the spot keeps its origin but not its axis points, so all three are
    // compared.
    return std::ranges::all_of(std::array{Point{}, Point{1, 0}, Point{0, 1}},
                               [&](Point p) { return distance(uno(p), otro(p)) < cerca; });
}

} // namespace

std::vector<CarasMuro> MurosEn(const Document &documento, const Box &caja) {
    std::vector<CarasMuro> muros;
    std::vector<Id> vistas;
    for (const Id id : documento.in(caja, Reach::Crossing, CarasLibres)) {
        if (std::ranges::find(vistas, id) != vistas.end()) continue;
        const auto muro = CarasDe(documento, id);
        if (!muro) continue;
        // Remembers the partner of this face, so that a wall whose two faces are both in the box
        // is listed once.
        vistas.push_back(EntidadEnlazada(documento, documento[id])->id);
        muros.push_back(*muro);
    }
    return muros;
}

// Works in two passes: the first collects the faces that are cut alone because another pillar
// holds the opposite one, the second builds the cuts and leaves those faces out. An empty result
// means that there is nothing left to cut, which ends the loop in RecortaPilar.
std::vector<SitioEnMuro> SitioEnMuros(const Document &documento, const Shape &contorno) {
    const std::vector<CarasMuro> muros = MurosEn(documento, curves::box(contorno));
    const auto acabaOtro = [&](const Cara &cara) { // at that face: its mouth goes with the face
        return std::ranges::any_of(muros, [&](const CarasMuro &otro) {
            const std::array fines{otro.cara.start, otro.cara.end, otro.opuesta.start, otro.opuesta.end};
            // Walls in line with the face are pieces of the same wall and do not count as others
            // that end at it.
            return !EnLinea(otro.cara, cara) && !EnLinea(otro.opuesta, cara) &&
                   std::ranges::any_of(fines, [&](Point p) {
                       return curves::inside(contorno, p) && distance(Pie(cara, p), p) < cerca;
                   });
        });
    };
    // Collected before any wall is judged, as the verdict on one piece holds for the others in
    // line with it, wherever they come in the list.
    std::vector<Cara> solas;
    for (const auto &[id, cara, opuesta] : muros) {
        const Quitado una = dentroDe(cara, contorno).tramo, otra = dentroDe(opuesta, contorno).tramo;
        if (una && !otra && quedaSola(documento, cara, una, opuesta, contorno)) solas.push_back(cara);
        if (otra && !una && quedaSola(documento, opuesta, otra, cara, contorno)) solas.push_back(opuesta);
    }
    const auto sigue = [&](const Cara &cara) { // with the other pieces of that face
        return std::ranges::any_of(solas, [&](const Cara &sola) { return EnLinea(sola, cara); }) && !acabaOtro(cara);
    };
    std::vector<SitioEnMuro> sitios;
    for (const CarasMuro &muro : muros) {
        const Dentro una = dentroDe(muro.cara, contorno), otra = dentroDe(muro.opuesta, contorno);
        std::array quitado{una.tramo, otra.tramo};
        // Just one face is cut here, and it is one that goes on past the pillar, so the wall is
        // left as it is.
        if (quitado[0].has_value() != quitado[1].has_value() && sigue(quitado[0] ? muro.cara : muro.opuesta)) continue;
        if (!quitado[0] && !quitado[1]) continue;
        // A face that lies wholly under the outline has no wall on either side to part, so its cut
        // stays empty.
        if (!quitado[0] && !una.toda) quitado[0] = partida(muro.cara, quitado[1], muro.opuesta);
        if (!quitado[1] && !otra.toda) quitado[1] = partida(muro.opuesta, quitado[0], muro.cara);
        sitios.push_back({muro, quitado});
    }
    return sitios;
}

void RecortaPilar(Document &documento, Id pilar, const Shape &contorno) {
    // Groups the cuts and the new record into one step; commit comes only after both are done.
    Undo paso(documento);
    // A copy gathers the points over all passes and is put back once at the end.
    Entity entidad = documento[pilar];
    // A curved face may run through the pillar more than once.
    for (std::vector<SitioEnMuro> sitios; !(sitios = SitioEnMuros(documento, contorno)).empty();)
        for (const auto &[muro, quitado] : sitios) {
            // `muro` and `quitado` were copied out before this cut, so recuerda below still sees
            // the face at its full length.
            QuitaDeMuro(documento, muro.id, quitado, Restos::Ninguno);
            entidad.editProperties([&](Properties &p) {
                // Six points for each wall, first those of `cara`, then those of `opuesta`.
                // DejaHueco and devuelveMuros step by six and depend on this order.
                for (const auto &puntos :
                     {recuerda(muro.cara, quitado[0], quitado[1]), recuerda(muro.opuesta, quitado[1], quitado[0])})
                    for (const Point punto : puntos)
                        p.add(memoria, punto, Property::MovingPosition);
            });
        }
    if (const Insert *insercion = entidad.as<Insert>())
        entidad.editProperties([donde = placement(*insercion, {})](Properties &p) {
            // Added without the moving type, so that they stay behind when the pillar moves and
            // show where it stood.
            for (const Point punto : postura(donde))
                p.add(memoria, punto);
        });
    documento.put(entidad);
    paso.commit();
}

// False without a complete posture, and also after a move, a turn or a mirroring until
// AsientaPilar has run.
bool OcupaSitio(const Entity &pilar) {
    const Insert *insercion = pilar.as<Insert>();
    const auto antes = memoriaDe(pilar).antes;
    return insercion && antes && mismoSitio(*antes, placement(*insercion, {}));
}

// Also true for a pillar that met no wall, because RecortaPilar writes the posture of an Insert in
// that case too.
bool HizoSitio(const Entity &pilar) {
    return pilar.properties().has(memoria);
}

std::ptrdiff_t FinalesEnPilar(const Document &documento, const Entity &pilar) {
    // The start of a taken stretch is where the cut left the face ending; it counts while some
    // face still ends there.
    return std::ranges::count_if(TomadoPor(pilar), [&](const Line &tomado) {
        return std::ranges::any_of(documento.at(tomado.start, cerca, CarasTodas),
                                   [&](Id id) { return ExtremoEnPunto(tomado.start, documento[id]).has_value(); });
    });
}

// Adds the faces that still end at the pillar to the lines of its covering: two faces and four
// lines make 6. Zero when the measures can't be read.
std::ptrdiff_t SitioQueTiene(const Document &documento, const Entity &pilar) {
    const auto medidas = medidasDe(documento, pilar);
    if (!medidas) return 0;
    const std::vector<Point> puntos = memoriaDe(pilar).puntos;
    std::ptrdiff_t caras = 0;
    for (std::size_t i = 0; i + 2 < puntos.size(); i += 3) // where a face went on as it was all three are one
        if (puntos[i] != puntos[i + 2] &&
            busca(documento, puntos[i], {}, [&](const Cara &cara) { return acabaEn(cara, puntos[i]); }))
            ++caras;
    return caras + std::ssize(recubrimientoDe(documento, *medidas, placement(*pilar.as<Insert>(), {})));
}

std::vector<Line> TomadoPor(const Entity &pilar) {
    std::vector<Line> tomado;
    const std::vector<Point> puntos = memoriaDe(pilar).puntos;
    for (std::size_t i = 0; i + 2 < puntos.size(); i += 3)
        if (distance(puntos[i], puntos[i + 1]) > cerca) tomado.push_back({puntos[i], puntos[i + 1]});
    // Faces kept whole and walls parted without width have their first two points together and add
    // no line.
    return tomado;
}

std::vector<Line> TomadoEn(const Document &documento, const Box &caja) {
    std::vector<Line> tomado;
    const Box alrededor = Box(caja).grown(0.1 / MetrosPorUnidad()); // their coverings reach out
    // The box chooses pillars, not stretches, so some lines returned may lie outside it. Pillars
    // that have left their recorded place are passed over, as their points moved along with them.
    for (const Id id : documento.in(alrededor, Reach::Crossing, PilaresTodos))
        if (OcupaSitio(documento[id])) std::ranges::copy(TomadoPor(documento[id]), std::back_inserter(tomado));
    return tomado;
}

// Compares the recorded gaps with two widths, one for each face. With `entero` a single wall
// counts only if both its faces went on beyond the pillar.
bool DejaHueco(const Entity &pilar, const std::array<double, 2> &anchos, bool entero) {
    const std::vector<Point> puntos = memoriaDe(pilar).puntos;
    const auto es = [](double uno, double otro) { return std::abs(uno - otro) < 2 * cerca; };
    for (std::size_t i = 0; i + 5 < puntos.size(); i += 6) {
        const double una = distance(puntos[i], puntos[i + 1]), otra = distance(puntos[i + 3], puntos[i + 4]);
        const bool sigue = puntos[i + 1] != puntos[i + 2] && puntos[i + 4] != puntos[i + 5]; // beyond it
        if ((sigue || !entero) &&
            ((es(una, anchos[0]) && es(otra, anchos[1])) || (es(una, anchos[1]) && es(otra, anchos[0]))))
            return true;
        // Others that ended under it had parted the wall: it goes on from the far side.
        const auto ancho = [&](std::size_t aqui, std::size_t alli) {
            // The first points are where two walls ended at the pillar, so walls in line that end
            // at 2 and at 6 leave a gap of 4.
            return EnLinea(Line{puntos[aqui], puntos[aqui + 1]}, Line{puntos[alli], puntos[alli + 1]})
                       ? distance(puntos[aqui], puntos[alli])
                       : 0;
        };
        // Each pair of walls is tried once. `k` pairs the faces straight or crosswise, since the
        // second wall may have been recorded with its faces the other way round.
        for (std::size_t j = i + 6; j + 5 < puntos.size(); j += 6)
            for (const std::size_t k : {0, 3})
                if (es(ancho(i, j + k), anchos[0]) && es(ancho(i + 3, j + 3 - k), anchos[1])) return true;
    }
    return false;
}

std::vector<Id> RecubrimientoDe(const Document &documento, const Entity &pilar) {
    const auto medidas = medidasDe(documento, pilar);
    return medidas ? recubrimientoDe(documento, *medidas, placement(*pilar.as<Insert>(), {})) : std::vector<Id>{};
}

double GruesoRecubrimiento(const Document &documento, const Entity &pilar) {
    const auto medidas = medidasDe(documento, pilar);
    if (!medidas) return 0;
    const Transform donde = placement(*pilar.as<Insert>(), {});
    const Memoria recordada = memoriaDe(pilar);
    // The present place comes before the recorded one; without a record both are the same.
    for (const Transform &sitio : {donde, recordada.antes.value_or(donde)})
        if (const std::vector<Id> lineas = recubrimientoDe(documento, *medidas, sitio); !lineas.empty())
            return documento[lineas.front()].properties().find(etiqueta::Recubrimiento)->real();
    // A round one has no lines, and those of a pasted one stayed where it was: the walls ended at the covering.
    double grueso = 0;
    for (const Line &tomado : TomadoPor(pilar)) {
        // In the pillar's own coordinates the centre is the origin. A face that ends 17 from the
        // centre of a pillar 30 long gives 17 - 15 = 2; the other axis gives less, and the larger
        // value counts.
        const Point p = donde.inverse()(tomado.start);
        grueso = std::max(grueso, medidas->redondo ? length(p) - medidas->largo / 2
                                                   : std::max(std::abs(p.x) - medidas->largo / 2,
                                                              std::abs(p.y) - medidas->ancho / 2));
    }
    return grueso < cerca ? 0 : grueso;
}

// Dereferences both the measures and the Insert, so the pillar must have them.
Shape ContornoConRecubrimiento(const Document &documento, const Entity &pilar) {
    return ContornoPilar(*medidasDe(documento, pilar), *pilar.as<Insert>(), GruesoRecubrimiento(documento, pilar));
}

// Finds a pillar by the edge of its covered outline; a point deep inside does not count. The first
// match is returned, or an empty id.
Id PilarEn(const Document &documento, Point p) {
    for (const Id id : documento.in(Box(p, p).grown(0.1 / MetrosPorUnidad()), Reach::Crossing, PilaresTodos))
        if (medidasDe(documento, documento[id]) &&
            curves::nearest(ContornoConRecubrimiento(documento, documento[id]), p)->distance < cerca)
            return id;
    return {};
}

// Looks for short walls that lie wholly under a pillar while faces from `caras` go on in line on
// both sides of them.
std::vector<BajoPilar> BajoPilares(const Document &documento, const std::vector<Id> &caras) {
    std::vector<BajoPilar> hallados;
    if (caras.size() < 2) return hallados;
    Box entre;
    for (const Id cara : caras)
        entre.add(documento.box(documento[cara]));
    for (const Id pilar : documento.in(entre.grown(0.1 / MetrosPorUnidad()), Reach::Crossing, PilaresTodos)) {
        if (!OcupaSitio(documento[pilar])) continue;
        const Box aqui = curves::box(ContornoConRecubrimiento(documento, documento[pilar])).grown(cerca);
        for (const Id id : documento.in(aqui, Reach::Crossing, CarasTodas)) {
            const auto muro = MuroDe(documento, id);
            // A wall comes up through each of its faces and is handled only at the first. The
            // small margin on `aqui` lets one that reaches exactly to the edge still fit.
            if (!muro || muro->ids[0] != id || !aqui.contains(CajaDe(*muro))) continue;
            std::array<Id, 2> lados{};
            for (const Id cara : caras) {
                const Cara suya = *CaraDe(documento[cara].shape);
                if (!std::ranges::count(muro->ids, cara) &&
                    (EnLinea(muro->caras[0], suya) || EnLinea(muro->caras[1], suya)))
                    lados[dot(suya.start - muro->caras[0].start, Direccion(*muro)) > 0] = cara;
            }
            if (lados[0] && lados[1]) hallados.push_back({*muro, pilar, lados});
        }
    }
    return hallados;
}

bool TapadoPorPilar(const Document &documento, const Muro &muro) {
    const Box alrededor = CajaDe(muro).grown(0.1 / MetrosPorUnidad());
    return std::ranges::any_of(documento.concerning(alrededor, PilaresTodos), [&](Id id) {
        if (!OcupaSitio(documento[id])) return false;
        const Shape contorno = ContornoConRecubrimiento(documento, documento[id]);
        // Both corners at both ends must be under the pillar or on its edge.
        return std::ranges::all_of(std::array{FinalDe(muro, 0), FinalDe(muro, 1)}, [&](const auto &fin) {
            return std::ranges::all_of(fin, [&](Point p) {
                return curves::inside(contorno, p) || curves::nearest(contorno, p)->distance < cerca;
            });
        });
    });
}

// Gathers the ends that reach truly inside a pillar; one on the edge stops where it should and is
// left out. The box stays empty if there are none.
Box FinesBajoPilares(const Document &documento, const Muro &muro) {
    Box fines;
    for (const int extremo : {0, 1}) {
        const auto [una, otra] = FinalDe(muro, extremo);
        const Box fin(una, otra);
        for (const Id id : documento.in(Box(fin).grown(0.1 / MetrosPorUnidad()), Reach::Crossing, PilaresLibres)) {
            if (!OcupaSitio(documento[id]) || !medidasDe(documento, documento[id])) continue;
            const Shape contorno = ContornoConRecubrimiento(documento, documento[id]);
            const auto dentro = [&](Point p) {
                return curves::nearest(contorno, p)->distance >= cerca && curves::inside(contorno, p);
            };
            // The middle counts too, as a pillar narrower than the wall can stand between the two
            // corners.
            if (dentro(una) || dentro(otra) || dentro(midpoint(una, otra))) fines.add(fin);
        }
    }
    return fines;
}

// A wall that was drawn into a covered pillar on a locked layer, which stays as it is, ends at the edge of that.
static bool saleDePilar(const Document &documento, Muro &muro, int extremo) {
    const auto [una, otra] = FinalDe(muro, extremo);
    const Point medio = midpoint(una, otra);
    for (const Id id : documento.in(Box(una, otra).grown(0.1 / MetrosPorUnidad()), Reach::Crossing, PilaresTodos)) {
        const Entity &pilar = documento[id];
        if (!documento.layers()[pilar.layer].locked || !OcupaSitio(pilar) || !medidasDe(documento, pilar)) continue;
        const Shape contorno = ContornoConRecubrimiento(documento, pilar);
        // An end whose middle is on the edge or outside is no case for this function.
        if (!curves::inside(contorno, medio) || curves::nearest(contorno, medio)->distance < cerca) continue;
        for (Cara &cara : muro.caras) {
            const auto cortes = curves::intersections(FormaDe(cara), contorno);
            // Measured from the other end of the wall, so that the nearest crossing is where the
            // face first meets the pillar. A face that has no crossing keeps its end.
            const auto lejos = [&](Point p) { return distance(p, ExtremoDe(cara, 1 - extremo)); };
            if (const auto corte = std::ranges::min_element(cortes, {}, lejos); corte != cortes.end())
                ExtremoDe(cara, extremo) = *corte;
        }
        return true;
    }
    return false;
}

// Lengthens one end of a wall up to the pillar it touches. Nothing changes when neither corner nor
// the middle of that end lies on a pillar's edge.
void LlegaAPilar(const Document &documento, Muro &muro, int extremo) {
    if (saleDePilar(documento, muro, extremo)) return;
    const auto en = [&](int k) -> Point & { return ExtremoDe(muro.caras[k], extremo); };
    Id pilar{};
    for (const Point p : {en(0), midpoint(en(0), en(1)), en(1)}) // one of these is what the user gave
        if (!pilar) pilar = PilarEn(documento, p);
    if (!pilar) return;
    const Shape contorno = ContornoConRecubrimiento(documento, documento[pilar]);
    double falta = 0;
    std::array hasta{en(0), en(1)};
    for (const int k : {0, 1}) {
        // A face that is already at the pillar or inside it needs no lengthening.
        if (curves::inside(contorno, en(k)) || curves::nearest(contorno, en(k))->distance < cerca) continue;
        const Point rumbo = RumboEn(muro.caras[k], en(k)) * (extremo ? 1 : -1);
        auto cortes = curves::intersections(FormaDe(muro.caras[k]), contorno, curves::Extend::First);
        // Drops crossings at the present end or behind it, which would leave the wall as it is or
        // shorten it.
        std::erase_if(cortes, [&](Point p) { return dot(p - en(k), rumbo) < cerca; });
        const auto lejos = [&](Point p) { return distance(p, en(k)); };
        const auto corte = std::ranges::min_element(cortes, {}, lejos);
        // The longer way decides for both faces: if they lack 2 and 5 in a wall 10 thick, the 5 is
        // used and the other face ends at the foot opposite. Anything farther than the wall is
        // thick is ignored.
        if (corte == cortes.end() || lejos(*corte) < falta || lejos(*corte) > GruesoDe(muro) + cerca) continue;
        falta = lejos(*corte);
        hasta[k] = *corte, hasta[1 - k] = Pie(muro.caras[1 - k], *corte);
    }
    // Written back only now, because the loop measures both faces from their old ends.
    en(0) = hasta[0], en(1) = hasta[1];
}

void AsientaPilar(Document &documento, Id pilar) {
    const Entity &entidad = documento[pilar];
    // Without a record there is nothing to update, and a pillar still in its place needs no
    // change.
    if (!HizoSitio(entidad) || OcupaSitio(entidad)) return;
    const auto puntos = postura(placement(*entidad.as<Insert>(), {}));
    documento.change(pilar, [&](Entity &e) {
        e.extras.items.edit([&](std::vector<Property> &todas) {
            auto punto = puntos.begin();
            // Overwrites the three fixed points where they are, in the order of postura. The
            // moving points and their order stay untouched.
            for (Property &dato : todas)
                if (dato.tag == memoria && dato.type != Property::MovingPosition && punto != puntos.end())
                    dato.value = *punto++;
        });
    });
}

// Afterwards HizoSitio and OcupaSitio are both false for this pillar.
void OlvidaSitio(Document &documento, Id pilar) {
    documento.change(pilar, [](Entity &e) { e.editProperties([](Properties &p) { p.removeAll(memoria); }); });
}

// What a pillar remembers of walls, there or where it stood before.
static void devuelveMuros(Document &documento, const std::vector<Point> &puntos,
                          const std::optional<Transform> &atras) {
    // Goes from the last wall to the first, since later cuts were made in what the earlier ones
    // had left.
    for (std::size_t i = puntos.size() / 6; i-- > 0;) {
        const Point *p = &puntos[6 * i];
        Id una = rellena(documento, {p[0], p[1], p[2]}), otra = rellena(documento, {p[3], p[4], p[5]});
        // The old place is tried only when neither face was found at the present one.
        if (atras && !una && !otra) {
            una = rellena(documento, {(*atras)(p[0]), (*atras)(p[1]), (*atras)(p[2])});
            otra = rellena(documento, {(*atras)(p[3]), (*atras)(p[4]), (*atras)(p[5])});
        }
        // Only two different faces of the same kind can be linked as a wall again; what was
        // already filled stays so.
        if (!una || !otra || una == otra || documento[una].kind() != documento[otra].kind()) continue;
        EnlazaCarasMuro(documento, una, otra);
        if (const Line *cara = documento[otra].as<Line>()) // one that had no length left knew no direction
            documento.change(una, [&](Entity &e) { e.shape = AjustaCaraACorte(*cara, *e.as<Line>()); });
        for (const Id cara : {una, otra}) // the points behind its pieces
            for (const Point fin : ExtremosCara(documento[cara]))
                for (const Id punto : documento.at(fin, cerca, CarasLibres))
                    if (const EntityPtr suya = EntidadEnlazada(documento, documento[punto]);
                        Largo(*CaraDe(documento[punto].shape)) < cerca &&
                        (!suya || EntidadEnlazada(documento, *suya) != documento.find(punto)))
                        documento.remove(punto);
    }
}

void DevuelveSitio(Document &documento, const Entity &pilar) {
    const auto medidas = medidasDe(documento, pilar);
    if (!medidas) return;
    Undo paso(documento);
    const Transform ahora = placement(*pilar.as<Insert>(), {});
    quitaRecubrimiento(documento, *medidas, ahora);
    const Memoria recordada = memoriaDe(pilar);
    // Moved or turned without its wall it left the gap where it stood; a copy leaves that of the first pillar alone.
    const Transform antes = recordada.antes.value_or(ahora);
    const bool movido = !mismoSitio(antes, ahora) && !hayOtroPilar(documento, antes(Point{}), pilar.id);
    // Leads a point from the present place to the old one. After a move from 2 to 7 a remembered
    // point, now at 8, goes back to 3.
    const Transform atras = antes * ahora.inverse();
    if (movido) quitaRecubrimiento(documento, *medidas, antes);
    devuelveMuros(documento, recordada.puntos, movido ? std::optional(atras) : std::nullopt);
    OlvidaSitio(documento, pilar.id);
    paso.commit();
}

void PierdeMuros(Document &documento, Id pilar, Point paso) {
    // A copy, as the document changes below while the old placement and points are still needed.
    const Entity suya = documento[pilar];
    Undo obra(documento);
    // Only the copy is shifted, to bring the remembered points to where the walls are; the pillar
    // in the document stays put.
    devuelveMuros(documento, memoriaDe(transformed(suya, Transform::move(paso))).puntos, {});
    documento.change(pilar, [&](Entity &e) {
        e.editProperties([&](Properties &p) {
            p.removeAll(memoria);
            // The posture is written afresh without any points on faces, so the pillar still
            // counts as in its place but remembers no wall.
            for (const Point punto : postura(placement(*suya.as<Insert>(), {})))
                p.add(memoria, punto);
        });
    });
    obra.commit();
}
