/*
 * Fills three sheets of one workbook from the project and returns it as bytes once the summary has
 * been made the active sheet.
 */
#include "libro.h"

#include "hojas.h"
#include "tablas.h"
#include "traduccion.h"

namespace medicion {

QByteArray Libro(Base &base, bool referencias) {
    const auto datos = Lee<DatosGenerales>(base, Lado::Proyecto, 1);
    // Without general data the sheets are still made, under a null project name.
    const QString proyecto = datos ? datos->Proyecto : QString();
    Cuaderno cuaderno;
    Hoja medicion(cuaderno, "Medición", Traduce("CUADRO DE MEDICION"), proyecto);
    Hoja presupuesto(cuaderno, "Mediciones_y_Presupuesto", Traduce("MEDICIONES Y PRESUPUESTO"), proyecto);
    Hoja resumen(cuaderno, "Resumen", Traduce("RESUMEN DE PRESUPUESTO"), proyecto);
    EscribeMedicion(base, medicion);
    EscribePresupuesto(base, presupuesto, resumen, referencias);
    resumen.activa();
    return cuaderno.termina();
}

} // namespace medicion
