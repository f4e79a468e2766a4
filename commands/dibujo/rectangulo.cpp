// RECTANGULO: by two opposite corners, along the axes of the H/V mode.
#include "ordenes.h"
#include "textos.h"
#include "ventana_dibujo.h"

using namespace engine;

void DibujaRectangulo(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    while (dibujo.sigue()) {
        const auto esquina = vista.askPoint({.prompt = textos::IndiquePrimeraEsquina});
        if (!esquina) continue;
        // Read once per rectangle, so the preview and the result share one angle even if the
        // setting changes meanwhile.
        const double giro = dibujo.documento().settings().orthoAngle;
        const auto rectangulo = [&](Point opuesta) {
            // Both corners are turned back by the angle, boxed along the plain axes, and the box's
            // lowest corner is turned forward again. At angle 0, the corners (4, 1) and (1, 3)
            // give the corner (1, 1), width 3 and height 2.
            const Transform endereza = Transform::rotate({}, -giro);
            const Box caja(endereza(*esquina), endereza(opuesta));
            return Rectangle{endereza.inverse()(caja.min), caja.width(), caja.height(), giro};
        };
        const auto opuesta = vista.askPoint({.prompt = textos::IndiqueSegundaEsquina,
                                             .from = esquina,
                                             .band = Band::None,
                                             .preview = rectangulo,
                                             .straight = false});
        if (!opuesta) continue;
        const Rectangle nuevo = rectangulo(*opuesta);
        const auto [menor, mayor] = std::minmax(nuevo.width, nuevo.height);
        // The limit is relative: a width of 1000 needs a height above 0.000001. Two equal corners
        // give 0 > 0 and are refused as well.
        if (menor > 1e-9 * mayor)
            dibujo.documento().add(nuevo);
        else
            vista.refuse(); // a line is no rectangle
    }
}
