// The drawing that was in front when the program was closed: the next run can go on with it, saved or not.
#pragma once

#include <QString>

class TForm1;

bool GuardaUltimoDibujo(const TForm1 &dibujo);
bool HayUltimoDibujo();
TForm1 *AbreUltimoDibujo(); // that one, or its file where that is newer
QString CopiaMasNueva();    // a backup copy that may hold what was lost at a bad end; empty: there is none
