// VERTIPOLY: numbers the vertices of a polyline and writes a table of their coordinates.
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "ordenes.h"
#include "propiedades/textos_nuevos.h"
#include "seleccion.h"
#include "traduccion.h"
#include "unidades.h"
#include "ventana_dibujo.h"

#include <QLocale>

using namespace engine;

namespace {

// A polyline that ends where it began is closed, and that vertex counts once. Between its vertices it runs straight.
Polyline sinVerticeRepetido(Polyline polilinea) {
    std::vector<Vertex> &vertices = polilinea.vertices;
    if (vertices.size() > 2 && MismoPunto(vertices.front().at, vertices.back().at)) {
        vertices.pop_back();
        polilinea.closed = true;
    }
    polilinea.smooth = false;
    return polilinea;
}

// Right-aligned for fonts in which a digit is as wide as two blanks.
QString tabla(const std::vector<Vertex> &vertices, int decimales) {
    const auto escribe = [&](double valor) {
        return FormatoFijo(valor, decimales).replace(".", QLocale::system().decimalPoint());
    };
    qsizetype ancho = 0;
    for (const Vertex &vertice : vertices)
        for (const double valor : {vertice.at.x, vertice.at.y, vertice.at.z})
            ancho = std::max(ancho, escribe(valor).size());
    QString texto;
    for (std::size_t i = 0; i < vertices.size(); ++i) {
        if (vertices.size() > 9 && i < 9) texto += ' ';
        if (vertices.size() > 99 && i < 99) texto += ' ';
        texto += QString::number(i + 1);
        const Point punto = vertices[i].at;
        for (const double valor : {punto.x, punto.y, punto.z}) {
            const QString numero = escribe(valor);
            texto += QString(4 + 2 * (ancho - numero.size()) + !numero.startsWith('-'), ' ') + numero;
        }
        texto += '\n';
    }
    return texto;
}

// The numbers stand outside of a closed polyline, and on the right of an open one. Empty: there is no room.
std::vector<Point> lugaresNumeros(const Polyline &polilinea, double lejos) {
    const std::vector<Vertex> &vertices = polilinea.vertices;
    const Point medio = midpoint(vertices[0].at, vertices[1].at);
    const auto [izquierda, derecha] = PuntosPerpendiculares(medio, vertices[1].at, lejos);
    const bool dentro = PuntoInteriorFigura(polilinea, derecha) != Posicion::Fuera;
    const auto paralela = curves::offset(polilinea, lejos, dentro ? izquierda : derecha);
    if (!paralela) return {};
    const std::vector<Vertex> &fuera = std::get<Polyline>(*paralela).vertices;
    const bool conTodos = fuera.size() == vertices.size(); // else corners have got lost on the way
    std::vector<Point> puntos;
    for (std::size_t i = 0; i < vertices.size(); ++i) {
        const Point desde = vertices[i].at, hacia = conTodos ? fuera[i].at : curves::nearest(*paralela, desde)->point;
        const Point punto = PuntoADistancia(desde, hacia, lejos);
        puntos.push_back({punto.x, punto.y});
    }
    return puntos;
}

// The number of each vertex at its place, and the table at a point.
std::vector<Entity> textosVertices(const Document &documento, const Polyline &polilinea,
                                   const std::vector<Point> &lugares, Point lugarTabla) {
    const Current &actual = documento.current();
    const DimensionStyle *estiloCotas = documento.dimensionStyles().find(actual.dimensionStyle);
    Text texto{.height = actual.textHeight,
               .rotation = documento.settings().orthoAngle,
               .style = actual.textStyle,
               .horizontal = HAlign::Left,
               .vertical = VAlign::Top};
    texto.position = lugarTabla;
    texto.string = tabla(polilinea.vertices, estiloCotas ? estiloCotas->linearPrecision : 2);
    std::vector<Entity> nuevos{
        {.shape = MultilineText{.text = texto, .lineSpacing = static_cast<float>(textosNuevos.interlineado)}}};
    texto.horizontal = HAlign::Centre;
    texto.vertical = VAlign::Middle;
    for (std::size_t i = 0; i < lugares.size(); ++i) {
        texto.position = lugares[i];
        texto.string = QString::number(i + 1);
        nuevos.push_back({.shape = texto});
    }
    return nuevos;
}

} // namespace

void EscribeVerticesPolilinea(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    while (dibujo.sigue()) {
        const auto elegida = PideEntidad(vista, Traduce("Indicar polilínea"), {.kinds = {Kind::Polyline}});
        if (!elegida) continue;
        const Polyline polilinea = sinVerticeRepetido(*documento[elegida->id].as<Polyline>());
        if (polilinea.vertices.size() < 2) continue;
        const std::vector<Point> lugares = lugaresNumeros(polilinea, 2 * documento.current().textHeight);
        if (lugares.empty()) return;
        const auto conTabla = [&](Point aqui) { return textosVertices(documento, polilinea, lugares, aqui); };
        const auto punto =
            vista.askPoint({.prompt = textos::IndicarPuntoInsercionTexto, .band = Band::None, .preview = conTabla});
        if (!punto || !documento.find(elegida->id)) continue;
        Undo paso(documento);
        for (Entity &texto : conTabla(*punto))
            documento.add(std::move(texto));
        paso.commit();
    }
}
