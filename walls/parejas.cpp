#include "parejas.h"

#include "geometry/curves.h"

using namespace engine;

namespace {

constexpr double menor = 0.01; // closer lines are no wall

Cara alReves(Cara cara) {
    std::swap(cara.start, cara.end);
    return cara;
}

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
           dentro(b, Pie(b, midpoint(a.start, a.end)), -cerca);
}

} // namespace

std::vector<Pareja> EmparejaCaras(std::span<const Cara> lineas, double grueso) {
    struct Tramo {
        Cara cara;
        std::size_t linea;
        std::optional<std::size_t> pareja{}; // to which it belongs, as its second face
        bool usada = false;
    };
    std::vector<Tramo> tramos;
    for (std::size_t i = 0; i < lineas.size(); ++i)
        tramos.push_back({lineas[i], i});
    std::vector<Pareja> parejas;
    for (std::size_t i = 0; i < lineas.size(); ++i) {
        if (tramos[i].usada) continue;
        for (std::size_t j = 0; j < tramos.size(); ++j) {
            if (j == i || !enfrentadas(tramos[i].cara, tramos[j].cara, grueso)) continue;
            const Cara a = tramos[i].cara;
            Cara b = tramos[j].cara;
            if (tramos[j].usada) {
                // A longer line faces two walls: it is parted where the second one begins.
                if (b.radio || !tramos[j].pareja) continue;
                Cara &primera = parejas[*tramos[j].pareja].caras[0], &cortada = parejas[*tramos[j].pareja].caras[1];
                const Point junto = distance(a.start, primera.start) < distance(a.end, primera.start) ? a.start : a.end;
                const Point corte = Pie(b, junto);
                if (!dentro(b, corte, cerca)) continue;
                const double hasta = dot(corte - b.start, Unidad(b.end - b.start));
                const Point centro = Pie(b, midpoint(primera.start, primera.end));
                const bool antes = dot(centro - b.start, Unidad(b.end - b.start)) < hasta;
                const bool igual = dot(cortada.end - cortada.start, b.end - b.start) > 0;
                Cara queda = antes ? Cara(b.start, corte) : Cara(corte, b.end);
                b = antes ? Cara(corte, b.end) : Cara(b.start, corte);
                tramos[j].cara = queda;
                cortada = igual ? queda : alReves(queda);
                tramos.push_back({b, tramos[j].linea, parejas.size(), true});
            } else {
                tramos[j].usada = true;
                tramos[j].pareja = parejas.size();
            }
            tramos[i].usada = true;
            if (!a.radio && dot(a.end - a.start, b.end - b.start) < 0) b = alReves(b);
            parejas.push_back({{a, b}, {i, tramos[j].linea}});
            break;
        }
    }
    return parejas;
}
