// Drawings in words.
#include "dump.h"

#include "document/editing.h"
#include "geometry/curves.h"
#include "render/printing.h"
#include "script.h"

#include <set>

using namespace engine;

namespace {

// One degree in radians. Dividing a stored angle by it gives degrees: pi / 2 becomes 90.
constexpr double degree = pi / 180;

// Takes its own copy, since replace() changes the string in place. A line break becomes the two
// characters \n, so a text of several lines still fills only one line of the dump.
QString quoted(QString text) {
    return '"' + text.replace('\n', "\\n") + '"';
}

QString numbers(std::initializer_list<double> values) {
    QStringList all;
    for (const double value : values)
        all += number(value);
    return all.join(' ');
}

QString xy(Point p) {
    return numbers({p.x, p.y});
}

// As it stands in the drawing, measured or written.
QString shownText(const Document &document, const Entity &dimension) {
    // The parts are tried in their order and the first text of either type wins; later ones are
    // not looked at.
    for (const Entity &part : editing::parts(document, dimension)) {
        if (const auto *text = part.as<Text>()) return text->string;
        if (const auto *text = part.as<MultilineText>()) return text->text.string;
    }
    // No part holds text, so the dimension's own string is given, even if empty. The entity must
    // be a dimension, as the pointer is not tested; Writer calls this only from its Dimension
    // overload.
    return dimension.as<Dimension>()->own->text;
}

QString degrees(double angle) {
    return number(normalAngle(angle) / degree);
}

// From the start's direction up to one full turn further.
QString sweep(double start, double end) {
    // The end is written relative to the start and so is always the larger number: 350 to 10
    // degrees gives a turn of 20 and is written as 350 370. Equal angles give a turn of 0, which
    // stands for the full circle: 90 and 90 become 90 450.
    const double from = normalAngle(start), turn = normalAngle(end - start);
    return numbers({from / degree, (from + (turn > 0 ? turn : 2 * pi)) / degree});
}

// The visitor that describe() hands to std::visit, with one overload for each type a shape can
// hold; a new shape type needs one here too. It keeps only references, so it must not outlive the
// call. The whole entity is there for the dimension, whose text is sought among its parts.
struct Writer {
    const Document &document;
    const Entity &entity;

