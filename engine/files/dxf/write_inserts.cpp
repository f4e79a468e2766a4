// Entities that show something kept elsewhere: inserts of blocks, images, and viewports.
#include "files/dxf/writing.h"
#include "files/exchange/codes.h"

namespace engine::files::dxf {

// Each function fills the object that it is handed with groups and takes names and handles of what
// is shown from Writing. An insert appends its attributes as further parts, and an image queues a
// reactor that is written later among the objects. An image or a viewport without a usable size
// returns early and leaves its object as it was. Viewports are numbered by their place in
// writing.viewports, so that list must hold them before they are written.
void write(const Insert &insert, Object &o, Parts &parts, const Entity &, Writing &writing) {
    // A scale of 0 would flatten the block to nothing, so it counts as 1.
    const auto scale = [](double s) { return s == 0 ? 1 : s; };
    o.type = "INSERT";
    o.add(100, "AcDbBlockReference");
    if (!insert.attributes.empty()) o.add(66, 1);
    o.add(2, writing.of(insert.block));
    o.add(10, insert.position);
    o.add(41, scale(insert.xScale));
    o.add(42, scale(insert.yScale));
    // The third scale follows the others only if they agree in size: 2 and -2 give 2, but 2 and 3
    // give 1.
    const double x = std::abs(scale(insert.xScale));
    o.add(43, x == std::abs(scale(insert.yScale)) ? x : 1.);
    o.addAngle(50, insert.rotation);
    for (const Attribute &attribute : insert.attributes)
        write(attribute, parts.emplace_back(), writing);
}

void write(const ImageReference &reference, Object &o, Parts &, const Entity &entity, Writing &writing) {
    const Image *image = writing.document.images().find(reference.image);
    // The negated comparison also turns away a width that is not a number. A negative width
    // passes: -200 over 100 pixels makes the step along the row -2, while the step upwards stays
    // 2, which mirrors the image.
    if (!image || image->width <= 0 || image->height <= 0 || !(std::abs(reference.width) > 0)) return;
    const double pixel = reference.width / image->width;
    const Handle reactor = writing.fresh();
    writing.reactors.push_back({image->id, reactor, entity.id.value});
    o.type = "IMAGE";
    o.add(100, "AcDbRasterImage");
    o.add(90, 0);
    o.add(10, reference.position);
    o.add(11, polar({}, reference.rotation, pixel));
    o.add(12, polar({}, reference.rotation + pi / 2, std::abs(pixel)));
    o.addFlat(13, {double(image->width), double(image->height)});
    o.addHandle(340, writing.of(image->id).handle);
    o.add({{70, 7}, {280, !reference.clip.empty()}, {281, 50}, {282, 50}, {283, 0}});
    o.addHandle(360, reactor);
    // Pixels count from the middle of the first one.
    std::vector<Point> clip = reference.clip;
    // Two opposite corners stand for the whole image, and more points for a polygon that ends
    // where it began. An image of 100 by 50 gets the corners -0.5,-0.5 and 99.5,49.5.
    if (clip.empty())
        clip = {{0, 0}, {double(image->width), double(image->height)}};
    else
        clip.push_back(clip.front());
    o.add(71, clip.size() == 2 ? 1 : 2);
    o.add(91, int(clip.size()));
    for (const Point &p : clip)
        o.addFlat(14, p - Point{0.5, 0.5});
}

void write(const Viewport &viewport, Object &o, Parts &, const Entity &entity, Writing &writing) {
    if (!(viewport.height > 0) || !(viewport.width > 0) || !(viewport.scale > 0)) return;
    const bool clipped = viewport.outline && writing.document.find(viewport.outline);
    Viewport shown = viewport;
    // An outline that the document does not have is dropped from the copy, so that no handle
    // points to nothing.
    if (!clipped) shown.outline = {};
    o = valuesOf(shown);
    const auto number = std::ranges::find(writing.viewports, entity.id) - writing.viewports.begin();
    o.add(69, int(number) + 1); // the sheet itself is the first
    for (const LayerId layer : *viewport.frozen)
        o.addHandle(331, writing.of(layer).handle);
    if (clipped) o.addHandle(340, viewport.outline.value);
}

} // namespace engine::files::dxf
