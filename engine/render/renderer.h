// Paints a layout onto any paint device: window, preview, print, PDF and image share this code.
#pragma once

#include "document/document.h"

#include <QImage>
#include <functional>

class QPainter;

namespace engine {

struct Paint {
    SpaceId space{};      // none: the active layout's
    Transform toDevice{}; // drawing point → device pixel
    QSize size;           // of the device, in its pixels
    double pixelsPerMm = 96 / 25.4;
    std::uint32_t background = 0; // 0xRRGGBB
    const Pens *pens = nullptr;   // printing: widths and colours by drawing colour
    bool blackAndWhite = false;
    // Shade of what lies on locked layers; none: in its own colours.
    std::optional<std::uint32_t> lockedColor = 0x808080;
    int hairline = 1;      // pixels
    bool onPaper = false;  // lines as wide as they say, and nothing that is for the screen alone
    bool outlines = false; // areas and pictures by their edge only: selected entities hide nothing
    std::function<std::optional<std::uint32_t>(Id)> tint{}; // some in another colour: a large selection
    std::function<bool(double)> progress{};                 // 0 to 1; false stops
};

// Keeps flattened geometry between pictures. One for each document and window; also usable for a single picture.
class Renderer {
public:
    explicit Renderer(const Document &document);
    ~Renderer();
    Renderer(const Renderer &) = delete;
    Renderer &operator=(const Renderer &) = delete;

    void paint(QPainter &painter, const Paint &how); // with the painter's pixels as device pixels
    QImage image(const Paint &how);                  // painted in bands on all cores
    // Single entities over the picture: previews, highlight. `color` 0xRRGGBB, or as they are drawn.
    void paint(QPainter &painter, const Paint &how, std::span<const Entity> entities,
               std::optional<std::uint32_t> color = {});

private:
    struct Inside;
    std::unique_ptr<Inside> inside;
};

// The transform that shows a view in a device of that size, y upwards. A rotation turns what is shown
// counter-clockwise.
Transform viewTransform(const View &view, QSize size);
// Model point → paper point.
inline Transform viewportTransform(const Viewport &viewport) {
    return Transform::move(viewport.centre) * Transform::rotate({}, viewport.rotation) *
           Transform::scale({}, viewport.scale, viewport.scale) * Transform::move(viewport.viewCentre * -1);
}

} // namespace engine
