#include "bloques.h"

#include "files/files.h"
#include "unidad_dibujo.h"

#include <QFileInfo>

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

namespace {

// As large in a drawing with other units.
void scale(Document &drawing, double factor) {
    for (const Id id : drawing.ids(drawing.model()))
        drawing.change(id, [factor](Entity &entity) {
            entity = transformed(entity, Transform::scale({}, factor, factor));
            if (entity.properties().items.empty()) return;
            entity.editProperties([factor](Properties &properties) { // sizes of openings, corners of what they hide
                for (Property &item : properties.items)
                    if (item.type == Property::Real)
                        item.value = item.real() * factor;
                    else if (const Point *at = std::get_if<Point>(&item.value); at && item.type == Property::Position)
                        item.value = *at * factor;
            });
        });
}

} // namespace

BlockId CargaBloque(Document &document, const QString &path, const QString &as) {
    const files::Loaded loaded = files::load(path);
    if (!loaded) return {};
    const QString name = as.isEmpty() ? QFileInfo(path).completeBaseName().replace('.', ' ') : as;
    // It may hold a block of its own name, which would then hold itself.
    Document &drawing = *loaded.document;
    if (const BlockId inner = drawing.blocks().id(name)) {
        int n = 1;
        while (drawing.blocks().find(name + QString("_%1").arg(n)) ||
               document.blocks().find(name + QString("_%1").arg(n)))
            ++n;
        drawing.change(inner, [&](Block &block) { block.name = name + QString("_%1").arg(n); });
    }
    const int ours = UnidadDe(document), theirs = UnidadDe(drawing, ours);
    if (FactoresUnidad[theirs] != FactoresUnidad[ours]) scale(drawing, FactoresUnidad[theirs] / FactoresUnidad[ours]);
    return document.importAsBlock(drawing, name);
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
