// Openings as values: their block's name is one way to write them. Lengths are exact in drawing units; only the name
// rounds them to thousandths.
#pragma once

#include "elementos_activos.h"
#include "longitud.h"

#include <QString>
#include <span>
#include <variant>

struct Ajustes;

// The numbers are those in the names of blocks, where damaged ones have others, and the places of the dialog's buttons.
enum class LadoMuro { Interior = 1, Centro, Exterior }; // flush with the face that was picked, or with the other one
enum class TipoVentana { Alfeizar = 1, Vierteaguas, Ventanal };
enum class TipoArmario { Correderas = 1, Abatibles };

struct Vano { // nothing but the gap; also the holes of older drawings
    double ancho = 0, grueso = 0;
    bool radial = false; // in a curved wall it is cut as a window is, towards the centre
};
struct Puerta {
    int hojas = 1;
    LadoMuro lado = LadoMuro::Interior;
    double fondo = 0, cerco = 0, hoja1 = 0;
    int angulo1 = 90;
    double hoja2 = 0;
    int angulo2 = 0;
};
struct Ventana {
    TipoVentana tipo = TipoVentana::Alfeizar;
    LadoMuro lado = LadoMuro::Interior;
    double largo = 0;
    int hojas = 2;
    double fondo = 0, cerco = 0, grueso = 0;
    double radio = 0;     // of the picked face; 0: in a straight wall
    bool concava = false; // the other face is the outer one
};
struct Armario {
    TipoArmario tipo = TipoArmario::Abatibles;
    bool pares = false;
    double hoja = 0;
    int hojas = 1;
    double fondo = 0, cerco = 0;
};
struct Propia { // the user's own, and every name that can't be read
    QString nombre;
    double ancho = 0, fondo = 0;
    LadoMuro lado = LadoMuro::Interior;
};
using Carpinteria = std::variant<Vano, Puerta, Ventana, Armario, Propia>;

// What the tools must know of each kind of joinery. Gaps without any (Vano) have no row: they are only two jambs.
struct TipoCarpinteria {
    QString prefijo;           // of its blocks' names, which go on with the sizes
    const char *nombre;        // in descriptions
    Clase clase;               // it is switched off, selected and counted with others of that class
    const char *codigo;        // in the schedule: "P" for P01
    const char *rotulos;       // ends the names of the layer and text style of those codes
    const char *capa;          // where it goes when elements are sorted into layers
    Longitud Ajustes::*altura; // when it is measured; none: nobody knows
    bool hojas;                // its leaves and posts hide the floor below them
    bool antigua;              // in older files too, where its parts have fixed colours
};
std::span<const TipoCarpinteria> TiposCarpinteria();  // the user's own is the last one
const TipoCarpinteria *TipoDe(const QString &bloque); // none: its name says nothing of joinery
bool EsCarpinteria(Clase clase);
std::vector<QString> PrefijosCarpinteria();

Carpinteria LeeCarpinteria(const QString &nombre); // never throws
QString NombreBloque(const Carpinteria &);
// The block's name with all its sizes multiplied, for another drawing unit. Names without sizes stay.
QString NombreEscalado(const QString &nombre, double factor);
// An opening of the drawing, as large as it is there: ESCALA may have changed its insert.
Carpinteria CarpinteriaDe(const engine::Document &documento, const engine::Insert &abertura);
double Largo(const Carpinteria &);    // of the gap
bool TieneMano(const Carpinteria &);  // hinged on one side
bool EsVentanal(const Carpinteria &); // reaches the floor, as other windows don't

// The block's name with its sizes in metres: equal openings have the same key in every drawing.
QString ClaveCarpinteria(const engine::Document &documento, const engine::Insert &abertura);
QString ClaveVano(double metros); // of a gap that has no block
// The key, and what older files may have in its place: names with the sizes in the unit of their drawing.
std::vector<QString> ClavesAntiguas(const QString &clave);
QString DescripcionCarpinteria(const QString &clave); // in words
// One key for all openings with the same description: that of the simplest one.
QString ClaveDescrita(const QString &clave);
QString TamanosCarpinteria(const QString &clave); // the words without the kind; any other name as it is
// Doors that differ only in frame, side or angle have the same one: measurement counts them together.
QString NombrePuertaNormalizado(const QString &clave);
