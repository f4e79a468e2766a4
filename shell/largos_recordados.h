// Lengths that tools remember from one use to the next. They stay as long when the drawing's unit changes.
#pragma once

#include <initializer_list>

class LargosRecordados { // beside the lengths, which live as long as the program
public:
    LargosRecordados(std::initializer_list<double *> largos);
    static void cambiaUnidad(double factor); // units now for each one before
};
