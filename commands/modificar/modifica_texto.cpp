// MODIFTEXTO: texts are changed where they stand, one after the other.
#include "ordenes.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "ventana_dibujo.h"
#include "view/tools.h"
#include "zonas_texto.h"

void ModificaTexto(TForm1 &dibujo) {
    const engine::Filter textosSueltos{.kinds = {engine::Kind::Text, engine::Kind::MultilineText}, .locked = false};
    while (const auto elegido = PideEntidad(*dibujo.MotorDibujo, textos::IndicarTextoAModificar, textosSueltos)) {
        engine::Undo paso(dibujo.documento(), "Texto");
        if (!engine::tools::editText(*dibujo.MotorDibujo, elegido->id)) continue;
        CambiaTexto(dibujo.documento(), elegido->id, [](engine::Text &) {}); // its zone gets the new width
        paso.commit();
    }
}
