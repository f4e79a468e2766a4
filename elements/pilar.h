// Pillars: what the user sets up, and where they go. Drawing units.
#pragma once

#include "colocacion.h"
#include "pilares.h"
#include "seleccion.h"

class TForm1;

struct AjustesPilar {
    Pilar pilar;
    int punto = 5; // of insertion: 1 to 9, row by row from the upper left corner
    bool recubre = false, autorrota = false, aDistancia = false, modifica = false;
    double recubrimiento = 0, distancia1 = 0, distancia2 = 0;

    double grueso() const { return recubre && !pilar.redondo ? recubrimiento : 0; } // a round one has no covering
};
engine::Point PuntoDePilar(const Pilar &pilar, int punto); // from its centre

bool EligePilar(TForm1 &dibujo, AjustesPilar &elegido); // false: cancelled, and nothing is changed

// At those distances from two lines, on the side where the other one was picked; below 0: on the other side. None: they
// are parallel.
std::optional<engine::Point> ADistancia(const LineaElegida &una, double d1, const LineaElegida &otra, double d2);

Dibujo MuestraPilar(const engine::Document &documento, const AjustesPilar &pieza, const engine::Transform &donde);
