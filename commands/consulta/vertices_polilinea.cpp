// VERTIPOLY: numbers the vertices of a polyline and writes a table of their coordinates.
#include "geometria_caras.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "ordenes.h"
#include "propiedades/textos_nuevos.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "unidades.h"
#include "ventana_dibujo.h"

#include <QLocale>

using namespace engine;

namespace {

// Without the last vertex where it repeats the first.
Polyline limpia(Polyline polilinea) {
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

// Beside the vertices: outside of a closed polyline, on the right of an open one. Empty: there is no room.
std::vector<Point> lugares(const Polyline &polilinea, double lejos) {
    const std::vector<Vertex> &vertices = polilinea.vertices;
    const Point medio = midpoint(vertices[0].at, vertices[1].at);
    const auto [izquierda, derecha] = PuntosPerpendiculares(medio, vertices[1].at, lejos);
    const bool dentro = PuntoInteriorFigura(polilinea, derecha) != Posicion::Fuera;
    const auto paralela = curves::offset(polilinea, lejos, dentro ? izquierda : derecha);
    if (!paralela) return {};
    const std::vector<Vertex> &fuera = std::get<Polyline>(*paralela).vertices;
    std::vector<Point> puntos;
    for (std::size_t i = 0; i < vertices.size(); ++i) {
        const Point desde = vertices[i].at;
        const bool todos = fuera.size() == vertices.size();
        Point punto = PuntoADistancia(desde, todos ? fuera[i].at : curves::nearest(*paralela, desde)->point, lejos);
        punto.z = 0;
        puntos.push_back(punto);
    }
    return puntos;
}

} // namespace

void EscribeVerticesPolilinea(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    while (dibujo.sigue()) {
        const auto elegida = PideEntidad(vista, textos::IndicarPolilinea, {.kinds = {Kind::Polyline}});
        if (!elegida) continue;
        const Polyline polilinea = limpia(*documento[elegida->id].as<Polyline>());
        if (polilinea.vertices.size() < 2) continue;
        const Current &actual = documento.current();
        const std::vector<Point> numeros = lugares(polilinea, 2 * actual.textHeight);
        if (numeros.empty()) return;

        const auto *estilo = documento.dimensionStyles().find(actual.dimensionStyle);
        Text formato{.height = actual.textHeight,
                     .rotation = documento.settings().orthoAngle,
                     .style = actual.textStyle,
                     .horizontal = HAlign::Centre,
                     .vertical = VAlign::Middle};
        std::vector<Entity> etiquetas;
        for (std::size_t i = 0; i < numeros.size(); ++i) {
            formato.string = QString::number(i + 1);
            formato.position = numeros[i];
            etiquetas.push_back({.shape = formato});
        }
        formato.string = tabla(polilinea.vertices, estilo ? estilo->linearPrecision : 2);
        formato.horizontal = HAlign::Left;
        formato.vertical = VAlign::Top;
        const auto todo = [&](Point aqui) {
            formato.position = aqui;
            std::vector<Entity> conTabla{
                {.shape =
                     MultilineText{.text = formato, .lineSpacing = static_cast<float>(textosNuevos.interlineado)}}};
            conTabla.insert(conTabla.end(), etiquetas.begin(), etiquetas.end());
            return conTabla;
        };
        const auto punto =
            vista.askPoint({.prompt = textos::IndicarPuntoInsercionTexto, .band = Band::None, .preview = todo});
        if (!punto || !documento.find(elegida->id)) continue;
        Undo paso(documento, "Vértices de polilínea");
        for (Entity &texto : todo(*punto))
            documento.add(std::move(texto));
        paso.commit();
    }
}
