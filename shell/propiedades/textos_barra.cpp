// Text values of the text bar.
#include "textos_barra.h"

#include "ajustes.h"
#include "caras_muro.h"
#include "render/fonts.h"
#include "textos_nuevos.h"
#include "unidades.h"
#include "zonas_texto.h"

using namespace engine;

namespace {

void aplica(Text &texto, const ValoresTexto &valores) {
    texto.height = valores.altura.value_or(texto.height);
    texto.horizontal = valores.horizontal.value_or(texto.horizontal);
    texto.vertical = valores.vertical.value_or(texto.vertical);
}

} // namespace

double AltoTexto(const Document &documento, Text texto) {
    texto.string = "X";
    const fonts::Corners caja = fonts::corners(documento, texto);
    return distance(caja[0], caja[3]);
}

Text BajoOtro(const Document &documento, Text nuevo, const Text &otro, double interlineado) {
    nuevo.rotation = otro.rotation;
    if (interlineado > 0)
        nuevo.position = polar(otro.position, otro.rotation - pi / 2, interlineado * AltoTexto(documento, nuevo));
    return nuevo;
}

void AplicaBarraATextos(Document &documento, std::span<const Id> ids, const ValoresTexto &valores) {
    Undo paso(documento);
    const Text *anterior = nullptr;
    EntityPtr linea; // holds it
    for (const Id id : ids) {
        EntityPtr entidad = documento.find(id);
        if (!entidad) continue;
        if (entidad->kind() == Kind::MultilineText) {
            documento.change(id, [&](Entity &e) {
                auto &parrafo = *e.as<MultilineText>();
                aplica(parrafo.text, valores);
                parrafo.lineSpacing = static_cast<float>(valores.interlineado.value_or(parrafo.lineSpacing));
            });
        } else if (entidad->kind() == Kind::Text) {
            documento.change(id, [&](Entity &e) {
                auto &texto = *e.as<Text>();
                aplica(texto, valores);
                texto.widthFactor = static_cast<float>(valores.anchura.value_or(texto.widthFactor));
                if (anterior && valores.interlineado)
                    texto = BajoOtro(documento, texto, *anterior, *valores.interlineado);
            });
            if (entidad->properties().has(etiqueta::ZonaBorrado)) ActualizaZonaBorradoTexto(documento, id, true);
            linea = documento.find(id);
            anterior = linea->as<Text>();
        }
    }
    paso.commit();
}

Text TextoNuevo(const Document &documento) {
    const Current &actual = documento.current();
    return {.height = actual.textHeight,
            .widthFactor = static_cast<float>(textosNuevos.anchura),
            .style = actual.textStyle,
            .horizontal = actual.horizontal,
            .vertical = actual.vertical};
}

void PonEstiloTextosNuevos(Document &documento, TextStyleId estilo) {
    documento.changeCurrent([estilo](Current &actual) { actual.textStyle = estilo; });
    const double altura = documento.textStyles()[estilo].height;
    if (altura > 0 && documento.space() == documento.model()) PonTextosNuevos(documento, {.altura = altura});
}

void PonTextosNuevos(Document &documento, const ValoresTexto &valores) {
    const WithoutUndo callado(documento);
    documento.changeCurrent([&](Current &actual) {
        actual.textHeight = valores.altura.value_or(actual.textHeight);
        actual.horizontal = valores.horizontal.value_or(actual.horizontal);
        actual.vertical = valores.vertical.value_or(actual.vertical);
    });
    if (valores.altura && documento.space() == documento.model())
        ajustes.AlturaTexto = FormatoFijo(*valores.altura * ajustes.FactorUnidades(), Decimales);
    textosNuevos.anchura = valores.anchura.value_or(textosNuevos.anchura);
    textosNuevos.interlineado = valores.interlineado.value_or(textosNuevos.interlineado);
}
