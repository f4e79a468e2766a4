// Help on the running tool, and the about box.
#pragma once

struct Registro;

void RegistraAyuda(Registro &registro);
