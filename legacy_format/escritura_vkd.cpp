/*
 * Turns a document into the records of an older drawing and counts by name what finds no place
 * there. The tables come first, because the records refer to layers by their number in them. Then
 * the entities of the open space go through the overload of escribe for their shape; a shape
 * without a record of its own is taken apart or rebuilt as another one and goes through escribe
 * again. Records gather in groups, joined at the end in the order of the enum. Blocks follow the
 * entities, when it is known which are inserted, and use the same overloads with enBloque and base
 * set.
 */
#include "escritura_vkd.h"

#include "ajustes.h"
#include "bloques.h"
#include "caras_muro.h"
#include "carpinteria.h"
#include "codigos_vkd.h"
#include "document/dimension_parts.h"
#include "document/editing.h"
#include "document/entity_count.h"
#include "figuras.h"
#include "files/code_pages.h"
#include "geometry/curves.h"
#include "pilares.h"
#include "texto_escrito.h"
#include "traduccion.h"
#include "unidades.h"

#include <map>
#include <set>
#include <unordered_map>
#include <unordered_set>

using namespace engine;

namespace vkd {
namespace {

constexpr int ansi = 1252, maximoBloques = 999, maximoPartes = 1'000'000;

// The records stand in this order.
enum Grupo {
    Figuras,
    Muros,
    MurosCurvos,
    Puertas,
    Ventanas,
    Armarios,
    Pilares,
    Curvas,
    Rayados,
    RayadosCirculo,
    RayadosPolilinea,
    Textos,
    Cotas,
    Objetos,
    Segnales,
    Atributos,
    // Not a group but their number: it sizes the arrays of groups, so a new kind has to stand
    // before it.
    Grupos
};

float real(double n) {
    return static_cast<float>(n);
}

// A segment is its start and the way to its end. The way is measured from the start as already
// rounded to a float, so that the rounding of the start is not carried over to the end.
Tramo tramo(const Line &l, Point base = {}) {
    const float x = real(l.start.x - base.x), y = real(l.start.y - base.y);
    return {x, y, real(l.end.x - base.x - x), real(l.end.y - base.y - y)};
}
// An arc is its centre, the point where it starts and the angle it sweeps. From 3/2 pi to 0 the
// difference is 3/2 pi; as the end is the lesser number, 2 pi less that is taken, which leaves
// pi/2. Equal angles would give no sweep at all and stand for a whole circle.
Giro giro(const engine::Arc &a, Point base = {}) {
    const Point desde = polar(a.centre, a.start, a.radius) - base;
    double angulo = std::abs(a.end - a.start);
    if (a.end < a.start) angulo = std::abs(2 * pi - angulo);
    if (angulo == 0) angulo = 2 * pi; // the whole circle
    return {real(a.centre.x - base.x), real(a.centre.y - base.y), real(desde.x), real(desde.y), real(angulo)};
}
Puntos puntos(const std::vector<Point> &de, Point base) {
    Puntos todos;
    for (const Point p : de) {
        todos.x.push_back(real(p.x - base.x));
        todos.y.push_back(real(p.y - base.y));
    }
    return todos;
}

std::int16_t estadoDe(const Layer &capa) {
    // A layer that is both frozen and off is written as frozen.
    if (capa.frozen) return Capa::Congelada;
    return capa.off ? Capa::Apagada : Capa::Normal;
}

// The numbers that the kinds of doors and windows have in their records.
float tipoDe(const ::Puerta &puerta) {
    // The second leaf is asked first: a door with hoja2 above 0 is of kind 3, however many leaves
    // hojas counts.
    if (puerta.hoja2 > 0) return 3;
    if (puerta.hojas == 2) return 1;
    return puerta.hojas == 1 ? 2 : real(puerta.hojas);
}
float tipoDe(const ::Ventana &ventana) {
    if (ventana.tipo == TipoVentana::Vierteaguas) return 0;
    return ventana.tipo == TipoVentana::Ventanal ? 1 : 2;
}

// The corners of an outline, and points along it where it bends.
std::vector<Point> esquinas(const Polyline &linea) {
    const Box caja = curves::box(linea);
    // How finely bends are followed depends on the size of the outline: sample is given a 2000th
    // of its longer side, which is 0.005 for one of 10 by 4.
    std::vector<Point> todas = curves::sample(linea, std::max(caja.width(), caja.height()) / 2000);
    // A closed outline goes without its last sampled point. A single point is kept, so that the
    // list does not become empty.
    if (linea.closed && todas.size() > 1) todas.pop_back();
    return todas;
}

// A hatch has one outline: holes hang on it by a line that runs there and back.
std::vector<std::vector<Point>> contornos(const Hatch &trama) {
    // One loop that cuts nothing out needs no working out of what is visible and is followed
    // directly.
    if (trama.loops.size() == 1 && !trama.loops[0].cutOut)
        return {esquinas({.vertices = trama.loops[0].vertices, .closed = true, .smooth = trama.loops[0].smooth})};
    std::vector<std::vector<Point>> todos;
    double grande = 0;
    for (const Loop &lazo : trama.loops) {
        const Box caja = curves::box(Polyline{lazo.vertices, true, lazo.smooth});
        grande = std::max({grande, caja.width(), caja.height()});
    }
    // All loops share one fineness, taken from the longest side found among them.
    for (std::vector<Point> &anillo : curves::visible(trama.loops, grande / 2000)) {
        // The sign of the area tells a hole from an outline. A hole is hung on the outline
        // gathered last, so this relies on visible giving holes after the outline they lie in. A
        // hole that comes before any outline is kept as an outline itself.
        const bool hueco = curves::area(curves::Rings{anillo}) < 0;
        if (!hueco || todos.empty()) {
            todos.push_back(std::move(anillo));
            continue;
        }
        // With the outline A B C D and the hole p q r, the list becomes A B C D A p q r p. Closing
        // it leads from p to A, back over the line that went there. A second hole starts with A
        // again.
        std::vector<Point> &borde = todos.back();
        const Point vuelta = borde.front();
        borde.push_back(vuelta);
        borde.insert(borde.end(), anillo.begin(), anillo.end());
        borde.push_back(anillo.front());
    }
    return todos;
}

// Serves for one conversion: convierte moves its result out at the end. It also changes the layers
// of the document it refers to, so it has to be given a copy.
class Conversion {
public:
    Conversion(Document &d, bool conserva) : documento(d), arquitectura(conserva) {}

