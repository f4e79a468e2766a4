// The scale of dashed lines.
#pragma once

struct Registro;

void registraEscalaTipoLinea(Registro &registro);
