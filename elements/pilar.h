// Pillars: what the user sets up, and where they go.
#pragma once

#include "colocacion.h"
#include "longitud.h"
#include "pilares.h"
#include "seleccion.h"

class TForm1;

struct AjustesPilar {
    Longitud largo = 0.3_m, ancho = 0.3_m;
    bool redondo = false;
    int punto = 5; // of insertion: 1 to 9, row by row from the upper left corner
    bool recubre = false, autorrota = false, aDistancia = false, modifica = false;
    Longitud recubrimiento = 0.05_m, distancia1 = 0.05_m, distancia2 = 0.05_m;

    Pilar pilar() const { return {largo, ancho, redondo}; }
    void copiaMedidas(const Pilar &pilar) { largo = pilar.largo, ancho = pilar.ancho, redondo = pilar.redondo; }
    double grueso() const { return recubre && !redondo ? double(recubrimiento) : 0; } // a round one has no covering
};
engine::Point PuntoDePilar(const Pilar &pilar, int punto); // from its centre

bool EligePilar(TForm1 &dibujo, AjustesPilar &elegido); // false: cancelled, and nothing is changed

// The point at those distances from two lines, on the side where the other line was picked; a negative distance means
// the other side. None: the lines are parallel.
std::optional<engine::Point> ADistancia(const LineaElegida &una, double d1, const LineaElegida &otra, double d2);

Dibujo MuestraPilar(const engine::Document &documento, const AjustesPilar &pieza, const engine::Transform &donde);
