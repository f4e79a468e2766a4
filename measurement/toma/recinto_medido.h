// A room of the drawing, and what it becomes in the measurement.
#pragma once

#include "document/document.h"
#include "tablas.h"

#include <QStringList>
#include <functional>

namespace medicion {

struct RecintoMedido { // drawing units
    engine::Polyline contorno{};
    double area = 0, perimetro = 0; // two decimals
    QStringList carpinterias{};     // names of the openings in its walls
    QStringList objetos{};          // names of the blocks inside
};
// What openings that count together are called: an insert, or a jamb where there is none.
QString NombreAbertura(const engine::Document &documento, const engine::Entity &abertura);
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

// One object for each name, as many units as it stands there, with the place that `donde` names. Inside Haz.
void AnadeBloques(Base &base, const QStringList &nombres, const Objeto &donde, int signo,
                  const std::function<QString(const QString &)> &texto);

} // namespace medicion
