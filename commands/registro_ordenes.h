// The tools of this folder.
#pragma once

struct Registro;

void RegistraOrdenes(Registro &registro);
