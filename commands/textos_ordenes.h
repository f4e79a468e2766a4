// Texts of the drawing and editing commands.
#pragma once

#include "textos.h"

namespace textos {

// What may be typed while a command runs
inline constexpr Texto FormasCirculo{u"R: radio   2P: diámetro   3P: tres puntos   3T: tres rectas"};
inline constexpr Texto FormasPolilinea{u"A: arco   R: recta   C: cerrar"};
inline constexpr Texto FormaCerrar{u"C: cerrar"};
inline constexpr Texto EscribaRadio{u"número: nuevo radio"};
inline constexpr Texto SiOtroTexto{u"S: sí   otra letra: terminar"};

// What the user is asked for
inline constexpr Texto PrimerPuntoSimetria{u"Primer punto del eje de simetría"};
inline constexpr Texto SegundoPuntoSimetria{u"Segundo punto del eje de simetría"};
inline constexpr Texto Direccion{u"Dirección: "};
inline constexpr Texto Longitud{u"Longitud: "};
inline constexpr Texto Radio{u"Radio: "};
inline constexpr Texto IndiqueTerceraLinea{u"Indique tercera línea"};
inline constexpr Texto IndiqueImagen{u"Indique imagen"};
inline constexpr Texto NuevoRadio{u"Nuevo radio: "};
inline constexpr Texto IndiqueNuevoFactor{u"Indique nuevo factor "};
inline constexpr Texto FactorLineasDiscontinuas{u"Factor de escala líneas discontinuas"};
inline constexpr Texto RectaCerrar{u"<Recta, Cerrar>"};
inline constexpr Texto ArcoCerrar{u"<Arco, Cerrar>"};
inline constexpr Texto OCotaParaContinuar{u"(o cota para continuar)"};
inline constexpr Texto PrimerElemento{u"Primer elemento: "};
inline constexpr Texto SegundoElemento{u"Segundo elemento: "};
inline constexpr Texto DistanciaMaxima{u"Distancia máxima: "};
inline constexpr Texto IndiqueRadio{u"Indique el radio"};
inline constexpr Texto IndiqueParteARecortar{u"Indique la parte a recortar"};
inline constexpr Texto NuevaDimension{u"Nueva dimensión"};
inline constexpr Texto IndicarPuntoBase{u"Indicar Punto Base"};
inline constexpr Texto IndiquePrimerCirculo{u"Indique el primer círculo "};
inline constexpr Texto IndiqueSegundoCirculo{u"Indique el segundo círculo "};
inline constexpr Texto IndiquePuntoArcoOCirculo{u"Indique punto de arco o círculo"};
inline constexpr Texto IndicarPuntoFinalLinea{u"Indicar punto final de la línea"};
inline constexpr Texto IndicarTextoABuscar{u"Indicar el texto a buscar"};
inline constexpr Texto IndiqueSegundoPuntoReferencia{u"Indique segundo punto de referencia"};
inline constexpr Texto IndicarTextoAModificar{u"Indicar el texto a modificar"};
inline constexpr Texto IndicarPolilinea{u"Indicar polilínea"};

// Questions
inline constexpr Texto BuscarOtroTexto{u"¿Buscar otro texto?"};
inline constexpr Texto ModificarEscalaSeleccion{u"¿Modificar la escala de la selección?"};

// Messages and warnings
inline constexpr Texto RadioErroneo{u"Radio erroneo"};
inline constexpr Texto DatosErroneos{u"Datos Erroneos"};
inline constexpr Texto DemasiadasPalabras{u"El númerode palabras a buscar ha de ser inferior a 100"};
inline constexpr Texto PolilineaNoConstruida{u"No se pudo construir la Polilínea"};
inline constexpr Texto LongitudNoCero{u"La longitud no puede ser 0.00"};
inline constexpr Texto ElementosDesactivados{u"No se puede usar esta función con elementos desactivados"};

// Labels and default names
inline constexpr Texto Distancias{u"Distancias"};
inline constexpr Texto Dist1{u"Dist.1"};
inline constexpr Texto Dist2{u"Dist.2"};

} // namespace textos
