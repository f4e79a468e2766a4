// The menu "Mediciones y Presupuesto": projects and price bases as files of their own.
#pragma once

#include "base.h"

#include <functional>

class QWidget;
struct Registro;

void RegistraFicherosProyecto(Registro &registro);

QString FiltroDeBases(); // for the dialogs that choose files
QString UltimaCarpeta(); // where they begin: beside the drawing, until the user chooses another place
void RecuerdaCarpeta(const QString &fichero);
QString PideFichero(QWidget *padre, const char *titulo, const QString &filtro, const QString &final); // to write
// Runs what may fail on files. The user hears what it was for, and why not.
bool Intenta(const char *fallo, const std::function<void()> &accion);
// Before another one takes its place. False: the user wants to stay with it.
bool GuardaAntes(medicion::Base &base, medicion::Lado lado);
