// The editing tools as plain functions on a document. Each is one undo step when no group is open,
// gives back what it made, and changes nothing when it can do nothing.
#pragma once

#include "document/document.h"

namespace engine::editing {

using Ids = std::vector<Id>;

void transform(Document &document, std::span<const Id> ids, const Transform &by); // move, rotate, scale
// The edges may be blocks.
bool trim(Document &document, Id curve, std::span<const Id> edges, Point picked);
bool extend(Document &document, Id curve, std::span<const Id> edges, Point picked);
void stretch(Document &document, std::span<const Id> ids, const Box &window, Point by, const Transform &upright = {});
// Gives the arc; none for radius 0.
Id fillet(Document &document, Id first, Point pickedFirst, Id second, Point pickedSecond, double radius);
struct Broken {
    bool done = false;
    Id rest{}; // the second part
};
Broken breakAt(Document &document, Id curve, Point first, Point second);
Id join(Document &document, std::span<const Id> ids); // a new polyline, the members stay; none when they don't connect
Ids explode(Document &document, Id id);               // an entity without parts stays, and the answer is empty
// What explode would leave: of an insert what its block holds, with colour, line type and weight resolved; of a
// dimension lines, arrows and text; of a polyline or a rectangle lines and arcs; of a hatch its outlines; of a filled
// figure its outline; of a multi-line text its lines.
std::vector<Entity> parts(const Document &document, const Entity &entity);

// Letters keep their looks when others of their text are typed anew; another style brings its font.
void followText(MultilineText &text, const MultilineText &old);

} // namespace engine::editing
