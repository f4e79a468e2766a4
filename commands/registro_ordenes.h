// The tools of this folder.
#pragma once

struct Registro;

void registraOrdenes(Registro &registro);
