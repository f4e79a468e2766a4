// The menu "Mediciones y Presupuesto": projects and price bases as files of their own.
#pragma once

struct Registro;

void RegistraFicherosProyecto(Registro &registro);
