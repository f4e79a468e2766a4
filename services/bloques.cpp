/*
 * Brings drawings into others as blocks, and answers questions about blocks, layers and viewport
 * scales. A file is loaded, its pictures get full paths, its unit and names are fitted to the
 * receiving drawing, and only then is it imported. The fitting leans on a comparison of block
 * contents, so that equal blocks share a name and different ones get a new one. The preparing
 * steps change the loaded drawing without undo, and the receiving one changes only at the import.
 */
#include "bloques.h"

#include "geometry/curves.h"
#include "grupos_capas.h"
#include "mascaras.h"
#include "render/pictures.h"
#include "unidad_dibujo.h"

#include <QFileInfo>

using namespace engine;

bool EsBloqueUsuario(const QString &name) {
    // Names with "VARKO_CU" count as the user's although they also begin with "VARKO_", so they
    // are tested first.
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

// What gives an entity its place in its block. Texts are as wide as the fonts of their drawing make them.
std::vector<Point> keyPoints(const Document &document, const Entity &entity) {
    // Height and rotation are packed into a point, so that they are compared with the same
    // tolerance as places. The box is left out, because it depends on fonts.
    if (const Text *text = entity.as<Text>()) return {text->position, {text->height, text->rotation}};
    if (const MultilineText *text = entity.as<MultilineText>()) return {text->text.position, {text->text.height, 0}};
    if (const Dimension *dimension = entity.as<Dimension>())
        return {dimension->first, dimension->second, dimension->line};
    if (const Insert *insert = entity.as<Insert>())
        return {insert->position, {insert->xScale, insert->yScale}, {insert->rotation, 0}};
    const Box box = document.box(entity);
    if (!curves::isCurve(entity.shape)) return {box.min, box.max};
    // A box alone can't tell the two diagonals of a square apart; the ends can.
    return {box.min, box.max, curves::start(entity.shape), curves::end(entity.shape)};
}

} // namespace

bool SonIguales(const Document &one, BlockId x, const Document &other, BlockId y) {
    const SpaceId here = one.blocks()[x].space, there = other.blocks()[y].space;
    const Box box = one.extents(here);
    // The tolerance grows with the block: a millionth of width plus height, so 0.000005 for a
    // block of 3 by 2.
    const double near = 1e-6 * (box.width() + box.height());
    const auto same = [near](Point p, Point q) { return distance(p, q) <= near; };
    // Entities are compared pair by pair in drawing order, so the same ones in another order count
    // as different, and so does another number of them.
    return std::ranges::equal(one.entities(here), other.entities(there), [&](const EntityPtr &a, const EntityPtr &b) {
        if (a->kind() != b->kind() || a->color != b->color) return false;
        if (!std::ranges::equal(keyPoints(one, *a), keyPoints(other, *b), same)) return false;
        if (const Text *text = a->as<Text>()) return text->string == b->as<Text>()->string;
        const Insert *insert = a->as<Insert>();
        // Nested blocks are compared by their contents, not by their names, as either may have
        // been renamed.
        return !insert || SonIguales(one, insert->block, other, b->as<Insert>()->block);
    });
}

// Whether a block holds another one, also within the blocks in it.
static bool contains(const Document &document, BlockId outer, BlockId wanted) {
    // A block counts as holding itself. The recursion ends only because blocks don't contain each
    // other in a circle, which PreparaLlegada takes care to keep so.
    return outer == wanted ||
           std::ranges::any_of(document.entities(document.blocks()[outer].space), [&](const EntityPtr &e) {
               const Insert *insert = e->as<Insert>();
               return insert && contains(document, insert->block, wanted);
           });
}

// Gives a record the first free name when `other` says that its own one belongs to something else.
template <class Record, class Other>
static void renameIfTaken(Document &drawing, const Record &record, Other other) {
    QString name = record.name;
    // Tries "PUERTA", "PUERTA_1", "PUERTA_2" and so on. A new name must also be free in the
    // drawing itself; the record's own name is exempt, since the table would find the record
    // there.
    for (int n = 1; other(name) || (name != record.name && drawing.table<Record>().find(name)); ++n)
        name = record.name + QString("_%1").arg(n);
    if (name != record.name) drawing.change(record.id, [&](Record &r) { r.name = name; });
}

