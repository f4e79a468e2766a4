// Property transfer between entities and current values.
#include "iguala_propiedades.h"

#include "ajustes.h"
#include "caras_muro.h"
#include "document/paper.h"
#include "texto_entidad.h"
#include "textos_barra.h"
#include "textos_nuevos.h"
#include "zonas_texto.h"

using namespace engine;

namespace {

// The fill has a colour of its own, which is kept equal to the entity's. The pointer is null for
// shapes that cannot have a fill, and the Rare is empty where there is none; neither case creates
// one.
void ponGenerales(Entity &destino, LayerId capa, Color color, LinetypeCode tipo, float grosor) {
    destino.layer = capa;
    destino.color = color;
    destino.linetype = tipo;
    destino.weight = grosor;
    if (Rare<Fill> *relleno = fillOf(destino.shape); relleno && *relleno)
        relleno->edit([color](Fill &f) { f.color = color; });
}

// Both entities must be texts. The whole Text is copied and then the wording, place and angle are
// put back, so a field added to Text is transferred unless it is restored here as well.
void igualaTexto(Entity &destino, const Entity &origen) {
    Text &texto = *destino.as<Text>();
    const Text antes = texto;
    texto = *origen.as<Text>();
    texto.string = antes.string;
    texto.position = antes.position;
    texto.rotation = antes.rotation;
    // This mark sits in the entity's properties, not in Text, so the copy above does not bring it
    // along.
    PonEnCajetin(destino, origen.properties().has(etiqueta::EnCajetin));
}

// Copies the values that the source has in place of its style's. On a sheet the factor stays: each dimension measures
// what is seen at its place.
void igualaCota(const Document &documento, Dimension &destino, const Dimension &origen) {
    setStyle(documento, destino, origen.style);
    // A source without values of its own passes on just its style.
    if (!origen.own) return;
    const DimensionDetails &suyo = *origen.own;
    destino.own.edit([&](DimensionDetails &d) {
        // Copies a value only where the source has one. If the source sets just arrowSize, the
        // other values of the target stay as setStyle left them.
        const auto toma = [](auto &valor, const auto &otro) {
            if (otro) valor = otro;
        };
        toma(d.textHeight, suyo.textHeight);
        toma(d.arrowSize, suyo.arrowSize);
        toma(d.textGap, suyo.textGap);
        if (documento.space() == documento.model()) toma(d.scaleFactor, suyo.scaleFactor);
        toma(d.extensionBeyond, suyo.extensionBeyond);
        toma(d.extensionOffset, suyo.extensionOffset);
        toma(d.textColor, suyo.textColor);
        toma(d.lineColor, suyo.lineColor);
        toma(d.extensionColor, suyo.extensionColor);
        toma(d.precision, suyo.precision);
        toma(d.arrowBlock, suyo.arrowBlock);
        toma(d.textStyle, suyo.textStyle);
    });
}

} // namespace

// Does nothing when either entity is missing or both are the same. Kinds may differ: the general
// looks are always copied, the rest only where both sides have it.
void IgualaPropiedades(Document &documento, Id origen, Id destino) {
    const EntityPtr fuente = documento.find(origen), antes = documento.find(destino);
    if (!fuente || !antes || origen == destino) return;
    const bool textos = fuente->kind() == Kind::Text && antes->kind() == Kind::Text;
    documento.change(destino, [&](Entity &e) {
        ponGenerales(e, fuente->layer, fuente->color, fuente->linetype, fuente->weight);
        e.linetypeScale = fuente->linetypeScale;
        e.setHyperlink(fuente->hyperlink());
        e.setThickness(fuente->thickness());
        if (textos) igualaTexto(e, *fuente);
        if (e.as<Dimension>() && fuente->as<Dimension>())
            igualaCota(documento, *e.as<Dimension>(), *fuente->as<Dimension>());
        Rare<Fill> *relleno = fillOf(e.shape);
        const Rare<Fill> *suyo = fillOf(fuente->shape);
        // Comes after ponGenerales, which put the entity's colour into the fill: the source's
        // whole fill now takes its place, colour included. An empty fill on either side leaves
        // things as they are.
        if (relleno && suyo && *relleno && *suyo) *relleno = *suyo;
    });
    // Runs after the change is finished, because it works on the document by id and not on the
    // entity being edited. A source without the mark passes false.
    if (textos) ActualizaZonaBorradoTexto(documento, destino, fuente->properties().has(etiqueta::ZonaBorrado));
}

// Text and dimension get their extra values in separate branches; other kinds get the general ones
// alone. Width factor, EnCajetin and the erase zone come from the shared textosNuevos, as they are
// not taken from Current.
void AplicaPropiedades(Document &documento, Id destino) {
    const EntityPtr antes = documento.find(destino);
    if (!antes) return;
    const Current &actual = documento.current();
    documento.change(destino, [&](Entity &e) {
        ponGenerales(e, actual.layer, actual.color, actual.linetype, actual.weight);
        if (auto *texto = e.as<Text>()) {
            texto->style = actual.textStyle;
            texto->height = actual.textHeight;
            texto->widthFactor = static_cast<float>(textosNuevos.anchura);
            texto->horizontal = actual.horizontal;
            texto->vertical = actual.vertical;
            PonEnCajetin(e, textosNuevos.cajetin);
        } else if (auto *cota = e.as<Dimension>()) {
            setStyle(documento, *cota, actual.dimensionStyle);
        }
    });
    if (antes->kind() == Kind::Text) ActualizaZonaBorradoTexto(documento, destino, textosNuevos.borradoZona);
}

// The reverse of AplicaPropiedades: it fills the document's current values, textosNuevos and, for
// a wall face, ajustes. A missing entity changes none of them.
void CaptaPropiedades(Document &documento, Id origen) {
    const EntityPtr fuente = documento.find(origen);
    if (!fuente) return;
    documento.changeCurrent([&](Current &actual) {
        actual.color = fuente->color;
        actual.linetype = fuente->linetype;
        actual.weight = fuente->weight;
        // Colour, line type and weight are still taken from an entity on a locked layer.
        if (!documento.layers()[fuente->layer].locked) actual.layer = fuente->layer;
        if (const Text *texto = TextoDe(*fuente))
            actual.textStyle = texto->style;
        else if (const auto *cota = fuente->as<Dimension>())
            actual.dimensionStyle = cota->style;
    });
    if (const Text *texto = TextoDe(*fuente))
        PonTextosNuevos(documento,
                        {.altura = texto->height, .horizontal = texto->horizontal, .vertical = texto->vertical});
    // Narrower than the test above: width factor and the two marks are read only from an entity
    // that is itself a Text.
    if (const auto *texto = fuente->as<Text>()) {
        textosNuevos.anchura = texto->widthFactor;
        textosNuevos.borradoZona = fuente->properties().has(etiqueta::ZonaBorrado);
        textosNuevos.cajetin = fuente->properties().has(etiqueta::EnCajetin);
    }
    // Anything but a wall face counts as 0, and 0 leaves the thickness setting untouched.
    if (const double grueso = EsCaraMuro(*fuente) ? GruesoMuro(documento, *fuente) : 0; grueso > 0)
        ajustes.GruesoParticion = grueso;
}
