// The layouts of a drawing in the tabs below it: choosing, their order, and the menu of each.
#pragma once

struct Registro;

void RegistraPresentaciones(Registro &registro);
