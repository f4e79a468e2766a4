// The tools of this folder.
#pragma once

struct Registro;

void registraMuros(Registro &registro);