    Convertido convierte() {
        // The tables have to be written before the loop below clears the flags, since they record
        // which layers are frozen or off.
        escribeTablas();
        for (const Layer &capa : documento.layers()) // what is switched off is found as well
            documento.change(capa.id, [](Layer &c) { c.frozen = c.off = c.locked = false; });

        const SpaceId espacio = documento.space();
        for (const EntityPtr &entidad : documento.entities(espacio))
            escribe(*entidad);
        // Has to run before the groups are joined, because it takes out the inserts of blocks that
        // turn out empty. Without any insert in the space no block is written, not even one of the
        // user's.
        if (!grupos[Objetos].empty()) escribeBloques();
        for (std::vector<Elemento> &grupo : grupos)
            std::ranges::move(grupo, std::back_inserter(hecho.archivo.elementos));

        for (const Layout &otra : documento.layouts())
            if (otra.space != espacio && !documento.entities(otra.space).empty())
                pierde(Traduce("Presentación") + ' ' + otra.name);
        // Its numbers have 24 bits: a plan that keeps the coordinates of a map loses its small measures.
        double lejos = 0;
        if (const Box caja = documento.extents(espacio); !caja.empty())
            for (const Point p : {caja.min, caja.max})
                lejos = std::max({lejos, std::abs(p.x), std::abs(p.y)});
        const SegunModelo medidas;
        // The step between neighbouring numbers at the farthest coordinate: at 400000 the
        // logarithm is rounded up to 19, and 2 to the power of 19 - 24 is about 0.03. The message
        // appears once a coordinate exceeds 8191, where the step grows to nearly 0.001. The added
        // 1 keeps the logarithm from being taken of 0. The count of 0 marks a message that has
        // nothing to count.
        if (const double paso = std::exp2(std::ceil(std::log2(lejos + 1)) - 24); paso > 0.0005)
            hecho.perdidos.push_back({files::Loaded::Problem::Skipped,
                                      Traduce("Tan lejos del origen, el formato VKD redondea los puntos a") + ' ' +
                                          FormateaLongitud(paso / ajustes.metrosPorUnidad()),
                                      0});
        for (const auto &[nombre, cuantos] : perdidos)
            hecho.perdidos.push_back({files::Loaded::Problem::Skipped, nombre, cuantos});
        return std::move(hecho);
    }

private:
    void pierde(const QString &nombre) { ++perdidos[nombre]; }

