/*
 * Goes over the blocks of a drawing: the entities in opening blocks of an old type get colour and
 * line type by block, and three blocks known by name are removed.
 */
#include "al_abrir.h"

#include "bloques.h"
#include "carpinteria.h"

using namespace engine;

void ActualizaBloquesCarpinteria(Document &documento) {
    for (const Block &bloque : documento.blocks())
        if (const TipoCarpinteria *tipo = TipoDe(bloque.name); tipo && tipo->antigua)
            for (const Id id : documento.ids(bloque.space))
                documento.change(id, [](Entity &entidad) {
                    entidad.color = colorByBlock;
                    entidad.linetype = linetypeByBlock;
                });
}

void QuitaBloquesTemporales(Document &documento) {
    for (const char16_t *nombre : {u"_BLQNADA", u"_BLQTEXTO", u"VARKO_TEMPOPILAR"})
        if (const BlockId bloque = documento.blocks().id(nombre)) {
            // The inserts go first, so none is left that refers to a removed block.
            BorraInsercionesBloque(documento, bloque);
            documento.remove(bloque);
        }
}
