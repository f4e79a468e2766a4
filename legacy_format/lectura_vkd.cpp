/*
 * Turns the records of an older drawing into entities of a document. Convierte has the bytes
 * parsed into an Archivo, and Conversion then walks it in a fixed order: layers, text styles,
 * block definitions, and last the drawn records, which std::visit hands to a dibuja overload by
 * their type. Plain shapes come from figura, which block contents use as well; doors, windows,
 * pillars and outlines become inserts of blocks. Layers, blocks and styles are remembered by the
 * file's own numbers and names, since later records refer to them that way.
 */
#include "lectura_vkd.h"

#include "aberturas_vkd.h"
#include "archivo_vkd.h"
#include "bloques.h"
#include "caras_muro.h"
#include "codigos_vkd.h"
#include "document/dimension_parts.h"
#include "files/code_pages.h"
#include "files/loading.h"
#include "mascaras.h"
#include "pilares.h"
#include "segnales.h"
#include "traduccion.h"

#include <QFontDatabase>
#include <bit>

using namespace engine;
using engine::files::Loaded;
using engine::files::Loading;
using enum engine::files::Loaded::Problem;

namespace vkd {
namespace {

constexpr int ansi = 1252;

QString sinBlancosFinales(QString texto) {
    while (texto.endsWith(' '))
        texto.chop(1);
    return texto;
}

// One wild number would spoil every later zoom.
bool sensatos(auto... n) {
    return ((std::abs(n) <= 1e9f) && ...); // false of what is no number
}

// Good for one run over one Archivo: hatches in blocks are rescaled and texts there are marked in
// place, so a second convierte would rescale them again.
class Conversion {
public:
    Conversion(Loading &loading, Archivo &leido) : destino(loading), documento(loading.document()), archivo(leido) {}

    void convierte() {
        creaCapas();
        documento.add(TextStyle{.name = "Varkocot"});
        for (const Elemento &elemento : archivo.elementos) // their styles are counted before those of the blocks
            if (const Texto *texto = std::get_if<Texto>(&elemento);
                texto && texto->alto != 0 && sensatos(texto->fuente))
                estilo(*texto, static_cast<int>(texto->fuente));
        defineBloques();
        const std::size_t total = archivo.elementos.size();
        for (std::size_t i = 0; i < total; ++i) {
            // Reports at every 1024th record, from the first on: 3000 records give 0, 0.34 and
            // 0.68.
            if (i % 1024 == 0) destino.progress(static_cast<double>(i) / static_cast<double>(total));
            std::visit([this](const auto &elemento) { dibuja(elemento); }, archivo.elementos[i]);
        }
        // A damaged file still yields the records that were read; it only gets a note.
        if (archivo.danado) destino.note(Damaged);
        // During the conversion the file's own current layer was the current one, set by
        // creaCapas. The finished document starts on its first layer.
        documento.changeCurrent([&](Current &c) { c.layer = capaCero(); });
    }

private:
    LayerId capaCero() const { return documento.layers().at(0).id; }

    void creaCapas() {
        // Makes the one layer that stays the current one before the others are removed.
        documento.changeCurrent([&](Current &c) { c.layer = capaCero(); });
        // The ids are copied first, because remove changes the list that the loop would otherwise
        // be walking.
        std::vector<LayerId> deLaPlantilla;
        for (const Layer &capa : documento.layers())
            deLaPlantilla.push_back(capa.id);
        for (const LayerId capa : deLaPlantilla)
            if (capa != capaCero()) documento.remove(capa);

        // Each record adds exactly one id to capas, whatever its name, so that a layer number less
        // 1 stays a valid index.
        for (const Capa &capa : archivo.capas) {
            QString nombre = sinBlancosFinales(files::fromCodePage(capa.nombre, ansi));
            if (nombre.isEmpty()) nombre = "Sin nombre";
            // Only the first record may take over a layer that already exists under its name.
            // Later ones get a new layer, with '@' added until the name is free: three records
            // "Muros" become "Muros", "Muros@" and "Muros@@".
            LayerId id = capas.empty() ? documento.layers().id(nombre) : LayerId{};
            while (!id && documento.layers().find(nombre))
                nombre += '@';
            if (!id) id = documento.add(Layer{.name = nombre});
            documento.change(id, [&](Layer &c) {
                c.frozen = capa.estado == Capa::Congelada;
                c.off = capa.estado == Capa::Apagada;
            });
            capas.push_back(id);
        }
        documento.changeCurrent([&](Current &c) { c.layer = capaDeNumero(archivo.capaActual); });
    }

