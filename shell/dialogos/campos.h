// Fields of dialogs: lengths with their unit, and wrong values marked where they stand.
#pragma once

#include <QString>
#include <functional>

class QDialog;
class QLineEdit;
class QWidget;

// All edits and editable combos with the dynamic property "longitud", or "unidad" for another one than that of lengths:
// it stands in them, and what was typed is written cleanly.
void PreparaLongitudes(QDialog &dialogo, bool conSigno = false);
void MuestraUnidades(QDialog &dialogo);                  // after the user has chosen another one
void PonUnidad(QLineEdit &campo, const QString &unidad); // behind the number that stands or is typed there
// Marks a field whose value can't be, gives it the focus, and says what is accepted. True: the value is good.
bool Acepta(QWidget &campo, bool valido, const QString &aceptado);
QString EnteroEntre(int minimo, int maximo); // what is accepted
void PreparaEnteros(QDialog &dialogo);       // its spin boxes
// Every length, angle and number that is typed in the dialog is one: asked before it is accepted. Only a field with the
// dynamic property "opcional" may be empty.
bool AceptaNumeros(const QDialog &dialogo);
void AceptaSi(QDialog &dialogo, std::function<bool()> vale); // "Aceptar" then asks this too
