// The program's settings: read once at start from VARKO.IND, written once at exit, changed by the dialogs in between.
// Lengths are in drawing units here and in metres in the file.
#pragma once

#include "document/units.h"

#include <QString>

class FicheroIni;

inline constexpr auto FactoresUnidad = engine::metresPerUnit;
inline constexpr int Milimetros = 2, PiesYPulgadas = 5;

// Whether the lengths that the user reads and types are millimetres of paper: he works on a sheet, in none of its windows.
bool EnPapel();
void PonEnPapel(bool hoja);
// Settings, and whatever describes a building, have the model's lengths there too.
class SegunModelo {
public:
    SegunModelo();
    ~SegunModelo();
    SegunModelo(const SegunModelo &) = delete;
    SegunModelo &operator=(const SegunModelo &) = delete;
};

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
    int EstiloPunto = 3;
    double FactorEscala = 1;
    QString AlturaTexto = "0.200"; // of new texts, as it is shown
    bool ModoPanelZoom = false, ModoOrto = true;
    bool VistaPreviaSeleccion = true, VistaAproximacionFunciones = true;
    double ModoGrados = 1;
    bool RedibujadoRapido = true;

    // Walls
    bool ModoParticiones = true, ParticionesAEjes = false, CambioAutomaticoCara = true;
    std::array<QString, 6> NombresParticion{"Grueso 7", "Grueso 9", "Grueso 15", "Grueso 25", "Grueso 40", "Grueso 50"};
    std::array<double, 6> GruesosParticion{0.07, 0.09, 0.15, 0.25, 0.4, 0.5};
    double GruesoParticion = 0.25; // of the walls to be drawn; each run starts with the fourth

    // Files
    int IntervaloCopiaSeguridad = 15, DiasBorradoCopiaSeguridad = 30;
    QString PlantillaDibujo = "Varko.vdml";
    QString DirectorioBloques;
    QString ManualEnLinea; // its address; opened in place of the manual when the interface is translated
    QString Paleta, DatosImpresion; // palette and print table; by default those of the user's folder
    int TamanoJPG = 800, CalidadJPG = 75;

    QString FuenteTextoStandard = "Arial";
    double AlturaTextoStandard = 0.15;

    // Colours: palette indexes, but for the background
    int ColorFondo = 0; // 0xBBGGRR
    int ColorTransparencia = 251, ColorPinzamiento = 2, ColorMarcadores = 2, ColorSenales = 6, ColorZonaBorrado = 71;
    int ActivarTransparencias = 1; // 0: locked layers are shown in their shade

    // Measurement
    QString AutorMedicion, TipoAutor;
    double AlturaGeneral = 3, AlturaPuertas = 2.1, AlturaVentanas = 1.1, AlturaAntepecho = 1, AlturaArmarios = 2.5,
           AlturaInferiorArmarios = 0.1;

    // Openings
    std::array<double, 5> TamanosHojaPuerta{0.6, 0.625, 0.7, 0.725, 0.8}, TamanosHojaArmario{0.3, 0.4, 0.5, 0.6, 0.7};
    double EspesorCercoPuerta = 0.15, AnchoCercoPuerta = 0.03, EspesorCercoVentana = 0.05;
    double HojaArmario = 0.4, HojaPuerta1 = 0.725, HojaPuerta2 = 0.725;

    // Pillars and cavities
    int PonerEjesPilar = 1, ColorEjesPilar = 256, RellenarPilar = 0, ColorRellenoPilar = 256;
    double ExtensionEjesPilar = 0.15;
    double DistanciaCamara = 0.06, EspesorCamara = 0.05;

    friend bool operator==(const Ajustes &, const Ajustes &) = default;
};

// The ones in force. One for the whole program.
extern Ajustes ajustes;

// The drawing unit is another one from now on: all lengths stay as long as they are.
void CambiaUniOrig(Ajustes &settings, int unidad);

Ajustes LeeAjustes(const FicheroIni &file);
void PonAjustes(FicheroIni &file, const Ajustes &settings); // the caller writes the file