    // Numbers count from 1 and are reals in the file. With three layers, 3.9 still gives the
    // third, while 0.5, 4 or a value that is no number falls back to the first layer of the
    // document. The range is tested before the cast, which would be undefined for wild values.
    LayerId capaDeNumero(float numero) const {
        return numero >= 1 && numero < static_cast<float>(capas.size()) + 1
                   ? capas[static_cast<std::size_t>(numero) - 1]
                   : capaCero();
    }

    // Layer and colour are translated from the old codes here. Line type 0 leaves the entity's
    // default alone.
    Id anade(Shape forma, const Trazo &trazo) {
        Entity entidad{
            .layer = capaDeNumero(trazo.capa), .color = ColorDeCodigoAntiguo(trazo.color), .shape = std::move(forma)};
        if (trazo.linea) entidad.linetype = TipoLineaDeCodigoAntiguo(trazo.linea);
        return documento.add(std::move(entidad));
    }
    // Leaves a note and returns "no figure", so that a figura can return it directly. A plain
    // empty result, by contrast, drops the record without a note.
    std::nullopt_t omite() {
        destino.note(Skipped, Traduce("Valores imposibles"));
        return std::nullopt;
    }

    static bool vale(const Tramo &t) { return sensatos(t.x, t.y, t.dx, t.dy); }
    // The angle is in radians and may run either way; more than 100 counts as impossible.
    static bool vale(const Giro &g) { return sensatos(g.cx, g.cy, g.x, g.y) && std::abs(g.angulo) <= 100; }
    static Line forma(const Tramo &t) { return {{t.x, t.y}, {t.x + t.dx, t.y + t.dy}}; }
    // The radius is the distance from the centre to the start. A negative angle runs clockwise, so
    // the two ends are put in rising order: a start at 0 with an angle of -1.57 becomes the arc
    // from -1.57 to 0.
    static engine::Arc forma(const Giro &g) {
        const double dx = double(g.x) - g.cx, dy = double(g.y) - g.cy;
        const double desde = std::atan2(dy, dx), hasta = desde + g.angulo;
        return {{g.cx, g.cy}, std::hypot(dx, dy), std::min(desde, hasta), std::max(desde, hasta)};
    }

