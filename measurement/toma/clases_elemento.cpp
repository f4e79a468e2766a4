/*
 * Holds the fixed tables of element kinds, with the name, icon, class and image number of each,
 * and looks icons up by that number. The general table has one row for all joinery, marked
 * Ninguna, and the second table divides it. Both are handed out as spans over constant data, which
 * stay valid while the program runs.
 */
#include "clases_elemento.h"

#include <algorithm>

namespace {

// Image numbers are keys for IconoDeImagen. Number 38 stands both here for all joinery and below
// for doors; as both rows have the same icon, it does not matter which is found.
constexpr ClaseElemento elementos[] = {{"Arcos", "AccArco3P", Clase::Arcos, 17},
                                       {"Bloques", "AccBloque", Clase::Bloques, 21},
                                       {"Carpinterías", "AccCarpinteria", Clase::Ninguna, 38},
                                       {"Círculos", "AccCirculoR", Clase::Circulos, 16},
                                       {"Cotas", "AccAcoAlineada", Clase::Cotas, 82},
                                       {"Curvas por puntos", "AccCurvaPuntos", Clase::CurvasPuntos, 89},
                                       {"Elipses", "AccElipseCE", Clase::Elipses, 18},
                                       {"Particiones curvas", "AccMuroCurvo", Clase::MurosCurvos, 35},
                                       {"Particiones rectas", "AccMuro", Clase::MurosRectos, 36},
                                       {"Pilares", "AccPilar", Clase::Pilares, 41},
                                       {"Polígonos", "AccPoligono", Clase::Poligonos, 20},
                                       {"Polilíneas", "AccPolilinea", Clase::Polilineas, 14},
                                       {"Puntos", "AccPunto", Clase::Puntos, 19},
                                       {"Rectángulos", "AccRectangulo", Clase::Rectangulos, 26},
                                       {"Rectas", "AccLinea", Clase::Rectas, 25},
                                       {"Señales", "AccSegnal", Clase::Segnales, 101},
                                       {"Textos", "AccTexto", Clase::Textos, 23},
                                       {"Tramas", "AccRayado", Clase::Tramas, 22}};
constexpr ClaseElemento carpinterias[] = {{"Armarios", "Armarios", Clase::Armarios, 40},
                                          {"Carp.de usuario", "CarpinteriaUsuario", Clase::CarpinteriasUsuario, 70},
                                          {"Puertas", "AccCarpinteria", Clase::Puertas, 38},
                                          {"Ventanas", "Ventanas", Clase::Ventanas, 39}};

} // namespace

std::span<const ClaseElemento> ClasesElemento() {
    return elementos;
}
std::span<const ClaseElemento> ClasesCarpinteria() {
    return carpinterias;
}

// Walls and joinery only; the other kinds in the tables are not assignable.
bool EsAsignable(Clase clase) {
    return EsCarpinteria(clase) || clase == Clase::MurosRectos || clase == Clase::MurosCurvos;
}

const char *IconoDeImagen(int imagen) {
    for (const auto &clases : {ClasesElemento(), ClasesCarpinteria()})
        if (const auto una = std::ranges::find(clases, imagen, &ClaseElemento::imagen); una != clases.end())
            return una->icono;
    return "AccSelAtrib";
}
