#include "encuentro.h"

#include "contorno.h"
#include "geometria_plana.h"

using namespace engine;

namespace {

// Moves the line aside until it leads to the corner. The wall before it becomes longer or shorter by that.
bool alinea(Muros &muros, Cara &linea, Point esquina) {
    const Contorno contorno(muros, muros.size());
    const Point paso = esquina - Pie(linea, esquina);
    const std::vector<Esquina> alli = contorno.acabanEn(linea.start);
    if (alli.empty()) {
        for (const Muro &muro : muros) // from the face of a wall it goes along that
            if (ContieneMuro(muro, linea.start) && std::ranges::none_of(muro.caras, [&](const Cara &cara) {
                    return EstaEn(cara, linea.start) && EstaEn(cara, linea.start + paso);
                }))
                return false;
    } else {
        const Esquina una = alli[0], otra = una.otraCara();
        const Point rumbo = contorno.haciaDentro(una);
        if (alli.size() > 1 || !contorno.libre(una) || contorno.cara(una).radio ||
            std::abs(cross(rumbo, paso)) > cerca ||
            dot(rumbo, paso) > std::min(Largo(contorno.cara(una)), Largo(contorno.cara(otra))) - cerca)
            return false;
        contorno.en(una) = contorno.en(una) + paso;
        contorno.en(otra) = contorno.en(otra) + paso;
    }
    linea.start = linea.start + paso;
    linea.end = esquina;
    return true;
}

} // namespace

Point Recoge(Muros &muros, Trazo &trazo) {
    Cara &linea = trazo.linea;
    const Point esquina = *trazo.recoge;
    if (trazo.suelto && trazo.lado != Lado::Eje && alinea(muros, linea, esquina)) return esquina;
    const Contorno contorno(muros, muros.size());
    const std::vector<Esquina> aqui = contorno.acabanEn(esquina);
    if (aqui.empty()) return linea.end;
    if (aqui.size() != 1 || !contorno.libre(aqui[0]) || contorno.cerrada(aqui[0]))
        return ContieneMuro(MuroSobre(linea, trazo.grueso, trazo.lado), esquina) ? esquina : linea.end;
    const Esquina una = aqui[0], otra = una.otraCara();
    const Cara &cara = contorno.cara(una);
    const Point medio = midpoint(contorno.en(una), contorno.en(otra)),
                desde = trazo.lado == Lado::Eje ? medio : esquina;
    for (const Point p : {contorno.en(una), contorno.en(otra), medio})
        if (MismoPunto(p, linea.start)) return linea.end; // it comes from there
    if (cara.radio) return linea.end;
    const double lejos = 2 * distance(linea.end, desde);
    const auto corte = Corte(linea, Cara(desde, desde + RumboEn(cara, esquina)), desde);
    if (!corte || distance(*corte, desde) > lejos) { // one goes on from the other, with a step between them
        linea.end = Pie(linea, desde);
        return desde;
    }
    const Point paso = *corte - desde;
    if (dot(paso, contorno.haciaDentro(una)) > std::min(Largo(cara), Largo(contorno.cara(otra))) - cerca)
        return linea.end;
    contorno.en(una) = contorno.en(una) + paso;
    contorno.en(otra) = contorno.en(otra) + paso;
    return linea.end = *corte;
}
