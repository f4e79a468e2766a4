// A room of the drawing, and what it becomes in the measurement.
#pragma once

#include "anteriores.h"
#include "calidades.h"
#include "referencias.h"
#include "tramas/contorno_elegido.h"

namespace medicion {

struct Pieza { // a block or an opening; equal ones count together
    QString nombre, referencia{};
    double ancho = 0; // metres, of the user's own joinery: its name doesn't say
    QString lado{};   // how long the side of the room is in which it stands
    int caras = 1;    // from which it comes off: both when the room is on either side of its wall
    QString capa{};
    CalidadDeBloque comun{}; // without a reference: what others like it have
    friend bool operator<(const Pieza &a, const Pieza &b) {
        const int orden = a.nombre.compare(b.nombre, Qt::CaseInsensitive);
        return orden ? orden < 0
                     : std::tie(a.nombre, a.referencia, a.comun.Calidad) <
                           std::tie(b.nombre, b.referencia, b.comun.Calidad);
    }
};
struct RecintoMedido {                      // in metres, whatever the drawing's unit
    QString nombre{};                       // that is written in it
    bool unico = false;                     // and nowhere else in the drawing
    std::vector<engine::Polyline> bordes{}; // around it, and around what stands free in it
    double area = 0, perimetro = 0;         // two decimals
    std::vector<Pieza> carpinterias{};      // in its walls
    std::vector<Pieza> objetos{};           // inside
    std::vector<engine::Id> aberturas{};    // those openings in the drawing
    std::vector<engine::Id> muebles{};      // and those objects
};
// Without the marks of earlier measurements, and what lies on its like.
std::vector<engine::Id> SinMarcas(const engine::Document &documento, std::span<const engine::Id> ids);
// An insert, or a jamb where there is none.
Pieza LeeAbertura(const engine::Document &documento, const engine::Entity &abertura, const Referencias &referencias);
// What the drawing calls the room within these bounds, as short as the measurement wants it.
QString NombreEscrito(const engine::Document &documento, const engine::Polyline &contorno);
std::vector<engine::Point> DondeSeEscribe(const engine::Document &documento, const QString &nombre);
RecintoMedido LeeRecinto(const engine::Document &documento, const Contorno &contorno); // without references
void PonReferencias(RecintoMedido &medido, const engine::Document &documento, const Referencias &referencias);

struct OpcionesRecinto {
    bool nuevo = true;
    QString nombre = "Rec.1";
    bool perimetro = true, agrupa = true, suelo = true, techo = true;
    bool carpinterias = true, cuenta = false, objetos = true; // openings are counted, not deducted
    QString calidadV = "IV-TIPO", calidadS = "IS-TIPO", calidadT = "IT-TIPO";
};
struct Tomado {                        // what came into the measurement
    qint64 recinto = 0, paramento = 0; // the first one
    QString ajena{};                   // a reference of another width than an opening that carries it
    QStringList olvidadas{};           // openings without a reference, which others of their kind have
};
// Into that floor as a new room (0: the first floor), or into the room that is there, in the place of what it had.
// Inside Haz.
Tomado AnadeRecinto(Base &base, const RecintoMedido &medido, const OpcionesRecinto &opciones, qint64 planta,
                    qint64 recinto, const Anteriores &antes);

// One object for those that are equal, with as many units, at the place that `donde` names. Inside Haz. Gives the last
// reference that has another width than what carries it.
QString AnadePiezas(Base &base, const std::vector<Pieza> &piezas, const Objeto &donde, int signo = 1);

} // namespace medicion
