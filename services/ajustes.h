// The program's settings: read once at start from VARKO.IND, written once at exit, changed by the dialogs in between.
#pragma once

#include "document/units.h"
#include "longitud.h"

#include <QString>

class FicheroIni;

inline constexpr auto FactoresUnidad = engine::metresPerUnit;
inline constexpr int Milimetros = 2, PiesYPulgadas = 5;

struct Ajustes {
    int UnidadesReales = 0; // what one drawing unit is
    int UnidadesDibujo = 0; // what lengths are shown and typed in
    double metrosPorUnidad() const { return FactoresUnidad[UnidadesReales]; }
    int UnidadMostrada() const { return EnPapel() ? Milimetros : UnidadesDibujo; }
    double FactorUnidades() const { // shown = drawn × this
        return EnPapel() ? 1 : FactoresUnidad[UnidadesReales] / FactoresUnidad[UnidadesDibujo];
    }

    // Drawing aids and look; sizes in pixels
    bool CuadroInformacion = true;
    double VelocidadZoom = 1.5;
    int DimensionEjes = 100, DimensionAproximacion = 10, DimensionPinzamiento = 5, DimensionMarcadores = 5;
    int DimensionSenales = 5;
    int ResolucionArcos = 100;
    int Aproximacion = 0; // object snaps of a new drawing
    double FactorEscala = 1;
    QString AlturaTexto = "0.200"; // of new texts, as it is shown
    bool ModoOrto = true;
    bool VistaPreviaSeleccion = true, VistaAproximacionFunciones = true;
    double ModoGrados = 1;

    // Walls
    bool ModoParticiones = true, ParticionesAEjes = false, CambioAutomaticoCara = true;
    std::array<QString, 6> NombresParticion{"Grueso 7", "Grueso 9", "Grueso 15", "Grueso 25", "Grueso 40", "Grueso 50"};
    std::array<Longitud, 6> GruesosParticion{0.07_m, 0.09_m, 0.15_m, 0.25_m, 0.4_m, 0.5_m};
    Longitud GruesoParticion = 0.25_m; // of the walls to be drawn; each run starts with the fourth

    // Files
    int IntervaloCopiaSeguridad = 15, DiasBorradoCopiaSeguridad = 30;
    QString PlantillaDibujo = "Varko.vdml";
    QString DirectorioBloques;
    QString ManualEnLinea;          // its address; opened in place of the manual when the interface is translated
    QString Paleta, DatosImpresion; // palette and print table; by default those of the user's folder
    int TamanoJPG = 800, CalidadJPG = 75;

    // Colours: palette indexes, but for the background
    int ColorFondo = 0; // 0xBBGGRR
    int ColorTransparencia = 251, ColorPinzamiento = 2, ColorMarcadores = 2, ColorSenales = 6, ColorZonaBorrado = 71;
    int ActivarTransparencias = 1; // 0: locked layers are shown in their shade

    // Measurement
    QString AutorMedicion, TipoAutor;
    Longitud AlturaGeneral = 3.0_m, AlturaPuertas = 2.1_m, AlturaVentanas = 1.1_m, AlturaAntepecho = 1.0_m,
             AlturaArmarios = 2.5_m, AlturaInferiorArmarios = 0.1_m;

    // Openings
    std::array<Longitud, 5> TamanosHojaPuerta{0.6_m, 0.625_m, 0.7_m, 0.725_m, 0.8_m},
        TamanosHojaArmario{0.3_m, 0.4_m, 0.5_m, 0.6_m, 0.7_m};
    Longitud EspesorCercoPuerta = 0.15_m, AnchoCercoPuerta = 0.03_m, EspesorCercoVentana = 0.05_m;
    Longitud HojaArmario = 0.4_m, HojaPuerta1 = 0.725_m, HojaPuerta2 = 0.725_m;

    // Pillars and cavities
    int PonerEjesPilar = 1, ColorEjesPilar = 256, RellenarPilar = 0, ColorRellenoPilar = 256;
    Longitud ExtensionEjesPilar = 0.15_m;
    Longitud DistanciaCamara = 0.06_m, EspesorCamara = 0.05_m;

    friend bool operator==(const Ajustes &, const Ajustes &) = default;
};

// The ones in force. One for the whole program.
extern Ajustes ajustes;

Ajustes LeeAjustes(const FicheroIni &file);
void EscribeAjustes(FicheroIni &file, const Ajustes &settings); // the caller writes the file
