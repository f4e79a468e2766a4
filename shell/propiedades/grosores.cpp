// Line weights in lists, and the choice of one by its look.
#include "grosores.h"

#include "document/entity.h"
#include "elige_muestra.h"
#include "textos_programa.h"
#include "traduccion.h"
#include "unidades.h"

#include <QPainter>
#include <QWidget>
#include <algorithm>

QString TextoGrosor(float grosor) {
    if (grosor == engine::weightByLayer) return textos::NombresColor[0];
    if (grosor == engine::weightByBlock) return textos::NombresColor[1];
    return FormatoFijo(grosor, 3);
}

// Tries the two inherited names first, ignoring case and outer spaces, and then a number. Only one
// above zero counts: "0" gives nothing.
std::optional<float> LeeGrosor(const QString &texto) {
    for (const float heredado : {engine::weightByLayer, engine::weightByBlock})
        if (texto.trimmed().compare(TextoGrosor(heredado), Qt::CaseInsensitive) == 0) return heredado;
    const Leido grosor = LeeNumeroDecimal(texto);
    return grosor > 0.0 ? std::optional(static_cast<float>(*grosor)) : std::nullopt;
}

std::vector<float> ListaGrosores(const std::set<float> &usados) {
    std::vector<float> todos{0.05f, 0.1f, 0.13f, 0.18f, 0.25f, 0.35f, 0.5f, 0.7f, 1, 1.4f, 2};
    // Negative values are left out here; the two inherited weights go in front after sorting,
    // where the order by size cannot move them.
    std::ranges::copy_if(usados, std::back_inserter(todos), [](float grosor) { return grosor >= 0; });
    std::ranges::sort(todos);
    // Compares by shown text, so 0.25 and 0.2501, both "0.250", leave one entry. This relies on
    // equal texts being neighbours after the sort.
    todos.erase(std::ranges::unique(todos, {}, TextoGrosor).begin(), todos.end());
    todos.insert(todos.begin(), {engine::weightByLayer, engine::weightByBlock});
    return todos;
}

std::optional<float> SeleccionaGrosor(QWidget *encima, float inicial) {
    // The initial weight is passed as used, to give an unusual one a row too.
    const std::vector<float> grosores = ListaGrosores({inicial});
    std::vector<Muestra> muestras;
    for (const float grosor : grosores) {
        const double escala = encima->devicePixelRatioF();
        QPixmap imagen(tallaMuestra * escala);
        imagen.setDevicePixelRatio(escala);
        imagen.fill(Qt::transparent);
        if (grosor >= 0) {
            QPainter pintor(&imagen);
            // Millimetres to logical pixels: at 96 dpi, 0.5 becomes about 1.9. Thin weights are
            // raised to one device pixel to stay visible, and thick ones stop at 18, the height of
            // the picture.
            const double alto = std::min(18.0, std::max(1 / escala, grosor * encima->logicalDpiY() / 25.4));
            pintor.fillRect(QRectF(0, (18 - alto) / 2, tallaMuestra.width(), alto),
                            encima->palette().color(QPalette::Text));
        }
        muestras.push_back({imagen, TextoGrosor(grosor)});
    }
    const int actual = static_cast<int>(std::ranges::find(grosores, inicial) - grosores.begin());
    // Pictures and weights share one order, so the chosen row is also the index of the weight.
    const auto fila = EligeMuestra(encima, Traduce("Grosor de línea"), muestras, actual);
    return fila ? std::optional(grosores[*fila]) : std::nullopt;
}
