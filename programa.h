// The whole program, for its own main() and for the driver that tests it.
#pragma once

#include <QString>

int Varko(const QString &dibujo); // runs until the user leaves; a drawing to begin with, or none
