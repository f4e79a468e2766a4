// The editing tools as a dialogue in a view, with a live preview. Texts are the prompts of what is asked;
// the plain functions are in document/editing.h. Each is one undo step, or joins the open group. Cancelled or
// interrupted, it leaves no entity and no step.
#pragma once

#include "document/editing.h"
#include "view/drawing_view.h"

namespace engine::tools {

using Ids = std::vector<Id>;

inline const std::vector<Kind> curveKinds{Kind::Line,    Kind::Arc,      Kind::Circle,
                                          Kind::Ellipse, Kind::Polyline, Kind::Rectangle};

// ---- Whole selections. The point given last is the document's last point.
Box boxOf(const DrawingView &view, const Ids &ids); // as they are seen
void move(DrawingView &view, const Ids &ids, Point from, const QString &to);
Ids copy(DrawingView &view, const Ids &ids, Point from, const QString &to);
// Typed in degrees, or picked as a direction from the centre; radians. With `copies` the originals stay as they are,
// and these are the turned ones.
std::optional<double> rotate(DrawingView &view, const Ids &ids, Point centre, const QString &angle,
                             Ids *copies = nullptr);
// The factor, typed; or picked, where the farthest corner of the scaled entities means 1.
std::optional<double> scale(DrawingView &view, const Ids &ids, Point base, const QString &factor);
Ids mirror(DrawingView &view, const Ids &ids, Point p, const QString &q); // copies
// The window lies as it is seen between its corners, also in a turned view.
void stretch(DrawingView &view, const Ids &ids, Point corner, Point opposite, Point from, const QString &to);

// ---- Single curves
// The user picks piece after piece until he ends it; each is a step. Without edges everything in sight is one.
// `refused` is told when nothing cuts there, or lies ahead.
using Refused = std::function<void()>;
void trim(DrawingView &view, const Ids &edges, const QString &prompt, const Refused &refused);
void extend(DrawingView &view, const Ids &edges, const QString &prompt, const Refused &refused);
// A closed curve loses the piece that was picked.
editing::Broken breakAt(DrawingView &view, const Picked &curve, Point first, const QString &second);
// The two points in the order in which a break takes out the picked piece.
std::pair<Point, Point> aroundPicked(const Shape &curve, Point picked, Point first, Point second);

// ---- Texts and dimensions
// Typed in its place; false when it stays as it was.
bool editText(DrawingView &view, Id text);

// With the document's current properties; no id when cancelled.
// Linear: measured along `angle` or across it, whichever the place of the line asks for. Aligned: `angle` doesn't
// count. A number typed for the line is its distance from the measured points.
Id dimension(DrawingView &view, Dimension::Kind kind, Point first, Point second, const QString &line, double angle = 0);
Id angularDimension(DrawingView &view, Point vertex, Point first, Point second, const QString &line);
Id radialDimension(DrawingView &view, Dimension::Kind kind, const Circle &of, const QString &line); // Radius, Diameter

} // namespace engine::tools
