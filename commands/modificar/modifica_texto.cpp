// MODIFTEXTO: texts are changed where they stand, one after the other. The fields of a block are asked for in a box.
#include "ordenes.h"
#include "pide_datos.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "ventana_dibujo.h"
#include "view/tools.h"
#include "zonas_texto.h"

#include <algorithm>
#include <utility>

using namespace engine;

namespace {

// The field that was clicked, or the nearest one.
bool modificaCampo(Document &documento, const Picked &elegido) {
    const std::vector<Attribute> campos = documento[elegido.id].as<Insert>()->attributes;
    const auto lejos = [&](const Attribute &campo) {
        const Box caja = documento.box(Entity{.shape = campo.text});
        const Point cerca{std::clamp(elegido.at.x, caja.min.x, caja.max.x),
                          std::clamp(elegido.at.y, caja.min.y, caja.max.y)};
        return campo.hidden || caja.empty() ? 1e300 : distance(cerca, elegido.at);
    };
    const auto campo = std::ranges::min_element(campos, {}, lejos);
    if (campo == campos.end() || campo->hidden) return false;
    const auto nuevo = PideTexto(campo->tag, campo->prompt, campo->text.string);
    if (!nuevo) return false;
    documento.change(elegido.id, [&](Entity &e) {
        e.as<Insert>()->attributes[std::size_t(campo - campos.begin())].text.string = *nuevo;
    });
    return true;
}

} // namespace

void ModificaTexto(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    DrawingView &vista = *dibujo.MotorDibujo;
    const Filter textosSueltos{.kinds = {Kind::Text, Kind::MultilineText, Kind::Insert}, .locked = false};
    std::optional<Picked> siguiente;
    while (const auto elegido = siguiente ? std::exchange(siguiente, {})
                                          : PideEntidad(vista, textos::IndicarTextoAModificar, textosSueltos)) {
        Undo paso(documento, "Texto");
        if (documento[elegido->id].as<Insert>()) {
            if (!modificaCampo(documento, *elegido)) continue;
        } else {
            const Point clic = vista.rawPoint();
            const bool cambia = tools::editText(vista, elegido->id);
            // The click that ended it may already be on the next text.
            if (const Point otro = vista.rawPoint(); !(otro == clic))
                if (const auto ahi = documento.at(otro, Apertura(vista), textosSueltos); !ahi.empty())
                    siguiente = Picked{ahi.front(), otro};
            if (!cambia) continue;
            CambiaTexto(documento, elegido->id, [](Text &) {}); // its zone gets the new width
        }
        paso.commit();
    }
}
