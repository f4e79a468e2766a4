// CURVAESQUINA: puts an arc in the place of a corner of two lines or of two walls. Parallel ones are closed by half a
// circle. A number typed at any time is the next radius; with 0 the arc begins where the first line is picked.
#include "cara.h"
#include "caras_muro.h"
#include "comandos.h"
#include "geometria_plana.h"
#include "longitud.h"
#include "ordenes.h"
#include "registro.h"
#include "segunda_entidad.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <functional>

using namespace engine;

namespace {

Longitud radioEsquina;

struct Esquina {
    Line primera, segunda; // from their far ends to the arc
    Arc arco;
};

bool paralelas(const Line &a, const Line &b) {
    const Point u = a.end - a.start, v = b.end - b.start;
    return std::abs(cross(u, v)) < 0.00001 * length(u) * length(v);
}

Line desdeLejos(const Line &linea, Point esquina) {
    return distance(linea.start, esquina) < distance(linea.end, esquina) ? Line{linea.end, linea.start} : linea;
}

Point corte(const Line &a, const Line &b) {
    const Point u = a.end - a.start, v = b.end - b.start;
    return a.start + u * (cross(b.start - a.start, v) / cross(u, v));
}

// None when nothing would be left of one of the two lines, which come from their far ends.
std::optional<Esquina> conLineas(const Esquina &esquina, const Line &a, const Line &b) {
    const auto queda = [](const Line &linea, const Line &antes) {
        return !MismoPunto(linea.start, linea.end) && dot(linea.end - linea.start, antes.end - antes.start) > 0;
    };
    return queda(esquina.primera, a) && queda(esquina.segunda, b) ? std::optional(esquina) : std::nullopt;
}

// `lejos` tells from the corner, and from half the tangent of its angle, how far from it the arc begins.
std::optional<Esquina> planea(Line a, Line b, Point pulsado, const std::function<double(Point, double)> &lejos) {
    if (paralelas(a, b)) {
        const Point p = PiePerpendicular(a.start, a.end, pulsado), q = PiePerpendicular(b.start, b.end, pulsado);
        const Point centro = midpoint(p, q);
        a = desdeLejos(a, centro);
        b = desdeLejos(b, centro);
        const double radio = distance(centro, p);
        if (radio < cerca) return {};
        const bool alReves = dot(a.end - a.start, polar({}, angle(centro, p) + pi / 2, 1)) < 0;
        const double inicio = angle(centro, alReves ? q : p);
        return conLineas({{a.start, p}, {b.start, q}, {centro, radio, inicio, inicio + pi}}, a, b);
    }
    const Point esquina = corte(a, b);
    a = desdeLejos(a, esquina);
    b = desdeLejos(b, esquina);
    const double haciaA = angle(esquina, a.start), haciaB = angle(esquina, b.start);
    const double giro = std::remainder(haciaB - haciaA, 2 * pi), tangente = std::tan(std::abs(giro) / 2);
    const double desde = lejos(esquina, tangente), radio = std::abs(desde * tangente);
    if (!(radio > cerca)) return {};
    const Point p = polar(esquina, haciaA, desde), q = polar(esquina, haciaB, desde);
    const Point centro = polar(p, haciaA + std::copysign(pi / 2, giro), desde * tangente);
    const double inicio = angle(centro, giro > 0 ? q : p);
    return conLineas({{a.start, p}, {b.start, q}, {centro, radio, inicio, inicio + pi - std::abs(giro)}}, a, b);
}

std::optional<Esquina> planea(const Line &a, const Line &b, Point pulsado) {
    return planea(a, b, pulsado, [&](Point esquina, double tangente) {
        return radioEsquina > 0 ? radioEsquina / tangente : distance(esquina, pulsado);
    });
}

bool bloqueada(const Document &documento, const Entity &linea) {
    return documento.layers()[linea.layer].locked;
}

// What the corner changes, and the arcs, which are new: of walls two, the faces of a curved one. Lines on locked layers
// stay as they are.
std::vector<Entity> planea(const Document &documento, const Picked &primera, Id segunda) {
    Entity a = documento[primera.id], b = documento[segunda];
    const EntityPtr otraA = EsCaraMuro(a) ? EntidadEnlazada(documento, a) : nullptr;
    const EntityPtr otraB = EsCaraMuro(b) ? EntidadEnlazada(documento, b) : nullptr;
    const auto linea = [](const Entity &entidad) { return *entidad.as<Line>(); };
    const auto pon = [](Entity &x, Entity &y, const Esquina &esquina) {
        x.shape = esquina.primera;
        y.shape = esquina.segunda;
        return Entity{.shape = esquina.arco};
    };
    std::vector<Entity> plan;
    const bool fijaA = bloqueada(documento, a), fijaB = bloqueada(documento, b);
    const auto cambia = [&](const Entity &x, const Entity &y) {
        if (!fijaA) plan.push_back(x);
        if (!fijaB) plan.push_back(y);
    };
    if (!otraA || !otraB) {
        const auto esquina = planea(linea(a), linea(b), primera.at);
        if (!esquina) return {};
        const Entity arco = pon(a, b, *esquina);
        cambia(a, b);
        plan.push_back(arco);
        return plan;
    }
    Entity c = *otraA, d = *otraB;
    // Inner face with inner face: the one that is nearer to the other wall.
    const auto interior = [&](const Entity &cara, const Entity &pareja, const Entity &muro) {
        const Point alli = midpoint(linea(muro).start, linea(muro).end);
        return DistanciaPuntoRecta(linea(cara).start, linea(cara).end, alli) <
               DistanciaPuntoRecta(linea(pareja).start, linea(pareja).end, alli);
    };
    if (interior(a, c, b) != interior(b, d, a)) std::swap(b, d);
    const auto una = planea(linea(a), linea(b), primera.at);
    if (!una) return {};
    // The other arc begins opposite, so that the wall ends square.
    const Point enfrente = PiePerpendicular(linea(c).start, linea(c).end, una->primera.end);
    const auto otra = planea(linea(c), linea(d), enfrente, [&](Point esquina, double) {
        const Line lejana = desdeLejos(linea(c), esquina);
        return std::copysign(distance(esquina, enfrente), dot(enfrente - esquina, lejana.start - esquina));
    });
    if (!otra) return {};
    const Entity arco = pon(a, b, *una), otroArco = pon(c, d, *otra);
    cambia(a, b);
    cambia(c, d);
    plan.insert(plan.end(), {arco, otroArco});
    return plan;
}

void aplica(Document &documento, const std::vector<Entity> &plan) {
    Undo paso(documento, "Curva esquina");
    std::vector<Id> arcos;
    for (const Entity &entidad : plan)
        if (entidad.id)
            documento.change(entidad.id, [&](Entity &linea) { linea.shape = entidad.shape; });
        else
            arcos.push_back(documento.add(entidad));
    if (arcos.size() == 2) EnlazaCarasMuro(documento, arcos[0], arcos[1]);
    paso.commit();
}

void redondeaEsquina(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    FIni->AnadeHistorial(textos::Radio + FormateaLongitud(radioEsquina));
    while (dibujo.sigue()) {
        const Filter lineas{.kinds = {Kind::Line}};
        const auto primera = PideEntidad(vista, textos::IndiquePrimeraLinea, lineas);
        if (!primera) continue;
        Filter otras = lineas;
        otras.except = Acompanantes(documento, primera->id);
        otras.except.push_back(primera->id);
        const auto segunda = PideSegundaEntidad(
            dibujo, primera->id,
            {.prompt = textos::IndiqueSegundaLinea, .filter = otras, .preview = [&](const Picked &elegida) {
                 return planea(documento, *primera, elegida.id);
             }});
        if (!segunda || !documento.find(primera->id)) continue;
        const std::vector<Entity> plan = planea(documento, *primera, segunda->id);
        if (plan.empty())
            vista.refuse(textos::DatosErroneos);
        else
            aplica(documento, plan);
    }
}

// Whatever is typed is a radius, and the input goes on.
bool tomaRadio(TForm1 &, const QString &texto) {
    const Leido radio = LeeLongitud(texto);
    const bool vale = radio >= 0.0;
    if (vale) radioEsquina = *radio;
    FIni->AnadeHistorial(vale ? textos::NuevoRadio + FormateaLongitud(*radio) : QString(textos::RadioErroneo));
    return true;
}

} // namespace

void RegistraCurvaEsquina(Registro &registro) {
    registro.orden(comando::CurvaEsquina, redondeaEsquina);
    registro.opcion(comando::CurvaEsquina, tomaRadio, textos::EscribaRadio);
}
