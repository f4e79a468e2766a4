// The figures of elements: those that they are made of can be changed, the others follow.
#include "ficha.h"

#include "ajustes.h"
#include "bloques.h"
#include "caras_muro.h"
#include "carpinteria.h"
#include "dialogos/campos.h"
#include "document/dimension_parts.h"
#include "elementos_activos.h"
#include "figuras.h"
#include "geometry/curves.h"
#include "pilares.h"
#include "segun.h"
#include "texto_entidad.h"
#include "traduccion.h"
#include "unidades.h"

#include <map>
#include <unordered_set>

using namespace engine;

namespace {

// 1000 elements still get their areas and common values; from 1001 on these are left out, as they
// need the figures of each element again.
constexpr std::size_t maximoComun = 1000; // more of them are only counted
// Longitud may be zero or negative, as coordinates are; Talla must be above zero; Angulo is kept
// in radians and shown in degrees; Factor may be negative, but not zero.
enum class Medida { Longitud, Talla, Angulo, Factor };

QString nombreDe(const Document &documento, const Entity &entidad) {
    static const char *const nombres[] = {"Línea",      "Círculo",         "Arco",        "Muro",
                                          "Muro Curvo", "Elipse",          "Polilínea",   "Curva por puntos",
                                          "Punto",      "Bloque",          "Trama",       "Puerta",
                                          "Ventana",    "Armario",         "Carpintería", "Texto",
                                          "Cota",       "Señal",           "Rectángulo",  "Polígono",
                                          "Pilar",      "Zona de borrado", "Imagen",      "Elemento"};
    // Clase picks the name by its position. This catches a missing or extra name, but not two in
    // the wrong order.
    static_assert(std::size(nombres) == static_cast<std::size_t>(Clase::Ninguna) + 1);
    const char *nombre = nombres[static_cast<std::size_t>(ClaseDe(documento, entidad))];
    return Traduce(QString::fromUtf8(entidad.kind() == Kind::Viewport ? "Ventana" : nombre));
}

QString textoLongitud(double valor) {
    return (FormateaLongitud(valor, EnPapel() ? 2 : Decimales) + ' ' + UnidadDibujo()).trimmed();
}
QString textoSuperficie(double area) {
    const bool pies = UnidadDibujo().isEmpty(); // and inches, which nobody uses for areas
    // With a factor of 100, an area of 2 becomes 20000, since the factor counts in both
    // directions. When the unit is empty the factor gives inches: 12 is divided by 12, and the 2
    // remains 2 ft².
    const double factor = ajustes.FactorUnidades() / (pies ? 12 : 1);
    return FormatoFijo(area * factor * factor, 2) + ' ' + (pies ? "ft" : UnidadDibujo()) + u'²';
}
QString escribe(Medida medida, double valor) {
    // An angle of pi / 2 is shown as 90°, and lee() turns 90 back into pi / 2.
    if (medida == Medida::Angulo) return FormatoFijo(normalAngle(valor) * 180 / pi, 3) + u'°';
    return medida == Medida::Factor ? FormatoFijo(valor, 3) : textoLongitud(valor);
}
// Nothing: this is no such value.
std::optional<double> lee(Medida medida, const QString &texto) {
    if (medida == Medida::Angulo) {
        const Leido grados = LeeAngulo(texto);
        return grados ? std::optional(*grados * pi / 180) : std::nullopt;
    }
    if (medida == Medida::Factor) {
        const Leido factor = LeeNumeroDecimal(texto);
        return factor && *factor != 0 ? factor : std::nullopt;
    }
    // The cell's text carries the unit that textoLongitud() wrote, which must go before the number
    // is read.
    const Leido longitud = LeeLongitud(SinUnidad(texto, UnidadDibujo()));
    return medida == Medida::Talla && longitud && *longitud <= 0 ? std::nullopt : longitud;
}

// The rows of one element, in the order in which they are added.
struct Filas {
    // std::visit calls the operator() for the shape, and its rows are added here. The functions in
    // them keep copies of what they need, so the rows can outlive this object.
    std::vector<Dato> datos{};

    void dice(const char *nombre, const QString &valor) {
        // Without pon the frame shows the value greyed and does not let it be edited.
        datos.push_back({Traduce(QString::fromUtf8(nombre)), valor});
    }

