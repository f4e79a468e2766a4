// Texts of the program's windows.
#pragma once

#include "textos.h"

namespace textos {

// What the user is asked for
inline constexpr Texto NuevoNombreCapa{u"Nuevo nombre de capa"};
inline constexpr Texto NuevoNombrePresentacion{u"Nuevo nombre de presentación"};
inline constexpr Texto FactorEscalaDimensiones{u"Factor de escala (Dim.Actual / Dim.Deseada)"};
inline constexpr Texto IndicarEscalaZoom{u"Indicar nueva escala de Zoom:"};
inline constexpr Texto Comando{u"Comando:"};
inline constexpr Texto IndicarAlturaFija{u"Indicar Altura Fija en mm"};

inline constexpr Texto FormasDePunto{u"x;y   @dx;dy   @distancia<ángulo"};
inline constexpr Texto FormaDeTerminar{u"Intro o botón derecho: terminar"};
inline constexpr Texto EscribaTexto{u"Escriba el texto"};
inline constexpr Texto FormaDeTerminarLineas{u"Clic o Ctrl+Intro: terminar"};

// Questions
inline constexpr Texto VolverAVersionGuardada{u"¿Quiere volver a la versión guardada de "};
inline constexpr Texto GuardarCambiosEn{u"¿Guardar cambios en: "};

// Messages and warnings
inline constexpr Texto ComandoErroneo{u"Comando erroneo"};
inline constexpr Texto SalgaDeLaFuncion{u"Salga de la función en curso para cerrar"};
inline constexpr Texto CapaActualSinMarcas{u"La capa actual no se congela ni se bloquea: haga actual otra"};
inline constexpr Texto DibujoNoGrabado{
    u"El dibujo no se ha podido grabar con ese nombre. Si ya existe, es posible que lo tenga abierto otro usuario"};
inline constexpr Texto NoEncontrado{u"No encontrado: "};

// Progress and status
inline constexpr Texto LeyendoDibujo{u"Leyendo dibujo..."};
inline constexpr Texto Leyendo{u"Leyendo: "};

// File filters and dialog titles
inline constexpr Texto ArchivosDeDibujo{u"Archivos de dibujo"};
inline constexpr Texto DibujoVarko{u"Dibujo Varko"};
inline constexpr Texto DibujoVarkoComprimido{u"Dibujo Varko comprimido"};
inline constexpr Texto DibujoVarkoVDF{u"Dibujo Varko VDF"};
inline constexpr Texto DibujoDWG{u"Dibujo DWG"};
inline constexpr Texto DibujoDXF{u"Dibujo DXF"};
inline constexpr Texto EscalaDeZoom{u"Escala de Zoom"};

// Labels and default names
inline constexpr Texto SinNombre{u"Sin_Nombre"};
inline constexpr Texto Negro{u"Negro"};
inline constexpr Texto Color{u"Color"};
inline constexpr Texto AjustarPantalla{u"Ajustar pantalla"};

// Entries of the line type list
inline constexpr Texto TipoLineaCapa{u"Capa                                  "};
inline constexpr Texto TipoLineaBloque{u"Bloque                                "};
inline constexpr Texto TipoLineaContinua{u"Contínua _________________________"};
inline constexpr Texto TipoLineaDashed{u"DASHED0 __ __ __ __ __ __ __ __ __ __ __ __ __ _"};
inline constexpr Texto TipoLineaDot{u"DOT0 . . . . . . . . . . . . . . . . . . . . . . . ."};
inline constexpr Texto TipoLineaDashDot{u"DASHDOT0 __ . __ . __ . __ . __ . __ . __ . __"};
inline constexpr Texto TipoLineaDashDotDot{u"DASHDOTDO __..__..__..__..__..__..__..__..__..__"};
inline constexpr Texto TipoLineaInvisible{u"Invisible                                         "};

// Items of the colour list
inline constexpr std::array<Texto, 10> NombresColor{{{u"Capa"},
                                                     {u"Bloque"},
                                                     {u"Rojo"},
                                                     {u"Amarillo"},
                                                     {u"Verde"},
                                                     {u"Cian"},
                                                     {u"Azul"},
                                                     {u"Magenta"},
                                                     {u"Blanco"},
                                                     {u"Otro..."}}};

} // namespace textos
