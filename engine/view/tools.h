// The editing and drawing tools as a dialogue in a view, with a live preview. What is known already is handed in,
// the prompt of what is not; the plain functions are in document/editing.h.
// Each is one undo step, or joins the open group. Cancelled or interrupted, it leaves no entity and no step.
#pragma once

#include "document/editing.h"
#include "view/drawing_view.h"

namespace engine::tools {

using Ids = std::vector<Id>;

inline const std::vector<Kind> curveKinds{Kind::Line,    Kind::Arc,      Kind::Circle,
                                          Kind::Ellipse, Kind::Polyline, Kind::Rectangle};

// A value, or the prompt with which the user is asked for it: move(view, ids, base, tr("To point:"))
template <class T>
struct Given {
    Given(T known) : value(std::move(known)) {}
    template <std::convertible_to<QString> Question>
    Given(const Question &question) : prompt(question) {}
    std::optional<T> value{};
    QString prompt{};
};

// ---- Whole selections. The point given last is the document's last point.
std::optional<Point> move(DrawingView &view, const Ids &ids, Given<Point> from, Given<Point> to); // where to
Ids copy(DrawingView &view, const Ids &ids, Given<Point> from, Given<Point> to);
// Typed in degrees, or picked as a direction from the centre; radians. With `copies` the originals stay as they are,
// and these are the turned ones.
std::optional<double> rotate(DrawingView &view, const Ids &ids, Given<Point> centre, Given<double> angle,
                             Ids *copies = nullptr);
// The factor, typed; or picked, where the farthest corner of the scaled entities means 1.
std::optional<double> scale(DrawingView &view, const Ids &ids, Given<Point> base, Given<double> factor);
Ids mirror(DrawingView &view, const Ids &ids, Given<Point> p, Given<Point> q, bool keepOriginals); // the mirrored ones
Ids array(DrawingView &view, const Ids &ids, int rows, int columns, Given<double> rowStep, Given<double> columnStep);
// The window lies as it is seen between its corners, also in a turned view.
bool stretch(DrawingView &view, const Ids &ids, Point corner, Point opposite, Given<Point> from, Given<Point> to);

// ---- Single curves
// The user picks piece after piece until he ends it; each is a step. Without edges everything in sight is one.
// What was changed, new pieces included. `refused` is told when nothing cuts there, or lies ahead.
using Refused = std::function<void()>;
Ids trim(DrawingView &view, const Ids &edges, const QString &prompt, const Refused &refused = {});
Ids extend(DrawingView &view, const Ids &edges, const QString &prompt, const Refused &refused = {});
// A closed curve loses the piece that was picked.
editing::Broken breakAt(DrawingView &view, const Picked &curve, Given<Point> first, Given<Point> second);
// The two points in the order in which a break takes out the picked piece.
std::pair<Point, Point> aroundPicked(const Shape &curve, Point picked, Point first, Point second);

// ---- New entities, with the document's current properties; no id when cancelled
enum class ArcBy { ThreePoints, CentreStartEnd }; // the second one runs counter-clockwise
Id arc(DrawingView &view, ArcBy by, Given<Point> first, Given<Point> second, Given<Point> third);
Id ellipse(DrawingView &view, Given<Point> centre, Given<Point> axisEnd, Given<double> otherHalfAxis);
Id rectangle(DrawingView &view, Given<Point> corner, Given<Point> opposite); // along the axes of the ortho mode
// Through as many points as the user gives; Enter ends it. The typed words CLOSE and UNDO close it and take a point
// back. What was drawn stays when it is cancelled.
Id curve(DrawingView &view, const QString &firstPrompt, const QString &nextPrompt, bool smooth = true);
// Typed in its place; false when it stays as it was.
bool editText(DrawingView &view, Id text);

// Linear: measured along `angle` or across it, whichever the place of the line asks for. Aligned: `angle` doesn't
// count. A number typed for the line is its distance from the measured points.
Id dimension(DrawingView &view, Dimension::Kind kind, Given<Point> first, Given<Point> second, Given<Point> line,
             double angle = 0);
Id angularDimension(DrawingView &view, Given<Point> vertex, Given<Point> first, Given<Point> second, Given<Point> line);
Id radialDimension(DrawingView &view, Dimension::Kind kind, const Circle &of, Given<Point> line); // Radius, Diameter

} // namespace engine::tools
