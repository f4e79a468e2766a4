// ACOAUTOMATICA: dimensions every wall and room that a line crosses, on that line; with Shift the plain lines too.
#include "document/paper.h"
#include "lectura/cortes.h"
#include "ordenes.h"
#include "seleccion.h"
#include "textos.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

// Gaps up to the style's smallest thickness have none.
std::vector<Entity> cotas(const Document &documento, const Line &linea, bool tambienLineas) {
    const std::vector<Point> cortes = CortesConMuros(documento, linea, tambienLineas);
    const DimensionStyleId estilo = documento.current().dimensionStyle;
    const DimensionStyle *propio = documento.dimensionStyles().find(estilo);
    std::vector<Entity> todas;
    for (std::size_t i = 1; i < cortes.size(); ++i) {
        if (distance(cortes[i - 1], cortes[i]) <= (propio ? propio->minimumThickness : 0)) continue;
        Dimension cota{.first = cortes[i - 1],
                       .second = cortes[i],
                       .line = linea.start,
                       .rotation = angle(cortes[i - 1], cortes[i])};
        cota.kind = Dimension::Linear;
        setStyle(documento, cota, estilo);
        todas.push_back({.shape = cota});
    }
    return todas;
}

} // namespace

void AcotaAutomatica(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    while (dibujo.sigue()) {
        const auto desde = vista.askPoint({.prompt = textos::DelPunto});
        if (!desde) continue;
        const auto hasta = vista.askPoint({.prompt = textos::AlPunto, .from = desde, .preview = [&](Point aqui) {
                                               return cotas(documento, {*desde, aqui}, false);
                                           }});
        if (!hasta) continue;
        Undo paso(documento, "Cota automática");
        for (const Entity &cota : cotas(documento, {*desde, *hasta}, ConTecla(vista, Qt::ShiftModifier)))
            documento.add(cota.shape);
        paso.commit();
    }
}
