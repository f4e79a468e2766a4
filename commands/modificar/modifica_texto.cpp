// MODIFTEXTO: texts are changed where they stand, one after the other.
#include "ordenes.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "ventana_dibujo.h"
#include "view/tools.h"
#include "zonas_texto.h"

#include <utility>

using namespace engine;

void ModificaTexto(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    DrawingView &vista = *dibujo.MotorDibujo;
    const Filter textosSueltos{.kinds = {Kind::Text, Kind::MultilineText}, .locked = false};
    std::optional<Picked> siguiente;
    while (const auto elegido = siguiente ? std::exchange(siguiente, {})
                                          : PideEntidad(vista, textos::IndicarTextoAModificar, textosSueltos)) {
        const Point clic = vista.rawPoint();
        Undo paso(documento);
        if (tools::editText(vista, elegido->id)) {
            CambiaTexto(documento, elegido->id, [](Text &) {}); // its zone gets the new width
            paso.commit();
        }
        // The click that ended the text may already point at the next one.
        if (const Point otro = vista.rawPoint(); otro != clic)
            if (const auto ahi = documento.at(otro, Apertura(vista), textosSueltos); !ahi.empty())
                siguiente = Picked{ahi.front(), otro};
    }
}