    // ---- Tables

    void escribeTablas() {
        for (const Layer &capa : documento.layers()) {
            // Layers are numbered from 1 in the order of the table. The number is taken before the
            // layer is appended, so the first one, with the list still empty, gets 1.
            numeros[capa.id] = static_cast<float>(hecho.archivo.capas.size() + 1);
            const QByteArray nombre = files::toCodePage(capa.name, ansi);
            if (nombre.size() > Capa::anchoNombre) pierde(Traduce("Nombres de capa de más de 20 letras"));
            hecho.archivo.capas.push_back({nombre, estadoDe(capa), LegacyColourIndex(documento, capa.color, {}),
                                           LegacyLineTypeIndex(capa.linetype)});
        }
        hecho.archivo.capaActual = static_cast<std::int16_t>(numeros[documento.current().layer]);
        for (const TextStyle &estilo : documento.textStyles()) {
            const QByteArray fuente = files::toCodePage(estilo.font, ansi);
            // A name that is empty or longer than 32 bytes is replaced and not left out, so that
            // each text style keeps its place in the list.
            hecho.archivo.fuentes.push_back(fuente.isEmpty() || fuente.size() > 32 ? QByteArray("Arial") : fuente);
        }
        demasiados = documento.blocks().count() > maximoBloques;
    }
    // What nearly all records share. A layer that is not in the table gets the number 0, as
    // looking it up in the map adds it with that value.
    Trazo trazo(const Entity &e) {
        return {LegacyLineTypeIndex(e.linetype), LegacyColourIndex(documento, e.color, e.layer), numeros[e.layer]};
    }
    static Alturas alturas(const Entity &e) {
        const float techo = real(e.thickness());
        return {0, techo, 0, techo};
    }

    // ---- One entity, by its kind. In blocks only plain figures have a place.

    void escribe(const Entity &e) {
        // Without its property it would be measured as a figure of the plan.
        if (e.properties().has(etiqueta::Recinto)) return pierde(Traduce("Marcas de mediciones"));
        // The visit picks the overload for the shape that the entity holds. Entities with the
        // invisible line type are dropped without being counted as lost.
        if (e.linetype != linetypeInvisible) std::visit([&](const auto &forma) { escribe(e, forma); }, e.shape);
    }
    void escribePartes(const Entity &e, const char *nombre) {
        // The parts go through escribe one by one, so a part may be taken apart further. If there
        // are none, the loss is counted under nombre; inserts pass null, as a block may have
        // nothing to show.
        const std::vector<Entity> partes = editing::parts(documento, e);
        if (partes.empty() && nombre) pierde(Traduce(nombre));
        for (const Entity &parte : partes)
            escribe(parte);
    }
    // The copy keeps line type, colour, layer and properties. The new shape has to be one that
    // comes closer to a record: an overload that hands back its own kind unchanged would call
    // itself without end.
    void escribeComo(const Entity &e, Shape forma) {
        Entity otra = e;
        otra.shape = std::move(forma);
        escribe(otra);
    }
    void anade(Grupo grupo, Elemento elemento) { grupos[grupo].push_back(std::move(elemento)); }

    // Both faces of a wall are one record. True: it stands there, or will.
    template <class M, class F, class Cara>
    bool escribeMuro(Grupo grupo, const Entity &e, const F &forma, Cara cara) {
        // Called for both faces. The first one met writes the record and notes the id of the other
        // in escritas; when that one comes, it finds itself there and just answers true. The two
        // have to be of the same shape: a line linked to an arc stays a plain figure.
        if (!arquitectura || enBloque || !EsCaraMuro(e)) return false;
        const EntityPtr otra = EntidadEnlazada(documento, e);
        const F *suya = otra ? otra->as<F>() : nullptr;
        if (!suya) return false; // a face whose other one is gone is a plain line
        if (escritas.contains(e.id)) return true;
        escritas.insert(otra->id);
        // Both faces are measured from the origin, as walls are not written within blocks. The
        // point has to be given, because default arguments do not apply when a function is called
        // through a parameter. Line type, colour, layer and height are those of the face met
        // first.
        anade(grupo, M{cara(forma, Point{}), cara(*suya, Point{}), trazo(e), alturas(e)});
        return true;
    }
    void escribe(const Entity &e, const Line &l) {
        if (escribeMuro<Muro>(Muros, e, l, tramo)) return;
        if (!enBloque && EsMocheta(e)) return; // the record of its opening brings the jambs
        anade(Figuras, Recta{tramo(l, base), trazo(e), alturas(e)});
    }
    void escribe(const Entity &e, const engine::Arc &a) {
        if (!escribeMuro<MuroCurvo>(MurosCurvos, e, a, giro)) anade(Figuras, Arco{giro(a, base), trazo(e), alturas(e)});
    }

