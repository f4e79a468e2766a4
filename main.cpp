// Varko: a CAD program for architects and builders.
#include "programa.h"

int main(int argc, char **argv) {
    return Varko(argc, argv);
}
