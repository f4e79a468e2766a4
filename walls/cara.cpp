// Lines and arcs behind one set of questions.
#include "cara.h"

#include "caras_muro.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "longitud.h"

using namespace engine;

namespace {

Shape entera(const Cara &cara) {
    return cara.radio ? Shape(Circle{cara.centro, cara.radio})
                      : Shape(Line{cara.start, cara.start + Unidad(cara.end - cara.start)});
}

// Its ends may be cut askew.
bool contieneCurvo(const Muro &muro, Point p) {
    const auto &[a, b] = muro.caras;
    const double radio = distance(p, a.centro), margen = cerca / a.radio;
    if (radio < std::min(a.radio, b.radio) - cerca || radio > std::max(a.radio, b.radio) + cerca) return false;
    const auto giro = [&](Point desde, Point hasta) { return angle(a.centro, hasta) - angle(a.centro, desde); };
    const double largo = Largo(a) / a.radio, antes = std::min(std::remainder(giro(a.start, b.start), 2 * pi), 0.0),
                 despues = std::max(std::remainder(giro(a.end, b.end), 2 * pi), 0.0);
    if (normalAngle(giro(a.start, p) - antes + margen) > largo + despues - antes + 2 * margen) return false;
    const auto dentro = [&](Point una, Point otra, double sentido) {
        const Point corte = Unidad(otra - una), rumbo = RumboEn(a, una) * sentido;
        return cross(corte, p - una) * (cross(corte, rumbo) > 0 ? 1 : -1) > -cerca;
    };
    const auto entre = [&](Point una, Point otra) { // only there the cut runs
        const double ancho = std::remainder(giro(una, otra), 2 * pi), aqui = std::remainder(giro(una, p), 2 * pi);
        return aqui > std::min(ancho, 0.0) - margen && aqui < std::max(ancho, 0.0) + margen;
    };
    return (!entre(a.start, b.start) || dentro(a.start, b.start, 1)) &&
           (!entre(a.end, b.end) || dentro(a.end, b.end, -1));
}

} // namespace

std::optional<Cara> CaraDe(const Shape &forma) {
    if (const auto *linea = std::get_if<Line>(&forma)) return Cara(*linea);
    const auto *arco = std::get_if<Arc>(&forma);
    if (!arco) return {};
    return Cara(polar(arco->centre, arco->start, arco->radius), polar(arco->centre, arco->end, arco->radius),
                arco->centre, arco->radius);
}

Shape FormaDe(const Cara &cara) {
    if (!cara.radio) return Line(cara);
    const double desde = angle(cara.centro, cara.start);
    // without length it stays a speck: equal angles would make it a full circle
    const double giro = MismoPunto(cara.start, cara.end) ? 1e-7 : normalAngle(angle(cara.centro, cara.end) - desde);
    return Arc{cara.centro, cara.radio, desde, desde + giro};
}

Cara Entre(const Cara &cara, Point a, Point b) {
    Cara tramo(a, b, cara.centro, cara.radio);
    if (cara.radio && Largo(tramo) > pi * cara.radio) std::swap(tramo.start, tramo.end);
    return tramo;
}

double Largo(const Cara &cara) {
    if (!cara.radio || MismoPunto(cara.start, cara.end)) return distance(cara.start, cara.end);
    return cara.radio * normalAngle(angle(cara.centro, cara.end) - angle(cara.centro, cara.start));
}

double CombaDe(const Cara &cara) {
    return cara.radio ? std::tan(Largo(cara) / cara.radio / 4) : 0;
}

Point Unidad(Point v) {
    const double largo = length(v);
    return largo > 0 ? v * (1 / largo) : Point{};
}

Point RumboEn(const Cara &cara, Point p) {
    if (!cara.radio) return Largo(cara) < cerca ? Point{} : Unidad(cara.end - cara.start);
    const Point fuera = Unidad(p - cara.centro);
    return {-fuera.y, fuera.x};
}

bool VanJuntos(Point rumbo, Point otro) {
    return std::abs(cross(rumbo, otro)) < 0.001;
}

