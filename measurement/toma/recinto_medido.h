// A room of the drawing, and what it becomes in the measurement.
#pragma once

#include "base.h"
#include "document/document.h"

#include <QStringList>

namespace medicion {

struct RecintoMedido { // drawing units
    engine::Polyline contorno{};
    double area = 0, perimetro = 0; // two decimals
    QStringList carpinterias{};     // names of the openings in its walls
    QStringList objetos{};          // names of the blocks inside
};
RecintoMedido LeeRecinto(const engine::Document &documento, engine::Polyline contorno);

struct OpcionesRecinto {
    bool nuevo = true;
    QString nombre = "Rec.1";
    bool perimetro = true, agrupa = true, suelo = true, techo = true;
    bool carpinterias = true, cuenta = false, objetos = true; // openings are counted, not deducted
    QString calidadV = "IV-TIPO", calidadS = "IS-TIPO", calidadT = "IT-TIPO";
};
// Into that floor as a new room (0: the first floor), or into the room that is there. Gives the room. Inside Haz.
qint64 AnadeRecinto(Base &base, const RecintoMedido &medido, const OpcionesRecinto &opciones, qint64 planta,
                    qint64 recinto);

} // namespace medicion
