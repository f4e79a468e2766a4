// The user's choice for the next opening, and its sizes in the wall where it goes.
#pragma once

#include "carpinteria.h"
#include "corte_muro.h"
#include "longitud.h"

// The place of an opening along its wall.
struct Modo {
    enum Tipo { Libre = 1, ADistancia, CentradaInterior, CentradaExterior, LongitudMaxima } tipo = Libre;
    Longitud distancia{}; // of ADistancia, from the nearer end
};

enum class TipoPuerta { UnaHoja = 1, DosHojas, Vano }; // as their buttons are counted

// The dialog's values. A frame of size 0 is automatic: the settings and the wall decide.
struct AjustesCarpinteria {
    enum Pagina { Puertas, Ventanas, Armarios, Usuario } pagina = Puertas;
    bool modifica = false; // the selected ones, instead of placing new ones
    struct {
        TipoPuerta tipo = TipoPuerta::UnaHoja;
        LadoMuro lado = LadoMuro::Interior;
        Modo modo{};
        Longitud hoja1 = 0.725_m, hoja2 = 0.725_m;
        int angulo1 = 90, angulo2 = 90;
        Longitud fondo{}, cerco{};
    } puerta{};
    struct {
        TipoVentana tipo = TipoVentana::Alfeizar;
        LadoMuro lado = LadoMuro::Interior;
        Modo modo{};
        Longitud largo = 1.0_m;
        int hojas = 2;
        Longitud fondo{};
    } ventana{};
    struct {
        TipoArmario tipo = TipoArmario::Abatibles;
        bool pares = false, maximo = false;
        Longitud hoja = 0.4_m;
    } armario{};
    struct {
        Propia pieza{}; // in drawing units, as its block has them
        Modo modo{};
    } usuario{};
};

Clase ClaseDe(AjustesCarpinteria::Pagina pagina);
Modo ModoDe(const AjustesCarpinteria &elegida); // of the page in front
// The opening with its sizes in that wall. Without a wall: as it hangs on the pointer beside one.
Carpinteria Mide(const AjustesCarpinteria &elegida, const CarasMuro *muro);
CarasMuro MuroRecto(double grueso);                                                 // a long wall, for `Mide`
double GruesoEn(const engine::Document &documento, const engine::Insert &abertura); // of its wall; 0: none
std::optional<Propia> CarpinteriaPropia(const engine::Document &documento, const QString &bloque); // none: no "AHUECO"
