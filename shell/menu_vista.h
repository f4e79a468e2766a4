#pragma once

struct Registro;

// Coordinates on the screen, and the main window on another monitor.
void RegistraMenuVista(Registro &registro);
