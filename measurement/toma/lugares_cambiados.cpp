// Places that were measured go with their walls, or are no longer as they were.
#include "ajustes.h"
#include "caras_muro.h"
#include "carpinteria.h"
#include "elementos_activos.h"
#include "figuras.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "nota_lugar.h"
#include "objetos_medidos.h"
#include "sitios_en_muros.h"
#include "tramas/contorno_elegido.h"

using namespace engine;

namespace medicion {

namespace {

// Keeps the notes of measured places in step with an edit of the drawing. SigueLugares goes first:
// it moves the loops and marks of places that went along, and its Seguidos tells LugaresCambiados
// which of them are settled or scaled. LugaresCambiados sorts the rest by the points, pillars and
// objects that were touched. SiguenContornos and SiguenCorridos take lists of marks and rewrite
// loops where what was measured still holds. Loops of notes are in metres and the drawing has its
// own unit, so points are converted whenever they cross.
struct Ida { // of a point
    Point desde, hasta;
    // Both default to the point itself, so a corner of a figure, which has no other end to
    // compare, passes the second check in movimiento together with the first.
    Point otraDesde = desde, otraHasta = hasta; // of the other end of its line, which may only have been cut
};

std::vector<Point> puntasDe(const Shape &linea) {
    return {curves::start(linea), curves::end(linea)};
}
std::vector<Point> esquinasDe(const Shape &figura) { // none: it encloses nothing
    const auto *polilinea = std::get_if<Polyline>(&figura);
    const auto contorno = polilinea ? std::optional(*polilinea) : ContornoDeFigura(figura);
    std::vector<Point> esquinas;
    if (contorno && contorno->closed)
        for (const Vertex &vertice : contorno->vertices)
            esquinas.push_back(vertice.at);
    return esquinas;
}

// Two corners tell it, and the others whether it mirrors. What was stretched stays where it was measured.
std::optional<Transform> movimiento(const std::vector<Ida> &idas) {
    if (idas.empty()) return {};
    const Ida &una = idas.front();
    // The corner farthest from the first gives the steadiest angle and scale, as an error of a
    // hair weighs least over a long distance.
    const Ida &otra = *std::ranges::max_element(idas, {}, [&](const Ida &i) { return distance(una.desde, i.desde); });
    // With a single corner, otra is una itself and largo is 0; the next line returns before the
    // quotient is used.
    const double largo = distance(una.desde, otra.desde), grande = distance(una.hasta, otra.hasta) / largo;
    if (largo < Nota::preciso || grande < Nota::preciso) return {};
    const auto enLinea = [&](Point p) {
        return std::abs(cross(otra.desde - una.desde, p - una.desde)) < Nota::preciso * largo;
    };
    // One line of 4 m that becomes 5 m gives grande 1.25, and 0.25 * 4 is 1 m too much. If the
    // corners and the other ends all lie on that line, nothing shows that the room grew sideways
    // as well, so no movement is given.
    if (std::abs(grande - 1) * largo > Nota::preciso && // one line that has become longer is no larger room
        std::ranges::all_of(idas, [&](const Ida &i) { return enLinea(i.desde) && enLinea(i.otraDesde); }))
        return {};
    // Two corners fit both a turn and its mirror image. The plain one is tried first, so a mirror
    // is given just when the other corners demand it.
    for (const double lado : {1, -1}) {
        // Read from the right: the first corner goes to the origin, its old direction is turned
        // onto the x axis, the scale and perhaps the flip of y are applied there, and then it is
        // turned to the new direction and moved to the new place.
        const Transform va = Transform::move(una.hasta) * Transform::rotate({}, angle(una.hasta, otra.hasta)) *
                             Transform::scale({}, grande, lado * grande) *
                             Transform::rotate({}, -angle(una.desde, otra.desde)) * Transform::move(una.desde * -1);
        // One corner that lands elsewhere is enough to refuse: the place was stretched, not moved.
        if (std::ranges::all_of(idas, [&](const Ida &i) {
                return distance(va(i.desde), i.hasta) < Nota::preciso &&
                       distance(va(i.otraDesde), i.otraHasta) < Nota::preciso;
            }))
            return va;
    }
    return {};
}

struct Llevado { // something that may have been measured by itself
    EntityPtr antes, ahora;
    Loop desde, hasta; // its frame; the second one is empty when it is gone
};

// Lists what stood in the model before the step, with its old and new frame in metres. Things that
// are new have no old frame to look for and are left out, as are wall faces, jambs and the marks
// of the notes themselves.
std::vector<Llevado> llevados(const Document &documento, const std::vector<StepObserver::Touched> &cambios) {
    std::vector<Llevado> todos;
    const auto deObjetos = [](const Property &p) { return Nota::es(p, Lugar::Objetos); };
    // The frames serve the notes of objects alone; without such a note the list stays empty and no
    // frame is worked out.
    if (std::ranges::none_of(documento.properties().items, deObjetos)) return todos;
    const auto marco = [&](const EntityPtr &una) { return una ? MarcoEnMetros(documento, *una) : Loop(); };
    for (const auto &[antes, ahora, espacio] : cambios)
        if (antes && espacio == documento.model() && !EsCaraMuro(*antes) && !EsMocheta(*antes) &&
            !antes->properties().has(Nota::deMarca))
            todos.push_back({antes, ahora, marco(antes), marco(ahora)});
    return todos;
}

// Two inserts are compared by their block and nothing else. Other shapes must agree in both length
// and area, to half of Nota::preciso.
bool midenIgual(const Entity &una, const Entity &otra) {
    if (const auto *bloque = una.as<Insert>()) return otra.as<Insert>() && otra.as<Insert>()->block == bloque->block;
    const FiguraMedida antes = MideFigura(una.shape), ahora = MideFigura(otra.shape);
    return std::abs(antes.largo - ahora.largo) < Nota::preciso / 2 &&
           std::abs(antes.area - ahora.area) < Nota::preciso / 2;
}

// Finds the drawn marks of a note by its number. It refers to the document, which must outlive it.
class SusMarcas { // sought once in a step, when something has gone
public:
    explicit SusMarcas(const Document &d) : documento(d) {}
    std::vector<Id> de(std::int32_t recinto) {
        // The map is filled at the first call and then kept, so marks added later would not be
        // found. It holds ids and not entities, which lets callers change the marks between calls.
        if (!todas) todas = Marcas(documento);
        std::vector<Id> suyas;
        for (auto [una, ultima] = todas->equal_range(recinto); una != ultima; ++una)
            suyas.push_back(una->second);
        return suyas;
    }

private:
    const Document &documento;
    std::optional<std::multimap<std::int32_t, Id>> todas{};
};

// The frames of what went elsewhere, and what shows it.
void siguenObjetos(Document &documento, const std::vector<Llevado> &objetos, Nota &escrita, SusMarcas &marcas) {
    bool alguno = false;
    for (Loop &lazo : escrita.lazos) {
        // A loop is known by its old frame. Objects that are gone are skipped here, so their loop
        // stays where it was and objetosCambiados can still find it there.
        const auto suyo = std::ranges::find_if(
            objetos, [&](const Llevado &objeto) { return objeto.ahora && Iguales(objeto.desde, lazo); });
        if (suyo == objetos.end()) continue;
        lazo = suyo->hasta;
        alguno = true;
    }
    if (!alguno) return;
    for (const Id id : marcas.de(escrita.marca())) {
        // A mark is drawn with the very shape its object had before the step, and that is how the
        // two are matched; it then takes the shape the object has now.
        const auto suyo = std::ranges::find_if(
            objetos, [&](const Llevado &objeto) { return objeto.ahora && objeto.antes->shape == documento[id].shape; });
        if (suyo != objetos.end()) documento.change(id, [&](Entity &marca) { marca.shape = suyo->ahora->shape; });
    }
}

// What is new on some layers, or has come to them from others.
template <class Suya>
std::vector<EntityPtr> venidos(const Document &documento, const std::vector<StepObserver::Touched> &cambios,
                               const Suya &deEsas) {
    std::vector<EntityPtr> todos;
    // What was on those layers before the step as well does not count, however much it changed.
    for (const auto &[antes, ahora, espacio] : cambios)
        if (ahora && espacio == documento.model() && deEsas(*ahora) && !(antes && deEsas(*antes)))
            todos.push_back(ahora);
    return todos;
}

// One more of those that are taken away or put in: it comes from another layer, or is like those that were measured,
// which were all of theirs.
bool sonMas(const Document &documento, const Nota &escrita, const std::vector<StepObserver::Touched> &cambios) {
    const QStringList capas = escrita.capas();
    // A note without layers matches nothing here, so sonMas is false for it; objetosCambiados
    // takes an empty list the other way, as every layer.
    const auto deEsas = [&](const Entity &una) {
        return capas.contains(documento.layers()[una.layer].name) && !una.properties().has(Nota::deMarca) &&
               ClaseDe(documento, una) == Clase::Bloques;
    };
    const std::vector<EntityPtr> nuevos = venidos(documento, cambios, deEsas);
    if (nuevos.empty()) return false;
    // It has a state before the step, so it came from another layer or class and was not newly
    // drawn.
    const auto llegado = [&](const EntityPtr &uno) {
        return std::ranges::any_of(cambios, [&](const auto &c) { return c.before && c.after == uno; });
    };
    bool alguno = std::ranges::any_of(nuevos, llegado);
    for (const Id id : documento.all({.kinds = {Kind::Insert}, .unseen = true}, documento.model())) {
        const Entity &una = documento[id];
        if (!deEsas(una) || std::ranges::count(nuevos, id, &Entity::id)) continue;
        // One older block of these layers that the note lacks shows that they were not measured as
        // a whole, and then a new one says nothing about the note. With three doors in the note
        // and a fourth of the same block drawn, the result is true; had one of the three been left
        // out, it would be false.
        if (!escrita.tieneObjeto(MarcoEnMetros(documento, una))) return false;
        alguno |= std::ranges::any_of(nuevos, [&](const EntityPtr &n) { return midenIgual(*n, una); });
    }
    return alguno;
}

// Needs the notes as SigueLugares leaves them, with the loops of moved objects already at their
// new frames.
std::vector<std::int32_t> objetosCambiados(const Document &documento,
                                           const std::vector<StepObserver::Touched> &cambios) {
    std::vector<std::int32_t> marcas;
    const std::vector<Llevado> objetos = llevados(documento, cambios);
    const auto otros = [&](const Nota &escrita) {
        const auto esDeAlli = [&, capas = escrita.capas()](const Entity &una) {
            return capas.isEmpty() || capas.contains(documento.layers()[una.layer].name);
        };
        return std::ranges::any_of(objetos, [&](const Llevado &objeto) {
            // Same measures and still on a layer of the note: it has at most moved, which
            // siguenObjetos has dealt with.
            if (objeto.ahora && midenIgual(*objeto.antes, *objeto.ahora) && esDeAlli(*objeto.ahora)) return false;
            // An object that is still there is sought at its new frame, because its loop has
            // followed it; one that is gone is sought at the old frame, where its loop has stayed.
            return esDeAlli(*objeto.antes) && escrita.tieneObjeto(objeto.ahora ? objeto.hasta : objeto.desde);
        });
    };
    for (const Nota &escrita : NotasDe(documento))
        if (escrita.es(Lugar::Objetos) && (otros(escrita) || sonMas(documento, escrita, cambios)))
            marcas.push_back(escrita.marca());
    return marcas;
}

} // namespace

// Gathers where line ends and corners went, then asks of each nearby note whether one movement
// explains its corners. If so, the loops and marks move with it. If not, the loops of partitions
// are still carried point by point, while other places stay as written for LugaresCambiados to
// judge.
Seguidos SigueLugares(Document &documento, const std::vector<StepObserver::Touched> &cambios) {
    Seguidos seguidos;
    if (!documento.properties().has(Nota::etiqueta)) return seguidos;
    const double metros = ajustes.metrosPorUnidad();
    std::vector<Ida> puntas, deFiguras;
    // Marks are left out, or a note would seem to follow its own drawing. A shape that became one
    // of another kind has no corners that can be paired.
    for (const auto &[antes, ahora, espacio] : cambios)
        if (antes && ahora && antes->shape != ahora->shape && antes->kind() == ahora->kind() &&
            !antes->properties().has(Nota::deMarca)) {
            const bool linea = antes->as<Line>() || antes->as<Arc>();
            const std::vector<Point> desde = linea ? puntasDe(antes->shape) : esquinasDe(antes->shape),
                                     hasta = linea ? puntasDe(ahora->shape) : esquinasDe(ahora->shape);
            // Corners are paired by their index, up to the shorter list when some were added or
            // removed. For a line or arc, 1 - i is the other end.
            for (std::size_t i = 0; i < std::min(desde.size(), hasta.size()); ++i)
                if (const Ida ida{desde[i] * metros, hasta[i] * metros}; linea)
                    puntas.push_back({ida.desde, ida.hasta, desde[1 - i] * metros, hasta[1 - i] * metros});
                else
                    deFiguras.push_back(ida);
        }
    const std::vector<Llevado> objetos = llevados(documento, cambios);
    if (puntas.empty() && deFiguras.empty() && objetos.empty()) return seguidos;
    // With where the corners go; false: some stay.
    const auto seVa = [&](const std::vector<Loop> &lazos, std::vector<Ida> &esquinas) {
        for (const Loop &lazo : lazos)
            for (const Vertex &vertice : lazo.vertices) {
                const auto aqui = [&](const Ida &ida) { return distance(ida.desde, vertice.at) < Nota::preciso; };
                // Of a room that is no longer as it was measured, a corner may lie along a line.
                const auto encima = [&](const Ida &ida) {
                    return Box(ida.desde, ida.otraDesde).grown(Nota::preciso).contains(vertice.at) &&
                           curves::nearest(Line{ida.desde, ida.otraDesde}, vertice.at)->distance < Nota::preciso;
                };
                // The order matters. An end that moved from this corner is the best witness, then
                // a moved line on which the corner lies. After that, a line or arc still found
                // there holds the corner in place and the whole place stays. Corners of figures
                // come last, so that a figure drawn over a standing wall does not drag the room
                // away. A corner with no witness adds nothing and goes where the others lead.
                if (const auto ida = std::ranges::find_if(puntas, aqui); ida != puntas.end())
                    esquinas.push_back(*ida);
                else if (const auto linea = std::ranges::find_if(puntas, encima); linea != puntas.end())
                    esquinas.push_back(*linea);
                else if (static const Filter lineas{.kinds = {Kind::Line, Kind::Arc}};
                         !documento.at(vertice.at * (1 / metros), Nota::preciso / metros, lineas).empty())
                    return false;
                else if (const auto otra = std::ranges::find_if(deFiguras, aqui); otra != deFiguras.end())
                    esquinas.push_back(*otra);
            }
        return true;
    };
    // The movement is found in metres but the marks are in the drawing's unit, so it is wrapped:
    // to metres, move, and back. With 0.01 metres per unit, a move of 2 m shifts a mark by 200
    // units.
    const Transform aMetros = Transform::scale({}, metros, metros);
    Box donde;
    for (const std::vector<Ida> *idas : {&puntas, &deFiguras})
        for (const Ida &ida : *idas)
            donde.add(ida.desde);
    // A cheap sieve before the real work: a place with no corner in the box around the old points
    // cannot have gone with them. Both ends of each line are in that box, so it covers corners
    // lying along a line too.
    const auto sigue = [&, cerca = donde.grown(Nota::preciso)](const Nota &escrita) {
        if (escrita.es(Lugar::Objetos)) return !objetos.empty();
        return std::ranges::any_of(escrita.lazos, [&](const Loop &lazo) {
            return std::ranges::any_of(lazo.vertices, [&](const Vertex &v) { return cerca.contains(v.at); });
        });
    };
    SusMarcas marcas(documento);
    std::optional<SitiosEnMuros> sitios; // faces that were cut and joined again may have changed their parts
    const std::vector<Nota> &escritas = NotasDe(documento);
    if (std::ranges::none_of(escritas, sigue)) return seguidos;
    // Loops are rewritten in this copy and set once at the end. The loop below pairs notas[i] with
    // escritas[i], which relies on NotasDe giving one note for each property, in the same order.
    std::vector<Property> notas(documento.properties().items.begin(), documento.properties().items.end());
    for (std::size_t i = 0; i < notas.size(); ++i) {
        if (!sigue(escritas[i])) continue;
        Nota escrita = escritas[i];
        Property &propiedad = notas[i];
        std::vector<Loop> &lazos = escrita.lazos;
        std::vector<Ida> esquinas;
        if (escrita.es(Lugar::Objetos)) {
            siguenObjetos(documento, objetos, escrita, marcas);
            propiedad.value = TextoDeNota(escrita.sennas, lazos);
        } else if (const auto va = !lazos.empty() && seVa(lazos, esquinas) ? movimiento(esquinas) : std::nullopt) {
            // Taken before the corners move, since the loops are changed in place.
            const double medida = AreaDe(lazos);
            for (Loop &lazo : lazos)
                for (Vertex &vertice : lazo.vertices)
                    vertice.at = (*va)(vertice.at);
            // The area tells a mere move, turn or mirror from a change of scale. A room of 3 by 4
            // m drawn twice as large goes from 12 to 48 and is put in escalados, which
            // LugaresCambiados counts as changed.
            const bool igual = std::abs(AreaDe(lazos) - medida) < Nota::preciso;
            (igual ? seguidos.enteros : seguidos.escalados).push_back(escrita.marca());
            propiedad.value = TextoDeNota(escrita.sennas, lazos);
            for (const Id id : marcas.de(escrita.marca()))
                documento.change(id,
                                 [&](Entity &marca) { marca = transformed(marca, aMetros.inverse() * *va * aMetros); });
        } else if (escrita.es(Lugar::Particiones)) { // thin ones that were stretched have nothing left where they stood
            // Built when the first such partition turns up, and shared by those that follow.
            if (!sitios) sitios.emplace(documento, cambios);
            for (Loop &lazo : lazos)
                for (Vertex &vertice : lazo.vertices)
                    vertice.at = sitios->de(vertice.at * (1 / metros), {}) * metros;
            propiedad.value = TextoDeNota(escrita.sennas, lazos);
        }
    }
    Properties ahora;
    ahora.items = std::move(notas);
    // Written just when some note differs, so a step that moved none of them leaves the properties
    // alone.
    if (ahora != documento.properties()) documento.setProperties(ahora);
    return seguidos;
}

namespace {

// A line or a figure that was there may have bound a room, too.
bool linda(const Entity &entidad) {
    return curves::isCurve(entidad.shape) && !entidad.properties().has(Nota::deMarca);
}

} // namespace

// Blocks count as possible pillars too when they cross a wall face. The search among the walls
// runs for blocks alone, as the class is asked first.
bool PuedeSerPilar(const Document &documento, const Entity &entidad) {
    const Clase clase = ClaseDe(documento, entidad);
    const auto enMuros = [&] {
        return !documento.in(documento.box(entidad), Reach::Crossing, CarasTodas, 0, documento.model()).empty();
    };
    return clase == Clase::Pilares || (clase == Clase::Bloques && enMuros());
}

// An edit inside a block changes how its inserts in the model look, though they were not touched
// themselves. Their boxes are returned, in the drawing's unit, and LugaresCambiados treats them as
// it does pillars.
std::vector<Box> PlanosCambiados(const Document &documento, const std::vector<StepObserver::Touched> &cambios) {
    std::vector<Box> planos;
    const auto enModelo = [&](const auto &cambio) { return cambio.space == documento.model(); };
    if (std::ranges::all_of(cambios, enModelo)) return planos;
    for (const Block &bloque : documento.blocks()) {
        if (!std::ranges::count(cambios, bloque.space, &StepObserver::Touched::space)) continue;
        for (const Id id : documento.all({.kinds = {Kind::Insert}}, documento.model()))
            if (documento[id].as<Insert>()->block == bloque.id) planos.push_back(documento.box(documento[id]));
    }
    return planos;
}

namespace {

// Carries the entity and the side of the step it was taken from, so that sigueIgual and
// sigueMocheta can look for its counterpart on the other side.
struct Tocado { // a point of what has changed, in metres
    Point donde;
    EntityPtr de;
    bool antes;
    bool otroAspecto;       // of a face that has another layer or colour, and so perhaps another reference
    bool otroTrazo = false; // of what is drawn in another way, so that its reference may be another whatever it was
    bool soloCapa = false;  // of a door in such a way, on which no reference depends: only what is torn down tells
};

bool mismoTrazo(const Entity &una, const Entity &otra) {
    const auto trazo = [](const Entity &e) { return std::tie(e.layer, e.color, e.linetype, e.weight); };
    return trazo(una) == trazo(otra);
}

// A face that ended there, or ran on, does so still: it has changed elsewhere, as at the house next door.
bool sigueIgual(const Tocado &punto, const std::vector<StepObserver::Touched> &cambios) {
    // Works for straight faces; a curved one, or one with another look, is taken as changed.
    const Line *suya = punto.de->as<Line>();
    if (!suya || punto.otroAspecto) return false;
    const double metros = ajustes.metrosPorUnidad();
    const auto acaba = [&](const Line &cara) {
        return std::min(distance(cara.start * metros, punto.donde), distance(cara.end * metros, punto.donde)) <
               Nota::preciso;
    };
    const Point rumbo = suya->end - suya->start;
    return std::ranges::any_of(cambios, [&](const StepObserver::Touched &cambio) {
        // A point from before the step is sought among what is there after it, and the other way
        // round.
        const EntityPtr &una = punto.antes ? cambio.after : cambio.before;
        const Line *otra = una && EsCaraMuro(*una) ? una->as<Line>() : nullptr;
        // Say a face from 0 to 5 m now runs to 8 m. At 0 both end, and at 2.5 neither does, so
        // those points are as before; at 5 the old one ends and the new one runs on, so that point
        // has changed.
        if (!otra || acaba(*otra) != acaba(*suya)) return false;
        const Point suyo = otra->end - otra->start;
        const double largo = std::hypot(rumbo.x, rumbo.y) * std::hypot(suyo.x, suyo.y);
        // Dividing the cross product by both lengths would give the sine of the angle between
        // them, so this asks for parallel lines whatever their length. The new face must also pass
        // through the point.
        return std::abs(cross(rumbo, suyo)) < 1e-6 * largo &&
               curves::nearest(*otra, punto.donde * (1 / metros))->distance * metros < Nota::preciso;
    });
}

// A jamb still ends there: the wall has become thicker on its other side.
bool sigueMocheta(const Tocado &punto, const std::vector<StepObserver::Touched> &cambios) {
    const double metros = ajustes.metrosPorUnidad();
    // It is enough that some jamb on the other side of the step has an end at the point; its
    // length and its other end do not matter.
    return !punto.otroAspecto && std::ranges::any_of(cambios, [&](const StepObserver::Touched &cambio) {
        const EntityPtr &una = punto.antes ? cambio.after : cambio.before;
        return una && EsMocheta(*una) && std::ranges::any_of(puntasDe(una->shape), [&](Point punta) {
                   return distance(punta * metros, punto.donde) < Nota::preciso;
               });
    });
}

// An opening that has other sizes, or another reference by how it is drawn, changes no wall.
bool seMideDeOtraForma(const Document &documento, const EntityPtr &antes, const EntityPtr &ahora, bool segunTrazo) {
    const Insert *una = antes ? antes->as<Insert>() : nullptr, *otra = ahora ? ahora->as<Insert>() : nullptr;
    if (!una || !otra) return false;
    const bool igual = mismoTrazo(*antes, *ahora);
    // Left early, before the keys of the opening have to be worked out.
    if (igual && una->block == otra->block && una->xScale == otra->xScale) return false; // it has only moved
    if (!EsCarpinteria(ClaseDe(documento, *ahora))) return false;
    const auto medidas = [&](const Insert &abertura) { return ClaveDescrita(ClaveCarpinteria(documento, abertura)); };
    // With segunTrazo, another layer, colour, line type or weight is enough by itself; without it,
    // the described measures must differ.
    return (segunTrazo && !igual) || medidas(*una) != medidas(*otra);
}

// What is torn down or built grows without touching what was measured of it, as the walls between are locked. Told
// where all that its layers had was measured, there or in other flats, and the new wall or door is at others of the
// plan. It belongs to the nearest.
bool haCrecido(const Document &documento, const Nota &escrita, const std::vector<StepObserver::Touched> &cambios) {
    // Four things must hold: something new on the layers of the note, not on an edge already
    // measured, next to other walls or come from elsewhere, and nearest to this note. Then the
    // rest of those layers must have been measured.
    const QStringList capas = escrita.capas();
    const double metros = ajustes.metrosPorUnidad();
    const auto deEsas = [&](const Entity &una) {
        return capas.contains(documento.layers()[una.layer].name) &&
               (EsCaraMuro(una) || EsCarpinteria(ClaseDe(documento, una)));
    };
    std::vector<EntityPtr> nuevas = venidos(documento, cambios, deEsas);
    if (nuevas.empty()) return false;
    // Edges of the partition notes that share a layer with this one, its own included. The notes
    // are pointed to and not copied.
    struct Muro {
        const Nota *de;
        Box caja;
        Polyline borde;
    };
    std::vector<Muro> muros;
    for (const Nota &otra : NotasDe(documento))
        if (otra.es(Lugar::Particiones) &&
            std::ranges::any_of(otra.capas(), [&](auto &c) { return capas.contains(c); }))
            for (const Loop &lazo : otra.lazos) {
                const Polyline borde{lazo.vertices, true};
                muros.push_back({&otra, curves::box(borde).grown(Nota::preciso), borde});
            }
    // One point stands for the whole: where an opening is inserted, or the middle of a face, in
    // metres.
    const auto sitio = [&](const Entity &una) {
        const Insert *abertura = una.as<Insert>();
        return (abertura ? abertura->position : curves::pointAt(una.shape, curves::length(una.shape) / 2)) * metros;
    };
    const auto medida = [&](const Entity &una) {
        const Point aqui = sitio(una);
        // Lying on an edge is not enough; that note must also have the layer, or a wall of another
        // kind along the same edge would pass as measured.
        return std::ranges::any_of(muros, [&](const Muro &muro) {
            return muro.caja.contains(aqui) && curves::nearest(muro.borde, aqui)->distance < Nota::preciso &&
                   muro.de->capas().contains(documento.layers()[una.layer].name);
        });
    };
    const auto esDeAqui = [&](const Entity &una) {
        const auto lejos = [&](const Muro &muro) { return curves::nearest(muro.borde, sitio(una))->distance; };
        // There must be a wall to choose from: the caller skips notes without loops, so this note
        // has put in its own. At equal distance the first one wins, so that one new wall is not
        // counted for two notes.
        return std::ranges::min_element(muros, {}, lejos)->de->marca() == escrita.marca();
    };
    Filter caras = CarasTodas;
    caras.unseen = true;
    const auto enOtros = [&](const Entity &una) { // or it was one of them
        // It was there before the step and has come to these layers, so it need not touch a wall
        // of another layer.
        if (std::ranges::any_of(cambios, [&](const auto &c) { return c.before && c.after && c.after->id == una.id; }))
            return true;
        const Box aqui = documento.box(una).grown(Nota::preciso / metros);
        return std::ranges::any_of(documento.in(aqui, Reach::Crossing, caras, 0, documento.model()),
                                   [&](Id id) { return !deEsas(documento[id]); });
    };
    std::erase_if(nuevas, [&](const EntityPtr &una) { return medida(*una); });
    if (std::ranges::none_of(nuevas, [&](const EntityPtr &una) { return enOtros(*una) && esDeAqui(*una); }))
        return false;
    // One that is neither new nor measured shows that the layer was never measured whole, and then
    // the new wall is no sign of growth.
    const auto contadas = [&](const Filter &cuales) {
        return std::ranges::all_of(documento.all(cuales, documento.model()), [&](Id id) {
            return !deEsas(documento[id]) || std::ranges::count(nuevas, id, &Entity::id) || medida(documento[id]);
        });
    };
    return contadas(caras) && contadas({.kinds = {Kind::Insert}, .unseen = true});
}

// How much of a line runs along the edge of a place; of a curve, all or nothing.
double largoEn(const Shape &linea, const Polyline &borde) {
    const auto junto = [](const Shape &lado, Point p) { return curves::nearest(lado, p)->distance < Nota::preciso; };
    const Line *recta = std::get_if<Line>(&linea);
    const double largo = curves::length(linea);
    if (!recta) {
        // A curve is tested at its start, middle and end, and counts in full when the three lie on
        // the edge.
        const auto aqui = [&](double parte) { return junto(borde, curves::pointAt(linea, parte * largo)); };
        return aqui(0) && aqui(0.5) && aqui(1) ? largo : 0;
    }
    double suyo = 0;
    for (std::size_t i = 0; largo > 0 && i < borde.vertices.size(); ++i) {
        const Line lado{borde.vertices[i].at, borde.vertices[(i + 1) % borde.vertices.size()].at};
        const Point rumbo = (recta->end - recta->start) * (1 / largo);
        // Gives how far along the line a point falls, held between its two ends. For a line from 0
        // to 5 and a side from 3 to 8, the side's ends become 3 and 5; both lie on the side, so 2
        // is added. A side square to the line gives the same value twice and adds nothing.
        const auto hasta = [&](Point p) { return std::clamp(dot(p - recta->start, rumbo), 0.0, largo); };
        const double desde = hasta(lado.start), fin = hasta(lado.end);
        // Curved sides are left out, as a straight line does not run along them.
        if (!borde.vertices[i].bulge && junto(lado, recta->start + rumbo * desde) &&
            junto(lado, recta->start + rumbo * fin))
            suyo += std::abs(fin - desde);
    }
    return suyo;
}

// Of the walls along the edges of a place, and of lines.
double largoDeLindes(const Document &documento, const std::vector<Loop> &lazos, bool soloMuros) {
    const double metros = ajustes.metrosPorUnidad();
    const Transform aMetros = Transform::scale({}, metros, metros);
    double largo = 0;
    for (const Loop &lazo : lazos) {
        const Polyline borde{lazo.vertices, true};
        // The loop is in metres and the search is in the drawing's unit, so the box goes back; it
        // is grown first to catch lines a hair off the edge.
        const Box caja = aMetros.inverse()(curves::box(borde).grown(Nota::preciso));
        for (const Id id : documento.in(caja, Reach::Crossing, {}, 0, documento.model()))
            if (const Entity &una = documento[id]; EsCaraMuro(una) || (!soloMuros && linda(una) && !EsMocheta(una)))
                largo += largoEn(curves::transformed(una.shape, aMetros), borde);
    }
    return largo;
}

} // namespace

// First collects points and boxes that the step touched, then holds each remaining note against
// them. With segunTrazo, a door drawn in another way matters to rooms as well.
Revisados LugaresCambiados(const Document &documento, const std::vector<StepObserver::Touched> &cambios,
                           const Seguidos &seguidos, bool segunTrazo) {
    if (!documento.properties().has(Nota::etiqueta)) return {};
    Revisados revisados{.cambiados = objetosCambiados(documento, cambios)};
    // A reference into the result: whatever is added to marcas below is in cambiados, and is also
    // what keeps a place from being told twice.
    std::vector<std::int32_t> &marcas = revisados.cambiados;
    marcas.insert(marcas.end(), seguidos.escalados.begin(), seguidos.escalados.end());
    const double metros = ajustes.metrosPorUnidad();
    std::vector<Tocado> puntos;
    std::vector<Box> pilares = PlanosCambiados(documento, cambios);
    const auto enSuSitio = [](const EntityPtr &antes, const EntityPtr &ahora) { // written again, to a hair
        const Line *una = antes ? antes->as<Line>() : nullptr, *otra = ahora ? ahora->as<Line>() : nullptr;
        return una && otra && MismoPunto(una->start, otra->start) && MismoPunto(una->end, otra->end);
    };
    for (const auto &[antes, ahora, espacio] : cambios) {
        if (espacio != documento.model()) continue;
        const bool otroTrazo = antes && ahora && !mismoTrazo(*antes, *ahora);
        if (seMideDeOtraForma(documento, antes, ahora, true))
            if (const EntityPtr mocheta = MochetaDe(documento, *ahora->as<Insert>())) {
                // The opening measures the same and just its drawing differs, so rooms may ignore
                // its points; the loop over the notes does so for them.
                const bool soloCapa = !seMideDeOtraForma(documento, antes, ahora, false) && !segunTrazo;
                // Given as points with another look, so sigueMocheta refuses them and the jamb
                // counts as changed though it has not moved.
                for (const Point punta : puntasDe(mocheta->shape))
                    puntos.push_back({punta * metros, mocheta, false, true, otroTrazo, soloCapa});
            }
        for (const EntityPtr &una : {antes, ahora}) {
            if (!una) continue;
            // A jamb redrawn where it was gives no points, or the places beside it would seem
            // touched.
            if (EsMocheta(*una) && enSuSitio(antes, ahora)) continue;
            if (PuedeSerPilar(documento, *una)) pilares.push_back(documento.box(*una));
            // Ends and middle are taken, so that a wall is also noticed where its ends lie beyond
            // the place. Other lines count from before the step alone: a new one that is no wall
            // takes no boundary away.
            if (EsCaraMuro(*una) || EsMocheta(*una) || (una == antes && linda(*una)))
                for (const double parte : {0.0, 0.5, 1.0})
                    puntos.push_back({curves::pointAt(una->shape, parte * curves::length(una->shape)) * metros, una,
                                      una == antes, antes && ahora && antes->shape == ahora->shape, otroTrazo});
        }
    }
    if (puntos.empty() && pilares.empty()) return revisados;
    // From here on they are compared with loops, which are in metres.
    for (Box &pilar : pilares)
        pilar = Box(pilar.min * metros, pilar.max * metros);
    // The drawing as it was before the step is built when a room first needs it, and kept for the
    // rest.
    std::optional<Document> antes;
    const std::vector<std::int32_t> porMedir = Cambiados(documento);
    for (const Nota &escrita : NotasDe(documento)) {
        const bool deRecinto = escrita.es(Lugar::Recinto);
        const std::vector<Loop> lazos = SinLoSuelto(escrita.lazos, deRecinto);
        // Objects were judged by objetosCambiados, scaled places are already in marcas, and places
        // that moved whole need no look.
        if (lazos.empty() || escrita.es(Lugar::Objetos) || std::ranges::count(marcas, escrita.marca()) ||
            std::ranges::count(seguidos.enteros, escrita.marca()))
            continue;
        bool toca = false, hueco = false, otroTrazo = false;
        for (const Loop &lazo : lazos) {
            const Polyline borde{lazo.vertices, true};
            const Box caja = curves::box(borde).grown(Nota::preciso);
            toca |= deRecinto && std::ranges::any_of(pilares, [&](const Box &pilar) { return caja.meets(pilar); });
            // The search does not stop at the first hit, because hueco and otroTrazo may come from
            // a later point. For a partition, a face that goes on as before does not count until
            // something else has touched it.
            for (const Tocado &punto : puntos)
                if (caja.contains(punto.donde) && curves::nearest(borde, punto.donde)->distance < Nota::preciso &&
                    (deRecinto ? !punto.soloCapa : toca || !sigueIgual(punto, cambios)))
                    toca = true, hueco |= EsMocheta(*punto.de) && !sigueMocheta(punto, cambios),
                    otroTrazo |= punto.otroTrazo;
        }
        bool sinLinde = false; // no wall tells that a line of it has gone
        const auto esOtro = [&] {
            // Still closed by what is drawn, so the room holds and the earlier drawing is not
            // needed.
            if (Cierra(documento, lazos)) return false;
            if (!antes) antes.emplace(beforeStep(documento, cambios));
            // It closed before the step and does so no longer.
            if (Cierra(*antes, lazos)) return true;
            // Else it was given by points, such as a porch with a pillar: its walls may only have been cut elsewhere.
            const auto pierde = [&](bool soloMuros) {
                return largoDeLindes(*antes, lazos, soloMuros) - largoDeLindes(documento, lazos, soloMuros);
            };
            // Walls count whether lost or gained along the edge. Other lines count when lost, and
            // then just if the walls are the same.
            const bool otrosMuros = std::abs(pierde(true)) > Nota::preciso;
            sinLinde = !otrosMuros && pierde(false) > Nota::preciso;
            return otrosMuros || sinLinde;
        };
        // A partition that nothing touched can still have grown on its layers.
        if (!toca && !(escrita.es(Lugar::Particiones) && haCrecido(documento, escrita, cambios))) continue;
        // esOtro stands last because it is the dearest test, and it sets sinLinde, which the next
        // line reads; for partitions and open jambs it does not run.
        const bool cambia = !toca || hueco || !deRecinto || esOtro();
        // In these cases the walls along the place may look just as measured, so ComoSeMidio is
        // not asked and the place is told as changed.
        if (cambia && (!toca || otroTrazo || sinLinde)) {
            marcas.push_back(escrita.marca());
            revisados.distintos.push_back(escrita.marca());
        } else if (cambia || std::ranges::count(porMedir, escrita.marca())) {
            // Also asked for places that did not change now but still wait in porMedir, since this
            // step may have brought them back to how they were measured.
            const Sigue sigue = ComoSeMidio(documento, escrita);
            // Kept apart because the walls may merely have shifted; SiguenCorridos can try to
            // carry the loops of partitions listed this way.
            if (!deRecinto && !sigue.muros) revisados.corridos.push_back(escrita.marca());
            if (cambia && !sigue.muros) marcas.push_back(escrita.marca());
            if (sigue.todo) revisados.comoSeMidieron.push_back(escrita.marca());
        }
        // A room that was touched but is not in marcas after all this.
        if (deRecinto && !std::ranges::count(marcas, escrita.marca())) revisados.iguales.push_back(escrita.marca());
    }
    return revisados;
}

// Redraws rooms whose outline is now written with other corners though it measures the same.
void SiguenContornos(Document &documento, const std::vector<std::int32_t> &recintos) {
    if (recintos.empty()) return;
    const double metros = ajustes.metrosPorUnidad();
    SusMarcas marcas(documento);
    CambiaNotas(documento, [&](Nota &escrita) {
        if (!escrita.es(Lugar::Recinto) || !std::ranges::count(recintos, escrita.marca())) return false;
        // The outline is sought afresh around a point in the middle of the old loops. If none is
        // found there are no edges.
        const auto recinto = ContornoAlrededor(documento, EnMedio(escrita.lazos) * (1 / metros));
        const std::vector<Polyline> bordes = recinto ? Bordes(*recinto) : std::vector<Polyline>();
        // bordes stay in the drawing's unit for the marks, while lazos are the same edges in
        // metres for the note.
        std::vector<Loop> lazos = EnMetros({Lugar::Recinto, bordes});
        const std::vector<Id> suyas = marcas.de(escrita.marca());
        // The note is left alone unless there is one mark for each edge, the loops really differ,
        // the area is the same and HuellaDe gives what the note has written. A change in what was
        // measured must not slip in as a mere redrawing.
        if (suyas.size() != bordes.size() || std::ranges::equal(lazos, escrita.lazos, Iguales) ||
            std::abs(AreaDe(lazos) - AreaDe(escrita.lazos)) > Nota::preciso ||
            HuellaDe(documento, Lugar::Recinto, lazos) != escrita.huella())
            return false;
        escrita.lazos = std::move(lazos);
        // Marks and edges are paired by their order, which the equal counts above make possible.
        for (std::size_t i = 0; i < suyas.size(); ++i)
            if (documento[suyas[i]].as<Polyline>())
                documento.change(suyas[i], [&](Entity &marca) { marca.shape = bordes[i]; });
        return true;
    });
}

// Returns the marks of the partitions that could be carried to where their walls are now, so the
// caller can tell them from the rest of corridos.
std::vector<std::int32_t> SiguenCorridos(Document &documento, const std::vector<StepObserver::Touched> &cambios,
                                         const std::vector<std::int32_t> &corridos) {
    std::vector<std::int32_t> siguen;
    if (corridos.empty()) return siguen;
    const SitiosEnMuros sitios(documento, cambios);
    SusMarcas marcas(documento);
    // unidad is the metres in one unit of the loops given: loops of notes need the real factor,
    // while those of a hatch are already in the drawing's unit and take 1.
    const auto lleva = [&](std::vector<Loop> &lazos, double unidad) {
        for (Loop &lazo : lazos)
            for (Vertex &vertice : lazo.vertices)
                vertice.at = sitios.de(vertice.at * (1 / unidad), {}) * unidad;
    };
    CambiaNotas(documento, [&](Nota &escrita) {
        if (!escrita.es(Lugar::Particiones) || !std::ranges::count(corridos, escrita.marca())) return false;
        // Moved before the test, because ComoSeMidio has to judge the note at its new places. The
        // marks are touched after it, so a partition that fails keeps its hatch where it was.
        lleva(escrita.lazos, ajustes.metrosPorUnidad());
        if (!ComoSeMidio(documento, escrita).todo) return false;
        for (const Id id : marcas.de(escrita.marca()))
            if (documento[id].as<Hatch>())
                documento.change(id, [&](Entity &marca) { lleva(marca.as<Hatch>()->loops, 1); });
        siguen.push_back(escrita.marca());
        return true;
    });
    return siguen;
}

} // namespace medicion
