// Texts of older drawing files.
#pragma once

#include "textos.h"

namespace textos {

// Messages and warnings
inline constexpr Texto AbreVersionAnterior1{u"Está abriendo un dibujo de una versión anterior."};
// Only this one is a whole sentence. The next two are halves of another, so the three have to be
// shown in order.
inline constexpr Texto AbreVersionAnterior2{u"Si lo modifica, es posible que las modificaciones"};
inline constexpr Texto AbreVersionAnterior3{u"no puedan ser leidas en dicha versión anterior."};
// These four make up one message. The cuts fall inside sentences and the first three end without a
// blank, so whoever joins them must put a blank or a line break between.
inline constexpr Texto GrabaVKD1{
    u"Algunos de los elementos de dibujo de esta versión no pueden ser grabados en el formato VKD,"};
inline constexpr Texto GrabaVKD2{
    u"en caso de haberlos utilizado (Tramas, Carpintería de usuario, etc.) se perderán o pasarán"};
inline constexpr Texto GrabaVKD3{
    u"con otras características. Por seguridad se hará una copia de seguridad del dibujo en curso"};
// The blank at the end keeps the text apart from the name.
inline constexpr Texto GrabaVKD4{u"con el nombre "}; // that of the copy follows
inline constexpr Texto DesactivarDatosArquitectura{u"¿Desactivar datos elementos de Arquitectura?"};
// One sentence in two pieces again, with no blank at the joint.
inline constexpr Texto OrigenNoVarko1{
    u"En el caso de que el origen del dibujo no sea Varko y tenga problemas, pruebe a desactivar"};
inline constexpr Texto OrigenNoVarko2{u"los elementos de arquitectura a continuación."};

// Progress and status
inline constexpr Texto ConvirtiendoObjetosEnBloques{u"Convirtiendo Objetos en Bloques..."};
inline constexpr Texto ConvirtiendoAVKD{u"Convirtiendo dibujo a formato VKD"};
inline constexpr Texto ConvirtiendoBloquesEnObjetos{u"Convirtiendo Bloques en Objetos"};

} // namespace textos
