// Texts, point marks, inserts, pictures and viewports.
#include "document/point_sign.h"
#include "render/fonts.h"
#include "render/pictures.h"
#include "render/plotter.h"

#include <QFileInfo>

namespace engine {

namespace {
// Draws texts, point marks, inserts, pictures and viewports. Positions go through the context's
// toDevice to pixels and end in strokes, fills or images on the canvas, while blocks and the model
// go back to drawList with a new context. An insert passes its pen on as owner, from which its
// parts and attributes inherit. buriedTexts draws nothing itself: it only marks the texts of a
// list that are hidden under others.
constexpr double legible = 3; // pixels; smaller letters are drawn as a line
} // namespace

// Texts of a list, from that place on, that lie below so many others that nothing is seen of them: drawing thousands on
// one spot would take minutes. In small squares it is counted, from the topmost text down, how much covers them.
std::vector<bool> Plotter::buriedTexts(const Scene::List &list, std::size_t from, const Scene::RoundedBox &view,
                                       const DrawContext &context) const {
    constexpr double enough = 50; // one upon the other
    const QRectF &area = canvas.area();
    // Squares grow with the canvas, so there are at most 257 each way: 1000 by 800 pixels give 126
    // by 101 squares of 8 pixels, and a width of 4096 gives squares of at least 16.
    const double side = std::max({8., area.width() / 256, area.height() / 256}); // of a square
    const int columns = int(area.width() / side) + 1, rows = int(area.height() / side) + 1;
    std::vector<double> covered(std::size_t(columns) * rows);
    // One flag for each entity of the list; those before `from`, and those skipped below, stay
    // false.
    std::vector<bool> buried(list.entities.size());
    // Later entities lie on top, so the walk goes backwards and `covered` holds only what lies
    // above the current text.
    for (std::size_t i = list.entities.size(); i-- > from;) {
        if (!list.bounds[i].meets(view)) continue;
        const Entity &entity = *list.entities[i];
        const auto *lines = entity.as<MultilineText>();
        const Text *text = lines ? &lines->text : entity.as<Text>();
        // Blank texts and those without a pen leave no ink, so they must not count as cover.
        if (!text || QStringView(text->string).trimmed().isEmpty() || !penOf(entity, context)) continue;
        const double units = unitsPerMm(context);
        QPolygonF corners;
        for (const Point &corner :
             lines ? fonts::corners(frame.document, *lines, units) : fonts::corners(frame.document, *text, units))
            corners << context.pixel(corner) - area.topLeft();
        const QRectF box = corners.boundingRect(), seen = box & QRectF(QPointF(), area.size());
        // Past this test the box has an area, so the division by it below is sound even for thin
        // texts.
        if (seen.isEmpty()) continue;
        const QPointF along = corners[1] - corners[0], up = corners[3] - corners[0];
        // A turned text fills only part of its bounding box. One of 100 by 10 pixels at 45 degrees
        // has a box of about 78 by 78, of which it inks roughly a sixth.
        const double inked = std::abs(along.x() * up.y() - along.y() * up.x()) / (box.width() * box.height());
        const auto eachSquare = [&](auto use) { // use(what covers it, how much of it this text does)
            for (int row = int(seen.top() / side); row < rows && row * side < seen.bottom(); ++row)
                for (int column = int(seen.left() / side); column < columns && column * side < seen.right(); ++column) {
                    const QRectF part = seen & QRectF(column * side, row * side, side, side);
                    use(covered[std::size_t(row) * columns + column],
                        inked * part.width() * part.height() / (side * side));
                }
        };
        bool below = true;
        // Every square it touches must be covered 50 times over, measured by its own share: where
        // it inks 0.2 of a square, others must add up to 10. One freer square is enough to keep
        // it.
        eachSquare([&](double others, double own) { below = below && others >= enough * own; });
        buried[i] = below;
        // Only texts that stay visible add to the cover, and only after their own test, so that
        // none counts against itself.
        if (!below) eachSquare([](double &all, double own) { all += own; });
    }
    return buried;
}

void Plotter::drawText(const Text &text, const Pen &pen, const DrawContext &context) {
    const double units = unitsPerMm(context);
    // Height times scale is in pixels. Tiny texts are settled before their runs are laid out: 2
    // units at 1.2 pixels each make 2.4, below the limit.
    if (fonts::height(frame.document, text, units) * context.scale >= legible)
        return this->drawText(fonts::runs(frame.document, text, units), pen, context);
    const fonts::Corners box = fonts::corners(frame.document, text, units);
    // The line runs halfway up the text, from the middle of its left side to the middle of its
    // right.
    const QPointF line[] = {context.pixel(midpoint(box[0], box[3])), context.pixel(midpoint(box[1], box[2]))};
    canvas.stroke(line, Ink{pen.rgb});
}

void Plotter::drawText(const std::vector<fonts::Run> &runs, const Pen &whole, const DrawContext &context) {
    for (fonts::Run run : runs) {
        // Each run starts from the whole text's pen, so a colour change does not leak into the
        // next run.
        Pen pen = whole;
        if (run.color) recolour(pen, run.color, context);
        // The run is a copy, so its transform can be extended to the device; path() below then
        // yields pixels.
        run.toDrawing = context.toDevice * run.toDrawing;
        const auto device = [&](double x, double y) {
            const Point p = run.toDrawing({x, y});
            return QPointF(p.x, p.y);
        };
        const double height = length(run.toDrawing.direction({0, 1}));
        // Runs of one text can differ in height, so each is tested again.
        if (height < legible) {
            const QPointF line[] = {device(0, 0.4), device(run.width, 0.4)};
            canvas.stroke(line, Ink{pen.rgb});
            continue;
        }
        // Half a letter height is added below and above, for parts that reach beyond the line.
        // Runs off the canvas are not counted in `letters`.
        const QPolygonF box({device(0, -0.5), device(run.width, -0.5), device(run.width, 1.5), device(0, 1.5)});
        if (!box.boundingRect().intersects(canvas.area())) continue;
        letters += run.letters.size();
        if (run.strokes)
            canvas.stroke(run.path(), inkOf(pen));
        else
            canvas.fill(run.path(height <= fonts::smallLetters), pen.rgb);
    }
}

void Plotter::drawMark(const PointMark &mark, const Pen &pen, const DrawContext &context) {
    const Settings &settings = frame.document.settings();
    const double size = signSize(settings, mark, unitsPerMm(context)) * context.scale;
    const QPointF at = context.pixel(mark.position);
    // The position may lie outside while the sign reaches in: at a size of 10 pixels, marks up to
    // 20 pixels out are still drawn.
    if (!canvas.area().adjusted(-2 * size, -2 * size, 2 * size, 2 * size).contains(at)) return;
    for (const std::vector<Point> &line : pointSign(settings, mark)) { // upright in a turned view too
        points.clear();
        for (const Point &p : line)
            points.push_back(at + QPointF(p.x, -p.y) * size);
        canvas.stroke(points, inkOf(pen));
    }
}

void Plotter::drawInsert(const Insert &insert, const Pen &pen, const DrawContext &context) {
    // Without the block its parts are missing, but the attributes are still drawn.
    if (const Block *block = frame.document.blocks().find(insert.block))
        drawList(frame.scene.list(insert.block), contextInside(context, insertTransform(insert, block->base), pen));
    if (insert.attributes.empty()) return;
    // Attributes are already placed where the insert stands, so this context has no insert
    // transform; applying it would move them twice.
    const DrawContext own = contextInside(context, pen);
    for (const Attribute &attribute : insert.attributes)
        if (!attribute.hidden)
            if (const std::optional<Pen> its =
                    penOf(Entity{.layer = attribute.layer, .color = attribute.color, .shape = attribute.text}, own))
                drawText(attribute.text, *its, own);
}

void Plotter::drawImage(const ImageReference &reference, const Pen &pen, const DrawContext &context) {
    const Image *record = frame.document.images().find(reference.image);
    if (!record) return;
    const std::shared_ptr<const PictureFile> picture =
        engine::picture(record->name, QFileInfo(frame.document.fileName()).path());
    engine::Image known = *record;
    // A record without a size takes that of the file, before the transform and outline are worked
    // out from it.
    if (picture && (known.width <= 0 || known.height <= 0)) {
        known.width = picture->size().width();
        known.height = picture->size().height();
    }
    const Transform toDrawing = imageTransform(reference, known);
    const std::vector<Point> outline = outlineOf(reference, known);
    if (!picture || frame.how.outlines) { // a missing file: its frame, crossed out
        const auto edge = [&](std::size_t a, std::size_t b) {
            const Point line[] = {toDrawing(outline[a]), toDrawing(outline[b])};
            trace(line, pen, context);
        };
        for (std::size_t i = 0; i < outline.size(); ++i)
            edge(i, (i + 1) % outline.size());
        // Only a missing picture with four corners is crossed out; other clip shapes get just
        // their edges.
        if (!picture && outline.size() == 4) edge(0, 2), edge(1, 3);
        return;
    }
    // The kept picture has a size of its own.
    const QImage kept = asPrinted(picture->forScale((context.toDevice * toDrawing).scaling()));
    // The kept picture may be coarser than the recorded size: 4000 recorded pixels kept as 1000
    // give 4, by which the transform enlarges each kept pixel.
    const double x = double(known.width) / kept.width(), y = double(known.height) / kept.height();
    const Transform t = context.toDevice * toDrawing * Transform{x, 0, 0, y};
    QPainterPath clip;
    if (!reference.clip.empty()) {
        QPolygonF polygon;
        // The clip is in pixels of the kept picture, so the outline is divided by the same
        // factors: 2000 becomes 500.
        for (const Point &p : outline)
            polygon += QPointF(p.x / x, p.y / y);
        clip.addPolygon(polygon);
        clip.closeSubpath();
    }
    canvas.image(kept, QTransform(t.a, t.b, t.c, t.d, t.dx, t.dy), clip);
}

// The model through a window of the paper, without the layers that are frozen there.
void Plotter::drawViewport(const Viewport &viewport, const Pen &pen, const DrawContext &context) {
    // The model inside a viewport is drawn with a copy of the layers, so viewports met there stop
    // here and cannot nest.
    if (!context.top() || context.layers != &frame.layers) return;
    const auto corners = viewport.box().corners();
    std::vector<Point> outline(corners.begin(), corners.end());
    outline.push_back(corners[0]);
    // A shape of its own replaces the rectangle and is not traced here; if it can't be found, the
    // rectangle is used. The tolerance is a quarter pixel: 0.05 units at a scale of 5.
    if (const EntityPtr shape = viewport.outline ? frame.document.find(viewport.outline) : nullptr)
        outline = curves::sample(shape->shape, 0.25 / context.scale);
    else if (pen.layer.shown)
        trace(outline, pen, context);
    // This comes after the trace, so a viewport without a usable scale still shows its frame.
    if (viewport.scale <= 0 || outline.size() < 3) return;

    QPolygonF window;
    for (const Point &corner : outline)
        window += context.pixel(corner);
    QPainterPath clip;
    clip.addPolygon(window);
    clip.closeSubpath();
    if (!clip.boundingRect().intersects(canvas.area())) return;
    canvas.clip(clip);
    std::vector<Frame::LayerLook> layers = frame.layers;
    // Freezing changes the copy only, leaving other viewports and the paper as they are. Ids
    // beyond the table are passed over.
    for (const LayerId layer : *viewport.frozen)
        if (layer.value < layers.size()) layers[layer.value].shown = layers[layer.value].showsParts = false;
    DrawContext model = contextOf(context.toDevice * viewportTransform(viewport));
    // The context only points to the local copy, which must outlive the drawList call below.
    model.layers = &layers;
    drawList(frame.scene.list(frame.document.model()), model);
    canvas.unclip();
}

} // namespace engine