    // The figure of a record; none when there is nothing to see.
    std::optional<Shape> figura(const Recta &r) {
        if (!vale(r.forma)) return omite();
        if (std::abs(r.forma.dx) < 0.00001f && std::abs(r.forma.dy) < 0.00001f) return {};
        return forma(r.forma);
    }
    std::optional<Shape> figura(const Circulo &c) {
        if (!sensatos(c.x, c.y, c.radio)) return omite();
        if (c.radio == 0) return {};
        return Circle{{c.x, c.y}, std::abs(c.radio)};
    }
    std::optional<Shape> figura(const Arco &a) {
        if (!vale(a.forma)) return omite();
        if (a.forma.angulo == 0) return {};
        return forma(a.forma);
    }
    std::optional<Shape> figura(const Curva &c) {
        // vertices gives an empty list if any point is impossible, so the size test below catches
        // bad points as well as too few.
        std::vector<Vertex> puntos = vertices(c.puntos);
        if (puntos.size() < 2) return omite();
        return Polyline{.vertices = std::move(puntos), .smooth = true};
    }
    std::optional<Shape> figura(const Rayado &r) {
        std::vector<Vertex> borde = vertices(r.borde);
        const bool macizo = r.paso == Rayado::macizo;
        if (borde.size() < 3 || !sensatos(r.angulo, r.paso) || r.paso == 0) return omite();
        Fill relleno{.kind = Fill::Solid};
        // A distance of exactly -1 means a solid fill and was tested first; any other negative
        // distance counts by its size.
        if (!macizo) relleno = {.kind = Fill::Lines, .angle = r.angulo, .scale = std::abs(r.paso), .outline = false};
        return Hatch{{Loop{std::move(borde)}}, relleno};
    }
    // Serves the kinds that have a figura overload. The others have a dibuja of their own, which
    // the compiler prefers to this template.
    template <class E>
    void dibuja(const E &elemento) {
        std::optional<Shape> figura = this->figura(elemento);
        if (!figura) return;
        Trazo trazo = elemento.trazo;
        // Curves and hatches are drawn without the line type of their record.
        if (std::is_same_v<E, Curva> || std::is_same_v<E, Rayado>) trazo.linea = 0;
        anade(std::move(*figura), trazo);
    }
    void dibujaMuro(const auto &muro) {
        // Both faces are tested before the first is added, so that no wall is left with a single
        // face.
        if (!vale(muro.cara) || !vale(muro.otra)) return void(omite());
        const Id cara = anade(forma(muro.cara), muro.trazo);
        EnlazaCarasMuro(documento, cara, anade(forma(muro.otra), muro.trazo));
    }
    void dibuja(const Muro &muro) { dibujaMuro(muro); }
    void dibuja(const MuroCurvo &muro) {
        // A curved wall with a face of no extent is dropped without a note.
        if (muro.cara.angulo != 0 && muro.otra.angulo != 0) dibujaMuro(muro);
    }
    static std::vector<Vertex> vertices(const Puntos &puntos) {
        std::vector<Vertex> todos;
        for (std::size_t i = 0; i < puntos.x.size(); ++i)
            if (sensatos(puntos.x[i], puntos.y[i])) todos.push_back({{puntos.x[i], puntos.y[i]}});
        // All points or none: leaving out a single one would change the figure and shift the data
        // that a chain of dimensions keeps for each point.
        return todos.size() == puntos.x.size() ? todos : std::vector<Vertex>{};
    }

    // Before the inserts, so that none waits for its block. Two definitions of one name add up.
    void defineBloques() {
        // Contents are gathered by name first and defined afterwards, in the order in which the
        // names first appear; `sitios` finds the place of a name that comes again.
        std::vector<std::pair<QByteArray, std::vector<Entity>>> contenidos;
        std::map<QByteArray, std::size_t> sitios;
        for (Bloque &bloque : archivo.bloques) {
            std::vector<Entity> entidades;
            for (Elemento &elemento : bloque.elementos)
                std::visit([&](auto &e) { anadeABloque(e, entidades); }, elemento);
            if (const std::vector<Vertex> borrado = vertices(bloque.borrado); !borrado.empty()) {
                // The points are kept as properties of the block's first entity, so an empty block
                // gets a point mark to carry them.
                if (entidades.empty()) entidades.push_back({.shape = PointMark{}});
                entidades.front().editProperties([&](Properties &p) {
                    for (const Vertex &punto : borrado)
                        p.add("Pborrado", punto.at);
                });
            }
            NormalizaEntidadesBloque(documento, entidades, true);
            const auto [sitio, nuevo] = sitios.try_emplace(bloque.nombre, contenidos.size());
            if (nuevo) contenidos.emplace_back(bloque.nombre, std::vector<Entity>());
            std::ranges::move(entidades, std::back_inserter(contenidos[sitio->second].second));
        }
        for (auto &[nombre, entidades] : contenidos)
            PreparaMascaras(documento, define(nombre, std::move(entidades)));
    }
    BlockId define(const QByteArray &nombre, std::vector<Entity> entidades) {
        QString libre = files::fromCodePage(nombre, ansi);
        // If the name is taken, the new block gets '@' added. `bloques` still files it under the
        // name in the file, by which dibuja looks it up.
        while (documento.blocks().find(libre))
            libre += '@';
        return bloques[nombre] = documento.defineBlock(libre, {}, std::move(entidades));
    }
    template <class E>
    void anadeABloque(E &elemento, std::vector<Entity> &entidades) {
        // Kinds without a figura, such as walls, doors, dimensions and inserts within blocks, add
        // nothing to the block.
        if constexpr (requires { figura(elemento); }) {
            if constexpr (std::is_same_v<E, Rayado>) { // there the distance is measured along an axis
                const double coseno = std::abs(std::cos(elemento.angulo));
                // A solid fill must keep its -1, by which figura knows it. Close to a right angle
                // the cosine is almost 0 and would give an enormous distance, so there the
                // division is by 1.
                if (elemento.paso != Rayado::macizo)
                    elemento.paso = static_cast<float>(std::abs(elemento.paso) / (coseno < 1e-6 ? 1 : coseno));
            }
            // Must be set before figura runs, which picks font, letters and width by it.
            if constexpr (std::is_same_v<E, Texto>) elemento.enBloque = true;
            // Colour is left to the insert, and the record's own layer and line type are not used.
            if (std::optional<Shape> figura = this->figura(elemento))
                entidades.push_back({.color = colorByBlock, .shape = std::move(*figura)});
        }
    }