    // False: its filling has no place there, and its outline stays.
    bool escribeRelleno(Grupo grupo, const Entity &e, const Rare<Fill> &relleno,
                        const std::vector<std::vector<Point>> &bordes) {
        if (!relleno) return false;
        // A mask is counted as lost in either case. The answer decides about its outline: a mask
        // drawn without one answers true, so that the caller does not write a line that was not
        // visible.
        if (relleno->mask) {
            pierde(Traduce("Zona de borrado"));
            return !relleno->outline;
        }
        if (relleno->kind == Fill::None) return false;
        if (relleno->kind != Fill::Solid && relleno->kind != Fill::Lines && relleno->kind != Fill::Crossed) {
            pierde(Traduce("Tramas"));
            return false;
        }
        // The hatch takes its colour from this copy: the fill's own colour if it has one, and that
        // of the figure if the fill is by layer.
        Entity suya = e;
        if (relleno->color != colorByLayer) suya.color = relleno->color;
        for (const std::vector<Point> &borde : bordes) {
            Rayado rayado{real(double(borde.size())), real(relleno->angle), Rayado::macizo, trazo(suya),
                          puntos(borde, base)};
            const auto anadeRayado = [&](double angulo) {
                // The angle has to be set first, as the distance below is worked out from it. With
                // a scale of 0.5 at 60 degrees, the distance within a block is 0.5 * 0.5 = 0.25,
                // and outside it stays 0.5. A solid fill keeps the distance macizo that the record
                // began with.
                rayado.angulo = real(angulo);
                if (relleno->kind != Fill::Solid) // within blocks the distance is measured along an axis
                    rayado.paso = real(relleno->scale * (enBloque ? proyeccion(rayado.angulo) : 1));
                anade(grupo, rayado);
            };
            anadeRayado(relleno->angle);
            // Crossed lines are two hatches on the same outline, the second turned by a right
            // angle. In a block its distance is worked out anew: at 60 and 150 degrees, a scale of
            // 0.5 gives 0.25 and about 0.43.
            if (relleno->kind == Fill::Crossed) anadeRayado(relleno->angle + pi / 2);
        }
        return true;
    }
    static double proyeccion(float angulo) {
        const double coseno = std::abs(std::cos(angulo));
        // For lines at a right angle to the axis the cosine is nearly 0 and would bring the
        // distance down to nothing, so the factor is 1 there.
        return coseno < 1e-6 ? 1 : coseno;
    }

