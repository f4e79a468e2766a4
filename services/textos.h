// Texts that are shown to the user and stand in no window of their own: here those that several folders share, in
// textos_*.h of each folder its own.
// A text reads as QString in the language of the interface. The Spanish wording is the key of the language file:
// it stays exactly as it is, blanks and slips included.
#pragma once

#include <QString>
#include <array>

class Texto {
public:
    constexpr Texto(QStringView spanish) : original(spanish) {}
    operator QString() const; // translated
    const QStringView original;
};

namespace textos {

// What may be typed while a command runs
inline constexpr Texto FormasArco{u"P: tres puntos   R: centro, principio y fin"};
inline constexpr Texto EscribaDistancia{u"número: nueva distancia"};
inline constexpr Texto EscribaDivisiones{u"número: divisiones"};

// What the user is asked for
inline constexpr Texto DelPunto{u"Del punto: "};
inline constexpr Texto AlPunto{u"Al punto: "};
inline constexpr Texto IndiqueNuevoAngulo{u"Indique nuevo ángulo"};
inline constexpr Texto Distancia{u"Distancia: "};
inline constexpr Texto IndiquePrimerPunto{u"Indique el primer punto "};
inline constexpr Texto IndiqueSegundoPunto{u"Indique el segundo punto "};
inline constexpr Texto IndiqueUltimoPunto{u"Indique el último punto "};
inline constexpr Texto Divisiones{u"Divisiones: "};
inline constexpr Texto IndiqueCentro{u"Indique centro"};
inline constexpr Texto NumeroDivisionesErroneo{u"Numero de divisiones erroneo"};
inline constexpr Texto IndiquePunto{u"Indique punto"};
inline constexpr Texto IndiquePrimeraLinea{u"Indique primera línea"};
inline constexpr Texto IndiqueSegundaLinea{u"Indique segunda línea"};
inline constexpr Texto IndiqueEntidad{u"Indique entidad:"};
inline constexpr Texto IndiquePrimeraEsquina{u"Indique la primera esquina"};
inline constexpr Texto IndiqueSegundaEsquina{u"Indique la segunda esquina"};
inline constexpr Texto NuevaDistancia{u"Nueva distancia: "};
inline constexpr Texto PrimerPuntoAngulo{u"Primer punto de ángulo: "};
inline constexpr Texto SegundoPuntoAngulo{u"Segundo punto de ángulo: "};
inline constexpr Texto LadoParalela{u"Lado de paralela:"};
inline constexpr Texto SeleccioneEntidad{u"Seleccione Entidad"};
inline constexpr Texto SeleccioneEntidades{u"Seleccione entidades"};
inline constexpr Texto IndicarPuntoInsercionTexto{u"Indicar punto de inserción del texto"};
inline constexpr Texto Angulo{u"<ANGULO>"};

// Messages and warnings
inline constexpr Texto DistanciaErronea{u"Distancia erronea"};
inline constexpr Texto AliasRepetidos{u"Hay dos alias iguales: "};
inline constexpr Texto ArchivoNoCopiado{u"No se pudo copiar el archivo"};

// Progress and status
inline constexpr Texto GrabandoCopiaSeguridad{u"Grabando copia de seguridad "};
inline constexpr Texto GrabadaCopiaSeguridad{u"Grabada copia de seguridad "};

// Words of opening descriptions
inline constexpr Texto Hojas{u"hojas"};
inline constexpr Texto HojaDe{u"hoja de"};
inline constexpr Texto HojasDe{u"hojas de"};
inline constexpr Texto HojasIgualesDe{u"hojas iguales de"};
inline constexpr Texto De{u"de"};
inline constexpr Texto HojasCorrederas{u"hojas correderas"};
inline constexpr Texto HojasAbatibles{u"hojas abatibles"};
inline constexpr Texto Ventanal{u"Ventanal"};
inline constexpr Texto ConVierteaguas{u"con vierteaguas"};
inline constexpr Texto SinVierteaguas{u"sin vierteaguas"};

} // namespace textos