    void inserta(BlockId bloque, const auto &e, double escalaX = 1, double escalaY = 1) {
        const Id id = anade(Insert{bloque, {e.x, e.y}, escalaX, escalaY, e.rotacion}, e.trazo);
        // anade passes over line type 0; an insert gets its line type set for 0, too.
        documento.change(id, [&](Entity &i) { i.linetype = TipoLineaDeCodigoAntiguo(e.trazo.linea); });
    }
    void dibuja(const Objeto &o) {
        if (!sensatos(o.x, o.y, o.rotacion, o.escalaX, o.escalaY)) return void(omite());
        if (!bloques.contains(o.nombre)) {
            // An empty block stands in for the missing one, so the insert keeps its place and
            // later inserts of that name find it. The note therefore appears once for each name.
            define(o.nombre, {});
            destino.note(Skipped, Traduce("Falta el bloque") + ' ' + files::fromCodePage(o.nombre, ansi).trimmed());
        }
        const BlockId id = bloques[o.nombre];
        const double ambas = double(o.escalaX) * o.escalaY; // how the oldest files mean it
        // With scales 2 and 3, version '3' gives 6 in both directions; the others keep 2 and 3.
        archivo.version == '3' ? inserta(id, o, ambas, ambas) : inserta(id, o, o.escalaX, o.escalaY);
    }
    void dibuja(const Pilar &p) {
        if (!sensatos(p.x, p.y, p.rotacion, p.largo, p.ancho) || p.largo <= 0 || p.ancho < 0) return void(omite());
        const bool redondo = p.ancho == 0;
        // A round pillar uses its length for both measures: length 0.3 and width 0 give 0.3 by
        // 0.3.
        inserta(DefinePilar(documento, {p.largo, redondo ? p.largo : p.ancho, redondo}), p);
    }
    // The lines that close the wall at both ends of an opening.
    void dibujaMochetas(const auto &a) {
        if (a.grueso == 0) return;                                // it stands in no wall
        const int color = static_cast<int>(a.colorMocheta) % 256; // 0: the opening's
        // Apart from 0 the stored colour is one higher than the code: 8 stands for code 7.
        const Trazo trazo{0, static_cast<std::uint8_t>(color ? color - 1 : a.trazo.color), a.trazo.capa};
        // Runs across the wall, a quarter turn clockwise from the opening: with rotation 0 and a
        // thickness of 0.2 both lines go down by 0.2.
        const Point grueso = polar({}, a.rotacion - pi / 2, a.grueso);
        const auto mocheta = [&](Point desde) { return anade(Line{desde, desde + grueso}, trazo); };
        const Id una = mocheta({a.x, a.y});
        EnlazaMochetas(documento, una, mocheta({a.otraX, a.otraY}));
    }
    static bool valeAbertura(const auto &a) {
        return sensatos(a.x, a.y, a.otraX, a.otraY, a.rotacion, a.espejo, a.grueso, a.tipo, a.lado, a.fondo,
                        a.colorMocheta) &&
               a.grueso >= 0 && a.fondo >= 0;
    }
    void dibuja(const Puerta &p) {
        const bool hueco = std::trunc(p.tipo) == Puerta::hueco;
        // A mere gap has no leaf, so only there may the leaf's width be 0. It gets its two closing
        // lines and no insert.
        if (!valeAbertura(p) || !sensatos(p.hoja1, p.hoja2) || (p.hoja1 <= 0 && !hueco)) return void(omite());
        dibujaMochetas(p);
        // The mirror value serves as the horizontal scale, so -1 turns the door over to the other
        // side.
        if (!hueco) inserta(DefinePuerta(documento, p), p, p.espejo);
    }
    void dibuja(const Ventana &v) {
        if (v.hojas < 0) return;
        // Written as a negated comparison so that a count that is no number is refused as well; it
        // slips through the test above.
        if (!valeAbertura(v) || !sensatos(v.largo) || v.largo <= 0 || !(v.hojas < 1000)) return void(omite());
        dibujaMochetas(v);
        // Without sashes only type 0 gets a block; the other types leave just the lines at both
        // ends.
        if (v.hojas >= 1 || static_cast<int>(v.tipo) == 0) inserta(DefineVentana(documento, v), v, v.espejo);
    }
    // Taken by value, because the rotation is changed here. The record's rotation is half a turn
    // off, and both the closing lines and the insert need the corrected one.
    void dibuja(Armario a) {
        if (!sensatos(a.x, a.y, a.otraX, a.otraY, a.rotacion, a.espejo, a.hoja, a.grueso, a.tipo, a.colorMocheta) ||
            a.grueso < 0 || a.hoja <= 0 || !(std::abs(a.hojas) < 1000))
            return void(omite());
        a.rotacion += static_cast<float>(pi);
        dibujaMochetas(a);
        inserta(DefineArmario(documento, a), a, a.espejo);
    }
    // Equal outlines share a block, which is named for their size. Others may have that name, too.
    void dibuja(const Poligono &p) {
        std::vector<Vertex> esquinas = vertices(p.pasos);
        if (esquinas.size() < 2 || !sensatos(p.x, p.y, p.rotacion)) return void(omite());
        // Each corner is given as a step from the one before. The sum works in place, as the
        // previous corner is already final: steps (0,0), (2,0), (0,1) become (0,0), (2,0), (2,1).
        for (std::size_t i = 1; i < esquinas.size(); ++i)
            esquinas[i].at = esquinas[i].at + esquinas[i - 1].at;
        const auto lejos = [&](std::size_t i) {
            return QString::number(std::llround(1000 * std::hypot(esquinas[i].at.x, esquinas[i].at.y)));
        };
        // Distances from the origin in thousandths make the name: a rectangle of 2 by 1 that
        // starts at the origin gives "POL4", "2000" and "2236". Other corner counts end in "0".
        QString nombre =
            QString("POL%1").arg(esquinas.size()) + lejos(1) + (esquinas.size() == 4 ? lejos(2) : QString("0"));
        // The name holds rounded measures only, so the corners themselves decide, and they must
        // match exactly.
        const auto igual = [&](BlockId bloque) {
            const auto &figuras = documento.entities(documento.blocks()[bloque].space);
            const Polyline *linea = figuras.empty() ? nullptr : figuras.front()->as<Polyline>();
            return linea && linea->vertices == esquinas;
        };
        BlockId bloque = documento.blocks().id(nombre);
        // Ends at a block with the same outline or at a free name, which `nombre` then holds for
        // the definition below.
        while (bloque && !igual(bloque))
            bloque = documento.blocks().id(nombre += '@');
        if (!bloque) {
            std::vector<Entity> figuras{{.shape = Polyline{std::move(esquinas), true}}};
            NormalizaEntidadesBloque(documento, figuras, true);
            bloque = documento.defineBlock(nombre, {}, std::move(figuras));
        }
        inserta(bloque, p);
    }
    void dibuja(const Cota &c) {
        const std::vector<Vertex> puntos = vertices(c.puntos);
        if (puntos.size() < 2 || !sensatos(c.alto) || c.alto <= 0) return void(omite());
        // Three points make two dimensions. An impossible one is noted and skipped, and the rest
        // of the chain is still drawn.
        for (std::size_t i = 0; i + 1 < puntos.size(); ++i) {
            const float valor = c.dato(Cota::Valor, i), textoX = c.dato(Cota::TextoX, i),
                        textoY = c.dato(Cota::TextoY, i);
            if (!sensatos(valor, textoX, textoY)) {
                omite();
                continue;
            }
            const Point desde = puntos[i].at, hasta = puntos[i + 1].at;
            // The lower limit avoids a division by zero where two points coincide.
            const double largo = std::max(std::hypot(hasta.x - desde.x, hasta.y - desde.y), 0.0001);
            const Point a = (hasta - desde) * (1 / largo);
            Dimension cota{.style = estiloCotas(), .first = desde, .second = hasta, .line = desde};
            DimensionDetails propio;
            propio.textHeight = c.alto;
            propio.textColor = ColorDeCodigoAntiguo(c.colorTexto);
            if (c.tipo == 0) { // the extension lines have a fixed length
                // Moves both measured points 0.2 to the right of the direction of travel; the
                // whole chain shares the line through its first point.
                const Point fuera{0.2 * a.y, -0.2 * a.x};
                cota.first = desde + fuera;
                cota.second = hasta + fuera;
                cota.line = puntos[0].at;
                // The text begins at its point, and reads from the left.
                const Point leido = a.x < 0 || (a.x == 0 && a.y < 0) ? a * -1 : a;
                // Half the text's estimated width, at 0.7 of the height for each character: five
                // characters of height 0.2 give 0.35. The measured points must be set before, as
                // the text is taken from them.
                const double mitad = 0.35 * c.alto * static_cast<double>(measuredText(documento, cota).size());
                propio.textAt = Point{textoX, textoY} + leido * mitad + Point{-leido.y, leido.x} * (0.3 * c.alto);
            } else if (c.tipo != 1) {
                cota.kind = Dimension::Angular;
                // The first point is the vertex and the next lies on one side. Turning it by the
                // value gives the other side, and by half the value a point on the dimension's
                // arc: with vertex (0,0), point (2,0) and a quarter turn these are (0,2) and
                // (1.41,1.41).
                propio.vertex = desde;
                cota.first = hasta;
                cota.second = Transform::rotate(desde, valor)(hasta);
                cota.line = Transform::rotate(desde, valor / 2)(hasta);
            }
            cota.own = propio;
            anade(std::move(cota), {0, c.trazo.color, c.trazo.capa});
        }
    }
    // Adapts the document's current dimension style once, at the first dimension. It looks up
    // "Varkocot", which convierte has to add before.
    DimensionStyleId estiloCotas() {
        if (!cotas) {
            cotas = documento.current().dimensionStyle;
            documento.change(cotas, [&](DimensionStyle &e) {
                e.textStyle = documento.textStyles().id(u"Varkocot");
                e.linearPrecision = 2;
                e.arrowSize = 0.1;
            });
        }
        return cotas;
    }
    void dibuja(const Segnal &s) {
        if (!sensatos(s.x, s.y)) return void(omite());
        ColocaSegnales(documento, std::array{Point{s.x, s.y}});
    }

