// One end of a new wall, and what it opens. bocas.cpp finds the gaps, uniones.cpp makes them.
#pragma once

#include "contorno.h"
#include "franja.h"
#include "uniones.h"

class Apertura {
public:
    Apertura(Muros &todos, Extremo fin, engine::Point donde)
        : muros(todos), extremo(fin), lugar(donde), contorno(todos, fin.muro), conNuevo(todos),
          franja(todos[fin.muro], fin.cual), nuevas(todos[fin.muro].caras),
          rumbo(contorno.haciaDentro({fin.muro, 0, fin.cual})) {}
    void une();

private:
    struct Borde { // of what is there: a face, or the open end of a wall
        Cara linea{};
        Esquina de{};
        bool abierto = false;
        bool es(const Borde &otro) const {
            return abierto == otro.abierto && de.mismaCara(otro.de) && de.extremo == otro.de.extremo;
        }
    };
    struct Boca { // the gap that a part of the new wall opens in an edge
        Borde borde{};
        engine::Point a{}, b{}; // towards the first face, and towards the second
    };
    struct Cruce;

    std::vector<std::optional<Boca>> bocas() const; // of each part of the wall, from its first face to its second
    std::vector<Borde> bordes() const;
    bool toca(const std::vector<Borde> &todos) const;
    std::vector<double> partes(const std::vector<Borde> &todos) const;
    std::vector<Cruce> cruces(const std::vector<Borde> &todos, double junto, double aparte) const;
    std::optional<Boca> bocaDelante(const std::vector<Borde> &todos, double junto, double aparte, double nivel) const;
    double principio(double lado) const;
    bool entraEn(const Borde &borde, engine::Point p) const;
    bool doblaAqui(const Esquina &cara) const;

    bool esquina();
    std::vector<Esquina> reuneFinales();
    bool seCortan(int cara, const Esquina &con) const;
    void empalma(int cara, const Esquina &con);
    void junta(int cara, Esquina con);
    void abre();
    void roza();
    Esquina finDe(int cara, const Boca &boca) const;
    bool rodea(int cara, const Boca &boca);
    bool pasaDeLargo(int cara, const Boca &boca);
    void quita(const Boca &boca);
    void quitaEntre(Boca &una, Boca &otra);
    void parte(const Esquina &cara, std::array<engine::Point, 2> boca);
    void abreAlLado(const Esquina &mia);
    void tapa();
    void acaba(int cara, engine::Point p) { contorno.en({extremo.muro, cara, extremo.cual}) = p; }
    bool enAlcance(engine::Point p, engine::Point q) const { return distance(p, q) <= alcanceUnion * grueso; }

    Muros &muros;
    const Extremo extremo;
    const engine::Point lugar; // where the user ended it
    const Contorno contorno, conNuevo;
    const Franja franja;
    const std::array<Cara, 2> nuevas; // the faces of the new wall as they were drawn
    const engine::Point rumbo;        // from the junction along it
    double grueso = 0;                // of the thickest wall that meets there
    bool aLoLargo = false;            // it lies along a wall that is there
    std::vector<Muro> escalones;
};

// What is typed in whole millimetres lies so far beside a slanted face or a corner.
inline constexpr Longitud holgura = 0.001_m;
// Walls go on nearly in line when the cosine of the angle between them is larger: up to 37°.
inline constexpr double casiEnLinea = 0.8;
// Nearly in line, faces run on to their corner as far as those of two walls on opposite sides of a bend by 30°; in
// thicknesses.
inline constexpr double alcanceCasiEnLinea = 2.001;
