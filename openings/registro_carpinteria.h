// Puts openings, and the joinery schedule, into the program.
#pragma once

struct Registro;

void RegistraCarpinteria(Registro &registro);
