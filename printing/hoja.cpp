// The sheet, worked out on values.
#include "hoja.h"

#include "unidades.h"

using namespace engine;

namespace {

// A slash wins even over an equals sign that comes before it; -1 if there is neither.
qsizetype separador(const QString &texto) {
    const qsizetype barra = texto.indexOf('/');
    return barra >= 0 ? barra : texto.indexOf('=');
}

// Inside the frame, whose y axis points up.
std::optional<Insert> colocaCajetin(const Cajetin &cajetin, const Box &marco, const Box &bloque, double unidadesPorMm) {
    if (!cajetin.visible || marco.empty() || bloque.width() <= 0 || bloque.height() <= 0 || cajetin.ancho <= 0 ||
        cajetin.alto <= 0)
        return {};
    // From block units to drawing units: 180 mm at 0.1 units per mm on a block 90 wide gives 18 /
    // 90 = 0.2.
    double x = cajetin.ancho * unidadesPorMm / bloque.width(), y = cajetin.alto * unidadesPorMm / bloque.height();
    if (cajetin.proporcional) x = y = std::min(x, y);
    const int sitio = std::clamp(cajetin.posicion, 1, 9) - 1;
    const Point libre{marco.width() - bloque.width() * x, marco.height() - bloque.height() * y};
    // Rows count from the top but y points up, hence 2 minus the row. Position 9 gives column 2
    // and row 2: all the free width, none of the height, so the lower right.
    const Point esquina = marco.min + Point{libre.x * (sitio % 3) / 2, libre.y * (2 - sitio / 3) / 2};
    // An insert is placed by the block's origin, which needn't be its corner, so the scaled offset
    // is taken off.
    return Insert{{}, esquina - Point{bloque.min.x * x, bloque.min.y * y}, x, y};
}

} // namespace

QString Escala::texto() const {
    return principio + FormatoFijo(dibujo, 2);
}

// With a slash both sides share a unit, so the paper side is turned into mm: "1:50" in metres
// gives 1000 mm for 50 units. With an equals sign it is mm for drawing units as written.
std::optional<Escala> LeeEscala(const QString &texto, const QString &antes, double metrosPorUnidad) {
    QString completo = texto.trimmed().replace(':', '/');
    // A bare number takes the beginning of the scale before: "50" after "1/100" becomes "1/50".
    if (separador(completo) < 0)
        completo.prepend(separador(antes) < 0 ? Escala{}.principio : antes.left(separador(antes) + 1));
    const auto razon = LeeRazon(QString(completo).replace('=', '/'));
    if (!razon) return {};
    const qsizetype sitio = separador(completo);
    return Escala{completo.left(sitio + 1),
                  completo[sitio] == '/' ? 1000 * metrosPorUnidad * razon->papel : razon->papel, razon->real};
}

Plano Planea(const AjustesImpresion &ajustes, const Box &pedida, const Box &bloque, double metrosPorUnidad) {
    Plano plano{.papel = ajustes.papel, .escala = ajustes.escala};
    const PrintSettings &pedido = ajustes.papel;
    const Box area = pedida.empty() ? Box(pedido.windowFrom, pedido.windowTo) : pedida; // nothing is drawn yet
    PrintSettings &papel = plano.papel;
    papel.extents = papel.fit = papel.centred = false;
    const QSizeF hoja = pedido.landscape ? pedido.paperSize.transposed() : pedido.paperSize;

    Point esquina = pedido.windowFrom; // the paper's lower left one in the drawing
    double unidades =
        pedido.drawingUnits > 0 && pedido.paperMm > 0 ? pedido.drawingUnits / pedido.paperMm : 1; // for a mm of paper
    if (!ajustes.comoEsta()) {
        // Whole millimetres serve to place the print; the frame further down uses the margins as
        // they were given.
        const double izquierdo = std::trunc(pedido.left), superior = std::trunc(pedido.top);
        const double ancho = hoja.width() - izquierdo - std::trunc(pedido.right),
                     alto = hoja.height() - superior - std::trunc(pedido.bottom);
        Escala escala =
            LeeEscala(ajustes.escala, {}, metrosPorUnidad).value_or(Escala{"1/", 1000 * metrosPorUnidad, 100});
        // The larger ratio wins, so that the area fits both ways: 20 x 10 units on 200 x 50 mm
        // need 0.2 units per mm, not 0.1.
        if (ajustes.ajustar && ancho > 0 && alto > 0 && (area.width() > 0 || area.height() > 0))
            escala.dibujo = std::max(area.width() / ancho, area.height() / alto) * escala.papel;
        plano.escala = escala.texto();
        papel.paperMm = escala.papel;
        papel.drawingUnits = escala.dibujo;
        unidades = escala.dibujo / escala.papel;

        const int sitio = ajustes.posicion - 1;
        // A print that is larger than the room between the margins begins at the upper left.
        papel.left = izquierdo + std::max(0., (ancho - area.width() / unidades) * (sitio % 3) / 2);
        papel.top = superior + std::max(0., (alto - area.height() / unidades) * (sitio / 3) / 2);
        papel.windowFrom = area.min;
        papel.windowTo = area.max;
        // Worked out from the area's upper edge, as `top` is measured downwards: with 0.1 units
        // per mm, top 10, height 297 and upper edge 20, the sheet begins at 20 - 28.7 = -8.7.
        esquina = {area.min.x - papel.left * unidades, area.max.y + (papel.top - hoja.height()) * unidades};
    }
    const Box pagina(esquina, esquina + Point{hoja.width(), hoja.height()} * unidades);
    if (ajustes.comoEsta() || ajustes.marco) { // the frame lies outside the area
        // The window becomes the whole sheet without margins. `esquina` already holds the shift
        // they made, so the drawing stays in its place.
        papel.left = papel.top = papel.right = papel.bottom = 0;
        papel.windowFrom = pagina.min;
        papel.windowTo = pagina.max;
    }
    // From `pedido`, as the margins in `papel` may be zero by now.
    const Point desde = pagina.min + Point{pedido.left, pedido.bottom} * unidades,
                hasta = pagina.max - Point{pedido.right, pedido.top} * unidades;
    // Margins that leave no room give no frame, and colocaCajetin puts no title block into an
    // empty one.
    if (ajustes.marco && hasta.x > desde.x && hasta.y > desde.y) plano.marco = Box(desde, hasta);
    plano.cajetin = colocaCajetin(ajustes.cajetin, plano.marco, bloque, unidades);
    return plano;
}