void PreparaLlegada(Document &drawing, const Document &to, const QString &as) {
    const WithoutUndo quiet(drawing);
    OlvidaGrupos(drawing);
    const BlockId before = to.blocks().id(as);
    // When the block exists and is in use, its inserts decide whether this is for paper; otherwise
    // the space that is open does.
    const bool paper = before && to.used(before) ? SoloEnPapel(to, before) : to.space() != to.model();
    // Has to come before the blocks are compared, as their sizes only match in the same unit.
    if (!paper && drawing.settings().realUnits != 0) ConvierteUnidad(drawing, UnidadDe(to));
    // A copy, because renaming changes the table that would be walked.
    const std::vector<HatchPattern> patterns{drawing.patterns().begin(), drawing.patterns().end()};
    for (const HatchPattern &pattern : patterns)
        renameIfTaken(drawing, pattern, [&](const QString &name) {
            const HatchPattern *there = to.patterns().find(name);
            // Patterns without a common ratio count as 0 and so as different; otherwise a
            // thousandth of deviation from 1 is allowed.
            return there && std::abs(files::patternRatio(*there, pattern).value_or(0) - 1) > 1e-3;
        });
    std::vector<Block> blocks{drawing.blocks().begin(), drawing.blocks().end()};
    std::erase_if(blocks, [](const Block &block) { // names that say what they are
        return block.name.startsWith('*') || block.name.startsWith("VARKO_") || block.name.startsWith("VDDIM_");
    });
    for (const Block &block : blocks) {
        PreparaMascaras(drawing, block.id); // as those that are there
        renameIfTaken(drawing, block, [&](const QString &name) {
            const BlockId there = to.blocks().id(name);
            // A block is renamed when it has the name of the whole, when its contents differ, or
            // when the one there holds the block being redefined. In the last case, if CASA is
            // redefined with a PUERTA in it and the PUERTA there holds CASA, sharing the name
            // would make CASA contain itself.
            return name.compare(as, Qt::CaseInsensitive) == 0 ||
                   (there && (!SonIguales(drawing, block.id, to, there) || (before && contains(to, there, before))));
        });
    }
}

void FijaImagenes(Document &read, const QString &path) {
    const WithoutUndo quiet(read);
    const std::vector<Image> images{read.images().begin(), read.images().end()};
    // Pictures that aren't found keep the name they have.
    for (const Image &image : images)
        if (const QString file = findPicture(image.name, QFileInfo(path).absolutePath()); !file.isEmpty())
            read.change(image.id, [&](Image &i) { i.name = file; });
}

std::vector<Block> ReferenciasExternas(const Document &document) {
    std::vector<Block> all{document.blocks().begin(), document.blocks().end()};
    std::erase_if(all, [](const Block &block) { return block.file.isEmpty(); });
    return all;
}

QString BuscaReferencia(const QString &file, const QString &folder) {
    // Backslashes are turned first, because outside Windows Qt doesn't take them as separators:
    // "C:\planos\casa.x" gives "casa.x".
    const QString alone = QFileInfo(QString(file).replace('\\', '/')).fileName();
    // The path as stored goes first, then the bare name in the current directory, then the
    // drawing's folder.
    for (const QString &place : {file, alone, folder + '/' + alone})
        if (QFileInfo(place).isFile()) return place;
    return {};
}

BlockId CargaBloque(Document &document, const QString &path, const QString &as, files::Loaded *read) {
    files::Loaded own;
    files::Loaded &loaded = read ? *read : own;
    // Goes into the caller's object if there is one, also on failure, so that the caller can see
    // what went wrong.
    loaded = files::load(path);
    if (!loaded) return {};
    // The name drops the last suffix and turns other dots into blanks: "casa.v2.x" becomes "casa
    // v2".
    const QString name = as.isEmpty() ? QFileInfo(path).completeBaseName().replace('.', ' ') : as;
    FijaImagenes(*loaded.document, path);
    PreparaLlegada(*loaded.document, document, name); // which may hold a block of its own name
    return document.importAsBlock(*loaded.document, name);
}

std::vector<SpaceId> Espacios(const Document &document) {
    std::vector<SpaceId> spaces;
    for (const Layout &layout : document.layouts())
        spaces.push_back(layout.space);
    for (const Block &block : document.blocks())
        spaces.push_back(block.space);
    return spaces;
}

void BorraInsercionesBloque(Document &document, BlockId block) {
    for (const SpaceId space : Espacios(document))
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
    // Scale times N is constant, so one formula serves both ways. With units of one metre and a
    // print of 1 mm to 1 unit, N = 50 gives 1000 / 50 = 20, and 20 gives 50 again. `value` must
    // not be 0.
    return mmPerUnit * print.drawingUnits / (print.paperMm * value);
}

QString TextoEscalaVentana(const Document &document, const Viewport &viewport) {
    return "1/" + QString::number(EscalaVentana(document, viewport.scale), 'f', 2);
}
