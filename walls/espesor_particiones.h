// The property bar's list of wall thicknesses: six named ones, and what the user types.
#pragma once

struct Registro;

void registraEspesorParticiones(Registro &registro);
