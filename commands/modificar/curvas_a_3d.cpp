// CURVASA3D: gives contour lines their heights, in the order in which a line crosses them.
#include "geometry/curves.h"
#include "ordenes.h"
#include "pide_datos.h"
#include "seleccion.h"
#include "tecleado.h"
#include "textos.h"
#include "traduccion.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

constexpr Color colorCurvas = 45;

double pideAltura(const QString &indicacion, const QString &valor) {
    return PideNumero(Traduce("Altura curvas de nivel"), indicacion, valor, Traduce("Una longitud"), LeeCoordenada)
        .value_or(valor.toDouble());
}

} // namespace

void AsignaAlturaCurvasNivel(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    const std::vector<Id> elegidas = SeleccionaEntidades(vista);
    if (elegidas.empty()) return;
    const double base = pideAltura(Traduce("Indicar altura base"), "0.00");
    const double incremento = pideAltura(Traduce("Indicar incremento de altura"), "1.00");
    const auto desde = vista.askPoint({.prompt = textos::IndiquePrimerPunto});
    if (!desde) return;
    const auto hasta = vista.askPoint({.prompt = textos::IndiqueUltimoPunto, .from = desde});
    if (!hasta) return;

    std::vector<std::pair<double, Id>> curvas; // by their distance along the line; others stay as they are
    for (const Id id : elegidas) {
        const EntityPtr entidad = documento.find(id); // an undo may have taken it back meanwhile
        const auto *curva = entidad ? entidad->as<Polyline>() : nullptr;
        if (!curva) continue;
        Polyline recta = *curva;
        recta.smooth = false;
        const std::vector<Point> cortes = curves::intersections(Line{*desde, *hasta}, recta);
        if (!cortes.empty()) curvas.emplace_back(distance(*desde, cortes.front()), id);
    }
    std::ranges::stable_sort(curvas, {}, &std::pair<double, Id>::first);
    Undo paso(documento);
    double altura = base;
    for (const auto &[lejos, id] : curvas) {
        altura += incremento;
        documento.change(id, [&](Entity &entidad) {
            entidad.color = colorCurvas;
            auto &curva = *entidad.as<Polyline>();
            curva.smooth = true;
            for (Vertex &vertice : curva.vertices)
                vertice.at.z = altura;
        });
    }
    paso.commit();
}
