// Fields of dialogs: lengths with their unit, and wrong values marked where they stand.
#pragma once

#include <QString>

class QDialog;
class QLineEdit;
class QWidget;

// All edits and editable combos with the dynamic property "longitud", or "unidad" for another one than that of lengths:
// it stands in them, and what was typed is written cleanly.
void PreparaLongitudes(QDialog &dialogo, bool conSigno = false);
void MuestraUnidades(QDialog &dialogo);                  // after the user has chosen another one
QString UnidadDibujo();                                  // in which lengths are typed: "m"; none for feet and inches
void PonUnidad(QLineEdit &campo, const QString &unidad); // behind the number that stands or is typed there
// Marks a field whose value can't be, gives it the focus, and says what is accepted. True: the value is good.
bool Acepta(QWidget &campo, bool valido, const QString &aceptado);
