// Text values of the text bar.
#include "textos_barra.h"

#include "ajustes.h"
#include "caras_muro.h"
#include "textos_nuevos.h"
#include "unidades.h"
#include "zonas_texto.h"

using namespace engine;

namespace {

void pon(Text &texto, const ValoresTexto &valores) {
    texto.height = valores.altura.value_or(texto.height);
    texto.horizontal = valores.horizontal.value_or(texto.horizontal);
    texto.vertical = valores.vertical.value_or(texto.vertical);
}

double altoDe(const Document &documento, Entity texto) {
    texto.as<Text>()->rotation = 0;
    const Box caja = documento.box(texto);
    return caja.max.y - caja.min.y;
}

} // namespace

void AplicaBarraATextos(Document &documento, std::span<const Id> ids, const ValoresTexto &valores) {
    Undo paso(documento, "Texto");
    const Text *anterior = nullptr;
    EntityPtr linea; // holds it
    for (const Id id : ids) {
        EntityPtr entidad = documento.find(id);
        if (!entidad) continue;
        if (entidad->kind() == Kind::MultilineText) {
            documento.change(id, [&](Entity &e) {
                auto &parrafo = *e.as<MultilineText>();
                pon(parrafo.text, valores);
                parrafo.lineSpacing = static_cast<float>(valores.interlineado.value_or(parrafo.lineSpacing));
            });
        } else if (entidad->kind() == Kind::Text) {
            documento.change(id, [&](Entity &e) {
                auto &texto = *e.as<Text>();
                pon(texto, valores);
                texto.widthFactor = static_cast<float>(valores.anchura.value_or(texto.widthFactor));
                if (!anterior || !valores.interlineado) return;
                texto.rotation = anterior->rotation;
                const double abajo = *valores.interlineado * altoDe(documento, e);
                texto.position = polar(anterior->position, texto.rotation - pi / 2, abajo);
            });
            if (entidad->properties().has(etiqueta::ZonaBorrado)) ActualizaZonaBorradoTexto(documento, id, true);
            linea = documento.find(id);
            anterior = linea->as<Text>();
        }
    }
    paso.commit();
}

void PonTextosNuevos(Document &documento, const ValoresTexto &valores) {
    const WithoutUndo callado(documento);
    documento.changeCurrent([&](Current &actual) {
        actual.textHeight = valores.altura.value_or(actual.textHeight);
        actual.horizontal = valores.horizontal.value_or(actual.horizontal);
        actual.vertical = valores.vertical.value_or(actual.vertical);
    });
    if (valores.altura) ajustes.AlturaTexto = FormateaLongitud(*valores.altura);
    textosNuevos.anchura = valores.anchura.value_or(textosNuevos.anchura);
    textosNuevos.interlineado = valores.interlineado.value_or(textosNuevos.interlineado);
}