std::optional<Point> CorteCaras(const Cara &a, const Cara &b, Point junto) {
    if (!a.radio && !b.radio)
        return CorteDosRectas(a.start, a.start + Unidad(a.end - a.start) * 1.0_m, b.start,
                              b.start + Unidad(b.end - b.start) * 1.0_m);
    const std::vector<Point> todos = curves::intersections(entera(a), entera(b), curves::Extend::Both);
    const auto mejor = std::ranges::min_element(todos, {}, [&](Point p) { return distance(p, junto); });
    return mejor == todos.end() ? std::nullopt : std::optional(*mejor);
}

std::vector<Point> Cortes(const Cara &una, const Cara &tramo) {
    return curves::intersections(entera(una), FormaDe(tramo), curves::Extend::First);
}

Point Pie(const Cara &cara, Point p) {
    return cara.radio ? cara.centro + Unidad(p - cara.centro) * cara.radio : PiePerpendicular(cara.start, cara.end, p);
}

bool EstaEn(const Cara &cara, Point p) {
    return MismoPunto(Pie(cara, p), p);
}

bool PasaPor(const Cara &tramo, Point p) {
    return curves::nearest(FormaDe(tramo), p)->distance < cerca;
}

bool AcabaEn(const Line &tramo, Point p) {
    return distance(tramo.start, p) < cerca || distance(tramo.end, p) < cerca;
}

bool EnLinea(const Cara &a, const Cara &b) {
    if (!a.radio && !b.radio && Largo(a) < cerca) return EstaEn(b, a.start); // it has no direction of its own
    return !a.radio == !b.radio && EstaEn(a, b.start) && EstaEn(a, b.end) && MismoPunto(a.centro, b.centro);
}

Muro MuroSobre(const Cara &trazo, double grueso, Lado lado) {
    const auto aparte = [&](double cuanto) { // to the left
        const auto mueve = [&](Point p) {
            const Point rumbo = RumboEn(trazo, p);
            return Point{p.x - rumbo.y * cuanto, p.y + rumbo.x * cuanto};
        };
        return Cara(mueve(trazo.start), mueve(trazo.end), trazo.centro, trazo.radio ? trazo.radio - cuanto : 0);
    };
    Muro muro{lado == Lado::Eje ? std::array{aparte(-grueso / 2), aparte(grueso / 2)}
                                : std::array{aparte(0), aparte(lado == Lado::Izquierda ? grueso : -grueso)}};
    muro.borrado = trazo.radio && std::min(muro.caras[0].radio, muro.caras[1].radio) < cerca;
    return muro;
}

bool ContieneMuro(const Muro &muro, Point p) {
    const auto &[a, b] = muro.caras;
    if (a.radio) return contieneCurvo(muro, p);
    const std::array<Point, 4> esquinas{a.start, a.end, b.end, b.start};
    const double lado = cross(Direccion(muro), b.start - a.start) > 0 ? 1 : -1;
    for (int i = 0; i < 4; ++i) {
        const Point desde = esquinas[i], borde = Unidad(esquinas[(i + 1) % 4] - desde);
        if (lado * cross(borde, p - desde) < -cerca) return false;
    }
    return true;
}

double GruesoDe(const Muro &muro) {
    const auto &[a, b] = muro.caras;
    return a.radio ? std::abs(a.radio - b.radio) : GruesoMuro(a, b);
}

bool Entero(const Muro &muro) {
    return std::min(Largo(muro.caras[0]), Largo(muro.caras[1])) > cerca;
}

bool SinLargo(const Muro &muro) {
    return std::max(Largo(muro.caras[0]), Largo(muro.caras[1])) < cerca;
}

Point Direccion(const Muro &muro) {
    const Cara &cara = muro.caras[Largo(muro.caras[0]) < cerca]; // a short wall may have its second face turned
    return Unidad(cara.end - cara.start);
}

bool EnUnaLinea(const Muro &uno, const Muro &otro) {
    const auto &[a, b] = uno.caras;
    const auto &[c, d] = otro.caras;
    return (EnLinea(a, c) && EnLinea(b, d)) || (EnLinea(a, d) && EnLinea(b, c));
}
