#include "lamina.h"

#include "ajustes.h"
#include "alzados.h"
#include "bloques.h"
#include "textos_carpinteria.h"

#include <QFileInfo>
#include <set>

using namespace engine;

namespace {

constexpr double renglon = 0.2, pie = 4 * renglon; // metres; the table's rows, and all of them

std::vector<Entity> creaCuadro(const Celda &celda, double metro) {
    std::vector<Entity> figuras;
    const double x1 = celda.esquina.x, y1 = celda.esquina.y, x2 = x1 + celda.ancho, y2 = y1 + celda.alto;
    const auto linea = [&](Point a, Point b) { figuras.push_back({.shape = Line{a, b}}); };
    linea({x1, y1}, {x2, y1});
    linea({x2, y1}, {x2, y2});
    linea({x2, y2}, {x1, y2});
    linea({x1, y2}, {x1, y1});
    linea({x1 + metro, y1}, {x1 + metro, y1 + pie * metro});

    const Fila &fila = *celda.fila;
    const QString largo = LongitudMostrada(fila.largo), alto = LongitudMostrada(fila.alto);
    const std::array datos{fila.descripcion, largo + 'x' + alto, fila.unidades, fila.modelo};
    for (std::size_t i = 0; i < datos.size(); ++i) {
        const double y = y1 + i * renglon * metro;
        linea({x1, y + renglon * metro}, {x2, y + renglon * metro});
        const auto texto = [&](const QString &palabras, double x) {
            figuras.push_back({.shape = Text{palabras, {x1 + x * metro, y + 0.04 * metro}, 0.1 * metro}});
        };
        texto(textos::TitulosListaCarpinteria[i], 0.03);
        texto(datos[i], 1.04);
    }
    return figuras;
}

// The chosen drawing, by its middle. Only a bare name counts: a schedule from elsewhere opens nothing but its own
// folder.
BlockId obtenBloque(Document &documento, const QString &nombre, const QString &carpeta) {
    if (QFileInfo(nombre).fileName() != nombre || nombre.contains('\\')) return {};
    if (const BlockId cargado = documento.blocks().id(nombre)) return cargado;
    const BlockId bloque = CargaBloque(documento, carpeta + nombre);
    if (!bloque) return {};
    const Point medio = documento.extents(documento.blocks()[bloque].space).centre();
    documento.change(bloque, [&](Block &b) {
        b.name = nombre; // with its ending: two files may differ in that alone
        b.base = medio;
    });
    return bloque;
}

} // namespace

std::vector<Celda> RepartidaEnLamina(const Filas &filas, double metro) {
    std::vector<Celda> celdas;
    double y = 0;
    std::set<Clase, std::greater<>> clases;
    for (const Fila &fila : filas)
        clases.insert(TipoDe(fila).clase);
    for (const Clase clase : clases) {
        double x = 0, ancho = 4 * metro, alto = 2.5 * metro;
        for (const Fila &fila : filas) {
            if (TipoDe(fila).clase != clase) continue;
            Celda celda{&fila, {x, y}};
            celda.largo = MetrosDe(fila.largo) * metro;
            celda.alzado = MetrosDe(fila.alto) * metro;
            celda.ancho = std::max(celda.largo + metro, 5 * metro);
            celda.alto = std::max(celda.alzado + 1.8 * metro, 4 * metro);
            celdas.push_back(celda);
            ancho = std::max(ancho, celda.largo);
            alto = std::max(alto, celda.alzado);
            x += ancho + 2 * metro;
        }
        y += alto + 2.8 * metro;
    }
    return celdas;
}

void DibujaLamina(Document &documento, const Filas &filas, const Alturas &alturas, const QString &carpeta) {
    const double metro = 1 / MetrosPorUnidad();
    Undo paso(documento);
    for (const Celda &celda : RepartidaEnLamina(filas, metro)) {
        const Fila &fila = *celda.fila;
        for (Entity &figura : creaCuadro(celda, metro))
            documento.add(std::move(figura));
        const double suelo = celda.esquina.y + pie * metro;
        const Point centro{celda.esquina.x + celda.ancho / 2, (suelo + celda.esquina.y + celda.alto) / 2};
        if (Automatico(fila)) {
            for (Entity &figura : FigurasAlzado({centro, celda.largo, celda.alzado, metro}, fila, alturas))
                documento.add(std::move(figura));
        } else if (const BlockId bloque = obtenBloque(documento, fila.bloque, carpeta)) {
            documento.add(Insert{bloque, centro, TipoDe(fila).hojas && fila.mano == "I" ? -1.0 : 1.0});
        }
    }
    paso.commit();
}
