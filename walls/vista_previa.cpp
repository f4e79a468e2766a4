// What a new wall adds to the drawing, and what it takes away.
#include "vista_previa.h"

#include "geometria_plana.h"

using namespace engine;

namespace {

constexpr auto capa = "MURO"; // what goes is painted over in the background's colour

// The parts of a line that none of the others covers.
std::vector<Line> resta(const Line &linea, const std::vector<Line> &otras) {
    const double largo = distance(linea.start, linea.end);
    if (largo == 0) return {};
    const Point rumbo = (linea.end - linea.start) * (1 / largo);
    std::vector<std::pair<double, double>> tapado;
    for (const Line &otra : otras)
        if (std::abs(cross(rumbo, otra.start - linea.start)) < 0.0001 &&
            std::abs(cross(rumbo, otra.end - linea.start)) < 0.0001)
            tapado.push_back(std::minmax({dot(otra.start - linea.start, rumbo), dot(otra.end - linea.start, rumbo)}));
    std::ranges::sort(tapado);
    tapado.emplace_back(largo, largo);
    std::vector<Line> resto;
    double desde = 0;
    for (const auto &[inicio, fin] : tapado) {
        if (std::min(inicio, largo) - desde > 0.0001)
            resto.push_back({linea.start + rumbo * desde, linea.start + rumbo * std::min(inicio, largo)});
        desde = std::max(desde, fin);
    }
    return resto;
}

} // namespace

std::vector<Entity> VistaPrevia::muestra(const Trazo &trazo) {
    if (MismoPunto(trazo.linea.start, trazo.linea.end)) return limpia(), std::vector<Entity>{};
    const PlanMuro plan = PlaneaMuro(vista.document(), trazo);
    std::vector<Line> antes, despues;
    for (std::size_t i = 0; i < plan.despues.size(); ++i) {
        if (i < plan.antes.size() && plan.antes[i] == plan.despues[i]) continue;
        if (i < plan.antes.size()) antes.insert(antes.end(), plan.antes[i].caras.begin(), plan.antes[i].caras.end());
        despues.insert(despues.end(), plan.despues[i].caras.begin(), plan.despues[i].caras.end());
    }
    const auto diferencia = [](const std::vector<Line> &lineas, const std::vector<Line> &otras) {
        std::vector<Entity> partes;
        for (const Line &linea : lineas)
            for (const Line &parte : resta(linea, otras))
                partes.push_back({.shape = parte});
        return partes;
    };
    const Document &documento = vista.document();
    vista.setTransient(capa, diferencia(antes, despues),
                       QColor::fromRgb(documento.layouts()[documento.activeLayout()].background));
    return diferencia(despues, antes);
}

void VistaPrevia::limpia() {
    vista.setTransient(capa, {});
}
