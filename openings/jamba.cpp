#include "jamba.h"

#include "figuras.h"

using namespace engine;

Entity Opaca(Shape figura) {
    Fill tapa = RellenoZonaBorrado();
    tapa.outline = true;
    *fillOf(figura) = tapa;
    return {.shape = std::move(figura)};
}

Entity Jamba::en(double x, int sentido) const {
    const double dentro = x + sentido * ancho, saliente = dentro + sentido * tope;
    if (!tope || hoja >= fondo) return Opaca(Polyline{{{{x, 0}}, {{dentro, 0}}, {{dentro, -fondo}}, {{x, -fondo}}}});
    return {
        .shape = Polyline{
            {{{x, 0}}, {{dentro, 0}}, {{dentro, -hoja}}, {{saliente, -hoja}}, {{saliente, -fondo}}, {{x, -fondo}}}}};
}
