// Numbers and lengths as the user types and reads them: decimal comma or point, the display unit, feet and inches.
#pragma once

#include <QString>

class QWidget;

inline constexpr int Decimales = 3; // of shown lengths

double LeeNumero(const QString &text);        // as typed; feet and inches come in the display unit; 0 when it is none
double LeeNumeroDecimal(const QString &text); // without feet and inches
double LeePiesPulgadas(const QString &text);  // 5'3-1/2" in inches
double LeeLongitud(const QString &text);      // in drawing units
QString FormateaNumero(double shown, int decimals = Decimales); // in the display unit
QString FormateaLongitud(double drawn, int decimals = Decimales);
QString FormateaLongitudTecleada(const QString &text); // what was typed, written cleanly and without sign
QString TextoPiesPulgadas(double inches);
QString FormatoFijo(double number, int decimals); // never "-0.000"

// Edits and editable combos of dialogs. Dynamic properties say how a control shows its number: "decimales" (3 when it
// is missing), and "longitud", which makes it a length: it is shown in feet and inches where the user wants these.
void PonValorControl(QWidget *control, bool convert, double value); // convert: value is in drawing units
double ValorControl(const QWidget *control);                        // the number as it stands there
double LongitudControl(const QWidget *control);                     // in drawing units; as it was put, until changed
void ReformateaNumero(QWidget *control, bool absolute = false);     // when the user leaves it

double NormalizaAngulo(double degrees); // direction of a line, 0 up to 180, whichever way it runs