    std::optional<Shape> figura(const Texto &t) {
        const float ancho = std::bit_cast<float>(t.ancho);
        const bool antigua = t.fuente > 0 || t.enBloque; // one of the fonts that the older program brought along
        // The width is tested only with an old font; otherwise the same bits hold style flags,
        // which may look like any number.
        if (!sensatos(t.x, t.y, t.rotacion, t.alto, t.fuente, t.cuantas) || (antigua && !sensatos(ancho)))
            return omite();
        // Also keeps the division by the height below from meeting a zero.
        if (t.alto == 0) return {};
        const int fuente = t.enBloque && t.fuente < 0 ? 3 : static_cast<int>(t.fuente);
        engine::Text texto{.string = letras(t, antigua && !t.enBloque), .height = t.alto, .rotation = t.rotacion};
        if (texto.string.isEmpty()) return {};
        texto.style = estilo(t, fuente);
        // Shifts the text down by 0.12 of its height, seen in its own direction: at rotation 0
        // this lowers y, at a quarter turn it raises x.
        texto.position = Point{t.x + 0.12 * t.alto * std::sin(t.rotacion), t.y - 0.12 * t.alto * std::cos(t.rotacion)};
        if (antigua) {
            texto.height *= 0.67;
            // Uses the height of the record, not the one just reduced to 0.67 of it.
            texto.widthFactor = static_cast<float>(ancho / t.alto * AnchoFuenteAntigua(fuente, t.enBloque));
        } else if (t.fuente < 0) {
            texto.vertical = VAlign::Top;
        }
        return texto;
    }

