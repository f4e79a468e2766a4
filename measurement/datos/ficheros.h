// Whole database files: made from our own layout, copied, put in the place of the working ones.
// A file is never written where it stands: a new one is finished beside it and then takes its name.
#pragma once

#include "conexion.h"

namespace medicion {

void CreaBase(const QString &fichero); // empty: the letters of the indexes and one record of project data

// Copies the rows of our tables into a new file of our layout. So the source is checked by being read, and what else
// stands in it (triggers, views, missing or further columns) does no harm. Throws when it isn't one of ours; the target
// is then as it was.
void CopiaBase(const QString &origen, const QString &destino);
void CopiaBase(sqlite3 *origen, const QString &destino); // one of ours that is open

// Takes the rows that can still be read, perhaps none.
void RescataBase(const QString &origen, const QString &destino);

// Where a link leads. Throws when the file there is protected.
QString FicheroReal(const QString &fichero);

// A finished file takes the name of another one.
void Reemplaza(const QString &destino, const QString &nuevo);

Conexion BaseEnMemoria();                  // empty
bool TieneEsquema(const QString &fichero); // exactly ours; false also when it can't be read
bool EstaSana(const QString &fichero);     // ours, and no page of it is damaged

// The working file steps aside for a finished one, until Confirma or Vuelve. Closed meanwhile.
namespace relevo {
void Pon(const QString &trabajo, const QString &nuevo);
void Confirma(const QString &trabajo, const QString &apartado = {}); // the old one goes, or is kept under that name
void Vuelve(const QString &trabajo);
void Recupera(const QString &trabajo); // at the start: ends what a crash interrupted
} // namespace relevo

} // namespace medicion
