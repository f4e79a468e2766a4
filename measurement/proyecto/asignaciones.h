// Which references things in the drawing get. The rows are LeeTodo<Asignacion>; their order counts.
#pragma once

#include "tablas.h"

#include <span>

namespace medicion {

void CopiaAsignaciones(Base &base, Lado hacia); // in place of those of that side. Inside EnTransaccion

// How something is drawn: what a row may ask for. Where several rows fit, the attributes decide in this order.
enum class Atributo { Color, Capa, TipoLinea, Grosor };
using OrdenAtributos = std::array<Atributo, 4>;

struct Trazo {
    qint64 color = 0, tipoLinea = 0;
    double grosor = 0;
};
struct Asignable {
    QString Nombre1{}, Nombre2{}, Elemento{}; // its kind, the kind within that, and what it is itself
    QString Capa{};
    Trazo trazo{}, deCapa{}; // its own, and what is drawn where that says "by layer"
};
// Of the row that fits best: one for the thing itself before one for its kind, and that before one for all. A wall
// without a row gets that of its thickness, such as T-115; others nothing.
QString LookupAssignedReference(std::span<const Asignacion> filas, const OrdenAtributos &orden, Asignable buscado);

} // namespace medicion
