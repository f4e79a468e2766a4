#include "al_abrir.h"

#include "bloques.h"

#include <array>

using namespace engine;

void ActualizaBloquesCarpinteria(Document &documento) {
    static const std::array<QString, 3> prefijos{"VARKO_PU_", "VARKO_VE_", "VARKO_AR_"};
    for (const Block &bloque : documento.blocks())
        if (std::ranges::any_of(prefijos, [&](const QString &prefijo) { return bloque.name.startsWith(prefijo); }))
            for (const Id id : documento.ids(bloque.space))
                documento.change(id, [](Entity &entidad) {
                    entidad.color = colorByBlock;
                    entidad.linetype = linetypeByBlock;
                });
}

void QuitaBloquesTemporales(Document &documento) {
    for (const char16_t *nombre : {u"_BLQNADA", u"_BLQTEXTO", u"VARKO_TEMPOPILAR"})
        if (const BlockId bloque = documento.blocks().id(nombre)) {
            BorraInsercionesBloque(documento, bloque);
            documento.remove(bloque);
        }
}
