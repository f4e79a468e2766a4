// The kinds of elements that the user picks in trees and lists.
#pragma once

#include "carpinteria.h"

struct ClaseElemento {
    const char *nombre, *icono;
    Clase clase; // Ninguna: the joinery, whose kinds are below it
    int imagen;  // stands for the kind in the assignments
};
inline constexpr int TodosLosElementos = 106; // as such an image

std::span<const ClaseElemento> ClasesElemento();
std::span<const ClaseElemento> ClasesCarpinteria();
bool EsAsignable(Clase clase); // gets references of the measurement
const char *IconoDeImagen(int imagen);
