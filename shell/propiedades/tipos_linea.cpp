// Line types in lists, and the choice of one by its look.
#include "tipos_linea.h"

#include "carpetas.h"
#include "elige_muestra.h"
#include "files/files.h"
#include "render/renderer.h"
#include "textos_programa.h"
#include "traduccion.h"

#include <QPainter>
#include <QWidget>
#include <algorithm>

using namespace engine;

namespace {

constexpr std::pair<LinetypeCode, const Texto *> fijos[] = {{linetypeByLayer, &textos::TipoLineaCapa},
                                                            {linetypeByBlock, &textos::TipoLineaBloque},
                                                            {linetypeContinuous, &textos::TipoLineaContinua},
                                                            {1, &textos::TipoLineaDashed},
                                                            {2, &textos::TipoLineaDot},
                                                            {3, &textos::TipoLineaDashDot},
                                                            {4, &textos::TipoLineaDashDotDot},
                                                            {linetypeInvisible, &textos::TipoLineaInvisible}};

LinetypeCode codigoDe(RecordId<Linetype> id) {
    return linetypeOwn + static_cast<LinetypeCode>(id.value);
}

RecordId<Linetype> idDe(LinetypeCode codigo) {
    return {codigo > linetypeOwn ? static_cast<std::uint32_t>(codigo - linetypeOwn) : 0};
}

} // namespace

std::vector<TipoLinea> TiposLinea(const Document &documento) {
    std::vector<TipoLinea> tipos;
    for (const auto &[codigo, texto] : fijos)
        tipos.push_back({codigo, QString(*texto).section(' ', 0, 0), QString(*texto).trimmed()});
    for (const Linetype &propio : documento.linetypes())
        tipos.push_back(
            {codigoDe(propio.id), propio.name, propio.description.isEmpty() ? propio.name : propio.description});
    return tipos;
}

QPixmap MuestraTipoLinea(const Document &documento, LinetypeCode codigo, const QWidget &donde) {
    const double escala = donde.devicePixelRatioF();
    const QSize talla = tallaMuestra * escala;
    QPixmap imagen(talla);
    imagen.setDevicePixelRatio(escala);
    imagen.fill(Qt::transparent);
    if (codigo == linetypeByLayer || codigo == linetypeByBlock) return imagen;
    double periodo = 0;
    if (const Linetype *propio = documento.linetypes().find(idDe(codigo)))
        for (const Linetype::Element &trozo : propio->elements)
            periodo += std::abs(trozo.length);
    Entity linea{.linetype = codigo, .shape = Line{{0, 0}, {1, 0}}};
    linea.linetypeScale = 0.35F;
    if (periodo > 0 && (periodo * 0.35 <= 0.05 || periodo * 0.35 >= 0.8)) // else the sample would not show it
        linea.linetypeScale = static_cast<float>(0.3 / periodo);
    linea.linetypeScale /= static_cast<float>(documento.settings().linetypeScale);
    const Transform enImagen =
        Transform::move({0, talla.height() / 2.0}) * Transform::scale({}, talla.width(), -talla.width());
    QPainter pintor(&imagen);
    pintor.scale(1 / escala, 1 / escala);
    Renderer(documento).paint(pintor, {.toDevice = enImagen, .size = talla, .pixelsPerMm = 4 * escala},
                              std::array{linea}, donde.palette().color(QPalette::Text).rgb() & 0xFFFFFF);
    return imagen;
}

std::optional<LinetypeCode> SeleccionaTipoLinea(QWidget *encima, Document &documento, LinetypeCode inicial,
                                                bool heredados) {
    Document todos(documento);
    for (Linetype &enviado : files::readLinetypes(RutaFichero(CarpetaDatosComun() + "Varko.lin")))
        if (!todos.linetypes().find(enviado.name)) todos.add(std::move(enviado));
    std::vector<TipoLinea> tipos = TiposLinea(todos);
    if (!heredados) tipos.erase(tipos.begin(), tipos.begin() + 2);
    std::vector<Muestra> muestras;
    for (const TipoLinea &tipo : tipos)
        muestras.push_back({MuestraTipoLinea(todos, tipo.codigo, *encima), tipo.nombre});

    const auto actual = std::ranges::find(tipos, inicial, &TipoLinea::codigo);
    const auto fila = EligeMuestra(encima, Traduce("Tipo de línea"), muestras,
                                   actual == tipos.end() ? -1 : static_cast<int>(actual - tipos.begin()));
    if (!fila) return {};
    const Linetype *elegido = todos.linetypes().find(idDe(tipos[*fila].codigo));
    if (!elegido) return tipos[*fila].codigo;
    const WithoutUndo callado(documento); // loading a type is no step of its own
    const RecordId<Linetype> propio = documento.linetypes().id(elegido->name);
    return codigoDe(propio ? propio : documento.add(*elegido));
}