    void escribe(const Entity &e, const engine::Circle &c) {
        // Thirty-six points, 10 degrees apart; the one with i = 9 stands at a right angle to the
        // first. They are used for a filled circle only, whose hatch then takes the place of the
        // circle record.
        std::vector<Point> borde;
        for (int i = 0; i < 36; ++i)
            borde.push_back(polar(c.centre, i * pi / 18, c.radius));
        if (!escribeRelleno(RayadosCirculo, e, c.fill, {borde}))
            anade(Figuras, Circulo{real(c.centre.x - base.x), real(c.centre.y - base.y), real(c.radius), trazo(e), 0,
                                   real(e.thickness())});
    }
    void escribe(const Entity &e, const Polyline &p) {
        if (p.fill && escribeRelleno(RayadosPolilinea, e, p.fill, {esquinas(p)})) return;
        // A smooth polyline becomes one curve if it has at least two points, or three within a
        // block. Any other falls into its pieces, which come back through escribe one by one.
        if (!p.smooth || p.vertices.size() < (enBloque ? 3 : 2)) {
            for (Shape &pieza : curves::pieces(p))
                escribeComo(e, std::move(pieza));
            return;
        }
        std::vector<Point> todos;
        for (const Vertex &v : p.vertices)
            todos.push_back(v.at);
        // The curve is closed by its points: A B C is written as A B C A, with a count of 4. If
        // the last point already equals the first, nothing is added.
        if (p.closed && todos.front() != todos.back()) todos.push_back(todos.front());
        anade(Curvas, Curva{real(double(todos.size())), trazo(e), 0, real(e.thickness()), puntos(todos, base)});
    }
    // Rectangles and ellipses are not in the format: they become polylines.
    void escribe(const Entity &e, const engine::Rectangle &r) { escribeContorno(e, r.fill, false); }
    void escribe(const Entity &e, const engine::Ellipse &r) { escribeContorno(e, r.fill, true); }
    void escribeContorno(const Entity &e, const Rare<Fill> &relleno, bool curvo) {
        Polyline contorno;
        // A closed figure is expected to have an outline from ContornoDeFigura, as the result is
        // used without asking. An open one, such as a part of an ellipse, is divided and joined to
        // a path.
        if (curves::isClosed(e.shape))
            contorno = *ContornoDeFigura(e.shape);
        else
            contorno = curves::path(curves::divide(e.shape, 36));
        // An ellipse thus ends as a smooth curve, while a rectangle falls into its sides. The fill
        // goes along, so that the polyline overload can make a hatch of it.
        contorno.smooth = curvo;
        contorno.fill = relleno;
        escribeComo(e, std::move(contorno));
    }
    // The answer is not needed: a hatch has no outline of its own that could be written instead.
    void escribe(const Entity &e, const Hatch &h) { escribeRelleno(Rayados, e, h.fill, contornos(h)); }

    // ---- Texts and dimensions

    void escribe(const Entity &e, const engine::Text &t) { anadeTexto(Textos, e, t); }
    void escribe(const Entity &e, const MultilineText &) { escribePartes(e, "Textos"); }
    void escribe(const Entity &, const ArcText &) { pierde(Traduce("Textos en arco")); }
    void escribe(const Entity &e, const AttributeDefinition &d) { // shows its tag
        // Place and size come from the text of the attribute, and its tag replaces the string.
        // Within a block the definition is left out.
        engine::Text texto = d.attribute->text;
        texto.string = d.attribute->tag;
        if (!enBloque) anadeTexto(Atributos, e, texto);
    }
    void anadeTexto(Grupo grupo, const Entity &e, engine::Text texto) {
        texto.position = texto.position - base;
        ClaseTexto clase = grupo == Atributos ? ClaseTexto::Atributo : ClaseTexto::Dibujo;
        // Within a block this class wins over the one that the group has given.
        if (enBloque) clase = ClaseTexto::Bloque;
        Texto registro = EscribeTexto(documento, texto, clase);
        if (registro.texto.isEmpty()) return;
        // %%c takes three letters in the string and stands for one sign, so each takes 2 off the
        // count: "%%c20" has five letters and counts as 3.
        if (texto.string.size() - 2 * texto.string.count("%%c", Qt::CaseInsensitive) > Texto::letras)
            pierde(Traduce("Textos de más de 100 letras"));
        registro.trazo = trazo(e);
        anade(grupo, std::move(registro));
    }

    void escribe(const Entity &e, const Dimension &d) {
        // Dimensions of other kinds, and those within blocks, are written as the lines and texts
        // they show.
        if (enBloque || (d.kind != Dimension::Linear && d.kind != Dimension::Aligned)) return escribePartes(e, "Cotas");
        if (d.own && !d.own->text.isEmpty()) pierde(Traduce("Textos propios de cotas"));
        const DimensionStyle estilo = styleOf(documento, d);
        const Point a = measuredWay(d);
        // The way in which the text is read: to the right, or upwards if it is vertical. So (-1,
        // 0) is turned to (1, 0) and (0, -1) to (0, 1). The tolerance keeps a direction that is
        // vertical but for rounding from being taken as one to the left.
        const Point leido = a.x < -1e-9 || (std::abs(a.x) <= 1e-9 && a.y < 0) ? a * -1 : a;
        // Both ends are brought onto the dimension line, and their order depends on the side of
        // the measured points. With the ends (0, 1) and (4, 1) and the first measured point at (0,
        // 0), the product is -4 and the order stays; with that point at (0, 2) it is 4 and the
        // ends are swapped.
        Point desde = onItsLine(d, d.first), hasta = onItsLine(d, d.second);
        // The reader lets the extension lines begin at the right of the way from the one to the other.
        if (cross(hasta - desde, d.first - desde) > 0) std::swap(desde, hasta);
        // The midpoint holds only if the dimension shows no text. Otherwise the place is the
        // text's own, moved back against the reading direction by 0.4 of its height for each
        // letter: five letters of height 0.25 give 0.5.
        Point sitio = midpoint(desde, hasta); // where its text begins
        for (const Entity &parte : dimensionParts(documento, e))
            if (const engine::Text *texto = parte.as<engine::Text>())
                sitio = texto->position - leido * 0.4 * static_cast<double>(texto->string.size()) * estilo.textHeight;

        anade(Cotas, Cota{.cuantos = 2,
                          .alto = real(estilo.textHeight),
                          .colorTexto = trazo(e).color,
                          .trazo = trazo(e),
                          .puntos = puntos({desde, hasta}, {}),
                          .datos = {real(distance(d.first, d.second)), real(sitio.x), real(sitio.y),
                                    real(std::atan2(leido.y, leido.x))}});
    }

