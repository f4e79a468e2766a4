// CURVAESQUINA: puts an arc in the place of a corner of two lines or of two walls. Parallel ones are closed by half a
// circle. A number typed at any time is the next radius; with 0 the arc begins where the first line is picked.
#include "cara.h"
#include "caras_muro.h"
#include "comandos.h"
#include "corte_muro.h"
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

// None when nothing would be left of one of the two lines, which run from their far ends.
std::optional<Esquina> conLineas(const Esquina &esquina, const Line &a, const Line &b) {
    const auto queda = [](const Line &linea, const Line &antes) {
        return !MismoPunto(linea.start, linea.end) && dot(linea.end - linea.start, antes.end - antes.start) > 0;
    };
    return queda(esquina.primera, a) && queda(esquina.segunda, b) ? std::optional(esquina) : std::nullopt;
}

// `lejos` tells how far from the corner the arc begins, given the corner and the tangent of half its angle.
std::optional<Esquina> redondea(Line a, Line b, Point pulsado, const std::function<double(Point, double)> &lejos) {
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

// A partition or an opening parts a wall: a curve from the far piece would lie over the near one. Asked of the inner
// faces, which both end at the corner.
bool hayMuroHastaEsquina(const Document &documento, const Entity &una, const Entity &otra) {
    const Point esquina = corte(*una.as<Line>(), *otra.as<Line>());
    return std::ranges::any_of(std::array{&una, &otra}, [&](const Entity *cara) {
        const Cara falta = Line{desdeLejos(*cara->as<Line>(), esquina).end, esquina};
        const std::vector<Id> otras = documento.in(Box(falta.start, falta.end), Reach::Crossing, CarasTodas);
        return std::ranges::any_of(otras, [&](Id id) {
            const Cara trozo = *CaraDe(documento[id].shape);
            return id != cara->id && EnLinea(falta, trozo) && TramoEnfrentado({{}, falta, trozo}).largo() > cerca;
        });
    });
}

// The lines as they will be, and the arc: of walls on both faces, with two arcs that are the faces of a curved wall.
// Lines on locked layers stay as they are.
std::vector<Entity> planea(const Document &documento, const Picked &primera, Id segunda) {
    const Entity a = documento[primera.id];
    Entity b = documento[segunda];
    const bool fijaA = documento.layers()[a.layer].locked, fijaB = documento.layers()[b.layer].locked;
    const auto linea = [](const Entity &entidad) { return *entidad.as<Line>(); };
    std::vector<Entity> plan, arcos;
    const auto anade = [&](Entity una, Entity otra, const Esquina &esquina) {
        una.shape = esquina.primera;
        otra.shape = esquina.segunda;
        if (!fijaA) plan.push_back(una);
        if (!fijaB) plan.push_back(otra);
        arcos.push_back({.shape = esquina.arco});
    };

    // Inner face with inner face: the one that is nearer to the other wall.
    const auto interior = [&](const Entity &cara, const Entity &pareja, const Entity &muro) {
        const Point alli = midpoint(linea(muro).start, linea(muro).end);
        return DistanciaPuntoRecta(linea(cara).start, linea(cara).end, alli) <
               DistanciaPuntoRecta(linea(pareja).start, linea(pareja).end, alli);
    };
    const EntityPtr parejaA = EsCaraMuro(a) ? EntidadEnlazada(documento, a) : nullptr;
    const EntityPtr parejaB = EsCaraMuro(b) ? EntidadEnlazada(documento, b) : nullptr;
    const bool muros = parejaA && parejaB;
    Entity enfrenteB = muros ? *parejaB : Entity();
    if (muros && interior(a, *parejaA, b) != interior(b, enfrenteB, a)) std::swap(b, enfrenteB);

    if (muros && !paralelas(linea(a), linea(b))) {
        const bool interiores = interior(a, *parejaA, b);
        if (hayMuroHastaEsquina(documento, interiores ? a : *parejaA, interiores ? b : enfrenteB)) return {};
    }

    const auto esquina = redondea(linea(a), linea(b), primera.at, [&](Point vertice, double tangente) {
        return radioEsquina > 0 ? radioEsquina / tangente : distance(vertice, primera.at);
    });
    if (!esquina) return {};
    anade(a, b, *esquina);
    if (muros) {
        // The other arc begins opposite, so that the wall ends square.
        const Line lineaA = linea(*parejaA);
        const Point enfrente = PiePerpendicular(lineaA.start, lineaA.end, esquina->primera.end);
        const auto otra = redondea(lineaA, linea(enfrenteB), enfrente, [&](Point vertice, double) {
            const Point lejano = desdeLejos(lineaA, vertice).start;
            return std::copysign(distance(vertice, enfrente), dot(enfrente - vertice, lejano - vertice));
        });
        if (!otra) return {};
        anade(*parejaA, enfrenteB, *otra);
    }
    plan.insert(plan.end(), arcos.begin(), arcos.end());
    return plan;
}

void aplica(Document &documento, const std::vector<Entity> &plan) {
    Undo paso(documento);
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
    FIni->AnadeHistorial(textos::Radio + FormatoFijo(radioEsquina, 3));
    while (dibujo.sigue()) {
        const Filter lineas{.kinds = {Kind::Line}};
        const auto primera = PideEntidad(vista, textos::IndiquePrimeraLinea, lineas);
        if (!primera) continue;
        const Filter otras{.kinds = lineas.kinds, .except = AgrupaEnlazados(documento, std::array{primera->id})};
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

// Typed text is always a radius here, and the question stays open.
bool leeRadio(TForm1 &, const QString &texto) {
    const Leido radio = LeeLongitud(texto);
    const bool vale = radio >= 0.0;
    if (vale) radioEsquina = *radio;
    FIni->AnadeHistorial(vale ? textos::NuevoRadio + FormateaLongitud(*radio) : QString(textos::RadioErroneo));
    return true;
}

} // namespace

void RegistraCurvaEsquina(Registro &registro) {
    registro.orden(comando::CurvaEsquina, redondeaEsquina);
    registro.opcion(comando::CurvaEsquina, leeRadio, textos::EscribaRadio);
}
