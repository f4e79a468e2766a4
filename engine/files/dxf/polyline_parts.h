// The old polylines: an object with flags, followed by one object for each vertex. Flat ones, ones in space, and
// meshes.
#pragma once

#include "files/dxf/reading.h"

namespace engine::files::dxf {

class PolylineParts {
public:
    PolylineParts(const Object &polyline, const Reading &reading);
    void add(const Object &vertex, const Reading &reading);
    std::optional<Shape> finish();

private:
    enum Flag { Closed = 1, InSpace = 8, Mesh = 16, ClosedAcross = 32, Faces = 64 };
    std::vector<std::vector<Point>> meshLines() const;
    std::vector<std::vector<Point>> faceLines() const;

    int flags = 0, rows = 0, columns = 0;
    double elevation = 0;
    float startWidth = 0, endWidth = 0;
    std::vector<Vertex> vertices;
    std::vector<std::array<int, 4>> faces; // places of vertices from 1 on; below 0: the edge after it is not seen
    Foreign kept;                          // of meshes
};

} // namespace engine::files::dxf
