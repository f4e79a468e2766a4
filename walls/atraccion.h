// While a wall is drawn without object snaps, a click beside a line or an arc counts as one on it, and near an end as
// that end. With the ortho mode on, the direction stays and only the length is taken from what lies there.
#pragma once

#include "view/drawing_view.h"

class Atraccion {
public:
    explicit Atraccion(engine::DrawingView &vista); // as long as this lives
    ~Atraccion();
    Atraccion(const Atraccion &) = delete;
    Atraccion &operator=(const Atraccion &) = delete;

    std::optional<engine::Point> desde; // where the wall starts, once that is known

private:
    engine::Point atrae(engine::Point punto) const;

    engine::DrawingView &vista;
    const std::function<engine::Point(engine::Point)> antes;
};
