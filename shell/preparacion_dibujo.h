// What a drawing that was just read or made needs before the user sees it. None of it is a change of his.
#pragma once

struct Registro;

void RegistraPreparacionDibujo(Registro &registro);