    QString operator()(const Line &line) const { return "line " + xy(line.start) + ' ' + xy(line.end); }
    QString operator()(const Arc &arc) const {
        return "arc " + xy(arc.centre) + ' ' + number(arc.radius) + ' ' + sweep(arc.start, arc.end);
    }
    QString operator()(const Circle &circle) const {
        return "circle " + xy(circle.centre) + ' ' + number(circle.radius);
    }
    QString operator()(const Ellipse &e) const {
        // A span of a full turn, give or take rounding, is written without angles. Equal start and
        // end do not count as whole here; sweep() then writes them as a full turn.
        const bool whole = std::abs(e.end - e.start) >= 2 * pi - 1e-9;
        return "ellipse " + xy(e.centre) + ' ' + numbers({e.major, e.minor}) + ' ' + degrees(e.rotation) +
               (whole ? "" : ' ' + sweep(e.start, e.end));
    }
    QString operator()(const Polyline &polyline) const {
        QStringList vertices;
        // A bulge is written only where the segment has one. Vertices are parted by two spaces and
        // the numbers within one by a single space, so "0 0 b1  10 0" reads as two vertices.
        for (const Vertex &vertex : polyline.vertices)
            vertices += xy(vertex.at) + (vertex.bulge != 0 ? " b" + number(vertex.bulge) : "");
        return QString("polyline ") + (polyline.smooth ? "smooth " : "") + (polyline.closed ? "closed " : "") +
               vertices.join("  ");
    }
    QString operator()(const Rectangle &r) const {
        return "rect " + xy(r.corner) + ' ' + numbers({r.width, r.height}) + ' ' + degrees(r.rotation);
    }
    // Shared by plain text, multiline text and attribute definitions, so that their position,
    // height, rotation and string stand in the same order after the leading word.
    QString words(const Text &text) const {
        return xy(text.position) + ' ' + number(text.height) + ' ' + degrees(text.rotation) + ' ' + quoted(text.string);
    }
    QString operator()(const Text &text) const { return "text " + words(text); }
    QString operator()(const MultilineText &text) const { return "mtext " + words(text.text); }
    QString operator()(const ArcText &text) const {
        return "arctext " + xy(text.centre) + ' ' + numbers({text.radius, text.height}) + ' ' +
               sweep(text.start, text.end) + ' ' + quoted(text.string);
    }
    QString operator()(const Insert &insert) const {
        // The insert holds only the block's id. If no block has it, the name is written as an
        // empty pair of quotes and the line keeps its form.
        const Block *block = document.blocks().find(insert.block);
        QString line = "insert " + xy(insert.position) + ' ' + numbers({insert.xScale, insert.yScale}) + ' ' +
                       degrees(insert.rotation) + ' ' + quoted(block ? block->name : QString());
        for (const Attribute &attribute : insert.attributes)
            line += ' ' + attribute.tag + ':' + quoted(attribute.text.string);
        return line;
    }
    QString operator()(const AttributeDefinition &definition) const {
        return "attribute " + definition.attribute->tag + ' ' + words(definition.attribute->text);
    }
    QString operator()(const Dimension &dimension) const {
        // Indexed by the dimension's kind without a check, so the order must follow that enum, and
        // a new kind needs a word here.
        static const QStringList kinds{"linear", "aligned", "angularlines", "diameter", "radius", "angular"};
        QString line = "dimension " + kinds[dimension.kind];
        // Only the two angular kinds have a vertex to tell; it comes before the three points that
        // every kind writes.
        if (dimension.kind == Dimension::Angular || dimension.kind == Dimension::AngularLines)
            line += ' ' + xy(dimension.own->vertex);
        return line + ' ' + xy(dimension.first) + ' ' + xy(dimension.second) + ' ' + xy(dimension.line) + ' ' +
               quoted(shownText(document, entity));
    }
    QString operator()(const Hatch &hatch) const {
        // The area is that of the loops as curves::visible returns them, while the number after it
        // counts the loops as stored.
        return "hatch " + number(curves::area(curves::visible(hatch.loops, 1e-4))) + ' ' +
               QString::number(hatch.loops.size());
    }
    QString operator()(const ImageReference &reference) const {
        const Image *image = document.images().find(reference.image);
        // The reference stores only a width, so the height follows from the image's proportions:
        // width 50 with an image of 200 by 100 gives 25. A negative width keeps its sign in the
        // line, but the height stays positive. A missing image or one of zero width gives 0
        // instead of a division by zero.
        const double height = image && image->width ? std::abs(reference.width) * image->height / image->width : 0;
        return "image " + xy(reference.position) + ' ' + numbers({reference.width, height}) + ' ' +
               degrees(reference.rotation) + ' ' + quoted(image ? image->name : QString());
    }
    QString operator()(const PointMark &mark) const { return "point " + xy(mark.position); }
    QString operator()(const Viewport &viewport) const {
        return "viewport " + xy(viewport.centre) + ' ' + numbers({viewport.width, viewport.height});
    }
    QString operator()(const Foreign &foreign) const { return "foreign " + foreign.type; }
};

QString rgb(std::uint32_t color) {
    // The mask drops whatever lies above the lower 24 bits, and the padding keeps leading zeros:
    // 0xFF0000FF becomes 0000FF.
    return QString("%1").arg(color & 0xFFFFFF, 6, 16, QChar('0')).toUpper();
}

QString linetypeName(const Document &document, LinetypeCode code) {
    static const QStringList fixed{"SOLID", "DASHED0", "DOT0", "DASHDOT0", "DASHDOTDO", "INVISIBLE"};
    if (code == linetypeByLayer) return "BYLAYER";
    if (code == linetypeByBlock) return "BYBLOCK";
    // value() gives an empty string for a code that has no name in the list, where an index would
    // be out of range.
    if (code < linetypeOwn) return fixed.value(code);
    // Codes from linetypeOwn upwards carry a record's id: linetypeOwn + 3 is record 3. If that
    // record is gone, the bare code is written.
    const Linetype *own = document.linetypes().find(RecordId<Linetype>{static_cast<std::uint32_t>(code - linetypeOwn)});
    return own ? own->name : QString::number(code);
}

// Points into the shape, so it is valid only as long as the shape is. Null for all other shapes,
// text along an arc and attribute definitions included.
const Text *textOf(const Shape &shape) {
    if (const auto *text = std::get_if<Text>(&shape)) return text;
    const auto *several = std::get_if<MultilineText>(&shape);
    return several ? &several->text : nullptr;
}

// For a record of a table, among is null and handles stay as their text. For an entity it is the
// list of its space.
QString properties(const Properties &all, const std::vector<EntityPtr> *among) {
    QString line;
    for (const Property &property : all.items) {
        QString value = property.text();
        // A handle to an entity of the same space is written as its place, counted from 1: the
        // third entity is #3. The dump thus doesn't depend on ids there. A handle to anything else
        // keeps its text.
        if (among && property.type == Property::Handle)
            for (std::size_t i = 0; i < among->size(); ++i)
                if ((*among)[i]->id == property.handle()) value = '#' + QString::number(i + 1);
        // Reals and points go through number() to be written like the coordinates. A point is
        // joined by a comma without a space, so it is not put in quotes below.
        if (property.type == Property::Real)
            value = number(property.real());
        else if (const auto *point = std::get_if<Point>(&property.value))
            value = number(point->x) + ',' + number(point->y);
        // An empty value leaves the tag alone, without an equals sign. Quotes come only where a
        // space would otherwise split the value.
        line += ' ' + *property.tag + (value.isEmpty() ? "" : '=' + (value.contains(' ') ? quoted(value) : value));
    }
    return line;
}

// The shape comes first, then whatever differs from the usual, in a fixed order, so a plain entity
// on layer 0 has a short line. The custom properties close the line.
QString describe(const Document &document, const Entity &entity, const std::vector<EntityPtr> &among) {
    QString line = std::visit(Writer{document, entity}, entity.shape);
    if (const Layer *layer = document.layers().find(entity.layer); layer && layer->name != "0")
        line += " layer=" + layer->name;
    if (entity.color != colorByLayer) line += " color=" + QString::number(entity.color);
    if (entity.linetype != linetypeByLayer) line += " linetype=" + linetypeName(document, entity.linetype);
    if (entity.weight != weightByLayer) line += " weight=" + number(entity.weight);
    if (const Text *text = textOf(entity.shape)) {
        const TextStyle *style = document.textStyles().find(text->style);
        if (style && style->name.compare("STANDARD", Qt::CaseInsensitive) != 0) line += " style=" + style->name;
        // The usual alignment is read from a freshly made object of the same type, so each text
        // type is compared with its own defaults.
        const Text usual = entity.as<Text>() ? Text{} : MultilineText{}.text;
        if (text->horizontal != usual.horizontal || text->vertical != usual.vertical)
            line += QString(" align=%1,%2").arg(int(text->horizontal)).arg(int(text->vertical));
        if (text->fixedHeight) line += " fixed=" + QString::number(text->fixedHeight);
    }
    if (const auto *mark = entity.as<PointMark>(); mark && mark->fixedSize)
        line += " fixed=" + QString::number(mark->fixedSize);
    // The first style of the table counts as the usual one and is not named. Reading at(0) is fine
    // here, because a style has just been found and the table can't be empty.
    if (const auto *dimension = entity.as<Dimension>())
        if (const DimensionStyle *style = document.dimensionStyles().find(dimension->style);
            style && style->id != document.dimensionStyles().at(0).id)
            line += " style=" + style->name;
    // Two tests: the pointer is null for a shape that has no fill at all, and the Rare it points
    // to may be empty. Kind and mask are told apart, so a mask can appear without a fill.
    if (const Rare<Fill> *fill = fillOf(entity.shape); fill && *fill) {
        if ((*fill)->kind != Fill::None) line += " fill=" + QString::number((*fill)->kind);
        if ((*fill)->mask) line += " mask";
    }
    if (document.hidden(entity.id)) line += " hidden";
    return line + properties(entity.properties(), &among);
}

QStringList dumpLayers(const Document &document) {
    QStringList lines;
    for (const Layer &layer : document.layers()) {
        // Unlike for an entity, color, linetype and weight are written even when they are the
        // usual ones.
        QString line = "layer " + quoted(layer.name) + " color=" + QString::number(layer.color) +
                       " linetype=" + linetypeName(document, layer.linetype) + " weight=" + number(layer.weight);
        if (layer.frozen) line += " frozen";
        if (layer.locked) line += " locked";
        if (layer.off) line += " off";
        if (document.current().layer == layer.id) line += " current";
        lines += line + properties(layer.properties, nullptr);
    }
    return lines;
}

QStringList dumpStyles(const Document &document) {
    QStringList lines;
    for (const TextStyle &style : document.textStyles())
        lines += "textstyle " + quoted(style.name) + " font=" + quoted(style.font) + " height=" + number(style.height) +
                 " width=" + number(style.widthFactor) + (document.current().textStyle == style.id ? " current" : "") +
                 properties(style.properties, nullptr);
    for (const DimensionStyle &style : document.dimensionStyles())
        lines += "dimensionstyle " + quoted(style.name) + " text=" + number(style.textHeight) +
                 " arrow=" + quoted(style.arrowBlock) + " size=" + number(style.arrowSize) +
                 " scale=" + number(style.scaleFactor) + " unit=" + QString::number(style.linearUnit) +
                 " decimals=" + QString::number(style.linearPrecision) +
                 (document.current().dimensionStyle == style.id ? " current" : "") +
                 properties(style.properties, nullptr);
    return lines;
}

QStringList dumpBlocks(const Document &document) {
    QStringList lines;
    // Only the number of entities is given here; their lines come from dumpSpace().
    for (const Block &block : document.blocks())
        lines += "block " + quoted(block.name) + ' ' + xy(block.base) + ' ' +
                 QString::number(document.entities(block.space).size()) +
                 (block.file.isEmpty() ? "" : " file=" + quoted(block.file)) + properties(block.properties, nullptr);
    return lines;
}

QStringList dumpLayouts(const Document &document) {
    QStringList lines;
    for (const Layout &layout : document.layouts())
        lines += "layout " + quoted(layout.name) + ' ' + QString::number(document.entities(layout.space).size()) +
                 " background=" + rgb(layout.background) + (document.activeLayout() == layout.id ? " current" : "") +
                 properties(layout.properties, nullptr);
    return lines;
}

} // namespace

