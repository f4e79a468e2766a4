// What the user has chosen for the next opening, and its sizes in the wall where it goes.
#pragma once

#include "carpinteria.h"
#include "corte_muro.h"

// Where along the wall.
struct Modo {
    enum Tipo { Libre = 1, ADistancia, CentradaInterior, CentradaExterior, LongitudMaxima } tipo = Libre;
    double distancia = 0; // of ADistancia, from the nearer end
};

// As the dialog reads and writes it. Lengths are in metres, so that another drawing unit changes nothing; 0 for a
// frame: as the settings and the wall have it.
struct AjustesCarpinteria {
    enum Pagina { Puertas, Ventanas, Armarios, Usuario } pagina = Puertas;
    bool modifica = false; // the selected ones, instead of placing new ones
    struct {
        int tipo = 1, lado = 1; // 1 or 2 leaves, 3 a gap
        Modo modo{};
        double hoja1 = 0.725, hoja2 = 0.725;
        int angulo1 = 90, angulo2 = 90;
        double fondo = 0, cerco = 0;
    } puerta{};
    struct {
        int tipo = 1, lado = 1;
        Modo modo{};
        double largo = 1;
        int hojas = 2;
        double fondo = 0;
    } ventana{};
    struct {
        int tipo = 2;
        bool pares = false, maximo = false;
        double hoja = 0.4;
    } armario{};
    struct {
        Propia pieza{}; // in drawing units, as its block has them
        Modo modo{};
    } usuario{};
};

Modo ModoDe(const AjustesCarpinteria &elegida); // of the page in front, in drawing units
// Without a wall: as it hangs on the pointer beside one.
Carpinteria Mide(const AjustesCarpinteria &elegida, const CarasMuro *muro);
std::optional<Propia> CarpinteriaPropia(const engine::Document &documento, const QString &bloque); // none: no "AHUECO"
