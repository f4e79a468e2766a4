// Common values of a selection, and changes to all of it.
#include "seleccion_comun.h"

#include "bloques.h"
#include "caras_muro.h"
#include "document/paper.h"
#include "texto_entidad.h"
#include "zonas_texto.h"

using namespace engine;

namespace {

const auto casiIgual = [](double a, double b) { return std::abs(a - b) < 0.0001; };

template <class Cambio>
void cambia(Document &documento, std::span<const Id> ids, Cambio cambio) {
    Undo paso(documento);
    for (const Id id : ids)
        documento.change(id, cambio);
    paso.commit();
}

} // namespace

SeleccionComun LeeSeleccionComun(const Document &documento, std::span<const Id> ids) {
    SeleccionComun comun;
    for (const Id id : ids) {
        const EntityPtr entidad = documento.find(id);
        if (!entidad) continue;
        comun.capa.anade(entidad->layer);
        comun.color.anade(entidad->color);
        comun.tipoLinea.anade(entidad->linetype);
        comun.grosor.anade(entidad->weight);
        if (const Text *texto = TextoDe(*entidad)) {
            comun.estiloTexto.anade(texto->style);
            comun.altura.anade(texto->height, casiIgual);
            if (entidad->kind() == Kind::Text) comun.anchura.anade(texto->widthFactor, casiIgual);
            comun.horizontal.anade(texto->horizontal);
            comun.vertical.anade(texto->vertical);
        } else if (const auto *cota = entidad->as<Dimension>()) {
            comun.estiloCota.anade(cota->style);
        } else if (const auto *ventana = entidad->as<Viewport>()) {
            comun.escala.anade(TextoEscalaVentana(documento, *ventana));
        }
    }
    return comun;
}

void PonCapa(Document &documento, std::span<const Id> ids, LayerId capa) {
    cambia(documento, ids, [capa](Entity &entidad) {
        entidad.layer = capa;
        if (auto *insercion = entidad.as<Insert>())
            for (Attribute &atributo : insercion->attributes)
                atributo.layer = capa;
    });
}

void PonColor(Document &documento, std::span<const Id> ids, Color color) {
    cambia(documento, ids, [color](Entity &entidad) {
        entidad.color = color;
        Rare<Fill> *relleno = fillOf(entidad.shape);
        if (relleno && *relleno && (*relleno)->color != colorByLayer)
            relleno->edit([color](Fill &f) { f.color = color; });
    });
}

void PonTipoLinea(Document &documento, std::span<const Id> ids, LinetypeCode tipo) {
    cambia(documento, ids, [tipo](Entity &entidad) { entidad.linetype = tipo; });
}

void PonGrosor(Document &documento, std::span<const Id> ids, float grosor) {
    cambia(documento, ids, [grosor](Entity &entidad) { entidad.weight = grosor; });
}

void PonEstiloCota(Document &documento, std::span<const Id> ids, DimensionStyleId estilo) {
    cambia(documento, ids, [&](Entity &entidad) {
        if (auto *cota = entidad.as<Dimension>()) setStyle(documento, *cota, estilo);
    });
}

void PonEstiloTexto(Document &documento, std::span<const Id> ids, TextStyleId estilo) {
    Undo paso(documento);
    for (const Id id : ids)
        if (const EntityPtr entidad = documento.find(id); entidad && entidad->kind() == Kind::Text) {
            documento.change(id, [estilo](Entity &texto) { texto.as<Text>()->style = estilo; });
            if (entidad->properties().has(etiqueta::ZonaBorrado)) ActualizaZonaBorradoTexto(documento, id, true);
        }
    paso.commit();
}

void PonEscalaVentanas(Document &documento, std::span<const Id> ids, double denominador) {
    const double escala = EscalaVentana(documento, denominador);
    Undo paso(documento);
    for (const Id id : ids)
        setScale(documento, id, escala);
    paso.commit();
}

void ConvierteAColorFijo(Document &documento, std::span<const Id> ids) {
    cambia(documento, ids, [&](Entity &entidad) {
        if (entidad.color == colorByLayer) entidad.color = documento.layers()[entidad.layer].color;
    });
}

void ConvierteATipoLineaFijo(Document &documento, std::span<const Id> ids) {
    cambia(documento, ids, [&](Entity &entidad) {
        if (entidad.linetype == linetypeByLayer) entidad.linetype = documento.layers()[entidad.layer].linetype;
    });
}
