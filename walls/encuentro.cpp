#include "encuentro.h"

#include "contorno.h"
#include "geometria_plana.h"

using namespace engine;

Point Recoge(Muros &muros, Trazo &trazo) {
    Cara &linea = trazo.linea;
    const Point esquina = *trazo.recoge;
    const Contorno contorno(muros, muros.size());
    const std::vector<Esquina> aqui = contorno.acabanEn(esquina);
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
