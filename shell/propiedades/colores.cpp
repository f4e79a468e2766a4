// Colour names, swatches, and the list of the property bar.
#include "colores.h"

#include "textos_programa.h"

#include <QPainter>
#include <algorithm>

using namespace engine;

namespace {

// Names colours, draws their swatches and runs the colour list. The list holds the fixed entries
// of primeros, then other colours in rising order, which busca inserts when needed, and last an
// entry that opens the colour dialog. A choice by the user emits elegido, while muestra only
// selects. The colour shown is kept in mostrado, so it outlasts a refill by llena and a cancelled
// dialog.
constexpr Color primeros[] = {colorByLayer, colorByBlock, 1, 2, 3, 4, 5, 6, 7};
// Must follow primeros: colour 7 is its ninth entry, so its row is 8.
constexpr int blanco = 8; // its place

} // namespace

// NombresColor must keep the order of primeros, since the position found there picks the name.
QString NombreColor(Color color) {
    const auto fijo = std::ranges::find(primeros, color);
    if (fijo != std::end(primeros)) return textos::NombresColor[fijo - primeros];
    return textos::Color + QString(" %1").arg(color, 3);
}

QColor ColorEnPantalla(Color color, const Palette &paleta, std::uint32_t fondo) {
    // The invalid colour returned here makes MuestraColor draw an empty frame.
    if (color <= 0 || color > 255) return {};
    const QColor tono = QColor::fromRgb(paleta[color]);
    return color == 7 && tono == Qt::white && qGray(fondo) > 127 ? QColor(Qt::black) : tono;
}

QIcon MuestraColor(const QColor &color) {
    QIcon icono;
    // At ratio 2 the image has 32 x 32 pixels but is still drawn in 16 x 16 coordinates, so one
    // rectangle serves all sizes.
    for (const int escala : {1, 2, 3}) {
        QPixmap imagen(16 * escala, 16 * escala);
        imagen.setDevicePixelRatio(escala);
        imagen.fill(Qt::transparent);
        QPainter pintor(&imagen);
        pintor.setPen(QPen(Qt::gray, 1));
        if (color.isValid()) pintor.setBrush(color);
        pintor.drawRect(QRectF(1.5, 2.5, 13, 11));
        pintor.end();
        for (const QIcon::Mode modo : {QIcon::Normal, QIcon::Selected}) // the same: a selected row tints no colour
            icono.addPixmap(imagen, modo);
    }
    return icono;
}

TColorBox::TColorBox(QWidget *parent) : QComboBox(parent) {
    setMaxVisibleItems(15);
    connect(this, &QComboBox::activated, this, [this](int fila) {
        if (fila < count() - 1) {
            mostrado = static_cast<Color>(itemData(fila).toInt());
            emit elegido(*mostrado);
            return;
        }
        const auto otro = SeleccionaColor(this, mostrado.value_or(colorByLayer), paleta, Heredados::CapaYBloque);
        // The dialog's own entry is current by now, so the list goes to the new colour, or back to
        // the former one after a cancel.
        muestra(otro ? otro : mostrado);
        if (otro) emit elegido(*otro);
    });
}

void TColorBox::llena(const Palette &nueva, std::uint32_t nuevoFondo, const std::set<Color> &usados) {
    const QSignalBlocker callada(this);
    paleta = nueva;
    fondo = nuevoFondo;
    clear();
    for (const Color color : primeros)
        addItem(MuestraColor(enPantalla(color)), NombreColor(color), color);
    if (enPantalla(7) == Qt::black) setItemText(blanco, textos::Negro);
    // Has to be there before busca is called, which inserts in front of the last row.
    addItem(textos::NombresColor.back());
    for (const Color color : usados)
        busca(color);
    muestra(mostrado);
}

void TColorBox::actualizaColores(Color deCapa) {
    // Row 0 is colorByLayer, whose swatch takes the colour of the layer.
    setItemIcon(0, MuestraColor(enPantalla(deCapa)));
}

void TColorBox::muestra(std::optional<Color> color) {
    mostrado = color;
    setCurrentIndex(color ? busca(*color) : -1);
}

// The place of its entry, which is made when there is none, in the order of the colours.
int TColorBox::busca(Color color) {
    if (const int fila = findData(color); fila >= 0) return fila;
    // Starts behind the fixed entries and stops before the last row. With 30 and 90 in rows 9 and
    // 10, colour 40 goes to row 10.
    int fila = static_cast<int>(std::size(primeros));
    while (fila < count() - 1 && itemData(fila).toInt() < color)
        ++fila;
    insertItem(fila, MuestraColor(enPantalla(color)), NombreColor(color), color);
    return fila;
}