    // The unnamed parameter serves to deduce Forma. The function made here casts to that type
    // without a check, so it may be used only on elements of the same kind; fichaVarios() sees to
    // that. When the text can't be read, the element stays as it is and false comes back.
    template <class Forma, class Pon>
    void cambia(const QString &nombre, Medida medida, double valor, const Forma &, Pon pon) {
        datos.push_back({nombre, escribe(medida, valor), [=](Entity &entidad, const QString &texto) {
                             const auto nuevo = lee(medida, texto);
                             if (nuevo) pon(*entidad.as<Forma>(), *nuevo);
                             return nuevo.has_value();
                         }});
    }
    // `campo` is a member of the shape.
    template <class Forma, class Campo>
    void mide(const char *nombre, Medida medida, const Forma &forma, Campo campo) {
        // std::invoke takes a member pointer as well as a function returning a reference, which
        // shapes with nested fields use.
        cambia(Traduce(QString::fromUtf8(nombre)), medida, std::invoke(campo, forma), forma,
               [campo](Forma &suya, double valor) { std::invoke(campo, suya) = valor; });
    }
    template <class Forma, class Campo>
    void situa(const char *nombre, const Forma &forma, Campo campo) {
        // "Centro" gives the rows "Centro X" and "Centro Y", an empty name just "X" and "Y".
        const QString cual = *nombre ? Traduce(QString::fromUtf8(nombre)) + ' ' : QString();
        const Point donde = std::invoke(campo, forma);
        // The setter fetches the point again and changes one coordinate, so the other keeps what
        // the element has, also when several elements are changed together.
        cambia(cual + 'X', Medida::Longitud, donde.x, forma,
               [campo](Forma &f, double x) { std::invoke(campo, f).x = x; });
        cambia(cual + 'Y', Medida::Longitud, donde.y, forma,
               [campo](Forma &f, double y) { std::invoke(campo, f).y = y; });
    }

