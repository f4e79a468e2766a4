/*
 * Asks for points one after the other and makes closed outlines of them, and tells on which side
 * of such an outline an entity lies. Both ways of asking share one helper, which keeps the points,
 * previews the outline and takes back whole answers; the caller adds the points that an answer
 * brings. An outline for signs follows an arc that is picked, while one for selecting takes the
 * bare points and ends at its first one.
 */
#include "poligono.h"

#include "figuras.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "textos.h"
#include "textos_muros.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

namespace {

Polyline cerrada(const std::vector<Point> &puntos) {
    Polyline contorno{{}, true};
    for (const Point punto : puntos)
        contorno.vertices.push_back({punto});
    return contorno;
}

// From the end next to the picked point to the other one, a step every four degrees.
std::vector<Point> recorrido(const Arc &arco, Point pulsado) {
    const double vuelta = normalAngle(arco.end - arco.start);
    // A quarter turn gives 22.5, cut to 22 steps and so 23 points; an arc of 20 degrees would get
    // 5 and is raised to 10.
    const int pasos = std::max(10, static_cast<int>(vuelta * 90 / (2 * pi)));
    std::vector<Point> puntos;
    for (int i = 0; i <= pasos; ++i)
        puntos.push_back(polar(arco.centre, arco.start + vuelta * i / pasos, arco.radius));
    // The outline goes on from the last point given, so the arc has to begin at the end that was
    // picked.
    if (distance(puntos.back(), pulsado) < distance(puntos.front(), pulsado)) std::ranges::reverse(puntos);
    return puntos;
}

// The points that are given; an undo takes back the last answer, with all that it brought.
class Entrada {
public:
    explicit Entrada(TForm1 &d) : dibujo(d) {}

    std::vector<Point> puntos;

    // False: the input has ended. `nuevo` is empty after an undo.
    bool pide(const QString &indicacion, std::optional<Point> &nuevo) {
        const auto muestra = [this](Point aqui) {
            std::vector<Point> todos = puntos;
            todos.push_back(aqui);
            return std::vector<Entity>{{.shape = cerrada(todos)}};
        };
        PointPrompt pregunta{.prompt = indicacion, .band = Band::None, .preview = muestra};
        if (!puntos.empty()) {
            pregunta.from = puntos.back();
            // Offered only when there are points. As the callers add at least one after each
            // answer that goes on, `antes` is not empty when the word comes back.
            pregunta.words = {"UNDO"};
        }
        nuevo = dibujo.MotorDibujo->askPoint(pregunta);
        if (nuevo) {
            // Counted before the caller adds anything. With 3 points and an arc that brings 23, an
            // undo cuts 26 back to 3.
            antes.push_back(puntos.size());
        } else if (dibujo.MotorDibujo->word() == u"UNDO") {
            puntos.resize(antes.back());
            antes.pop_back();
        } else {
            return false;
        }
        return true;
    }

private:
    TForm1 &dibujo;
    std::vector<std::size_t> antes; // how many there were before each answer
};

} // namespace

std::optional<Polyline> PidePoligonoSegnales(TForm1 &dibujo, std::size_t limite) {
    const EntradaPorPasos pasos;
    Entrada entrada(dibujo);
    std::vector<Point> &puntos = entrada.puntos;
    std::optional<Point> nuevo;
    while ((!limite || puntos.size() != limite) && entrada.pide(textos::IndiquePunto, nuevo)) {
        if (!nuevo) continue;
        const std::vector<Id> debajo = dibujo.MotorDibujo->at(*nuevo);
        const EntityPtr entidad = debajo.empty() ? nullptr : dibujo.documento().find(debajo.front());
        // Only the first entity found under the point counts; an arc below another one is not
        // followed.
        if (const auto *arco = entidad ? entidad->as<Arc>() : nullptr) {
            const std::vector<Point> tramo = recorrido(*arco, *nuevo);
            puntos.insert(puntos.end(), tramo.begin(), tramo.end());
        } else {
            puntos.push_back(*nuevo);
        }
    }
    if (!dibujo.sigue() || puntos.size() < 2) return {};
    return cerrada(puntos);
}

std::optional<PoligonoSeleccion> PidePoligonoSeleccion(TForm1 &dibujo) {
    const EntradaPorPasos pasos;
    Entrada entrada(dibujo);
    std::vector<Point> &puntos = entrada.puntos;
    std::optional<Point> nuevo;
    bool conControl = false;
    while (entrada.pide(puntos.empty() ? textos::DelPunto : textos::AlPunto, nuevo)) {
        if (!nuevo) continue;
        // Read again if undos have emptied the list, so it belongs to the first point that is
        // kept.
        if (puntos.empty()) conControl = dibujo.MotorDibujo->modifiers() & Qt::ControlModifier;
        // Three corners are needed before the first point can close it, and that point is not
        // added twice.
        if (puntos.size() > 2 && MismoPunto(*nuevo, puntos.front()))
            return PoligonoSeleccion{cerrada(puntos), conControl};
        puntos.push_back(*nuevo);
    }
    if (!dibujo.sigue() || !dibujo.MotorDibujo->finished() || puntos.size() < 3) return {};
    return PoligonoSeleccion{cerrada(puntos), conControl};
}

std::optional<Posicion> PosicionEnContorno(const Document &documento, const Entity &entidad, const Polyline &contorno) {
    Shape borde = entidad.shape;
    if (!curves::isCurve(borde)) {
        const Box caja = documento.box(entidad);
        borde = *ContornoDeFigura(Rectangle{caja.min, caja.width(), caja.height()});
    }
    // Without a crossing the whole border lies on one side, so its start can answer for all of it.
    // What is no curve is judged by its box.
    if (!curves::intersections(contorno, borde).empty()) return {};
    return PuntoInteriorFigura(contorno, curves::start(borde));
}
