// What the property bar shows of a selection, and what a choice in the bar does to it.
#pragma once

#include "document/document.h"

#include <span>

// A value that all share: nothing as soon as two differ.
template <class T>
class Comun {
public:
    template <class Igual = std::equal_to<>>
    void anade(const T &otro, Igual igual = {}) {
        if (!hay)
            valor = otro;
        else if (valor && !igual(*valor, otro))
            valor.reset();
        hay = true;
    }
    bool hay = false; // some entity has such a value
    std::optional<T> valor{};
};

struct SeleccionComun {
    Comun<engine::LayerId> capa;
    Comun<engine::Color> color;
    Comun<engine::LinetypeCode> tipoLinea;
    Comun<float> grosor;
    // Of texts
    Comun<engine::TextStyleId> estiloTexto;
    Comun<double> altura, anchura;
    Comun<engine::HAlign> horizontal;
    Comun<engine::VAlign> vertical;
    // Of dimensions, and of viewports their scale as it is written
    Comun<engine::DimensionStyleId> estiloCota;
    Comun<QString> escala;
};
SeleccionComun LeeSeleccionComun(const engine::Document &documento, std::span<const engine::Id> ids);

// Each is one undo step, or joins the open group.
void PonCapa(engine::Document &documento, std::span<const engine::Id> ids, engine::LayerId capa); // attributes too
void PonColor(engine::Document &documento, std::span<const engine::Id> ids, engine::Color color); // fills too
void PonTipoLinea(engine::Document &documento, std::span<const engine::Id> ids, engine::LinetypeCode tipo);
void PonGrosor(engine::Document &documento, std::span<const engine::Id> ids, float grosor);
void PonEstiloCota(engine::Document &documento, std::span<const engine::Id> ids, engine::DimensionStyleId estilo);
void PonEstiloTexto(engine::Document &documento, std::span<const engine::Id> ids, engine::TextStyleId estilo);
// Viewports show the model at 1/denominator on paper.
void PonEscalaVentanas(engine::Document &documento, std::span<const engine::Id> ids, double denominador);

// Colours and line types that come from the layer become the entity's own.
void ConvierteAColorFijo(engine::Document &documento, std::span<const engine::Id> ids);
void ConvierteATipoLineaFijo(engine::Document &documento, std::span<const engine::Id> ids);
