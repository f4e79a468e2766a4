/*
 * Reads a block description, a text file with one shape on each line, into a title and a list of
 * entities. LeeBloque cuts each line into words with Palabras; the first word names the kind of
 * shape, and texto, forma or polilinea take the others one by one, from left to right. A line of
 * kind block reads another file by recursion and adds its shapes, transformed. Every reader
 * reports a mistake through falla, which ends the program, so the caller gets either a whole block
 * or nothing.
 */
#include "biblioteca.h"

#include <QFile>
#include <QFileInfo>
#include <QRegularExpression>

using namespace engine;

namespace {

constexpr double grado = pi / 180;

// The words of one line, in their order; a text in quotes is one of them.
class Palabras {
public:
    Palabras(const QString &linea, QString donde) : lugar(std::move(donde)) {
        static const QRegularExpression una(R"x("([^"]*)"|(\S+))x");
        for (auto it = una.globalMatch(linea); it.hasNext();) {
            const auto hallada = it.next();
            // Group 2 is a bare word. If it took no part in the match, the word was in quotes and
            // group 1 holds it without them, perhaps empty.
            resto << (hallada.hasCaptured(2) ? hallada.captured(2) : hallada.captured(1));
        }
    }
    bool quedan() const { return !resto.isEmpty(); }
    const QString &siguiente() const { return resto.first(); }
    QString palabra() {
        if (resto.isEmpty()) falla();
        return resto.takeFirst();
    }
    double numero() {
        bool bien = false;
        const double valor = palabra().toDouble(&bien);
        if (!bien) falla();
        return valor;
    }
    Point punto() {
        const double x = numero();
        return {x, numero()};
    }
    // Since it doesn't return, forma may end with a call to it instead of a value.
    [[noreturn]] void falla() const {
        qCritical().noquote() << lugar << "can't be read";
        std::exit(1);
    }

private:
    QStringList resto;
    QString lugar;
};

Polyline polilinea(Palabras &p) {
    Polyline linea;
    if (p.siguiente() == u"closed") linea.closed = !p.palabra().isEmpty();
    // A word that starts with b belongs to the vertex before it: 0 0 b1 2 0 gives two vertices,
    // the first with bulge 1.
    while (p.quedan())
        if (p.siguiente().startsWith('b'))
            linea.vertices.back().bulge = p.palabra().mid(1).toDouble();
        else
            linea.vertices.push_back({p.punto()});
    return linea;
}

Entity texto(Palabras &p) {
    Text t;
    t.position = p.punto();
    t.height = p.numero();
    t.rotation = p.numero() * grado;
    t.string = p.palabra();
    Entity entidad{.shape = t};
    while (p.quedan()) {
        const QStringList par = p.palabra().split('=');
        if (par.size() != 2) p.falla();
        if (par[0] == u"align") {
            const QStringList lados = par[1].split(',');
            // align=1,2 sets horizontal to 1 and vertical to 2. A single number is both first and
            // last, so align=1 sets both to 1.
            t.horizontal = static_cast<HAlign>(lados.first().toInt());
            t.vertical = static_cast<VAlign>(lados.last().toInt());
            // The entity holds a copy of t, so the changed text has to be assigned again.
            entidad.shape = t;
        } else {
            entidad.editProperties([&](Properties &propias) { propias.add(par[0], par[1]); });
        }
    }
    return entidad;
}

Shape forma(const QString &clase, Palabras &p) {
    if (clase == u"line") {
        // Read in a statement of its own: each call uses up words, so the calls must follow the
        // order of the line.
        const Point desde = p.punto();
        return Line{desde, p.punto()};
    }
    if (clase == u"polyline") return polilinea(p);
    // The remaining kinds all begin with a point and a number; after these a circle is complete,
    // while the others need two more.
    const Point lugar = p.punto();
    const double a = p.numero();
    if (clase == u"circle") return Circle{lugar, a};
    const double b = p.numero(), c = p.numero();
    if (clase == u"rect") return Rectangle{lugar, a, b, c * grado};
    if (clase == u"ellipse") return Ellipse{lugar, a, b, c * grado};
    if (clase == u"arc") return Arc{lugar, a, b * grado, c * grado};
    p.falla();
}

} // namespace

BloqueDeBiblioteca LeeBloque(const QString &ruta) {
    QFile fichero(ruta);
    if (!fichero.open(QIODevice::ReadOnly)) Palabras({}, ruta).falla();
    BloqueDeBiblioteca bloque;
    int numero = 0;
    for (const QString &linea : QString::fromUtf8(fichero.readAll()).split('\n')) {
        // Comments and empty lines count too, so the number in a message is that of the line in
        // the file.
        Palabras p(linea, ruta + ':' + QString::number(++numero));
        if (linea.startsWith('#')) {
            if (numero == 1) bloque.titulo = linea.mid(1).trimmed();
        } else if (p.quedan()) {
            const QString clase = p.palabra();
            if (clase == u"text") {
                bloque.entidades.push_back(texto(p));
            } else if (clase == u"block") { // the shapes of another file
                // The name is looked up in the folder of the current file. A file must not include
                // itself, even through another, or the recursion has no end.
                const auto otro = LeeBloque(QFileInfo(ruta).path() + '/' + p.palabra() + ".txt");
                const Point lugar = p.punto();
                // Position and scales are read before the product below, whose factors may be
                // evaluated in any order; only the angle, last on the line, is read inside it.
                const double x = p.numero(), y = p.numero();
                const Transform puesto =
                    Transform::move(lugar) * Transform::rotate({}, p.numero() * grado) * Transform::scale({}, x, y);
                for (const Entity &entidad : otro.entidades)
                    bloque.entidades.push_back(transformed(entidad, puesto));
            } else {
                bloque.entidades.push_back({.shape = forma(clase, p)});
            }
            // Words left over are a mistake as well, such as a fourth number after a circle.
            if (p.quedan()) p.falla();
        }
    }
    return bloque;
}
