/*
 * Paints a space of the document through Frame, Canvas and Plotter, from a Scene that is kept
 * between pictures. Each way of painting first updates the scene and only then makes the Frame,
 * because drawing reads what the update prepared. paint() draws through a QPainter in one go,
 * while image() splits the picture into bands drawn in parallel.
 */
#include "render/renderer.h"
#include "render/plotter.h"

#include <QtConcurrent>

namespace engine {

struct Renderer::Inside {
    explicit Inside(const Document &d) : document(d), scene(d) {}
    const Document &document;
    Scene scene;
    SpaceId space(const Paint &how) const {
        return how.space ? how.space : document.layouts()[document.activeLayout()].space;
    }
};

Renderer::Renderer(const Document &document) : inside(std::make_unique<Inside>(document)) {}
// Defined here because Inside is incomplete in the header, and unique_ptr needs the whole type to
// delete it.
Renderer::~Renderer() = default;

void Renderer::paint(QPainter &painter, const Paint &how) {
    inside->scene.update(inside->space(how));
    const Frame frame(inside->document, how, inside->scene);
    Canvas canvas(painter, QRectF(QPointF(), how.size));
    canvas.hairline = how.hairline;
    Plotter(frame, canvas, how.progress).draw(inside->space(how), how.toDevice);
}

void Renderer::paint(QPainter &painter, const Paint &how, std::span<const Entity> entities,
                     std::optional<std::uint32_t> color) {
    const bool throughViewports =
        std::any_of(entities.begin(), entities.end(), [](const Entity &e) { return e.kind() == Kind::Viewport; });
    // Without a viewport among the entities the blocks are enough, and the lists of model and
    // layout are not brought up to date.
    inside->scene.update(throughViewports ? inside->space(how) : SpaceId{});
    const Frame frame(inside->document, how, inside->scene);
    Canvas canvas(painter, QRectF(QPointF(), how.size));
    canvas.hairline = how.hairline;
    Plotter plotter(frame, canvas);
    for (const Entity &entity : entities)
        plotter.draw(entity, how.toDevice, color ? std::optional<QRgb>(0xFF000000 | *color) : std::nullopt);
}

QImage Renderer::image(const Paint &how) {
    QImage image(how.size, QImage::Format_RGB32);
    if (image.isNull()) return image;
    inside->scene.update(inside->space(how));
    const Frame frame(inside->document, how, inside->scene);
    const SpaceId space = inside->space(how);
    // Taken once before the threads start, as bits() may detach the image.
    uchar *bits = image.bits();
    // More bands than cores: some hold more than others.
    const int height = how.size.height(), rows = std::max(16, height / (4 * QThread::idealThreadCount()) + 1);
    // For example, 1080 rows on 8 cores give max(16, 1080 / 32 + 1) = 34 rows to a band: 32 bands,
    // the last one 26 high.
    std::vector<int> bands;
    for (int top = 0; top < height; top += rows)
        bands.push_back(top);
    QtConcurrent::blockingMap(bands, [&](int top) {
        const int count = std::min(rows, height - top);
        std::fill_n(reinterpret_cast<QRgb *>(bits + top * image.bytesPerLine()),
                    std::ptrdiff_t(count) * how.size.width(), frame.background);
        BandCanvas canvas(bits, image.bytesPerLine(), how.size, top, count);
        canvas.hairline = how.hairline;
        Plotter(frame, canvas).draw(space, how.toDevice);
    });
    return image;
}

Transform viewTransform(const View &view, QSize size) {
    const double scale = view.height > 0 ? size.height() / view.height : 1;
    // From right to left: centre to the origin, rotate, scale, then flip y and move to the middle.
    // Unrotated, a view 200 high on 800 pixels has scale 4, and a point 10 above the centre lands
    // at y = 400 - 40 = 360.
    return Transform{1, 0, 0, -1, size.width() / 2., size.height() / 2.} * Transform::scale({}, scale, scale) *
           Transform::rotate({}, view.rotation) * Transform::move(view.centre * -1);
}

} // namespace engine
