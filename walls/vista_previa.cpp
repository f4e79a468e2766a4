// What a new wall adds to the drawing, and what it takes away.
#include "vista_previa.h"

#include "geometria_plana.h"

using namespace engine;

namespace {

constexpr auto capa = "MURO"; // what goes is painted over in the background's colour

// The parts of a line that none of the others covers.
std::vector<Line> resta(const Line &line, const std::vector<Line> &others) {
    const double size = distance(line.start, line.end);
    if (size == 0) return {};
    const Point along = (line.end - line.start) * (1 / size);
    std::vector<std::pair<double, double>> covered;
    for (const Line &other : others)
        if (std::abs(cross(along, other.start - line.start)) < 0.0001 &&
            std::abs(cross(along, other.end - line.start)) < 0.0001)
            covered.push_back(std::minmax({dot(other.start - line.start, along), dot(other.end - line.start, along)}));
    std::ranges::sort(covered);
    covered.emplace_back(size, size);
    std::vector<Line> rest;
    double from = 0;
    for (const auto &[start, end] : covered) {
        if (std::min(start, size) - from > 0.0001)
            rest.push_back({line.start + along * from, line.start + along * std::min(start, size)});
        from = std::max(from, end);
    }
    return rest;
}

} // namespace

std::vector<Entity> VistaPrevia::muestra(const Trazo &trazo) {
    if (MismoPunto(trazo.linea.start, trazo.linea.end)) return limpia(), std::vector<Entity>{};
    const PlanMuro plan = PlaneaMuro(vista.document(), trazo);
    std::vector<Line> before, after;
    for (std::size_t i = 0; i < plan.despues.size(); ++i) {
        if (i < plan.antes.size() && plan.antes[i] == plan.despues[i]) continue;
        if (i < plan.antes.size()) before.insert(before.end(), plan.antes[i].caras.begin(), plan.antes[i].caras.end());
        after.insert(after.end(), plan.despues[i].caras.begin(), plan.despues[i].caras.end());
    }
    const auto difference = [](const std::vector<Line> &lines, const std::vector<Line> &others) {
        std::vector<Entity> parts;
        for (const Line &line : lines)
            for (const Line &part : resta(line, others))
                parts.push_back({.shape = part});
        return parts;
    };
    const Document &document = vista.document();
    vista.setTransient(capa, difference(before, after),
                       QColor::fromRgb(document.layouts()[document.activeLayout()].background));
    return difference(after, before);
}

void VistaPrevia::limpia() {
    vista.setTransient(capa, {});
}
