// Draws entities on one canvas. Several plotters may work on one picture side by side.
#pragma once

#include "document/entity_count.h"
#include "render/canvas.h"
#include "render/hatching.h"
#include "render/renderer.h"
#include "render/scene.h"
#include "render/text_run.h"

#include <atomic>

namespace engine {

// Everything that is the same all over one picture, worked out once.
struct Frame {
    Frame(const Document &document, const Paint &how, Scene &scene);

    struct LayerLook {
        Color color = 7;
        float weight = 0;
        LinetypeCode linetype = linetypeContinuous;
        bool shown = true, locked = false;
        bool showsParts = true; // of its inserts, those on other layers: also when it is off, not when it is frozen
    };
    const Document &document;
    const Paint &how;
    Scene &scene;
    std::vector<LayerLook> layers; // by id
    LayerId zero;                  // the layer whose entities take that of their insert
    double linetypeTextReach;      // drawing units: how far the texts in line types reach from their lines
    std::array<QRgb, 256> colors,
        areas; // of lines and texts; of what lies below them, which stays grey in black and white
    mutable std::atomic<int> roomInBlocks = mostInBlocks;
    QRgb background, locked;
};

class Plotter {
public:
    Plotter(const Frame &f, Canvas &c, std::function<bool(double)> p = {})
        : frame(f), canvas(c), progress(std::move(p)) {}
    void draw(SpaceId space, const Transform &toDevice);
    void draw(const Entity &entity, const Transform &toDevice, std::optional<QRgb> color);

private:
    // How an entity's lines look, all inheritance resolved.
    struct Pen {
        Color color = 7;
        float weight = 0; // mm
        LinetypeCode linetype = linetypeContinuous;
        float linetypeScale = 1;
        Frame::LayerLook layer{};
        QRgb rgb = 0;
    };
    // Where and for whom entities are drawn.
    struct DrawContext {
        Transform toDevice;
        Transform view;   // toDevice outside of all blocks
        double scale = 1; // pixels for a drawing unit
        const std::vector<Frame::LayerLook> *layers = nullptr;
        Pen owner{};                 // of the insert or dimension that they belong to
        std::optional<QRgb> shade{}; // every line in this colour
        int depth = 0;               // blocks within blocks
        bool inDimension = false;    // arrows of a dimension: lines to the eye, though they are filled
        bool top() const { return depth == 0; }

        QPointF pixel(Point p) const {
            const Point q = toDevice(p);
            return {q.x, q.y};
        }
        Box behind(const QRectF &device) const { // what of the drawing is seen there
            const Transform back = toDevice.inverse();
            Box box;
            for (const QPointF p : {device.topLeft(), device.topRight(), device.bottomRight(), device.bottomLeft()})
                box.add(back({p.x(), p.y()}));
            return box;
        }
    };
    DrawContext contextOf(const Transform &toDevice) const;
    DrawContext contextInside(const DrawContext &outer, const Pen &owner) const;
    DrawContext contextInside(const DrawContext &outer, const Transform &inner, const Pen &owner) const;

    void drawList(const Scene::List &list, const DrawContext &context);
    struct Seen;
    Seen seenOf(const Scene::List &list, const DrawContext &context) const;
    enum class Detail : std::uint8_t;
    static Detail detailOf(const Scene::RoundedBox &bounds, const Scene::Look &look, const Seen &seen);
    void drawListed(const Scene::List &list, std::size_t i, Detail detail, const DrawContext &context); // one of them
    bool hasRoom(const DrawContext &context);      // false when the picture holds enough of what blocks hold
    bool hasFixedSize(const Entity &entity) const; // or something in it, however far away it is seen
    bool drawAsDot(const Entity &entity, const DrawContext &context, QPointF at); // false: nothing of it is seen
    void drawAsDot(const Scene::Look &look, const DrawContext &context, QPointF at);
    void drawEntity(const Entity &entity, const EntityPtr *snapshot, const DrawContext &context);
    template <class Drawn> // an entity, or the look of a plain one
    std::optional<Pen> penOf(const Drawn &drawn, const DrawContext &context) const;
    void recolour(Pen &pen, Color color, const DrawContext &context) const;

    bool leavesNothing(const Entity &entity, const Pen &pen) const;
    Ink inkOf(const Pen &pen) const;
    void trace(std::span<const Point> line, const Pen &pen, const DrawContext &context);
    void stroke(std::span<const QPointF> line, const Pen &pen, const DrawContext &context);
    void strokeDashed(std::span<const QPointF> line, const Pen &pen, const DrawContext &context);
    void drawWide(const Polyline &polyline, const Pen &pen, const DrawContext &context);

    void drawCurve(const Entity &entity, const EntityPtr *snapshot, const Pen &pen, const DrawContext &context);
    QRgb colorOf(Color color, const Pen &pen, const DrawContext &context) const;
    QRgb areaOf(Color color, const Pen &pen, const DrawContext &context) const;
    QImage asPrinted(const QImage &picture) const;
    void fillArea(const DeviceRings &rings, const Fill &fill, const Pen &pen, const DrawContext &context);
    void fillWithTiles(const DeviceRings &rings, const Fill &fill, const Pen &pen, const DrawContext &context);
    std::vector<bool> buriedTexts(const Scene::List &list, std::size_t from, const Scene::RoundedBox &view,
                                  const DrawContext &context) const;
    void drawText(const std::vector<fonts::Run> &runs, const Pen &pen, const DrawContext &context);
    void drawText(const Text &text, const Pen &pen, const DrawContext &context);
    void drawMark(const PointMark &mark, const Pen &pen, const DrawContext &context);
    void drawInsert(const Insert &insert, const Pen &pen, const DrawContext &context);
    void drawImage(const ImageReference &reference, const Pen &pen, const DrawContext &context);
    void drawViewport(const Viewport &viewport, const Pen &pen, const DrawContext &context);
    double unitsPerMm(const DrawContext &context) const { return frame.how.pixelsPerMm / context.scale; }

    const Frame &frame;
    Canvas &canvas;
    std::vector<QPointF> points; // kept to save allocations
    std::function<bool(double)> progress;
    double done = 0, share = 1; // shares of the whole: already drawn, and of the list that is being drawn
    bool stopped = false;
    int room = 0;            // taken from the frame's
    std::size_t letters = 0; // drawn so far
};

} // namespace engine
