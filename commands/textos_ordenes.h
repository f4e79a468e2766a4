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
inline constexpr Texto Radio{u"Radio: "};
inline constexpr Texto NuevoRadio{u"Nuevo radio: "};
inline constexpr Texto IndiqueNuevoFactor{u"Indique nuevo factor "};
inline constexpr Texto IndiqueTerceraLinea{u"Indique tercera línea"};
inline constexpr Texto IndicarTextoAModificar{u"Indicar el texto a modificar"};
inline constexpr Texto RectaCerrar{u"<Recta, Cerrar>"};
inline constexpr Texto ArcoCerrar{u"<Arco, Cerrar>"};
inline constexpr Texto PrimerElemento{u"Primer elemento: "};
inline constexpr Texto SegundoElemento{u"Segundo elemento: "};
inline constexpr Texto DistanciaMaxima{u"Distancia máxima: "};
inline constexpr Texto IndiqueRadio{u"Indique el radio"};
inline constexpr Texto IndiquePuntoArcoOCirculo{u"Indique punto de arco o círculo"};

// Messages and warnings
inline constexpr Texto RadioErroneo{u"Radio erroneo"};
inline constexpr Texto DatosErroneos{u"Datos Erroneos"};

// Labels and default names
inline constexpr Texto Distancias{u"Distancias"};
inline constexpr Texto Dist1{u"Dist.1"};
inline constexpr Texto Dist2{u"Dist.2"};

} // namespace textos
