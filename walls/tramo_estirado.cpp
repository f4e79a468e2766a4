#include "tramo_estirado.h"

#include "geometria_plana.h"
#include "geometry/curves.h"

using namespace engine;

double TramoEstirado::giro(Point desde, Point hasta, int lado) const {
    const Point antiguo = RumboEn(antes[lado], desde), nuevo = RumboEn(ahora[lado], hasta);
    return std::atan2(cross(antiguo, nuevo), dot(antiguo, nuevo));
}

Transform TramoEstirado::lleva(Point p, int extremo) const {
    const Cara &suya = antes[firme], &nueva = ahora[firme];
    Point desde = ExtremoDe(suya, extremo), hasta = ExtremoDe(nueva, extremo);
    if (suya.radio) {
        const double avance = std::remainder(angle(suya.centro, p) - angle(suya.centro, desde), 2 * pi);
        const double rumbo = angle(nueva.centro, hasta) + avance * suya.radio / nueva.radio;
        desde = p;
        hasta = polar(nueva.centro, rumbo, nueva.radio + distance(suya.centro, p) - suya.radio);
    }
    return Transform::move(hasta) * Transform::rotate({}, giro(desde, hasta)) * Transform::move(Point{} - desde);
}

void TramoEstirado::pasaPor(Point esquina, int lado) {
    firme = lado;
    const bool final = distance(esquina, antes[lado].end) < distance(esquina, antes[lado].start);
    Point &punta = ExtremoDe(antes[lado], final);
    if (distance(esquina, punta) < distance(ExtremoDe(enteras[lado], final), punta) + cerca) punta = esquina;
}

void TramoEstirado::mueve(const std::function<Point(Point)> &movido) {
    std::array<bool, 2> cambia{};
    for (const int lado : {0, 1}) {
        const Cara &suya = antes[lado];
        Cara &nueva = ahora[lado] = Cara(movido(suya.start), movido(suya.end), suya.centro, suya.radio);
        const Point paso = nueva.start - suya.start;
        nueva.centro = suya.centro + paso;
        if (MismoPunto(paso, nueva.end - suya.end)) continue;
        const auto arco =
            suya.radio ? curves::arcOf(nueva.start, nueva.end, std::tan(Largo(suya) / suya.radio / 4)) : std::nullopt;
        if (arco) nueva = *CaraDe(*arco);
        cambia[lado] = arco || std::abs(cross(RumboEn(suya, suya.start), RumboEn(nueva, nueva.start))) > 1e-7;
    }
    gira = (cambia[0] || cambia[1]) && Largo(ahora[0]) > cerca && Largo(ahora[1]) > cerca;
    if (!gira) return;
    // Of a wall that gets thinner, the face that does not turn leads; where one face is pulled alone, that one.
    const auto vanJuntos = [&](int extremo) {
        return MismoPunto(ExtremoDe(ahora[0], extremo) - ExtremoDe(antes[0], extremo),
                          ExtremoDe(ahora[1], extremo) - ExtremoDe(antes[1], extremo));
    };
    if (cambia[0] != cambia[1]) firme = cambia[vanJuntos(0) && vanJuntos(1) ? 0 : 1];
    const Cara &suya = antes[1 - firme];
    Cara otra = ahora[firme];
    for (const int extremo : {0, 1})
        ExtremoDe(otra, extremo) = lleva(ExtremoDe(suya, extremo), extremo)(ExtremoDe(suya, extremo));
    if (otra.radio) otra.radio += suya.radio - antes[firme].radio;
    ahora[1 - firme] = otra;
}
