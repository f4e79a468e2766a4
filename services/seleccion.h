// What the user picks in a drawing: whole walls, never one face alone, and texts with the zones that belong to them.
#pragma once

#include "textos.h"
#include "view/drawing_view.h"

// Switches the drawing's H/V mode off. The destructor restores it, also after Escape.
class SinOrto {
public:
    explicit SinOrto(engine::Document &document);
    ~SinOrto();
    SinOrto(const SinOrto &) = delete;
    SinOrto &operator=(const SinOrto &) = delete;

private:
    void change(bool ortho) const;
    engine::Document &document;
    const bool before;
};

// Whether the last answer was a click with that key held.
bool ConTecla(const engine::DrawingView &view, Qt::KeyboardModifier key);

// The entity that is selected together with this one: the other wall face, the other jamb, the zone of a text.
std::vector<engine::Id> Acompanantes(const engine::Document &document, engine::Id id);

// "Sel 1": the selection step takes one entity, and no more is to be confirmed.
inline bool SeleccionaUna = false;
// The selection step of the commands: what the user has selected already, else he is asked. Linked entities are in it,
// each directly before its partner. Empty: nothing was selected, and the command ends.
std::vector<engine::Id> SeleccionaEntidades(engine::DrawingView &view,
                                            const QString &prompt = textos::SeleccioneEntidades);
// For commands that leave the entities where they are: what was selected already stays selected.
std::vector<engine::Id> SeleccionaSinSoltar(engine::DrawingView &view);
// Takes a sheet's windows out of what was selected, with the frames that clip them, by which they are picked.
void QuitaVentanas(const engine::Document &document, std::vector<engine::Id> &ids);

// The first point for what is done with a selection, which is marked meanwhile.
std::optional<engine::Point> PideBase(engine::DrawingView &view, std::span<const engine::Id> ids,
                                      const QString &prompt = textos::DelPunto);

// Asks for one entity. EntidadEnlazada() finds the other face when it is one of a wall.
std::optional<engine::Picked> PideEntidad(engine::DrawingView &view, const QString &prompt,
                                          const engine::Filter &filter = {});
// The uppermost entity of a kind at a point that is no jamb and can be edited.
engine::Id PideEntidadNoMocheta(const engine::DrawingView &view, engine::Point at, engine::Kind kind);

struct LineaElegida {
    engine::Line linea;
    engine::Point punto; // where it was picked
    engine::Id id;
};
std::optional<LineaElegida> PideLinea(engine::DrawingView &view, const QString &prompt,
                                      const std::vector<engine::Id> &except = {}); // no jamb

std::optional<std::pair<LineaElegida, LineaElegida>>
PideParLineas(engine::DrawingView &view); // perhaps the same one twice
std::optional<std::pair<engine::Point, engine::Point>> PideDosPuntos(engine::DrawingView &view);
// Two corners of a window.
std::optional<std::pair<engine::Point, engine::Point>> PideEsquinas(engine::DrawingView &view,
                                                                    engine::Band band = engine::Band::Window);
// The angle between the picked sides of two lines: where they meet, and a point on each. No vertex when they are
// parallel.
struct DosLineas {
    std::optional<engine::Point> vertice;
    engine::Point primera, segunda;
};
std::optional<DosLineas> PideDosLineas(engine::DrawingView &view);
// Direction from one point to another, whatever the ortho mode; radians.
std::optional<double> PideAnguloEnPantalla(engine::DrawingView &view);

// ---- On the screen's scale: within as many pixels as the user's pick size
double Apertura(const engine::DrawingView &view); // in drawing units, at the present zoom
// Whether c lies between a and b, seen along the longer side of the segment; not whether it lies on the line.
bool PuntoEnTramoConApertura(const engine::DrawingView &view, engine::Point a, engine::Point b, engine::Point c);
