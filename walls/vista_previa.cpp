// What a new wall adds to the drawing, and what it takes away.
#include "vista_previa.h"

#include "geometria_plana.h"

using namespace engine;

namespace {

// Compares the walls before and after each planned stroke and keeps only the stretches of face
// that differ. Stretches that vanish are handed to the view as a transient under this name, while
// those that appear are returned to the caller. The document is only read here.
constexpr auto capa = "MURO"; // what goes is painted over in the background's colour

// The parts of a face that none of the others covers.
std::vector<Cara> resta(const Cara &cara, const std::vector<Cara> &otras) {
    const double largo = Largo(cara), vuelta = 2 * pi * cara.radio;
    // The empty span at the far end makes the loop below emit the tail after the last cover.
    std::vector<std::pair<double, double>> tapado{{largo, largo}};
    for (const Cara &otra : otras) {
        if (!EnLinea(cara, otra)) continue;
        if (!cara.radio) {
            const Point rumbo = RumboEn(cara, cara.start);
            tapado.push_back(std::minmax({dot(otra.start - cara.start, rumbo), dot(otra.end - cara.start, rumbo)}));
        } else {
            const double desde = Largo({cara.start, otra.start, cara.centro, cara.radio}), hasta = desde + Largo(otra);
            // The copy one turn back catches an arc that runs over the start of this one: with a
            // turn of 100, a cover from 90 to 110 also hides -10 to 10.
            tapado.insert(tapado.end(), {{desde, hasta}, {desde - vuelta, hasta - vuelta}});
        }
    }
    std::ranges::sort(tapado);
    const auto en = [&](double donde) {
        return cara.radio ? polar(cara.centro, angle(cara.centro, cara.start) + donde / cara.radio, cara.radio)
                          : cara.start + RumboEn(cara, cara.start) * donde;
    };
    std::vector<Cara> resto;
    double desde = 0;
    for (const auto &[inicio, fin] : tapado) {
        const double hasta = std::min(inicio, largo);
        if (hasta - desde > cerca) resto.emplace_back(en(desde), en(hasta), cara.centro, cara.radio);
        // Covers may nest: after 0 to 8, one from 2 to 5 must not pull this back to 5.
        desde = std::max(desde, fin);
    }
    return resto;
}

void anadeDiferencia(std::vector<Entity> &partes, const std::vector<Cara> &caras, const std::vector<Cara> &otras) {
    for (const Cara &cara : caras)
        for (const Cara &parte : resta(cara, otras))
            partes.push_back({.shape = FormaDe(parte)});
}

} // namespace

std::vector<Entity> VistaPrevia::muestra(std::span<const Trazo> trazos) {
    const Document &documento = vista.document();
    std::vector<Entity> seVan, vienen;
    for (const Trazo &trazo : trazos) {
        if (MismoPunto(trazo.linea.start, trazo.linea.end)) continue;
        // Each stroke is planned against the same document, so none sees the walls of another.
        const PlanMuro plan = PlaneaMuro(documento, trazo);
        std::vector<Cara> antes, despues;
        for (std::size_t i = 0; i < plan.despues.size(); ++i) {
            if (i < plan.antes.size() && plan.antes[i] == plan.despues[i]) continue;
            if (i < plan.antes.size())
                antes.insert(antes.end(), plan.antes[i].caras.begin(), plan.antes[i].caras.end());
            if (!plan.despues[i].borrado)
                despues.insert(despues.end(), plan.despues[i].caras.begin(), plan.despues[i].caras.end());
        }
        // A face from 0 to 10 that becomes 0 to 4 and 6 to 10 loses just 4 to 6 and adds nothing.
        anadeDiferencia(seVan, antes, despues);
        anadeDiferencia(vienen, despues, antes);
    }
    vista.setTransient(capa, seVan, QColor::fromRgb(documento.layouts()[documento.activeLayout()].background));
    return vienen;
}

void VistaPrevia::limpia() {
    vista.setTransient(capa, {});
}