    // ---- What has no record

    void escribe(const Entity &e, const PointMark &p) {
        // Points within blocks are left out without being counted.
        if (enBloque) return;
        if (e.properties().has(etiqueta::Segnal))
            anade(Segnales, Segnal{real(p.position.x), real(p.position.y)});
        else
            pierde(Traduce("Puntos"));
    }
    void escribe(const Entity &, const ImageReference &) { pierde(Traduce("Imágenes")); }
    void escribe(const Entity &, const Viewport &) { pierde(Traduce("Ventanas")); }
    void escribe(const Entity &e, const Foreign &) { escribePartes(e, "Otros"); }

    // ---- Inserts

    void escribe(const Entity &e, const Insert &i) {
        const Block *bloque = documento.blocks().find(i.block);
        if (!bloque) return;
        if (bloque->name == u"VARKO_ZONAB") return pierde(Traduce("Zona de borrado"));
        if (enBloque || demasiados) {
            // The count is asked before anything is taken apart, since nesting multiplies: blocks
            // that each hold ten inserts of the next, seven deep, show ten million figures, which
            // is more than the limit.
            if (entityCount(documento, bloque->space) > maximoPartes) return pierde(Traduce("Bloques"));
            return escribePartes(e, nullptr);
        }
        // The texts of attributes are records of their own beside the insert. A colour by block
        // means that of the insert, and an attribute without a layer takes the insert's.
        for (const Attribute &atributo : i.attributes)
            if (!atributo.hidden) {
                Entity suya = e;
                suya.color = atributo.color == colorByBlock ? e.color : atributo.color;
                if (atributo.layer) suya.layer = atributo.layer;
                anadeTexto(Atributos, suya, atributo.text);
            }
        // Asked after the attributes, so that the insert of an empty block still leaves its texts.
        // If escribeElemento has made a pillar or an opening of it, no object may follow, or it
        // would stand there twice.
        if (documento.entities(bloque->space).empty() || (arquitectura && escribeElemento(e, i, bloque->name))) return;
        const bool pieza = bloque->name.startsWith("VARKO_") && !bloque->name.startsWith("VARKO_COTA_");
        if (arquitectura && pieza) pierde(Traduce("Carpintería")); // a mere block there
        // A scale of 0 would leave nothing of the block and is written as 1.
        anade(Objetos, Objeto{AbreviaNombreBloque(*bloque), real(i.position.x), real(i.position.y), real(i.rotation),
                              real(i.xScale ? i.xScale : 1), real(i.yScale ? i.yScale : 1), trazo(e)});
        // Noted here alone, so blocks that became pillars, doors or windows are not asked for by
        // their inserts.
        usados.insert(i.block);
    }

