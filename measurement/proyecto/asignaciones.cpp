/*
 * Finds the reference for a drawn thing among rows that may ask for a colour, layer, line type or
 * thickness. LookupAssignedReference starts with the exact names and makes them more general until
 * best finds a row. So a poor fit under an exact name wins over a perfect one under a general
 * name.
 */
#include "asignaciones.h"

#include "consultas.h"

namespace medicion {

namespace {

// The order of these values is the ranking: best compares them as numbers, and Contradicts must
// stay 0, which its array starts with.
enum Fit { Contradicts, Any, AsLayer, AsDrawn };

Fit fits(const Asignacion &row, Atributo attribute, const Asignable &thing) {
    const auto compare = [](const auto &wanted, auto drawn, auto ofLayer) {
        if (!wanted) return Any;
        if (*wanted == drawn) return AsDrawn;
        return *wanted == ofLayer ? AsLayer : Contradicts;
    };
    switch (attribute) {
    case Atributo::Color:
        return compare(row.Color, thing.trazo.color, thing.deCapa.color);
    case Atributo::TipoLinea:
        return compare(row.TipoLin, thing.trazo.tipoLinea, thing.deCapa.tipoLinea);
    case Atributo::Grosor: // entities keep it in single precision
        // Both sides are narrowed to float, since 0.3 as a float and as a double are not equal.
        return compare(row.Grueso ? std::optional(float(*row.Grueso)) : std::nullopt, float(thing.trazo.grosor),
                       float(thing.deCapa.grosor));
    case Atributo::Capa:
        break;
    }
    if (row.Capa.isEmpty()) return Any;
    return row.Capa.compare(thing.Capa, Qt::CaseInsensitive) == 0 ? AsDrawn : Contradicts;
}

QString best(std::span<const Asignacion> rows, const OrdenAtributos &order, const Asignable &thing) {
    QString reference;
    std::array<Fit, 4> most{};
    for (const Asignacion &row : rows) {
        if (row.Nombre1 != thing.Nombre1 || row.Nombre2 != thing.Nombre2 || row.Elemento != thing.Elemento) continue;
        std::array<Fit, 4> fit{};
        std::ranges::transform(order, fit.begin(), [&](Atributo attribute) { return fits(row, attribute, thing); });
        // The arrays compare from the first attribute on: AsDrawn, Any beats AsLayer, AsDrawn. On
        // a tie the earlier row stays.
        if (row.Calidad.isEmpty() || std::ranges::count(fit, Contradicts) || fit <= most) continue;
        most = fit;
        reference = row.Calidad;
    }
    return reference;
}

} // namespace

void CopiaAsignaciones(Base &base, Lado hacia) {
    Ejecuta(base, hacia, sql::QuitaAsignaciones);
    Nuevas<Asignacion> copia(base, hacia);
    for (Asignacion row : LeeTodo<Asignacion>(base, hacia == Lado::Proyecto ? Lado::General : Lado::Proyecto)) {
        // With key 0 the row is a new one on the other side.
        row.IdAsignacion = 0;
        copia(row);
    }
}

QString LookupAssignedReference(std::span<const Asignacion> filas, const OrdenAtributos &orden, Asignable buscado) {
    static const QString all = "Todos";
    // Worked out first, as the loop overwrites the names. A wall of "0,115" gives 0.115 * 1000,
    // rounded to 115 and so T-115.
    const QString otherwise = buscado.Nombre1.startsWith(u"Particiones")
                                  ? "T-" + QString::number(std::lround(TextToFloat(buscado.Elemento) * 1000))
                                  : QString();
    for (;;) {
        if (const QString reference = best(filas, orden, buscado); !reference.isEmpty()) return reference;
        if (buscado.Elemento == all) return otherwise;
        if (buscado.Elemento != buscado.Nombre2)
            buscado.Elemento = buscado.Nombre2;
        else if (buscado.Nombre2 != buscado.Nombre1)
            buscado.Nombre2 = buscado.Nombre1;
        else
            buscado.Nombre1 = buscado.Nombre2 = buscado.Elemento = all;
    }
}

} // namespace medicion
