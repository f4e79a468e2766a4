// Numbers and lengths as the user reads them, and in the fields where he types them.
#pragma once

#include "tecleado.h"

class QWidget;

inline constexpr int Decimales = 3; // of shown lengths

QString FormateaNumero(double shown, int decimals = Decimales); // in the display unit
QString FormateaLongitud(double drawn, int decimals = Decimales);
QString TextoPiesPulgadas(double inches);
QString FormatoFijo(double number, int decimals); // never "-0.000"

// Edits and editable combos of dialogs. Dynamic properties say what number a control holds: "longitud" a length, shown
// in feet and inches where the user wants these; "unidad" its own unit, "°" that of an angle; "decimales" how many are
// shown (3 when it is missing), none of a number that has to be whole.
void PonValorControl(QWidget *control, bool convert, double value);        // convert: value is in drawing units
void PonTextoControl(QWidget *control, const QString &text, double value); // the same, written in another way
// As it was put, until it is changed: what is shown is rounded. Nothing: what stands there is wholly no such number.
Leido LeeControl(const QWidget *control);                       // lengths in drawing units, angles in degrees
double ValorControl(const QWidget *control);                    // or the last good one
void ReformateaNumero(QWidget *control, bool absolute = false); // when the user leaves it

double NormalizaAngulo(double degrees); // direction of a line, 0 up to 180, whichever way it runs
