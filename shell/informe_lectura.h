// What the user is told of a drawing that was read.
#pragma once

#include "files/files.h"

// Tells what could not be read: in a box when it concerns the whole drawing, else in the history. `original`: the file
// beside which its pictures lie.
void InformaDeLectura(const QString &ruta, const engine::files::Loaded &leido, const QString &original);
// A plan in millimetres that is taken for metres gets walls too thin to be seen: the user learns how large it is when
// it measures less than that, or some kilometres.
void InformaDeTamano(const engine::Document &documento, double minimo);
// Tells of pictures that are neither where the drawing says nor beside the file that it came from.
void InformaDeImagenes(const engine::Document &documento, const QString &ruta);