    // ---- By shape
    void operator()(const Line &linea) {
        // The start and the direction stay, the end moves: from (0, 0) to (3, 4) the length is 5,
        // and typing 10 puts the end at (6, 8).
        cambia(Traduce("Longitud"), Medida::Talla, distance(linea.start, linea.end), linea,
               [](Line &l, double largo) { l.end = polar(l.start, angle(l.start, l.end), largo); });
        cambia(Traduce("Ángulo"), Medida::Angulo, angle(linea.start, linea.end), linea,
               [](Line &l, double giro) { l.end = polar(l.start, giro, distance(l.start, l.end)); });
        situa("Inicio", linea, &Line::start);
        situa("Fin", linea, &Line::end);
    }
    void operator()(const Arc &arco) {
        mide("Radio", Medida::Talla, arco, &Arc::radius);
        mide("Ángulo inicial", Medida::Angulo, arco, &Arc::start);
        mide("Ángulo final", Medida::Angulo, arco, &Arc::end);
        situa("Centro", arco, &Arc::centre);
    }
    void operator()(const Circle &circulo) {
        mide("Radio", Medida::Talla, circulo, &Circle::radius);
        situa("Centro", circulo, &Circle::centre);
    }
    void operator()(const Ellipse &elipse) {
        mide("Semieje mayor", Medida::Talla, elipse, &Ellipse::major);
        mide("Semieje menor", Medida::Talla, elipse, &Ellipse::minor);
        mide("Rotación", Medida::Angulo, elipse, &Ellipse::rotation);
        situa("Centro", elipse, &Ellipse::centre);
    }
    void operator()(const Polyline &polilinea) { dice("Vértices", QString::number(polilinea.vertices.size())); }
    void operator()(const Rectangle &rectangulo) {
        mide("Ancho", Medida::Talla, rectangulo, &Rectangle::width);
        mide("Altura", Medida::Talla, rectangulo, &Rectangle::height);
        mide("Rotación", Medida::Angulo, rectangulo, &Rectangle::rotation);
        situa("", rectangulo, &Rectangle::corner);
    }
    void operator()(const Text &texto) {
        // An empty text is refused, unlike in the fields of a title block further down.
        datos.push_back({Traduce("Texto"), texto.string, [](Entity &entidad, const QString &nuevo) {
                             if (!nuevo.isEmpty()) entidad.as<Text>()->string = nuevo;
                             return !nuevo.isEmpty();
                         }});
        mide("Altura", Medida::Talla, texto, &Text::height);
        mide("Rotación", Medida::Angulo, texto, &Text::rotation);
        situa("", texto, &Text::position);
    }
    void operator()(const MultilineText &parrafo) {
        // The inner brackets make decltype(auto) a reference to the field. Without them it would
        // be a plain value, and the assignment in mide() could not compile.
        mide("Altura", Medida::Talla, parrafo, [](auto &p) -> decltype(auto) { return (p.text.height); });
        mide("Rotación", Medida::Angulo, parrafo, [](auto &p) -> decltype(auto) { return (p.text.rotation); });
        situa("", parrafo, [](auto &p) -> decltype(auto) { return (p.text.position); });
    }
    void operator()(const Insert &bloque) {
        mide("Escala X", Medida::Factor, bloque, &Insert::xScale);
        mide("Escala Y", Medida::Factor, bloque, &Insert::yScale);
        mide("Rotación", Medida::Angulo, bloque, &Insert::rotation);
        situa("", bloque, &Insert::position);
        for (std::size_t i = 0; i < bloque.attributes.size(); ++i) { // the fields of a title block
            const Attribute &campo = bloque.attributes[i];
            if (campo.hidden) continue;
            // The index counts the hidden fields too, so it fits the element's own list. Another
            // insert may have fewer fields; then the value is refused.
            datos.push_back({campo.tag, campo.text.string, [i](Entity &entidad, const QString &nuevo) {
                                 std::vector<Attribute> &suyos = entidad.as<Insert>()->attributes;
                                 if (i < suyos.size()) suyos[i].text.string = nuevo;
                                 return i < suyos.size();
                             }});
        }
    }
    void operator()(const ImageReference &imagen) {
        mide("Ancho", Medida::Talla, imagen, &ImageReference::width);
        mide("Rotación", Medida::Angulo, imagen, &ImageReference::rotation);
        situa("", imagen, &ImageReference::position);
    }
    void operator()(const PointMark &punto) { situa("", punto, &PointMark::position); }
    void operator()(const Viewport &ventana) {
        dice("Ancho", textoLongitud(ventana.width));
        dice("Altura", textoLongitud(ventana.height));
    }
    // Shapes without rows of their own are named one by one, so that a shape found neither here
    // nor above does not compile.
    void operator()(const UnoDe<ArcText, AttributeDefinition, Dimension, Hatch, Foreign> auto &) {}
};

double superficie(const Entity &entidad) {
    // Hatches are measured by their loops. For other shapes that are open 0 comes back, and a 0
    // gets no row.
    if (const auto *trama = entidad.as<Hatch>()) return SuperficieTrama(trama->loops);
    return curves::isClosed(entidad.shape) ? curves::area(entidad.shape) : 0;
}

// Openings and pillars belong to their walls, which would not follow: their own tools change them.
std::vector<Dato> figurasDe(const Document &documento, const Entity &entidad) {
    Filas filas;
    if (const double grueso = EsCaraMuro(entidad) ? GruesoMuro(documento, entidad) : 0; grueso > 0)
        filas.dice("Espesor", textoLongitud(grueso));
    // An insert is described as a pillar, a loose block or an opening. Whatever is not of the
    // class Bloques leaves with the read-only rows made here; a loose block goes on to the
    // changeable rows of its shape.
    if (const auto *insercion = entidad.as<Insert>()) {
        const bool suelto = ClaseDe(documento, entidad) == Clase::Bloques;
        if (const auto pilar = LeePilar(documento, insercion->block)) {
            filas.dice(pilar->redondo ? "Diámetro" : "Longitud", textoLongitud(pilar->largo));
            if (!pilar->redondo) filas.dice("Ancho", textoLongitud(pilar->ancho));
            filas.dice("Centro X", textoLongitud(insercion->position.x));
            filas.dice("Centro Y", textoLongitud(insercion->position.y));
        } else if (suelto) {
            filas.dice("Bloque", documento.blocks()[insercion->block].name);
        } else {
            filas.dice("Tipo", DescripcionCarpinteria(ClaveCarpinteria(documento, *insercion)).section(": ", -1));
        }
        if (!suelto) return filas.datos;
    }
    // The visitor goes in as an lvalue, so its operators add to this very object.
    std::visit(filas, entidad.shape);
    if (const auto *ventana = entidad.as<Viewport>()) filas.dice("Escala", TextoEscalaVentana(documento, *ventana));
    if (const auto *cota = entidad.as<Dimension>()) filas.dice("Medida", measuredText(documento, *cota));
    if (const double largo = entidad.as<Line>() ? 0 : curves::length(entidad.shape); largo > 0)
        filas.dice(curves::isClosed(entidad.shape) ? "Perímetro" : "Longitud", textoLongitud(largo));
    if (const double area = superficie(entidad); area > 0) filas.dice("Superficie", textoSuperficie(area));
    return filas.datos;
}

std::vector<Dato> datosDe(const Document &documento, const Entity &entidad) {
    std::vector<Dato> datos = figurasDe(documento, entidad);
    // An element without a link gets no row, so a link can be changed here but not added.
    if (const QString enlace = entidad.hyperlink(); !enlace.isEmpty())
        datos.push_back({Traduce("Hiperenlace"), enlace, [](Entity &suya, const QString &nuevo) {
                             suya.setHyperlink(nuevo);
                             return true;
                         }});
    return datos;
}

// Without what only came along: the other face of a wall, its jambs, the zone of a text, the outline of a viewport.
std::vector<EntityPtr> principales(const Document &documento, std::span<const Id> seleccion) {
    // The outlines are gathered first, because an outline may stand in the selection before or
    // after its viewport.
    std::unordered_set<Id> vistas, contornos;
    for (const Id id : seleccion)
        if (const EntityPtr entidad = documento.find(id); entidad && entidad->as<Viewport>())
            contornos.insert(entidad->as<Viewport>()->outline);
    std::vector<EntityPtr> todas;
    // Say that picking 4 brought its partner 7 along, as {7, 4}. Walking backwards, 4 is kept, and
    // 7 is dropped because 4 has been seen.
    for (auto id = seleccion.rbegin(); id != seleccion.rend(); ++id) { // partners stand before what was picked
        const EntityPtr entidad = documento.find(*id);
        const bool zona = entidad && entidad->as<Insert>() && ClaseDe(documento, *entidad) == Clase::Textos;
        if (!entidad || zona || contornos.contains(*id)) continue;
        const EntityPtr pareja = EntidadEnlazada(documento, *entidad);
        if (pareja && vistas.contains(pareja->id)) continue;
        vistas.insert(*id);
        todas.push_back(entidad);
    }
    const auto mocheta = [](const EntityPtr &entidad) { return EsMocheta(*entidad); };
    // Jambs stay when there is nothing else. Otherwise such a selection would come out empty and
    // FichaDe() would describe the whole drawing.
    if (!std::ranges::all_of(todas, mocheta)) std::erase_if(todas, mocheta);
    return todas;
}

// Values that differ are empty; what only follows from others is no common value.
std::vector<Dato> comunes(const Document &documento, const std::vector<EntityPtr> &entidades) {
    // The rows of the first element are the pattern for the others, so the list must not be empty.
    std::vector<Dato> datos = datosDe(documento, *entidades.front());
    std::erase_if(datos, [](const Dato &dato) { return !dato.pon; });
    // Values are compared as they are shown: at two decimals, 2.001 and 2.004 both read 2.00 and
    // count as equal. With radii of 2 and 3 the row stays, but blank.
    for (const EntityPtr &entidad : entidades)
        for (const Dato &suyo : datosDe(documento, *entidad))
            for (Dato &dato : datos)
                if (dato.nombre == suyo.nombre && dato.valor != suyo.valor) dato.valor.clear();
    return datos;
}

Ficha fichaDibujo(const Document &documento) {
    Filas filas;
    filas.dice("Elementos", QString::number(documento.entities(documento.space()).size()));
    filas.dice("Capas", QString::number(documento.layers().count()));
    if (const Box caja = documento.extents(documento.space()); !caja.empty()) {
        filas.dice("Ancho", textoLongitud(caja.width()));
        filas.dice("Altura", textoLongitud(caja.height()));
    }
    return {Traduce("Todo el dibujo"), std::move(filas.datos)};
}

Ficha fichaVarios(const Document &documento, const std::vector<EntityPtr> &entidades) {
    std::map<QString, int> cuantos;
    double largo = 0, area = 0;
    // Above the limit lengths are still summed, but the area stays 0 and its row is left out.
    const bool pocos = entidades.size() <= maximoComun;
    for (const EntityPtr &entidad : entidades) {
        ++cuantos[nombreDe(documento, *entidad)];
        largo += curves::length(entidad->shape);
        if (pocos) area += superficie(*entidad);
    }
    Filas filas;
    // With a single name the title already says it, as in "Círculo (3)".
    if (cuantos.size() > 1)
        for (const auto &[nombre, numero] : cuantos)
            filas.datos.push_back({nombre, QString::number(numero)});
    if (largo > 0) filas.dice("Longitud total", textoLongitud(largo));
    if (area > 0) filas.dice("Superficie total", textoSuperficie(area));
    // The kind decides, not the name: the functions in the rows cast to one shape, and inserts,
    // for one, can go by different names.
    const bool iguales = std::ranges::all_of(
        entidades, [&](const EntityPtr &entidad) { return entidad->kind() == entidades.front()->kind(); });
    if (pocos && iguales) std::ranges::move(comunes(documento, entidades), std::back_inserter(filas.datos));
    const QString clase = cuantos.size() == 1 ? cuantos.begin()->first : Traduce("Elementos");
    return {QString("%1 (%2)").arg(clase).arg(entidades.size()), std::move(filas.datos)};
}

} // namespace

Ficha FichaDe(const Document &documento, std::span<const Id> seleccion) {
    const std::vector<EntityPtr> entidades = principales(documento, seleccion);
    // An empty selection, or one whose elements are no longer found, gives the figures of the
    // whole drawing, without ids to change.
    if (entidades.empty()) return fichaDibujo(documento);
    Ficha ficha = entidades.size() == 1
                      ? Ficha{nombreDe(documento, *entidades.front()), datosDe(documento, *entidades.front())}
                      : fichaVarios(documento, entidades);
    // The frame writes to these ids, so they are the elements whose figures were read, without the
    // partners that principales() dropped.
    for (const EntityPtr &entidad : entidades)
        ficha.ids.push_back(entidad->id);
    return ficha;
}