QStringList dumpSpace(const Document &document, SpaceId space) {
    QStringList lines;
    const std::vector<EntityPtr> &entities = document.entities(space);
    // One line for each entity in the order of the space, so #3 in a property means the third
    // line. That is why the whole list goes along with each entity.
    for (const EntityPtr &entity : entities)
        lines += describe(document, *entity, entities);
    return lines;
}

QStringList dumpTable(const Document &document, const QString &table) {
    if (table == "layers") return dumpLayers(document);
    if (table == "styles") return dumpStyles(document);
    if (table == "blocks") return dumpBlocks(document);
    if (table == "layouts") return dumpLayouts(document);
    if (table == "all") { // whatever a file keeps and an undo gives back
        QStringList lines = dumpLayers(document) + dumpStyles(document) + dumpBlocks(document) + dumpLayouts(document);
        // The comma keeps both additions in the one statement of the loop, so each block's heading
        // stands right before its own entities.
        for (const Block &block : document.blocks())
            lines += "in block " + quoted(block.name), lines += dumpSpace(document, block.space);
        for (const Layout &layout : document.layouts())
            lines += "in layout " + quoted(layout.name), lines += dumpSpace(document, layout.space);
        return lines;
    }
    throw Impossible("no such table: " + table);
}

QStringList dumpPrint(const Document &document) {
    const Layout &layout = document.layouts()[document.activeLayout()];
    const PrintSettings &settings = layout.print;
    const printing::Sheet sheet = printing::sheetOf(document, layout.id);
    Box ink;
    // Hidden entities leave no ink. The second argument is the drawing units to one millimetre of
    // paper: 50 at a scale of 1 to 50.
    for (const EntityPtr &entity : document.entities(layout.space))
        if (!document.hidden(entity->id)) ink.add(document.box(*entity, sheet.drawingUnits / sheet.paperMm));
    // What lies outside is cut off; a single line has no height, but ink.
    Box drawn;
    // Each corner is pulled to the nearest edge of the printed area: with edges at 10 and 200, ink
    // from 5 to 250 becomes 10 to 200. std::clamp needs left not above right and top not above
    // bottom.
    const QRectF &cut = sheet.printed;
    for (const Point corner : {sheet.toPaper(ink.min), sheet.toPaper(ink.max)})
        drawn.add(Point{std::clamp(corner.x, cut.left(), cut.right()), std::clamp(corner.y, cut.top(), cut.bottom())});
    // Needed to count the ink from the top of the sheet, which swaps the two vertical ends: at a
    // height of 297, ink from 100 to 280 is written as 17 to 197.
    const double height = sheet.paper.height();
    // The program keeps the margins as typed beside the place of the print.
    std::vector<double> margins{settings.left, settings.top, settings.right, settings.bottom};
    for (int i = 0; i < 4; ++i)
        if (const Property *typed = layout.properties.find(QString("VARKO_MARGEN%1").arg(i + 1)))
            margins[i] = typed->real();
    QStringList lines{"paper " + settings.paper + ' ' + numbers({sheet.paper.width(), sheet.paper.height()}),
                      QString("orientation ") + (settings.landscape ? "landscape" : "portrait"),
                      "scale " + numbers({sheet.paperMm, sheet.drawingUnits}),
                      "window " + xy(sheet.window.min) + ' ' + xy(sheet.window.max),
                      "margins " + numbers({margins[0], margins[1], margins[2], margins[3]}),
                      "ink " + numbers({drawn.min.x, height - drawn.max.y, drawn.max.x, height - drawn.min.y})};
    // Without a pen table there are no pen lines, and the dump ends with the ink.
    if (!settings.pens) return lines;
    // A set, so each color gets one line, in rising order, however many entities use it.
    std::set<int> used;
    for (const EntityPtr &entity : document.entities(layout.space)) {
        const Layer *layer = document.layers().find(entity->layer);
        // Color by layer is resolved to the layer's color; if the layer isn't found, the entity's
        // own value stays. Hidden entities count here too, unlike for the ink.
        used.insert(entity->color == colorByLayer && layer ? layer->color : entity->color);
    }
    // Only 1 to 255 are used as an index into the pen table; any other value in the set gets no
    // line.
    for (const int color : used)
        if (color > 0 && color < 256)
            lines += QString("pen %1 ").arg(color) + number(settings.pens->width[color]) + " #" +
                     rgb(settings.pens->color[color]);
    return lines;
}

QString kindName(Kind kind) {
    // Indexed by the enum's value without a check, so the order must follow Kind. The words must
    // also stay the same as those with which Writer begins its lines.
    static const QStringList names{"line",  "arc",   "circle",  "ellipse",  "polyline",  "rect",
                                   "text",  "mtext", "arctext", "insert",   "attribute", "dimension",
                                   "hatch", "image", "point",   "viewport", "foreign"};
    return names[static_cast<int>(kind)];
}
