// ACOAUTOMATICA: dimensions every wall and room that a line crosses, on that line; with Shift the plain lines too.
#include "document/dimension_parts.h"
#include "document/paper.h"
#include "geometry/curves.h"
#include "lectura/cortes.h"
#include "ordenes.h"
#include "render/renderer.h"
#include "seleccion.h"
#include "textos.h"
#include "traduccion.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

// On a sheet also with the walls that its window shows.
std::vector<Point> cortesALaVista(const Document &documento, const Line &linea, bool tambienLineas) {
    const Viewport *ventana = viewportAt(documento, documento.space(), linea.start);
    if (!ventana) return CortesConMuros(documento, linea, tambienLineas);
    const Transform enPapel = viewportTransform(*ventana), detras = enPapel.inverse();
    std::vector<Point> cortes =
        CortesConMuros(documento, {detras(linea.start), detras(linea.end)}, tambienLineas, documento.model());
    std::ranges::transform(cortes, cortes.begin(), enPapel);
    const Polyline marco = frameOf(documento, *ventana);
    std::erase_if(cortes, [&](Point corte) { return !curves::inside(marco, corte); });
    return cortes;
}

// On a sheet a dimension has a factor of its own, with which it says the length in the model.
double longitudEnModelo(const Document &documento, const Dimension &cota) {
    const double factorEstilo = documento.dimensionStyles()[cota.style].scaleFactor;
    const double factor = factorEstilo != 0 ? styleOf(documento, cota).scaleFactor / factorEstilo : 1;
    return measurement(cota) * factor;
}

// Gaps up to the style's smallest thickness get no dimension.
std::vector<Dimension> cotas(const Document &documento, const Line &linea, bool tambienLineas) {
    const std::vector<Point> cortes = cortesALaVista(documento, linea, tambienLineas);
    const DimensionStyleId estilo = documento.current().dimensionStyle;
    std::vector<Dimension> todas;
    for (std::size_t i = 1; i < cortes.size(); ++i) {
        Dimension cota{.kind = Dimension::Linear,
                       .first = cortes[i - 1],
                       .second = cortes[i],
                       .line = linea.start,
                       .rotation = angle(cortes[i - 1], cortes[i])};
        setStyle(documento, cota, estilo);
        if (longitudEnModelo(documento, cota) > documento.dimensionStyles()[estilo].minimumThickness)
            todas.push_back(cota);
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
        const std::vector<Dimension> todas = cotas(documento, {*desde, *hasta}, ConTecla(vista, Qt::ShiftModifier));
        if (todas.empty()) vista.refuse(Traduce("Esa línea no corta ningún muro que no esté bloqueado"));
        Undo paso(documento);
        for (const Dimension &cota : todas)
            documento.add(cota);
        paso.commit();
    }
}
