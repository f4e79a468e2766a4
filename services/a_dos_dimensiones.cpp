#include "a_dos_dimensiones.h"

using namespace engine;

namespace {

void flatten(std::vector<Vertex> &vertices) {
    for (Vertex &vertex : vertices)
        vertex.at.z = 0;
}

struct Flatten {
    void operator()(Line &s) const { s.start.z = s.end.z = 0; }
    void operator()(Arc &s) const { s.centre.z = 0; }
    void operator()(Circle &s) const { s.centre.z = 0; }
    void operator()(Ellipse &s) const { s.centre.z = 0; }
    void operator()(Insert &s) const { s.position.z = 0; }
    void operator()(PointMark &s) const { s.position.z = 0; }
    void operator()(Polyline &s) const { flatten(s.vertices); }
    void operator()(Rectangle &s) const { s.corner.z = 0; }
    void operator()(Text &s) const { s.position.z = 0; }
    void operator()(Hatch &s) const {
        for (Loop &loop : s.loops)
            flatten(loop.vertices);
    }
    template <class Other>
    void operator()(Other &) const {}
};

} // namespace

void ConvierteA2D(Document &document) {
    Undo step(document);
    for (const Id id : document.ids(document.space()))
        document.change(id, [](Entity &entity) { std::visit(Flatten{}, entity.shape); });
    step.commit();
}