    // Pillars and openings are known by the names of their blocks.
    bool escribeElemento(const Entity &e, const Insert &i, const QString &nombre) {
        // The records of pillars and openings get no scale. The squares are compared, so that a
        // mirrored insert with -1 passes; a scale of 2 gives 4 - 1 = 3, and the insert stays an
        // object.
        if (std::abs(i.xScale * i.xScale - 1) > 1e-6 || std::abs(i.yScale * i.yScale - 1) > 1e-6) return false;
        if (const std::optional<::Pilar> pilar = LeePilar(documento, i.block)) {
            // A round pillar is told by its width of 0.
            anade(Pilares, Pilar{real(pilar->largo), pilar->redondo ? 0 : real(pilar->ancho), real(i.position.x),
                                 real(i.position.y), real(i.rotation), trazo(e)});
            return true;
        }
        const Carpinteria pieza = LeeCarpinteria(nombre);
        if (nombre.startsWith("VARKO_PU_")) {
            const ::Puerta *p = std::get_if<::Puerta>(&pieza);
            // A mere gap answers true although it adds no record, so that no object is written for
            // it either.
            if (!p) return std::holds_alternative<Vano>(pieza); // nothing stands in it
            Puerta puerta{.tipo = tipoDe(*p), .lado = real(int(p->lado) - 1), .fondo = real(p->fondo)};
            // What cerco has beyond 0.025 is added to the leaf on both sides: 0.8 with a cerco of
            // 0.05 becomes 0.85.
            puerta.hoja1 = real(p->hoja1 + 2 * (p->cerco - 0.025));
            const double sentido = situa(puerta, e, i, Largo(pieza));
            // The sign carries the direction that situa has found. A door without a second leaf
            // gets 1 or -1 here, because a 0 would lose the sign.
            puerta.hoja2 = real(sentido * (p->hoja2 > 0 ? p->hoja2 : 1));
            anade(Puertas, puerta);
            return true;
        }
        if (const ::Ventana *v = std::get_if<::Ventana>(&pieza); v && nombre.startsWith("VARKO_VE_")) {
            Ventana ventana{.largo = real(v->largo),
                            .tipo = tipoDe(*v),
                            .hojas = real(v->hojas),
                            .lado = real(int(v->lado) - 1),
                            .fondo = real(v->fondo)};
            situa(ventana, e, i, v->largo);
            anade(Ventanas, ventana);
            return true;
        }
        if (const ::Armario *a = std::get_if<::Armario>(&pieza)) {
            Armario armario{.hoja = real(a->hoja),
                            .hojas = real(a->hojas),
                            .tipo = real(a->tipo == TipoArmario::Abatibles ? 0 : 1)};
            situa(armario, e, i, Largo(pieza));
            armario.rotacion -= real(pi); // as it is added in reading: else it turns a little each time
            anade(Armarios, armario);
            return true;
        }
        return false;
    }

    // Fills in where an opening stands in its wall. Gives 1 when the gap lies to the right of the insertion point, seen
    // from the room.
    double situa(auto &a, const Entity &e, const Insert &i, double largo) {
        // Mirroring up and down is the same as half a turn together with mirroring left and right.
        // So a negative yScale adds pi, and espejo is set if just one scale is negative; with both
        // negative only the half turn remains.
        const double vuelta = i.rotation + (i.yScale < 0 ? pi : 0);
        const bool espejo = (i.xScale < 0) != (i.yScale < 0);
        const Point x = polar({}, vuelta, 1), y{-x.y, x.x};
        // The far end of the gap as its length gives it, on the other side if mirrored. It is used
        // if no second jamb is found.
        Point otra = i.position + x * (espejo ? -largo : largo);
        a.rotacion = real(vuelta);
        a.x = real(i.position.x);
        a.y = real(i.position.y);
        a.espejo = espejo ? -1 : 1;
        a.trazo = trazo(e);
        // The thickness of the wall if there is no jamb to measure it by.
        a.grueso = 0.25f;
        double abajo = 1;
        const EntityPtr mocheta = MochetaDe(documento, i);
        if (const Line *suya = mocheta ? mocheta->as<Line>() : nullptr) {
            a.grueso = real(distance(suya->start, suya->end));
            a.colorMocheta = trazo(*mocheta).color + 1; // 0 is the opening's own
            // The jamb crosses the wall from one face to the other, so its middle tells on which
            // side of the insertion point the wall lies: -1 if towards y, else 1.
            abajo = dot(midpoint(suya->start, suya->end) - i.position, y) > 0 ? -1 : 1;
            if (const EntityPtr pareja = EntidadEnlazada(documento, *mocheta); pareja && pareja->as<Line>()) {
                const auto &[desde, hasta] = *pareja->as<Line>();
                const auto lejos = [&](Point p) { return std::abs(dot(p - i.position, y)); };
                // Of the second jamb the end nearer to the line through the insertion point
                // counts, so that both points lie on the same face of the wall.
                otra = lejos(hasta) < lejos(desde) ? hasta : desde;
            }
        }
        a.otraX = real(otra.x);
        a.otraY = real(otra.y);
        // With the gap towards x the answer is abajo itself, with the gap the other way its
        // opposite.
        return dot(otra - i.position, x) > 0 ? abajo : -abajo;
    }

