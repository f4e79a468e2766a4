// Things that hang on the pointer until the user says where they go: polygons, blocks, texts, pillars, openings. The
// caller shows a plan for each place of the pointer, and writes the plan for the point that comes back. So a click does
// what was shown, and nothing is in the drawing before it.
#pragma once

#include "longitud.h"
#include "view/drawing_view.h"

class TForm1;

// How the thing is turned and mirrored, by keys and clicks.
struct Mano {
    double giro = 0; // radians
    bool espejo = false;
    std::optional<double> rumbo{}; // of the last thing along which it was laid
};

struct Dibujo {
    std::vector<engine::Entity> nuevo{}, quita{}; // quita: what the click takes away
};

struct Colgado {
    QString indicacion{};
    std::function<Dibujo(engine::Point)> muestra{}; // at every move, after a key, an undo, and refreshInput()
    double giro = 0;                                // where Home leads back to
    bool teclas = true;                             // Home, F8 and clicks with Shift or Ctrl turn it
    std::function<void()> edita{};        // a click with both ends this and calls it, for a dialog; without: it mirrors
    std::optional<std::uint32_t> snaps{}; // instead of the drawing's
    bool conHV = false;                   // HV turns it, in place of the drawing's axes
};

// Nothing: cancelled, interrupted, or edited.
std::optional<engine::Point> PideLugar(TForm1 &dibujo, const Colgado &colgado, Mano &mano);

// HV: turns what hangs there, beyond where Home leads back to. False: nothing does that it turns.
bool GiraLoColgado(double angulo);

// The thing's place in the drawing when it is put at that point.
engine::Placement EnMano(engine::Point punto, const Mano &mano);
// Lays it along what is there, with its back to a wall and off it, as INSERT left both. Where the direction stays the
// same, so does what the user has turned since.
engine::Placement Arrimado(const engine::DrawingView &vista, engine::Point punto, Mano &mano);
extern Longitud distanciaAlMuro;
extern double incrementoGiro; // radians, on top of the direction of what is there

Mano &EmpiezaColocacion(); // for a new command: turned as the last thing was, not mirrored
