#include "parejas.h"

#include <numeric>

using namespace engine;

namespace {

constexpr double menor = 0.01; // closer lines are no wall

// Strictly within a line, in its own length.
bool dentro(const Cara &cara, Point p, double holgura) {
    const double largo = Largo(cara), en = dot(p - cara.start, Unidad(cara.end - cara.start));
    return en > holgura && en < largo - holgura;
}

bool enfrentadas(const Cara &a, const Cara &b, double grueso) {
    if (!a.radio != !b.radio) return false;
    if (a.radio) {
        if (distance(a.centro, b.centro) > cerca || a.radio == b.radio) return false;
        if (std::abs(a.radio - b.radio) >= grueso + menor) return false;
        const auto alcanza = [](const Cara &una, const Cara &otra) { // the ray to its start meets the other
            const double rumbo = angle(una.centro, una.start), desde = angle(otra.centro, otra.start);
            return normalAngle(rumbo - desde) <= Largo(otra) / otra.radio + 1e-9;
        };
        return alcanza(a, b) || alcanza(b, a);
    }
    const Point u = Unidad(a.end - a.start), v = Unidad(b.end - b.start);
    if (std::abs(cross(u, v)) > cerca) return false;
    const double aparte = std::abs(cross(u, b.start - a.start));
    if (aparte <= menor || aparte >= grueso + menor) return false;
    return dentro(a, Pie(a, b.start), cerca) || dentro(b, Pie(b, a.start), cerca) ||
           dentro(b, Pie(b, midpoint(a.start, a.end)), -cerca) || dentro(a, Pie(a, midpoint(b.start, b.end)), -cerca);
}

// Where it begins and ends along a straight line.
std::array<double, 2> sitioEn(const Cara &linea, const Cara &otra) {
    const Point rumbo = Unidad(linea.end - linea.start);
    const double a = dot(otra.start - linea.start, rumbo), b = dot(otra.end - linea.start, rumbo);
    return {std::min(a, b), std::max(a, b)};
}

// Those opposite a line, one after the other from its start. Arcs have one.
std::vector<std::size_t> deEnfrente(std::span<const Cara> lineas, std::size_t larga, std::vector<std::size_t> todas) {
    const Cara &linea = lineas[larga];
    const auto sitio = [&](std::size_t cual) { return sitioEn(linea, lineas[cual]); };
    const auto cabe = [&](std::size_t cual) { // at least half of it
        const auto [desde, hasta] = sitio(cual);
        return std::min(hasta, Largo(linea)) - std::max(desde, 0.0) > (hasta - desde) / 2;
    };
    std::vector<std::size_t> elegidas;
    for (const std::size_t cual : todas)
        if (!linea.radio && cabe(cual) && std::ranges::none_of(elegidas, [&](std::size_t otra) {
                return sitio(cual)[0] < sitio(otra)[1] - cerca && sitio(otra)[0] < sitio(cual)[1] - cerca;
            }))
            elegidas.push_back(cual);
    if (elegidas.empty()) return {todas.front()};
    std::ranges::sort(elegidas, {}, [&](std::size_t cual) { return sitio(cual)[0]; });
    return elegidas;
}

} // namespace

// The long ones choose first, so that it makes no difference which was drawn first.
std::vector<Pareja> EmparejaCaras(std::span<const Cara> lineas, double grueso) {
    std::vector<std::size_t> orden(lineas.size());
    std::iota(orden.begin(), orden.end(), 0);
    std::ranges::stable_sort(orden, std::greater(),
                             [&](std::size_t i) { return std::round(Largo(lineas[i]) / cerca); });
    std::vector<bool> usada(lineas.size());
    std::vector<Pareja> parejas;
    for (const std::size_t larga : orden) {
        std::vector<std::size_t> libres;
        for (const std::size_t otra : orden)
            if (otra != larga && !usada[larga] && !usada[otra] && enfrentadas(lineas[larga], lineas[otra], grueso))
                libres.push_back(otra);
        if (libres.empty()) continue;
        usada[larga] = true;
        Cara resto = lineas[larga];
        const std::vector<std::size_t> cortas = deEnfrente(lineas, larga, libres);
        for (const std::size_t corta : cortas) {
            usada[corta] = true;
            Cara una = lineas[corta], otra = resto;
            if (corta != cortas.back()) { // parted where the one nearer to its start ends
                const double hasta = sitioEn(lineas[larga], una)[1];
                otra.end = resto.start = lineas[larga].start + Unidad(resto.end - resto.start) * hasta;
            }
            std::array<std::size_t, 2> cuales{corta, larga};
            if (cortas.size() == 1 && larga < corta) std::swap(una, otra), std::swap(cuales[0], cuales[1]);
            if (!una.radio && dot(una.end - una.start, otra.end - otra.start) < 0) std::swap(otra.start, otra.end);
            parejas.push_back({{una, otra}, cuales});
        }
    }
    std::ranges::stable_sort(parejas, {}, [](const Pareja &pareja) { return pareja.lineas[0]; });
    return parejas;
}