    static QString letras(const Texto &t, bool antigua) {
        // The stored count is a real and may be wrong, so it is held between 0 and 100. figura has
        // already refused values too large for the cast.
        QByteArray bytes = t.texto.first(std::clamp(static_cast<int>(t.cuantas), 0, Texto::letras));
        if (antigua) {
            static constexpr std::pair<char, char> otras[] = {
                {'\xA4', '\xF1'}, {'\xA5', '\xD1'}, {'\xA6', '\xAA'}, {'\xA7', '\xBA'}};
            // Works on the bytes, before decoding. No new value is itself an old one, so the order
            // of the pairs does not matter.
            for (const auto &[vieja, nueva] : otras)
                bytes.replace(vieja, nueva);
        }
        QString texto = files::fromCodePage(bytes, ansi);
        // The sign for a diameter has the number of "í", which stands in a word.
        const auto letra = [&](qsizetype i) { return i >= 0 && i < texto.size() && texto[i].isLetter(); };
        // Only a sign with no letter on either side changes: "í 12" becomes "Ø 12", while "río"
        // and "aquí" stay.
        for (qsizetype i = 0; antigua && i < texto.size(); ++i)
            if (texto[i] == u'í' && !letra(i - 1) && !letra(i + 1)) texto[i] = u'Ø';
        return texto;
    }

