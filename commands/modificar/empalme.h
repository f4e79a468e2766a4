// Rounding corners.
#pragma once

struct Registro;

void registraEmpalme(Registro &registro);
