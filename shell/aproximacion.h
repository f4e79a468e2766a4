// Object snaps: the standing ones of a drawing, and one forced for the next point only.
#pragma once

#include <cstdint>
#include <span>

struct Registro;

struct Aproximacion {
    int numero; // of its tool
    std::uint32_t modo;
    const char *casilla; // in the dialog
};
std::span<const Aproximacion> TablaAproximaciones(); // each snap

void RegistraAproximaciones(Registro &registro);