    // Each font number gets a style of its own.
    TextStyleId estilo(const Texto &t, int fuente) {
        const auto [hecho, nuevo] = estilos.try_emplace(fuente);
        // The first text with a number settles the look for all later ones. The new entry already
        // counts in the size, so names begin with "Varko1".
        if (nuevo) {
            std::uint8_t aspecto = fuente == fuenteCursiva ? TextStyle::Italic : 0;
            if (fuente <= 0 && !t.enBloque)
                for (const auto &[byte, bit] :
                     {std::pair{0, TextStyle::Italic}, {8, TextStyle::Bold}, {16, TextStyle::Underline}})
                    if ((t.ancho >> byte & 0xFF) == 1) aspecto |= bit;
            hecho->second = destino.add(TextStyle{
                .name = QString("Varko%1").arg(estilos.size()), .font = nombreFuente(fuente), .look = aspecto});
        }
        // The style that was asked for last stays the current one.
        documento.changeCurrent([&](Current &c) { c.textStyle = hecho->second; });
        return hecho->second;
    }

    QString nombreFuente(int numero) const {
        constexpr int conocidas = fuentesAntiguas.size();
        if (numero >= 1 && numero <= conocidas) return fuentesAntiguas[numero - 1];
        // Numbers above the known fonts and negative ones both lead into the file's font table:
        // the first number past the known ones and -1 both give entry 0. Number 0 gives -1 and so
        // ends at Arial, as does a family that is not installed.
        const int enTabla = numero > conocidas ? numero - conocidas - 1 : -numero - 1;
        if (enTabla < 0 || enTabla >= static_cast<int>(archivo.fuentes.size())) return "Arial";
        const QString nombre = sinBlancosFinales(files::fromCodePage(archivo.fuentes[enTabla], ansi));
        return QFontDatabase::hasFamily(nombre) ? nombre : "Arial";
    }

    Loading &destino;
    Document &documento;
    Archivo &archivo;
    std::map<QByteArray, BlockId> bloques; // by their name in the file, where capitals count
    std::vector<LayerId> capas;            // by their number in the file, less 1
    std::map<int, TextStyleId> estilos;
    DimensionStyleId cotas; // none until the first dimension
};

} // namespace

Loaded Convierte(QByteArrayView datos, const Document *plantilla, const files::Progress &progreso) {
    std::optional<Archivo> archivo = LeeArchivo(datos);
    // Bytes that cannot be read as such a drawing give no document, only the problem.
    if (!archivo) return {nullptr, {{UnknownFormat, {}}}};
    return Loading::run(progreso, [&](Loading &destino) {
        // Works on a copy, so the caller's template stays unchanged.
        if (plantilla) destino.document().replace(Document(*plantilla));
        destino.document().activate(destino.document().layouts().at(0).id); // that format has no sheets
        Conversion(destino, *archivo).convierte();
    });
}

} // namespace vkd
