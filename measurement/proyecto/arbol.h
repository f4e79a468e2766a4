// Buildings, floors, rooms, faces and the objects on them: the rules for rows that are typed or taken off the drawing.
// All of it inside EnTransaccion. A row with the key 0 is a new one; what its struct begins with stands for the
// defaults. Deleting is Borra<Planta>(…). Heights and areas that follow, and all that hangs on a row, are the
// database's work.
#pragma once

#include "tablas.h"

namespace medicion {

qint64 GuardaEdificio(Base &base, Edificio edificio);
qint64 GuardaPlanta(Base &base, Planta planta);
qint64 GuardaRecinto(Base &base, Recinto recinto);
qint64 GuardaParamento(Base &base, Paramento paramento); // "Calidad" is enough: IdCalidad follows, new codes are made
qint64 GuardaObjeto(Base &base, Objeto objeto);

extern double AlturaPlantaDefecto; // of new floors: the height that was typed last

// The first floor of this building (0: of the first one). Makes what there is none of, the building too.
qint64 NoHayPlanta(Base &base, qint64 edificio = 0);

QStringList CaptaRecintos(Base &base, Lado lado); // names of the rooms; of the price base: of their types
double Presupuesto(Base &base);                   // of all buildings

} // namespace medicion
