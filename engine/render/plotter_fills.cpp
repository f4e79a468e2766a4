// Areas: solid, hatched with lines, covered with pictures or blocks, or hiding what lies below.
#include "render/pictures.h"
#include "render/plotter.h"

#include <QFileInfo>

namespace engine {

namespace {

// Turns filled areas, given as rings in device pixels, into canvas calls. fillArea settles masks
// and solid fills at once, gathers the hatch kinds as families of parallel lines, and hands
// pictures and blocks to fillWithTiles. Families that cover little are stroked line by line, dense
// ones become a single half-transparent or opaque tone. Tiled blocks go back through drawList with
// a deeper context, so fills can nest, and context.depth limits that. Colours are resolved by
// colorOf and areaOf from the pen and the context's owner.
QRectF boxOf(const DeviceRings &rings) {
    Box box;
    for (const std::vector<QPointF> &ring : rings)
        for (const QPointF &p : ring)
            box.add({p.x(), p.y()});
    return box.empty() ? QRectF() : QRectF(box.min.x, box.min.y, box.width(), box.height());
}

// Rings are cut to the area before they enter the path, so far-off corners don't reach it. A ring
// with fewer than three points left encloses nothing and is dropped.
QPainterPath pathOf(const DeviceRings &rings, const QRectF &area) {
    QPainterPath path;
    for (const std::vector<QPointF> &ring : rings)
        if (const std::vector<QPointF> part = clipRing(ring, area); part.size() > 2) {
            path.addPolygon(QPolygonF(QList<QPointF>(part.begin(), part.end())));
            path.closeSubpath();
        }
    return path;
}

} // namespace

QRgb Plotter::colorOf(Color color, const Pen &pen, const DrawContext &context) const {
    // A shade or a locked layer overrides the fill's own colour; the pen already holds the result
    // of both.
    if (color == colorByLayer || context.shade || pen.layer.locked) return pen.rgb;
    // The mask keeps a plain colour within the 256 entries. The owner's colour is an index as it
    // stands, so it must be resolved before it gets here.
    return frame.colors[color == colorByBlock ? context.owner.color : color & 255];
}

QRgb Plotter::areaOf(Color color, const Pen &pen, const DrawContext &context) const {
    if (!frame.how.blackAndWhite || context.inDimension || context.shade || pen.layer.locked)
        return colorOf(color, pen, context);
    // pen.rgb is a line colour, so the layer's case goes back to the pen's colour number, which
    // can be looked up among the areas.
    if (color == colorByLayer) color = pen.color;
    return frame.areas[color == colorByBlock ? context.owner.color : color & 255];
}

QImage Plotter::asPrinted(const QImage &picture) const {
    if (!frame.how.blackAndWhite) return picture;
    // Greyscale has no alpha channel, so transparency is taken from the original and put back
    // afterwards.
    QImage grey = picture.convertToFormat(QImage::Format_Grayscale8);
    if (!picture.hasAlphaChannel()) return grey;
    grey = grey.convertToFormat(QImage::Format_ARGB32_Premultiplied);
    grey.setAlphaChannel(picture.convertToFormat(QImage::Format_Alpha8));
    return grey;
}

void Plotter::fillArea(const DeviceRings &rings, const Fill &filling, const Pen &pen, const DrawContext &context) {
    // A mask ends here even when masks are switched off; it must not fall through to the fill
    // kinds.
    if (filling.mask) {
        if (frame.document.settings().masks) canvas.fill(rings, frame.background);
        return;
    }
    const QRgb first = colorOf(filling.color, pen, context),
               second = colorOf(filling.second == colorByLayer ? filling.color : filling.second, pen, context);
    struct Family {
        HatchLines lines;
        QRgb color;
    };
    std::vector<Family> families;

    const double fixed = fixedSpacing * frame.how.pixelsPerMm;
    const QPointF zero = context.pixel({});
    // Device y runs down, hence -y in the direction. The step (y, x) is at right angles to it: for
    // (1, 0) the lines run along (1, 0) and follow each other at (0, fixed). They keep their
    // distance in pixels at every zoom.
    const auto addFixed = [&](double x, double y, QRgb color) {
        families.push_back({{zero, {x, -y}, QPointF(y, x) * fixed, {}}, color});
    };
    const auto vector = [&](double angle, double length) { // a direction of the drawing, on the device
        const Point v = context.toDevice.direction(polar({}, angle, length));
        return QPointF(v.x, v.y);
    };
    const double half = std::sqrt(0.5);
    switch (filling.kind) {
    case Fill::None:
        return;
    case Fill::Solid:
        return canvas.fill(rings, areaOf(filling.color, pen, context));
    case Fill::Slash:
        addFixed(half, half, first);
        break;
    case Fill::Backslash:
        addFixed(half, -half, first);
        break;
    case Fill::X:
        addFixed(half, half, first), addFixed(half, -half, second);
        break;
    case Fill::Horizontal:
        addFixed(1, 0, first);
        break;
    case Fill::Vertical:
        addFixed(0, 1, first);
        break;
    case Fill::Plus:
        addFixed(1, 0, first), addFixed(0, 1, second);
        break;
    case Fill::Lines:
    case Fill::Crossed:
        // The scale is the distance between lines in drawing units: at 2 pixels for a unit, a
        // scale of 5 puts them 10 pixels apart.
        families.push_back(
            {{zero, vector(filling.angle, 1), vector(filling.angle + pi / 2, filling.scale), {}}, first});
        if (filling.kind == Fill::Crossed)
            families.push_back(
                {{zero, vector(filling.angle + pi / 2, 1), vector(filling.angle, filling.scale), {}}, second});
        break;
    case Fill::Pattern:
        // An unknown pattern leaves the families empty, so nothing is drawn.
        if (const HatchPattern *pattern = frame.document.patterns().find(filling.name))
            for (const HatchPattern::Row &row : pattern->rows) {
                // The direction's length carries the scale, because the dashes are handed over
                // unscaled. A row's step is measured along and across its own line: (1, 2) at
                // scale 10 moves 10 units along and 20 across.
                const double angle = row.angle + filling.angle, scale = filling.scale;
                const Point origin = Transform::rotate({}, filling.angle)(row.origin) * scale;
                families.push_back(
                    {{context.pixel(origin), vector(angle, scale),
                      vector(angle, row.step.x * scale) + vector(angle + pi / 2, row.step.y * scale), row.dashes},
                     first});
            }
        break;
    case Fill::Picture:
    case Fill::BlockTile:
        return fillWithTiles(rings, filling, pen, context);
    }

    // Lines that would run together are one even tone.
    double cover = 0;
    // Covers add up, so two crossed families of 0.35 make 0.7 and become a tone, though either
    // alone would be drawn as lines.
    for (const Family &family : families)
        cover += family.lines.cover();
    Ink ink = inkOf(pen);
    if (cover > 0.6) {
        // On paper, lines are thinner than the preview's pixels.
        if (frame.how.onPaper && ink.width > 0) cover *= std::min(1., ink.width);
        // The tone takes the first colour only. Its alpha is the cover: 0.8 gives 204, and on
        // paper with ink half a pixel wide 0.4 gives 102.
        return canvas.fill(rings, cover >= 1 ? first | 0xFF000000 : (first & 0xFFFFFF) | QRgb(cover * 255) << 24);
    }
    ink.flat = true;
    const QRectF area = canvas.area().adjusted(-2, -2, 2, 2);
    for (const Family &family : families) {
        ink.color = family.color;
        hatch(rings, family.lines, area, [&](QPointF a, QPointF b) {
            const QPointF ends[] = {a, b};
            canvas.stroke(ends, ink);
        });
    }
}

// A picture or a block side by side, `scale` drawing units wide or as many times its own size, from the drawing's
// origin.
void Plotter::fillWithTiles(const DeviceRings &rings, const Fill &filling, const Pen &pen, const DrawContext &context) {
    const QRectF seen = boxOf(rings).intersected(canvas.area());
    const QPainterPath outline = pathOf(rings, canvas.area().adjusted(-2, -2, 2, 2));
    if (seen.isEmpty() || outline.isEmpty()) return;
    std::shared_ptr<const PictureFile> picture;
    const Block *block = nullptr;
    Box box;
    if (filling.kind == Fill::Picture) {
        picture = engine::picture(filling.name, QFileInfo(frame.document.fileName()).path());
        // A picture's tile is one unit wide, so that the scale becomes its width: 400 by 300
        // pixels give 1 by 0.75. A block keeps its own box, and the scale multiplies it.
        if (picture) box = Box({0, 0}, {1, double(picture->size().height()) / picture->size().width()});
    } else if ((block = frame.document.blocks().find(filling.name))) {
        box = frame.scene.list(block->id).box();
    }
    // The divisions below need both sides above zero. The depth limit ends a block that is tiled
    // with itself.
    if (box.width() <= 0 || box.height() <= 0 || context.depth > 8) return;

    const Transform turned = Transform::rotate({}, filling.angle) * Transform::scale({}, filling.scale, filling.scale);
    const DrawContext tiles = contextInside(context, turned, pen);
    const Box wanted = tiles.behind(seen);
    // Whole tiles, numbered from the origin: with a width of 1, a view from 2.3 to 5.1 takes
    // columns 2 to 5.
    const double left = std::floor(wanted.min.x / box.width()), right = std::ceil(wanted.max.x / box.width());
    const double bottom = std::floor(wanted.min.y / box.height()), top = std::ceil(wanted.max.y / box.height());
    // An area of 100 by 90 pixels takes up to 1000 tiles. The added 9 lets a single tile through
    // however small the area is, and the negated test also sends NaN to the tone.
    if (!((right - left) * (top - bottom) * 9 < seen.width() * seen.height() + 9)) { // tiles of a few pixels: a tone
        canvas.fill(rings, (pen.rgb & 0xFFFFFF) | 0x80000000);
        return;
    }
    // The tile is one unit wide, so tiles.scale is its width in pixels; it is fetched once for all
    // tiles.
    const QImage tileOf = picture ? asPrinted(picture->forScale(tiles.scale / picture->size().width())) : QImage();
    canvas.clip(outline);
    for (int row = 0; bottom + row < top; ++row)
        for (int column = 0; left + column < right; ++column) {
            const Point corner{(left + column) * box.width(), (bottom + row) * box.height()};
            const DrawContext one = contextInside(tiles, Transform::move(corner - box.min), pen);
            if (block) {
                drawList(frame.scene.list(block->id), one);
            } else {
                // Image rows run down while drawing y runs up, so the first row lands at the top
                // of the tile and the last at its foot.
                const Transform t =
                    one.toDevice *
                    Transform{1. / tileOf.width(), 0, 0, -box.height() / tileOf.height(), 0, box.height()};
                canvas.image(tileOf, QTransform(t.a, t.b, t.c, t.d, t.dx, t.dy), {});
            }
        }
    canvas.unclip();
}

} // namespace engine
