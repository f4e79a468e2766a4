// The drawing as it was last painted. Panning moves it and paints what came in; a change paints its own place anew.
#pragma once

#include "render/renderer.h"

#include <QImage>
#include <QRegion>

namespace engine {

class Picture {
public:
    explicit Picture(const Document &document) : renderer(document) {}
    const QImage &show(const Paint &how); // brought up to date
    void invalidate() { whole = true; }
    bool isInvalid() const { return whole; }
    void invalidate(const QRectF &pixels); // device pixels of the last picture
    Renderer &painter() { return renderer; }

private:
    void paint(const QRect &part, const Paint &how);

    Renderer renderer;
    QImage image;
    SpaceId space;
    Transform placed; // drawing → pixels of the image
    bool whole = true;
    QRegion stale;
};

} // namespace engine