    // ---- Blocks

    // Eight letters that no other block has.
    QByteArray AbreviaNombreBloque(const Block &bloque) {
        // The first call reserves the names that fit, for the whole document, so that an invented
        // one cannot take the name of a block that comes later. If two names are the same after
        // conversion to the code page, the first block keeps it and the other gets an invented
        // one.
        if (nombres.empty())
            for (const Block &otro : documento.blocks())
                if (const QByteArray suyo = files::toCodePage(otro.name, ansi); suyo.size() <= Objeto::anchoNombre)
                    if (const QByteArray relleno = suyo.leftJustified(Objeto::anchoNombre);
                        !tomados.contains(relleno)) {
                        nombres[otro.id] = relleno;
                        tomados.insert(relleno);
                    }
        QByteArray &nombre = nombres[bloque.id];
        // Once found, the name is kept in nombres, so later calls give the same one and the loss
        // is counted once for each block.
        if (nombre.isEmpty() && EsBloqueUsuario(bloque.name)) pierde(Traduce("Nombres de bloque de más de 8 letras"));
        while (nombre.isEmpty()) {
            ++abreviados;
            // Gives obj01 to obj09, then obj10 and so on, filled up with spaces; a name that is
            // taken is passed over.
            const QByteArray libre = (QByteArray(abreviados < 10 ? "obj0" : "obj") + QByteArray::number(abreviados))
                                         .leftJustified(Objeto::anchoNombre);
            if (tomados.insert(libre).second) nombre = libre;
        }
        return nombre;
    }

    // The user's blocks, and of the program's own those that are inserted.
    void escribeBloques() {
        // Stays set from here on, so the space has to be written before. Inserts within a block
        // are then written as their parts, and a block record holds no objects.
        enBloque = true;
        for (const Block &bloque : documento.blocks()) {
            if (!usados.contains(bloque.id) && !EsBloqueUsuario(bloque.name)) continue;
            // The groups of the space are set aside, so that escribe fills empty ones. The second
            // swap brings them back and leaves those of the block in deFuera.
            std::array<std::vector<Elemento>, Grupos> deFuera;
            std::swap(grupos, deFuera);
            base = bloque.base;
            for (const EntityPtr &entidad : documento.entities(bloque.space))
                escribe(*entidad);
            std::swap(grupos, deFuera);
            Bloque suyo{.nombre = AbreviaNombreBloque(bloque)};
            for (std::vector<Elemento> &grupo : deFuera)
                std::ranges::move(grupo, std::back_inserter(suyo.elementos));
            if (suyo.elementos.empty()) { // nor is there anything to insert
                // The name is the same one that the inserts were given, and no other block has it,
                // so just the inserts of this block go.
                std::erase_if(grupos[Objetos],
                              [&](const Elemento &e) { return std::get<Objeto>(e).nombre == suyo.nombre; });
                continue;
            }
            // Measured from the base point, like the figures of the block.
            const Box caja = documento.extents(bloque.space);
            suyo.extension = {real(caja.min.x - base.x), real(caja.min.y - base.y), real(caja.max.x - base.x),
                              real(caja.max.y - base.y)};
            hecho.archivo.bloques.push_back(std::move(suyo));
        }
    }

    Document &documento;
    const bool arquitectura;
    bool demasiados = false; // blocks: then none is written, and inserts become what they show
    Convertido hecho;
    std::array<std::vector<Elemento>, Grupos> grupos;
    std::map<QString, int> perdidos;
    std::unordered_map<LayerId, float> numeros;
    std::unordered_set<Id> escritas; // faces that stand in a record

    std::unordered_map<BlockId, QByteArray> nombres;
    std::set<QByteArray> tomados;
    int abreviados = 0;
    std::unordered_set<BlockId> usados;

    bool enBloque = false;
    Point base; // of that block
};

} // namespace

// The document is taken by value, as the conversion clears the flags of its layers.
Convertido Convierte(Document documento, bool conservaArquitectura) {
    return Conversion(documento, conservaArquitectura).convierte();
}

} // namespace vkd
