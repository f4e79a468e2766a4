// Entities that show something kept elsewhere: inserts of blocks, images, and viewports.
#include "files/dxf/reading.h"
#include "files/exchange/codes.h"

namespace engine::files::dxf {

void readInsert(const Object &o, Reading &reading, Shapes &out) {
    const Groups g = o;
    const BlockId block = reading.block(g.text(2));
    // An empty name gives no id, and the insert is dropped. Any other name gives one, since
    // reading.block notes an unknown block as new.
    if (!block) return;
    Insert insert{block, g.point(10), g.real(41, 1), g.real(42, 1), g.angle(50)};
    // An insert in rows and columns becomes many. A damaged file must not fill the memory with them.
    const int columns = std::max(1, g.integer(70, 1)), rows = std::max(1, g.integer(71, 1));
    if (columns == 1 && rows == 1) return out.push_back(insert);
    // The insert itself is not charged, only what it adds: 3 columns in 2 rows cost 5. The product
    // is taken in 64 bits because two large counts overflow an int.
    const std::int64_t copies = std::int64_t(columns) * rows - 1;
    // When the file's budget does not suffice, the insert is reported and drawn once, at its first
    // place.
    if (copies > reading.file.copiesLeft) {
        reading.messages.add(Loaded::Problem::Skipped, reading.text(o.type));
        return out.push_back(insert);
    }
    reading.file.copiesLeft -= int(copies);
    // The steps follow the insert's own rotation: at 90 degrees the columns run up the drawing and
    // the rows to the left.
    const Point right = polar({}, insert.rotation, g.real(44)), up = polar({}, insert.rotation + pi / 2, g.real(45));
    const Point first = insert.position;
    for (int i = 0; i < rows; ++i)
        for (int j = 0; j < columns; ++j) {
            // Counted from the first position, not from the previous copy, so rounding does not
            // add up along a long row.
            insert.position = first + right * j + up * i;
            out.push_back(insert);
        }
}

void readImageReference(const Object &o, Reading &reading, Shapes &out) {
    const Groups g = o;
    const auto image = reading.file.images.find(g.handle(340));
    const Point along = g.point(11), pixels = g.point(13);
    // Group 11 is the side of one pixel, so 800 pixels of 0.5 make a width of 400. Written as a
    // negation, the test also refuses a width that is not a number.
    if (image == reading.file.images.end() || !(length(along) * pixels.x > 0)) return;
    ImageReference reference{image->second, g.point(10), length(along) * pixels.x, angle({}, along)};
    // The upward side lies clockwise of the lower one. A negative width with the direction turned
    // by half a circle leaves the lower edge where it was and mirrors the picture.
    if (cross(along, g.point(12)) < 0) { // mirrored
        reference.width = -reference.width;
        reference.rotation = angle(along, {});
    }
    std::vector<Point> clip = g.points(14);
    // The file counts from the middle of the first pixel, ours from its corner: -0.5 becomes 0.
    for (Point &corner : clip)
        corner = corner + Point{0.5, 0.5};
    // Two points are opposite corners of a rectangle. One that covers the whole picture, to a
    // hundredth of a pixel, cuts nothing off and leaves the clip empty.
    if (clip.size() == 2) {
        const Box box(clip[0], clip[1]);
        clip.clear();
        if (box.width() < pixels.x - 0.01 || box.height() < pixels.y - 0.01)
            for (const Point corner : box.corners())
                clip.push_back(corner);
    }
    // A closed outline repeats its first point; a triangle comes with four points and keeps three.
    if (clip.size() > 3 && clip.front() == clip.back()) clip.pop_back();
    if (g.integer(280, 1)) reference.clip = std::move(clip);
    out.push_back(std::move(reference));
}

// An image without a picture: it hides what lies below.
void readWipeout(const Object &o, Reading &, Shapes &out) {
    const Groups g = o;
    const Point corner = g.point(10), along = g.point(11), up = g.point(12), pixels = g.point(13);
    Polyline line{.closed = true, .fill = Fill{.outline = false, .mask = true}};
    // Rows count from the top while `up` points upwards, hence the subtraction: with one pixel, a
    // y of -0.5 lands on the upper edge and 0.5 on the lower.
    for (const Point p : g.points(14)) // from the middle of the first pixel, downwards
        line.vertices.push_back({corner + along * (p.x + 0.5) + up * (pixels.y - p.y - 0.5)});
    if (line.vertices.size() == 2) {
        // Two points are a diagonal. Its part along the picture's lower edge gives the other
        // corners: from (0,0) to (4,3), with an upright picture, the side is (4,0), and (4,0) and
        // (0,3) are added.
        const Point a = line.vertices[0].at, c = line.vertices[1].at, turn = along * (1 / length(along));
        const Point side = turn * dot(c - a, turn);
        line.vertices = {{a}, {a + side}, {c}, {c - side}};
    }
    // These points are calculated, so the closing one is recognised within a tolerance that grows
    // with the picture.
    if (line.vertices.size() > 3 && distance(line.vertices.front().at, line.vertices.back().at) < 1e-9 * length(along))
        line.vertices.pop_back();
    if (line.vertices.size() > 2) out.push_back(std::move(line));
}

void readViewport(const Object &o, Reading &reading, Shapes &out) {
    const Groups g = o;
    Viewport viewport{g.point(10), g.real(40), g.real(41), {}};
    Point centre = g.point(12), target = g.point(17);
    double height = g.real(45), twist = g.angle(51);
    std::vector<LayerId> frozen;
    // Frozen layers are given by handle. One that the tables do not know has an empty name, hence
    // no id, and is passed over.
    for (const Group &layer : g)
        if (layer.code == 331 || layer.code == 341)
            if (const LayerId known = reading.layer(reading.file.name(layer.handle()))) frozen.push_back(known);
    if (height == 0) { // up to R14 the view stands among the extended data
        const Groups old = o.part("ACAD", 1001);
        const std::vector<double> reals = old.reals(1040);
        if (target == Point()) target = old.point(1010);
        for (const Group &layer : old)
            if (layer.code == 1003) frozen.push_back(reading.layer(layer.text));
        // Twist, height and the two coordinates of the centre are told apart only by their order,
        // so they are taken only when all four are there.
        if (reals.size() > 3) {
            twist = reals[0]; // extended data are not converted: radians
            height = reals[1];
            centre = {reals[2], reals[3]};
        }
    }
    // The scale divides by the height of the view, so this must follow the second attempt to find
    // one.
    if (!(height > 0) || !(viewport.height > 0)) return;
    // Paper units for one unit of the model: a window 100 high that shows 5000 has 0.02.
    viewport.scale = viewport.height / height;
    viewport.rotation = normalAngle(twist);
    // The centre is given in the turned view. It is turned by minus the twist before the target, a
    // point of the model, is added.
    viewport.viewCentre = target + Transform::rotate({}, -twist)(centre);
    viewport.outline = Id{g.handle(340)};
    if (!frozen.empty()) viewport.frozen = std::move(frozen);
    out.push_back(std::move(viewport));
}

} // namespace engine::files::dxf
