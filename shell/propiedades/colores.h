// Colours as the user sees them: their names, their swatches, the list of the property bar, and the dialog for all 255.
#pragma once

#include "document/tables.h"

#include <QComboBox>
#include <functional>
#include <set>

QString NombreColor(engine::Color color); // "Capa", "Rojo", "Color  45"
// As it is drawn on that background: white is black on a light one.
QColor ColorEnPantalla(engine::Color color, const engine::Palette &paleta, std::uint32_t fondo = 0);
QIcon MuestraColor(const QColor &color); // not valid: an empty frame

// Fills a table with colours of the palette; each item holds its number as Qt::UserRole, the colour after it. 0: none.
class QTableWidget;
void PreparaTablaColores(QTableWidget &tabla, int filas, int columnas,
                         const std::function<int(int fila, int columna)> &indice, const engine::Palette &paleta);

// All colours of the palette to choose from. Nothing when the user cancels.
enum class Heredados { No, Capa, CapaYBloque }; // what is offered besides
std::optional<engine::Color> SeleccionaColor(QWidget *encima, engine::Color inicial, const engine::Palette &paleta,
                                             Heredados heredados);

// By layer, by block, seven colours, those that the drawing uses, and "Otro...", which opens the dialog.
class TColorBox : public QComboBox {
    Q_OBJECT
public:
    explicit TColorBox(QWidget *parent = nullptr);
    void llena(const engine::Palette &paleta, std::uint32_t fondo, const std::set<engine::Color> &usados);
    void actualizaColores(engine::Color deCapa); // swatch of "Capa"
    // Nothing: the selected entities differ. A colour without an entry gets one.
    void muestra(std::optional<engine::Color> color);

signals:
    void elegido(engine::Color color);

private:
    int busca(engine::Color color);
    QColor enPantalla(engine::Color color) const { return ColorEnPantalla(color, paleta, fondo); }

    engine::Palette paleta{};
    std::uint32_t fondo = 0;
    std::optional<engine::Color> mostrado;
};
