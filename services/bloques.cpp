#include "bloques.h"

#include "ajustes.h"

using namespace engine;

bool EsBloqueUsuario(const QString &name) {
    return name.startsWith("VARKO_CU") || !(name.startsWith("VARKO_") || name.startsWith("VDDIM_"));
}

void NormalizaEntidadesBloque(const Document &document, std::vector<Entity> &entities, bool inherit) {
    for (Entity &entity : entities) {
        entity.weight = weightByBlock;
        if (!inherit) continue;
        entity.color = colorByBlock;
        entity.linetype = linetypeByBlock;
        entity.layer = document.layers().at(0).id;
    }
}

void BorraInsercionesBloque(Document &document, BlockId block) {
    std::vector<SpaceId> spaces;
    for (const Layout &layout : document.layouts())
        spaces.push_back(layout.space);
    for (const Block &other : document.blocks())
        spaces.push_back(other.space);
    for (const SpaceId space : spaces)
        for (const Id id : document.ids(space))
            if (const auto *insert = document[id].as<Insert>(); insert && insert->block == block) document.remove(id);
}

LayerId CreaCapaSiFalta(Document &document, const QString &name) {
    const LayerId there = document.layers().id(name);
    return there ? there : document.add(Layer{.name = name});
}

double EscalaVentana(const Document &document, double value) {
    const PrintSettings &print = document.layouts()[document.activeLayout()].print;
    const double mmPerUnit = 1000 * ajustes.metrosPorUnidad();
    return mmPerUnit * print.drawingUnits / (print.paperMm * value);
}

QString TextoEscalaVentana(const Document &document, const Viewport &viewport) {
    return "1/" + QString::number(EscalaVentana(document, viewport.scale), 'f', 2);
}
