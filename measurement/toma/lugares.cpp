/*
 * Keeps in the drawing's own properties where rooms, partitions and objects were measured, and
 * finds out whether a place is one of them. AnotaLugar turns a Lugar into loops in metres and adds
 * them as one text property; NotasDe reads these back as Nota objects and caches them for the
 * queries below. MedidoEn compares areas: what the new place and a noted one share, against the
 * size of both, corrected by which walls, layers and neighbouring notes exist now. Borders of a
 * Lugar and points given to the contour search are in the drawing's unit, loops of notes in
 * metres, so nearly every function converts with metrosPorUnidad. Numbers of changed places and of
 * pairs that share a place are kept as further properties of the drawing.
 */
#include "nota_lugar.h"

#include "ajustes.h"
#include "caras_muro.h"
#include "figuras.h"
#include "geometry/curves.h"
#include "render/printing.h"
#include "textos_programa.h"
#include "tramas/contorno_elegido.h"

#include <QFileInfo>

using namespace engine;

namespace medicion {

// The text is split at '|': the first part is sennas, and each further part is one loop of "x y x
// y". So "R 12 a/5|0 0 4 0 4 3" gives one loop with three vertices, and a last number without a
// partner is dropped. A property with another tag leaves the note empty. Even an empty text splits
// into one part, so takeFirst has something to take.
Nota::Nota(const Property &propiedad) {
    if (propiedad.tag != etiqueta) return;
    QStringList partes = propiedad.text().split('|');
    sennas = partes.takeFirst();
    for (const QString &una : partes) {
        const QStringList numeros = una.split(' ');
        Loop &lazo = lazos.emplace_back();
        for (int i = 0; i + 1 < numeros.size(); i += 2)
            lazo.vertices.push_back({{numeros[i].toDouble(), numeros[i + 1].toDouble()}});
    }
}

// The notes are parsed again only when the properties differ from those read last. There is one
// cache for all documents, so the returned reference shows other notes after a call for another
// drawing or after a change: don't hold it across either. It has an entry for every property,
// whatever its tag, which is why callers ask es() first.
const std::vector<Nota> &NotasDe(const Document &documento) {
    static Properties leidas;
    static std::vector<Nota> notas;
    if (leidas != documento.properties()) {
        leidas = documento.properties();
        notas = std::vector<Nota>(leidas.items.begin(), leidas.items.end());
    }
    return notas;
}

// Just the first loop, the outer border, is asked, so a point within a hole of the room counts as
// in it.
bool Nota::esRecintoEn(Point p) const {
    return es(Lugar::Recinto) && !lazos.empty() && curves::inside(Polyline{lazos.front().vertices, true}, p);
}

bool Nota::tieneObjeto(const Loop &marco) const {
    return es(Lugar::Objetos) && std::ranges::any_of(lazos, [&](const Loop &lazo) { return Iguales(lazo, marco); });
}

// The first loop is the border of the room. Another one becomes a hole when its first vertex lies
// inside that border; that one vertex decides for the whole loop, and an empty loop is no hole.
// The text of a note does not store cutOut, so this must run again on loops that were read from
// one.
std::vector<Loop> SinLoSuelto(std::vector<Loop> lazos, bool deRecinto) {
    if (!deRecinto || lazos.size() < 2) return lazos;
    const Polyline borde{lazos.front().vertices, true};
    for (auto lazo = lazos.begin() + 1; lazo != lazos.end(); ++lazo)
        lazo->cutOut = !lazo->vertices.empty() && curves::inside(borde, lazo->vertices.front().at);
    return lazos;
}

std::vector<Loop> EnMetros(const Lugar &lugar) {
    const double metros = ajustes.metrosPorUnidad();
    std::vector<Loop> lazos;
    for (const Polyline &borde : lugar.bordes) {
        Loop &lazo = lazos.emplace_back();
        // The tolerance is in metres and must be divided to fit the drawing: at 0.01 m per unit it
        // is a hundred times as many units. Arcs become short straight sides here, as a note holds
        // nothing but points.
        for (const Point punto : curves::sample(borde, Nota::preciso / metros))
            lazo.vertices.push_back({punto * metros});
    }
    return SinLoSuelto(std::move(lazos), lugar.clase == Lugar::Recinto);
}

Loop MarcoEnMetros(const Document &documento, const Entity &objeto) {
    return EnMetros({Lugar::Objetos, {MarcoDe(documento, objeto)}}).front();
}

// Vertices are compared pairwise from the first one on. The same outline begun at another corner,
// or with one more point on a side, is not equal.
bool Iguales(const Loop &uno, const Loop &otro) {
    return std::ranges::equal(uno.vertices, otro.vertices,
                              [](const Vertex &v, const Vertex &w) { return distance(v.at, w.at) < Nota::preciso; });
}

double AreaDe(const std::vector<Loop> &lazos) {
    return curves::area(curves::visible(lazos, Nota::preciso));
}

namespace {

const QString comun = "PLANTAS";     // on the drawing, one for every two floors: "123 456"
const QString cambiado = "CAMBIADO"; // on the drawing: the number of a room

QString fichero(const Document &documento) { // empty: it has no name yet
    // The folder is left out, so a drawing that was moved under the same name does not look like
    // another one to MedidoEn.
    const QString nombre = QFileInfo(documento.fileName()).fileName();
    return nombre.startsWith(textos::SinNombre.original) ? QString() : nombre;
}

// The shared area follows from three others: both alone, less both together. With 12 and 10, and
// 16 for the two as one, 6 are shared. The holes of both sides go into all three sums, or else a
// hole of one would still count as shared with the other.
double areaComun(const std::vector<Loop> &unos, const std::vector<Loop> &otros) {
    const auto con = [&](bool suyos, bool ajenos) { // less what is cut out of either
        std::vector<Loop> lazos;
        std::ranges::copy_if(unos, std::back_inserter(lazos), [&](const Loop &l) { return suyos || l.cutOut; });
        std::ranges::copy_if(otros, std::back_inserter(lazos), [&](const Loop &l) { return ajenos || l.cutOut; });
        return AreaDe(lazos);
    };
    return con(true, false) + con(false, true) - con(true, true);
}

// What the model has there; the box is in metres.
std::vector<Id> enCaja(const Document &documento, const Box &caja, Reach alcance, bool ocultas) {
    const double unidades = 1 / ajustes.metrosPorUnidad();
    return documento.in({caja.min * unidades, caja.max * unidades}, alcance, {.unseen = ocultas}, 0, documento.model());
}

// The faces of walls and the lines along a place, and the jambs at it.
std::vector<Id> lineasDe(const Document &documento, const std::vector<Loop> &lazos, bool ocultas = false) {
    const double metros = ajustes.metrosPorUnidad();
    std::vector<Id> lineas;
    for (const Loop &lazo : lazos) {
        const Polyline borde{lazo.vertices, true};
        for (const Id id : enCaja(documento, curves::box(borde).grown(Nota::preciso), Reach::Crossing, ocultas)) {
            const Entity &una = documento[id];
            // The outlines that dejaMarca draws lie just on the border; taken as lines they would
            // look like walls around the place.
            if (!curves::isCurve(una.shape) || una.properties().has(Nota::deMarca)) continue;
            const double largo = curves::length(una.shape);
            const auto toca = [&](double parte) {
                return curves::nearest(borde, curves::pointAt(una.shape, parte * largo) * metros)->distance <
                       Nota::preciso;
            };
            // A jamb runs across the wall, so one end on the border is enough. Other lines need
            // both ends and the middle there: with the ends alone, a line that cuts across between
            // two sides would pass. A face that runs on beyond the place has an end off the border
            // and is left out. A line along two of the loops is listed twice.
            if (EsMocheta(una) ? toca(0) || toca(1) : toca(0) && toca(0.5) && toca(1)) lineas.push_back(id);
        }
    }
    return lineas;
}

// Also when it has only become longer or shorter.
std::vector<Id> carasDe(const Document &documento, const Loop &muro) {
    std::pair<double, Point> cara; // the longest side, and its middle
    for (std::size_t i = 0; i < muro.vertices.size(); ++i) {
        const Point a = muro.vertices[i].at, b = muro.vertices[(i + 1) % muro.vertices.size()].at;
        if (const double largo = distance(a, b); largo > cara.first) cara = {largo, (a + b) * 0.5};
    }
    // A tiny box at the middle of the longest side is all that is searched, so length hardly
    // matters: a face of 4 m is looked for at 2 m, and is still found there when 1 m has gone from
    // one end.
    const Box aqui = Box{cara.second, cara.second}.grown(Nota::preciso);
    std::vector<Id> caras = enCaja(documento, aqui, Reach::Crossing, true);
    std::erase_if(caras, [&](Id id) { return !EsCaraMuro(documento[id]); });
    return caras;
}

// On the layers where it was measured, or on one to which all of it went and that has no other of its kind: what was to
// be torn down and stays is one of the walls or blocks that were there.
bool quedan(const Document &documento, const Nota &escrita, const std::vector<Id> &suyos, Filter deSuClase) {
    const QStringList capas = escrita.capas();
    // Hidden ones must be seen too, or a layer would seem to hold nothing but the moved walls
    // while others on it are merely switched off.
    deSuClase.unseen = true;
    const auto estaEn = [&](LayerId capa) {
        if (capas.isEmpty() || capas.contains(documento.layers()[capa].name)) return true;
        // The layer is a new one for this place. If three faces went there and it holds these
        // three alone, they stay; one more wall of the kind on it, and the layer is taken as that
        // of something else.
        deSuClase.layers = {capa};
        return std::ranges::all_of(documento.all(deSuClase, documento.model()),
                                   [&](Id id) { return std::ranges::count(suyos, id) > 0; });
    };
    // One that stays is enough, and with nothing found the answer is no.
    return std::ranges::any_of(suyos, [&](Id id) { return estaEn(documento[id].layer); });
}

// What bounds a place, as one number: how long the walls are there, or else the lines.
QString lindeDe(const Document &documento, const std::vector<Loop> &lazos) {
    QStringList muros, otras;
    for (const Id id : lineasDe(documento, lazos)) {
        const Entity &una = documento[id];
        const double largo = curves::length(una.shape) * ajustes.metrosPorUnidad();
        (EsMocheta(una) || EsCaraMuro(una) ? muros : otras) += EnCentimetros(largo);
    }
    // Other lines count only where there are no walls or jambs at all.
    QStringList &cuentan = muros.isEmpty() ? otras : muros;
    // Sorting makes the number independent of the order in which the drawing gives its lines. As
    // it is made of lengths and not of positions, a place that moved as a whole keeps its number.
    cuentan.sort();
    return QString::number(qChecksum(cuentan.join(' ').toLatin1()));
}

bool deOtroEstado(const Document &documento, const Nota &escrita) {
    const QStringList capas = escrita.capas();
    const auto oculta = [&](const QString &capa) {
        // A layer that the drawing no longer has does not count as hidden, so one such name makes
        // the whole answer no.
        const LayerId id = documento.layers().id(capa);
        return id && documento.layers()[id].frozen;
    };
    return !capas.isEmpty() && std::ranges::all_of(capas, oculta);
}

// What is torn down and what is built in its place are on layers of their own. Walls that only changed their layer have
// left nothing there, nor others; a door that went to that of the torn down has left its jambs.
bool sonOtros(const Document &documento, const Nota &escrita, const QStringList &capas, const std::vector<Loop> &aqui) {
    const QStringList suyas = escrita.capas();
    const auto suya = [&](const QString &capa) { return suyas.contains(capa); };
    // Without layers on both sides there is nothing to compare, and one layer in common is enough
    // to call it the same state.
    if (suyas.isEmpty() || capas.isEmpty() || std::ranges::any_of(capas, suya)) return false;
    std::vector<Loop> comunes = escrita.lazos;
    // What remains are the noted loops that overlap the new place.
    std::erase_if(comunes, [&](const Loop &lazo) { return areaComun(aqui, {lazo}) <= Nota::preciso; });
    if (escrita.es(Lugar::Objetos))
        return std::ranges::any_of(comunes, [&](const Loop &lazo) {
            return std::ranges::any_of(
                enCaja(documento, curves::box(Polyline{lazo.vertices, true}), Reach::Inside, true), [&](Id id) {
                    return documento[id].as<Insert>() && suya(documento.layers()[documento[id].layer].name);
                });
        });
    const auto en = [&](const std::vector<Loop> &lazos, auto &&capa) {
        return std::ranges::any_of(lineasDe(documento, lazos, true), [&](Id id) {
            const Entity &una = documento[id];
            return (EsMocheta(una) || EsCaraMuro(una)) && capa(documento.layers()[una.layer].name);
        });
    };
    // Others stand there if, along the shared loops, a wall or jamb is on a layer that the new
    // place does not have, or if any along all the noted loops is still on the old layers.
    return en(comunes, [&](const QString &capa) { return !capas.contains(capa); }) || en(escrita.lazos, suya);
}

// The room around that point was for the greater part measured there.
bool esDeAlli(const Document &documento, const std::vector<Loop> &alli, Point punto) {
    const auto recinto = ContornoAlrededor(documento, punto);
    const std::vector<Loop> es = recinto ? EnMetros({Lugar::Recinto, Bordes(*recinto)}) : std::vector<Loop>();
    // Of a room that now has 20 m², more than 10 must lie in the old one. The point is in the
    // drawing's unit, both areas are in square metres. No room around the point means no.
    return recinto && areaComun(es, alli) > 0.5 * AreaDe(es);
}

// The room that was measured there is beside the new one now, and only smaller. Else other walls have moved, too.
bool quedaAlLado(const Document &documento, const std::vector<Loop> &alli, const std::vector<Loop> &aqui) {
    // The border of the new room is cut out of the old one, and a point amid the rest tells which
    // room is there now.
    std::vector<Loop> resto = alli;
    resto.emplace_back(aqui.front()).cutOut = true;
    return esDeAlli(documento, alli, EnMedio(resto) * (1 / ajustes.metrosPorUnidad()));
}

// Of the parts into which walls have divided that room, another one is larger than the new one.
bool hayMayorAlLado(const Document &documento, const std::vector<Loop> &alli, const std::vector<Loop> &aqui) {
    std::vector<Loop> resto = alli;
    // Every round cuts out the part looked at last, so that the next point is taken from what
    // remains. It ends after nine rounds at the latest, also when the rest never runs out.
    for (std::vector<Loop> parte = aqui; resto.size() < alli.size() + 9;) {
        resto.emplace_back(parte.front()).cutOut = true;
        const auto recinto = ContornoAlrededor(documento, EnMedio(resto) * (1 / ajustes.metrosPorUnidad()));
        if (!recinto) return false; // only walls are left
        parte = EnMetros({Lugar::Recinto, Bordes(*recinto)});
        const double suya = areaComun(parte, alli);
        // The part must lie mostly in the old room and have over 5 percent more of it than the new
        // one: against 10 m², more than 10.5. Two nearly equal halves therefore do not outdo each
        // other.
        if (suya > 0.5 * AreaDe(parte) && suya > 1.05 * areaComun(aqui, alli)) return true;
    }
    return false;
}

// How much of the room that was measured there others have taken, which were measured after their walls had come: until
// then no two share a place, but those of two floors.
double tomadoPorOtros(const std::vector<Nota> &notas, const Nota &suya, const std::vector<Loop> &alli,
                      const std::vector<Loop> &aqui) {
    // The same place means that more than half of what both cover together is shared. Areas of 10
    // and 12 with 8 in common cover 14, and 8 is more than 7.
    const auto mismo = [](const std::vector<Loop> &uno, const std::vector<Loop> &otro) {
        const double ambos = areaComun(uno, otro);
        return ambos > 0.5 * (AreaDe(uno) + AreaDe(otro) - ambos);
    };
    double tomado = 0;
    for (const Nota &otra : notas) {
        const bool cuenta = otra.es(Lugar::Recinto) && otra.marca() != suya.marca();
        const double parte = cuenta ? areaComun(otra.lazos, alli) : 0;
        // A note in the same place as the old room or the new one is that of another floor, and
        // takes nothing away.
        if (parte > Nota::preciso && !mismo(otra.lazos, alli) && !mismo(otra.lazos, aqui)) tomado += parte;
    }
    return tomado;
}

// How much of the walls that were measured there stands besides what is here: on the layers where it was, or on others,
// such as a partition that was to be torn down and stays after all.
double quedaFuera(const Document &documento, const Nota &escrita, const std::vector<Loop> &aqui, bool enSusCapas) {
    const QStringList capas = escrita.capas();
    const auto cuenta = [&](Id cara) {
        // For a note without layers every layer counts as its own, so asking for walls on other
        // layers gives 0 then.
        return (capas.isEmpty() || capas.contains(documento.layers()[documento[cara].layer].name)) == enSusCapas;
    };
    // Walls that overlap the new place are left out, and so are those of which no face is found.
    // The noted area is added whole, even if the wall is shorter now.
    double fuera = 0;
    for (const Loop &muro : escrita.lazos)
        if (areaComun(aqui, {muro}) <= Nota::preciso && std::ranges::any_of(carasDe(documento, muro), cuenta))
            fuera += AreaDe({muro});
    return fuera;
}

// The next flat has other walls, though it may share one.
bool siguenOtros(const Document &documento, const Nota &escrita, const std::vector<Loop> &aqui) {
    return escrita.es(Lugar::Particiones) && quedaFuera(documento, escrita, aqui, true) > 0;
}

} // namespace

Polyline MarcoDe(const Document &documento, const Entity &objeto) {
    // The box is made a little larger so that the object lies within its frame when enCaja looks
    // for it there with Reach::Inside, although the note rounds the coordinates.
    const auto esquinas = documento.box(objeto).grown(Nota::preciso / ajustes.metrosPorUnidad()).corners();
    return {.vertices{esquinas.begin(), esquinas.end()}, .closed = true};
}

// Each note of the same class is weighed by three areas: the new place, the noted one and what
// they share. The bounds below were set against each other, so moving one shifts cases between
// mismo, dentro and neither.
std::vector<Medido> MedidoEn(const Document &documento, const Lugar &lugar) {
    const std::vector<Loop> aqui = EnMetros(lugar);
    const double mia = AreaDe(aqui);
    // Sorted by the shared part of the whole, largest first; this gives the order of the result
    // and decides which redone place is taken at the end.
    std::multimap<double, Medido, std::greater<>> medidos;
    const std::vector<std::int32_t> cambiados = Cambiados(documento);
    std::vector<std::int32_t> rehechos; // of which some were drawn anew elsewhere, and others may have come
    const std::vector<Nota> &notas = NotasDe(documento);
    for (const Nota &escrita : notas) {
        // Notes whose layers are all frozen are skipped, as they belong to a state of the plan
        // that is not shown.
        if (!escrita.es(lugar.clase) || deOtroEstado(documento, escrita)) continue;
        const QString nombre = escrita.nombre();
        const std::vector<Loop> alli = SinLoSuelto(escrita.lazos, lugar.clase == Lugar::Recinto);
        // What both cover together: 20 and 25 m² with 18 in common make 27. Rooms and objects must
        // share more than a tenth of the smaller one, so 20 against 5 needs more than 0.5.
        const double suya = AreaDe(alli), comun = areaComun(aqui, alli), todo = mia + suya - comun;
        // Two flats may share a short wall.
        if (comun <= (lugar.clase == Lugar::Particiones ? Nota::preciso : 0.1 * std::min(mia, suya))) continue;
        if (sonOtros(documento, escrita, lugar.capas, aqui)) continue;
        const bool cambiada = std::ranges::count(cambiados, escrita.marca());
        const bool parte = comun > 0.8 * mia; // of a room that was divided, or has shrunk
        const auto tomado = [&] { return tomadoPorOtros(notas, escrita, alli, aqui); };
        // For a room that kept little of its size. With 6 m² left of 20 it fails the 0.4 below,
        // and is still the same if it was marked as changed, no other note took a share and no
        // larger part lies beside it.
        const auto encogido = [&] { // there is nothing else where the rest of it was, or nothing larger
            return lugar.clase == Lugar::Recinto && parte && cambiada && tomado() == 0 &&
                   !hayMayorAlLado(documento, alli, aqui);
        };
        // The next flat has walls of its own beside the one that they share, however large that is.
        const auto vecino = [&] {
            return lugar.clase == Lugar::Particiones && comun < 0.8 * todo && mia - comun > Nota::preciso &&
                   siguenOtros(documento, escrita, aqui);
        };
        // A room of 9 m² inside an old one of 20 passes by the first test, as 9 is more than 8.
        // One that shares 18 of 27 passes by the second. The encogido test comes last since it may
        // search the drawing several times.
        const bool mismo = ((parte && comun > 0.4 * suya) || comun > 0.5 * todo || encogido()) && !vecino();
        // Say 7 m² of an old 20 are here, in a new room of 8, and other notes took 6: 13 is more
        // than 12, so the old room is used up. Where the new room is not mainly a part of the old
        // one, 16 would be needed.
        const auto repartido = [&] { // what is left is too small to be known again
            return comun + tomado() > (parte ? 0.6 : 0.8) * suya ||
                   (comun > 0.5 * suya && !quedaAlLado(documento, alli, aqui));
        };
        // For partitions and objects, what still stands on other layers is first taken off: of 3
        // m² with 1.2 standing so, more than 0.33 of 1.8 must be here.
        const auto bastante = [&] { // a room has become larger
            return lugar.clase == Lugar::Recinto ? comun > 0.8 * suya
                                                 : comun > 0.33 * (suya - quedaFuera(documento, escrita, aqui, false));
        };
        // These are candidates only; one of them is raised to mismo below, if no place has that
        // already.
        if (cambiada && bastante() && !siguenOtros(documento, escrita, aqui)) rehechos.push_back(escrita.marca());
        medidos.insert({comun / todo,
                        {.marca = escrita.marca(),
                         .mismo = mismo,
                         .dentro = !mismo && (comun > 0.8 * suya || (lugar.clase == Lugar::Recinto && repartido())),
                         .deOtro = !nombre.isEmpty() && nombre != fichero(documento)}});
    }
    // The search goes by likeness, so the closest candidate wins. Partitions that the new place
    // contains with more besides are passed over. Then dentro must be cleared, as the two never
    // hold together.
    const auto rehecho = std::ranges::find_if(medidos, [&](const auto &uno) {
        return std::ranges::count(rehechos, uno.second.marca) &&
               (lugar.clase != Lugar::Particiones || !uno.second.dentro);
    });
    if (rehecho != medidos.end() && std::ranges::none_of(medidos, [](const auto &uno) { return uno.second.mismo; }))
        rehecho->second.mismo = true, rehecho->second.dentro = false;
    std::vector<Medido> orden;
    for (const auto &[parte, medido] : medidos)
        orden.push_back(medido);
    return orden;
}

// The reverse of the constructor of Nota. Three decimals of a metre are millimetres: a vertex at
// 4, 2.5 becomes "4.000 2.500". Whether a loop is a hole is not written.
QString TextoDeNota(const QString &sennas, const std::vector<Loop> &lazos) {
    QStringList partes{sennas};
    for (const Loop &lazo : lazos) {
        QStringList numeros;
        for (const Vertex &vertice : lazo.vertices)
            for (const double numero : {vertice.at.x, vertice.at.y})
                numeros += QString::number(numero, 'f', 3);
        partes += numeros.join(' ');
    }
    return partes.join('|');
}

// The function is called for properties of other tags, too, with an empty note. It must return
// false for these, or their value would be overwritten.
void CambiaNotas(Document &documento, const std::function<bool(Nota &)> &cambia) {
    Properties notas = documento.properties();
    notas.items.edit([&](std::vector<Property> &todas) {
        for (Property &propiedad : todas)
            if (Nota escrita(propiedad); cambia(escrita)) propiedad.value = TextoDeNota(escrita.sennas, escrita.lazos);
    });
    // Without a difference the document is left untouched.
    if (notas != documento.properties()) documento.setProperties(notas);
}

// On a locked layer, so that no click finds it, and never printed.
static void dejaMarca(Document &documento, Shape figura, std::int32_t recinto) {
    const QString nombre = "Mediciones";
    LayerId capa = documento.layers().id(nombre);
    if (!capa) {
        Layer nueva{.name = nombre, .locked = true};
        nueva.properties.add(printing::screenOnly, 1); // other programs know it of layers only
        capa = documento.add(nueva);
    }
    const Id marca = documento.add(std::move(figura));
    documento.change(marca, [&](Entity &entidad) {
        entidad.layer = capa;
        entidad.editProperties([&](Properties &p) {
            p.add(printing::screenOnly, 1);
            // The number by which Marcas and QuitaMarcas find the figure again; the tag also keeps
            // it out of the walls in lineasDe.
            p.add(Nota::deMarca, recinto, Property::Int32);
        });
    });
    documento.sendToBack(marca);
}

std::multimap<std::int32_t, Id> Marcas(const Document &documento) {
    std::multimap<std::int32_t, Id> marcas;
    // The filter lets through only what has the tag, so the find below gives a property. One place
    // may have several figures, hence a multimap.
    for (const Id id : documento.all({.tags = {Nota::deMarca}}))
        marcas.emplace(documento[id].properties().find(Nota::deMarca)->integer(), id);
    return marcas;
}

void QuitaLugares(Document &documento, Lugar::Clase clase, const std::vector<std::int32_t> &fuera) {
    Properties notas = documento.properties();
    notas.items.edit([&](std::vector<Property> &todas) {
        std::erase_if(todas, [&](const Property &p) {
            // The number is read from the first part alone, without parsing all the coordinates.
            // Notes go by class and number, the figures afterwards by number alone.
            return Nota::es(p, clase) && std::ranges::count(fuera, Nota::marcaDe(p.text().section('|', 0, 0)));
        });
    });
    documento.setProperties(notas);
    QuitaMarcas(documento, fuera);
}

QString AnotaLugar(Document &documento, std::int32_t marca, const Lugar &lugar, const std::vector<Shape> &marcas,
                   const std::vector<std::int32_t> &fuera) {
    QuitaLugares(documento, lugar.clase, fuera);
    const std::vector<Loop> lazos = EnMetros(lugar);
    const std::vector<Loop> escritos = // to the millimetre, as they will be read
        SinLoSuelto(Nota({Nota::etiqueta, Property::Text, TextoDeNota({}, lazos)}).lazos,
                    lugar.clase == Lugar::Recinto);
    // The text begins like "R 12 plan.dwg/4321." with the print of HuellaDe behind the point, and
    // layers and flags follow after '/'. CambiaLugares and RecuperaLugares rely on the kind and
    // the number being its first two words.
    QString sennas =
        QChar(lugar.clase) + (' ' + QString::number(marca) + ' ' + fichero(documento) + '/' +
                              lindeDe(documento, lazos) + '.' + HuellaDe(documento, lugar.clase, escritos));
    // Encoded because '/' and '|' separate the parts: "a/b" is written "a%2Fb". A layer called "*"
    // becomes "%2A" and is not confused with the sign below.
    for (const QString &capa : lugar.capas)
        sennas += '/' + QUrl::toPercentEncoding(capa);
    if (lugar.clase == Lugar::Recinto &&
        !ContornoAlrededor(documento, EnMedio(lazos) * (1 / ajustes.metrosPorUnidad())))
        sennas += "/*";
    if (lugar.sinHuecos) sennas += '/' + Nota::noHuecos;
    const QString nota = TextoDeNota(sennas, lazos);
    // Read only now, after QuitaLugares: a copy taken earlier would bring back the notes that it
    // removed.
    Properties notas = documento.properties();
    notas.add(Nota::etiqueta, nota);
    documento.setProperties(notas);
    for (const Shape &figura : marcas)
        dejaMarca(documento, figura, marca);
    return nota;
}

QString LindeDe(const Document &documento, const Lugar &lugar) {
    return lindeDe(documento, EnMetros(lugar));
}

std::vector<std::int32_t> MedidosEnOtroPlano(const Document &documento,
                                             const std::function<bool(std::int32_t, const QString &)> &otro) {
    std::vector<std::int32_t> marcas;
    // A note without a linde has nothing to compare and is never given.
    for (const Nota &escrita : NotasDe(documento))
        if (!escrita.linde().isEmpty() && otro(escrita.marca(), escrita.linde())) marcas.push_back(escrita.marca());
    return marcas;
}

void AnotaComunes(Document &documento, const Comunes &recintos) {
    Properties notas = documento.properties();
    // Each call adds a pair and replaces none; RecintosComunes splits it at the blank again.
    notas.add(comun, QString("%1 %2").arg(recintos.first).arg(recintos.second));
    documento.setProperties(notas);
}

std::vector<Comunes> RecintosComunes(const Document &documento) {
    std::vector<Comunes> todos;
    for (const Property &propiedad : documento.properties().items)
        if (propiedad.tag == comun)
            todos.emplace_back(propiedad.text().section(' ', 0, 0).toInt(), propiedad.text().section(' ', 1).toInt());
    return todos;
}

QString TextoDeLugares(const Document &documento) {
    QStringList notas;
    for (const Property &propiedad : documento.properties().items)
        if (propiedad.tag == Nota::etiqueta) notas += propiedad.text();
    return notas.join('\n');
}

std::vector<std::int32_t> RecuperaLugares(Document &documento, const QString &texto, bool alDia,
                                          const std::function<bool(std::int32_t)> &sigue) {
    const auto cual = [](const QString &escrita) { return escrita.section(' ', 0, 1); }; // its kind and its number
    std::vector<std::int32_t> deOtroPlano;
    std::vector<Property> todas(documento.properties().items.begin(), documento.properties().items.end());
    // If two notes have the same kind and number, emplace keeps the first. Positions are stored
    // instead of pointers because todas grows below, and may move its contents then.
    std::map<QString, std::size_t> hay;
    for (std::size_t i = 0; i < todas.size(); ++i)
        if (todas[i].tag == Nota::etiqueta) hay.emplace(cual(todas[i].text()), i);
    for (const QString &escrita : texto.split('\n', Qt::SkipEmptyParts)) {
        const auto sitio = hay.find(cual(escrita));
        Property *propia = sitio == hay.end() ? nullptr : &todas[sitio->second];
        const Property restaurada{Nota::etiqueta, Property::Text, escrita};
        const Nota suya(restaurada);
        // What the drawing has stays, unless it is to be brought up to date and the bounds differ.
        // With equal bounds its own loops are kept.
        if (propia && (!alDia || Nota(*propia).linde() == suya.linde())) continue; // it may have moved
        if (!sigue(suya.marca())) continue;
        // The saved bounds are compared with those found at the saved loops now. A note without
        // bounds counts as fitting.
        const bool cabe = suya.linde().isEmpty() || lindeDe(documento, suya.lazos) == suya.linde();
        if (!cabe) deOtroPlano.push_back(suya.marca());
        // If other walls stand there, a note of the drawing takes over the saved sennas but keeps
        // its own loops, which tell where it is now. One that was lacking is added as saved, even
        // if it does not fit; its number is then among those returned.
        if (propia)
            propia->value = cabe ? escrita : TextoDeNota(suya.sennas, Nota(*propia).lazos);
        else
            todas.push_back(restaurada);
    }
    Properties notas;
    notas.items = std::move(todas);
    if (notas != documento.properties()) documento.setProperties(notas);
    return deOtroPlano;
}

std::vector<std::int32_t> Cambiados(const Document &documento) {
    std::vector<std::int32_t> todos;
    for (const Property &propiedad : documento.properties().items)
        if (propiedad.tag == cambiado) todos.push_back(propiedad.integer());
    return todos;
}

bool MedidoEnOtroSitio(const Document &documento, std::int32_t marca, const Lugar &lugar) {
    // Partitions that merely share a wall with this place are not found by it; rooms and objects
    // are, by any entry of MedidoEn.
    const auto suyo = [&](const Medido &uno) {
        return uno.marca == marca && (lugar.clase != Lugar::Particiones || uno.mismo || uno.dentro);
    };
    // For what has not changed, the note alone proves that it is elsewhere. If it has changed,
    // partitions must still have walls standing outside this place; for the other classes the
    // answer is then no.
    const bool igual = !std::ranges::count(Cambiados(documento), marca);
    return std::ranges::none_of(MedidoEn(documento, lugar), suyo) &&
           std::ranges::any_of(NotasDe(documento), [&](const Nota &escrita) {
               return escrita.es(lugar.clase) && escrita.marca() == marca &&
                      (igual || siguenOtros(documento, escrita, EnMetros(lugar)));
           });
}

bool EntreLosMedidos(const Document &documento, std::int32_t marca, const Lugar &trozo) {
    const std::vector<Loop> aqui = EnMetros(trozo);
    const Box caja = curves::box(Polyline{aqui.front().vertices, true});
    return std::ranges::any_of(NotasDe(documento), [&](const Nota &escrita) {
        if (!escrita.es(Lugar::Particiones) || escrita.marca() != marca) return false;
        std::vector<Loop> cerca = escrita.lazos;
        // Walls whose box does not meet that of the piece cannot share area with it. Of a piece of
        // 0.4 m², more than 0.2 must be covered by the rest.
        std::erase_if(cerca, [&](const Loop &l) { return !caja.meets(curves::box(Polyline{l.vertices, true})); });
        return !cerca.empty() && areaComun(aqui, cerca) > 0.5 * AreaDe(aqui) &&
               !sonOtros(documento, escrita, trozo.capas, aqui);
    });
}

bool QuedaAlgo(const Document &documento, const Nota &escrita, const std::function<bool(const Nota &)> &cuenta) {
    const double metros = ajustes.metrosPorUnidad();
    if (escrita.es(Lugar::Objetos)) {
        std::vector<Id> suyos;
        for (const Loop &lazo : escrita.lazos)
            for (const Id id : enCaja(documento, curves::box(Polyline{lazo.vertices, true}), Reach::Inside, true))
                if (!documento[id].properties().has(Nota::deMarca)) suyos.push_back(id);
        return quedan(documento, escrita, suyos, {.kinds = {Kind::Insert}});
    }
    if (escrita.es(Lugar::Particiones)) {
        // Two searches, as lineasDe misses a face whose end has moved off the noted loop, and
        // carasDe finds it at its middle.
        std::vector<Id> suyas = lineasDe(documento, escrita.lazos, true);
        for (const Loop &muro : escrita.lazos)
            std::ranges::copy(carasDe(documento, muro), std::back_inserter(suyas));
        return quedan(documento, escrita, suyas, CarasTodas);
    }
    const std::vector<Id> lineas = lineasDe(documento, escrita.lazos, true);
    if (escrita.abierto()) return !lineas.empty();
    // Both lists are alike unless something hidden lies along the border.
    if (lineas != lineasDe(documento, escrita.lazos)) return true; // what is hidden may be another floor
    const Polyline borde{escrita.lazos.front().vertices, true};
    const Box caja = curves::box(borde);
    // The point is in metres. Where no note that counts holds it, any room around it is enough.
    // Otherwise the figure there must be clearly smaller than its room: with 20 m², under 18.
    const auto queda = [&](Point p) {
        const auto recinto = ContornoAlrededor(documento, p * (1 / metros));
        if (!recinto || std::ranges::none_of(NotasDe(documento),
                                             [&](const Nota &otra) { return otra.esRecintoEn(p) && cuenta(otra); }))
            return recinto.has_value();
        const auto figura = FiguraAlrededor(documento, p * (1 / metros)); // a bar counts besides its room
        return figura && Superficie(*figura) < 0.9 * Superficie(*recinto);
    };
    // Tries 25 points, at the sixths of the box: in one 6 m wide, at 1, 2, 3, 4 and 5 m. Those
    // outside the noted border are skipped, and the first that holds ends the search.
    for (int i = 1; i < 6; ++i) // a part of it may still be a room
        for (int j = 1; j < 6; ++j)
            if (const Point p = caja.min + Point{caja.width() * i / 6, caja.height() * j / 6};
                curves::inside(borde, p) && queda(p))
                return true;
    return false;
}

std::optional<Polyline> ContornoMedido(const Document &documento, std::int32_t marca) {
    for (const Nota &escrita : NotasDe(documento))
        if (escrita.es(Lugar::Recinto) && escrita.marca() == marca && !escrita.lazos.empty()) {
            Polyline borde{escrita.lazos.front().vertices, true};
            // A copy is converted back to the drawing's unit; the cached note stays in metres.
            // Holes are not given.
            for (Vertex &vertice : borde.vertices)
                vertice.at = vertice.at * (1 / ajustes.metrosPorUnidad());
            return borde;
        }
    return {};
}

bool EsDeLoMedido(const Document &documento, std::int32_t marca, Point punto) {
    return std::ranges::any_of(NotasDe(documento), [&](const Nota &escrita) {
        return escrita.es(Lugar::Recinto) && escrita.marca() == marca &&
               esDeAlli(documento, SinLoSuelto(escrita.lazos, true), punto);
    });
}

void CambiaLugares(Document &documento, std::int32_t uno, std::int32_t otro) {
    CambiaNotas(documento, [&](Nota &escrita) {
        const std::int32_t suya = escrita.marca();
        if (!escrita.es(Lugar::Recinto) || (suya != uno && suya != otro)) return false;
        // The number starts at position 2, after the letter and a blank: swapping 12 and 7 turns
        // "R 12 " into "R 7 ". Both are changed in one pass, since two passes would turn the first
        // ones back.
        escrita.sennas.replace(2, QString::number(suya).size(), QString::number(suya == uno ? otro : uno));
        return true;
    });
}

void PonCambiados(Document &documento, const std::vector<std::int32_t> &todos) {
    // The order counts in this comparison; an equal list leaves the document as it is.
    if (todos == Cambiados(documento)) return;
    Properties notas = documento.properties();
    notas.removeAll(cambiado);
    for (const std::int32_t uno : todos)
        notas.add(cambiado, uno, Property::Int32);
    documento.setProperties(notas);
}

void AnadeCambiados(Document &documento, const std::vector<std::int32_t> &cambiados) {
    std::vector<std::int32_t> todos = Cambiados(documento);
    // The test looks at the list while it grows, so a number given twice is added once.
    std::ranges::copy_if(cambiados, std::back_inserter(todos),
                         [&](std::int32_t uno) { return !std::ranges::count(todos, uno); });
    PonCambiados(documento, todos);
}

void QuitaMarcas(Document &documento, const std::vector<std::int32_t> &recintos) {
    if (recintos.empty()) return;
    // Marcas gives a list of its own, so removing figures does not disturb the loop.
    for (const auto &[recinto, marca] : Marcas(documento))
        if (std::ranges::count(recintos, recinto)) documento.remove(marca);
}

} // namespace medicion
