// Puts texts, blocks, layers, styles and hatches into the program.
#pragma once

struct Registro;

void RegistraAnotacion(Registro &registro);
