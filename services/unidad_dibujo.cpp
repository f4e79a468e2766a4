/*
 * Converts a drawing to another unit so that real sizes stay the same while its numbers are
 * multiplied by old unit / new unit. ConvierteUnidad hands the work to Conversion, which notes
 * what the model and the sheets use, enlarges the model and its blocks, and then adjusts styles,
 * settings and block names. Paper keeps its size, so whatever shows enlarged content there is
 * scaled down by the same factor. ConvierteVentanas makes only that correction to windows.
 */
#include "unidad_dibujo.h"

#include "carpinteria.h"
#include "document/paper.h"
#include "document/references.h"
#include "files/exchange/notes.h"
#include "pilares.h"
#include "tecleado.h"

#include <set>

using namespace engine;

namespace {

// The blocks and styles that the entities of a space use, also within its blocks.
struct Used {
    std::set<BlockId> blocks;
    std::set<TextStyleId> textStyles;
    std::set<DimensionStyleId> dimensionStyles;

    void add(const Document &document, SpaceId space) {
        // The type of a reference chooses the overload below. A block leads on into its own space,
        // so what is used indirectly is found too.
        for (const EntityPtr &entity : document.entities(space))
            references(*entity, [&](const auto &reference) { add(document, reference); });
    }

private:
    void add(const Document &document, BlockId id) {
        const Block *block = document.blocks().find(id);
        // A block is entered only the first time it is met, which saves work and would also end a
        // circle of blocks. References to unknown blocks are passed over.
        if (block && blocks.insert(id).second) add(document, block->space);
    }
    // Some references give a block by name; they are brought to its id, so that the set knows a
    // block in one form only.
    void add(const Document &document, const Name<Block, const QString> &name) {
        add(document, document.blocks().id(name.text));
    }
    void add(const Document &, TextStyleId id) { textStyles.insert(id); }
    void add(const Document &, DimensionStyleId id) { dimensionStyles.insert(id); }
    // Takes the other kinds of reference, so that the generic lambda above compiles for them
    // without recording anything.
    template <class Other>
    void add(const Document &, const Other &) {}
};

Used usedIn(const Document &document, bool sheets) { // or in the model
    Used used;
    for (const Layout &layout : document.layouts())
        if ((layout.space != document.model()) == sheets) used.add(document, layout.space);
    return used;
}

// With a factor of 1000, a length of 5 becomes 5000 and a scale of 0.02 becomes 0.00002: both
// before and after it covers 0.1 on paper. The centre lies in the model and moves along with it.
void showSame(Viewport &window, double factor) {
    window.viewCentre = window.viewCentre * factor;
    window.scale /= factor;
}

class Conversion {
public:
    // The use of blocks and styles is recorded before anything changes, and the answers of grows()
    // rest on it throughout the run. The members are initialized in the order of their
    // declaration, so `document` must stay declared before `drawn` and `onSheets`.
    Conversion(Document &d, double f)
        : document(d), factor(f), drawn(usedIn(document, false)), onSheets(usedIn(document, true)) {
        for (const DimensionStyle &style : document.dimensionStyles())
            arrows.insert(document.blocks().id(style.arrowBlock));
        for (const Block &block : document.blocks())
            if (block.name.startsWith("VARKO_COTA_")) arrows.insert(block.id);
    }

    void run() {
        const auto all = [&](SpaceId space, auto change) {
            for (const Id id : document.ids(space))
                document.change(id, [&](Entity &entity) { (this->*change)(entity); });
        };
        // Entities of the model grow. Those of a sheet keep their place and size, and only correct
        // what they show of enlarged blocks or of the model.
        for (const Layout &layout : document.layouts())
            all(layout.space,
                layout.space == document.model() ? &Conversion::growEntity : &Conversion::keepBlocksAndViews);
        for (const Block &block : recordsOf<Block>()) {
            all(block.space, grows(block.id) ? &Conversion::growEntity : &Conversion::keepBlocksAndViews);
            // The base point must grow with the contents, or every insert of the block would
            // appear shifted.
            if (grows(block.id)) document.change(block.id, [&](Block &b) { b.base = b.base * factor; });
        }
        styles();
        settings();
        // Comes last, so that LeePilar reads blocks that have already been converted.
        names();
    }

private:
    // Blocks and styles that only sheets use are measured on paper: they keep their size.
    template <class Id>
    static bool grows(Id id, const std::set<Id> &drawn, const std::set<Id> &onSheets) {
        // Used in the model, or in both: grows. Used nowhere: grows as well. Only used on sheets:
        // stays.
        return drawn.contains(id) || !onSheets.contains(id);
    }
    bool grows(BlockId id) const { // arrows have the size that their style says
        return grows(id, drawn.blocks, onSheets.blocks) && !arrows.contains(id);
    }

    template <class Record>
    std::vector<Record> recordsOf() const { // to change them on the way
        return {document.table<Record>().begin(), document.table<Record>().end()};
    }

    template <class Values, class... Members>
    void times(Values &values, double by, Members... members) const {
        // A member that has reset() is optional: it is multiplied if it holds a value and
        // otherwise stays unset, so that it does not become a setting of its own.
        const auto one = [by](double &value) { value *= by; };
        const auto each = [&](auto &value) {
            if constexpr (requires { value.reset(); })
                value ? one(*value) : void();
            else
                one(value);
        };
        (each(values.*members), ...);
    }

    void growEntity(Entity &entity) {
        // The scaling is given for x and y only; raise() multiplies the heights afterwards.
        entity = transformed(entity, Transform::scale({}, factor, factor));
        std::visit([this](auto &shape) { raise(shape); }, entity.shape);
        if (Dimension *dimension = entity.as<Dimension>(); dimension && dimension->own)
            dimension->own.edit([&](DimensionDetails &own) {
                using D = DimensionDetails;
                times(own, factor, &D::textHeight, &D::arrowSize, &D::textGap, &D::extensionBeyond,
                      &D::extensionOffset);
                // The measured length has grown but the figure shown must not: 5 * 1 becomes 5000
                // * 0.001.
                times(own, 1 / factor, &D::scaleFactor);
            });
        // Only items typed as real numbers or positions are lengths here. Numbers and points
        // stored under another type keep their value.
        if (!entity.extras.items.empty())
            entity.extras.items.edit([&](std::vector<Property> &items) {
                for (Property &item : items) // sizes of openings, corners of what they hide
                    if (item.type == Property::Real)
                        item.value = item.real() * factor;
                    else if (const Point *at = std::get_if<Point>(&item.value); at && item.type == Property::Position)
                        item.value = *at * factor;
            });
        // Must follow the transformation, since it takes back what was scaled twice. An insert at
        // scale 1 is brought to 1000 and here back to 1, because its block is already 1000 times
        // larger.
        keepBlocksAndViews(entity);
    }

    template <class S>
    void raise(S &shape) const {
        const auto each = [this](auto &...points) { ((points.z *= factor), ...); };
        // Shapes differ in the members they have, and those that a shape lacks are left out at
        // compile time. The test for start.z passes over shapes whose `start` is a plain number
        // and not a point.
        if constexpr (requires { shape.position; }) each(shape.position);
        if constexpr (requires { shape.start.z; }) each(shape.start, shape.end);
        if constexpr (requires { shape.centre; }) each(shape.centre);
        if constexpr (requires { shape.vertices; })
            for (Vertex &vertex : shape.vertices)
                each(vertex.at);
    }

    // Blocks have grown by themselves, and so has what windows show.
    void keepBlocksAndViews(Entity &entity) {
        // On a sheet the insert itself was not enlarged, so its scale falls from 1 to 0.001 if its
        // block grew by 1000, and it looks as before.
        if (Insert *insert = entity.as<Insert>(); insert && grows(insert->block))
            times(*insert, 1 / factor, &Insert::xScale, &Insert::yScale);
        // The tile of a pattern is a block too, given by name. If it grew, the pattern's scale
        // gives way in the same measure.
        if (Rare<Fill> *fill = fillOf(entity.shape); fill && (*fill)->kind == Fill::BlockTile)
            if (grows(document.blocks().id((*fill)->name))) fill->edit([&](Fill &tiles) { tiles.scale /= factor; });
        if (Viewport *window = entity.as<Viewport>()) showSame(*window, factor);
    }

    void styles() {
        // A style that only sheets use holds a height on paper and is left alone.
        for (const TextStyle &style : recordsOf<TextStyle>())
            if (grows(style.id, drawn.textStyles, onSheets.textStyles))
                document.change(style.id, [&](TextStyle &s) { s.height *= factor; });
        for (const DimensionStyle &style : recordsOf<DimensionStyle>())
            document.change(style.id, [&](DimensionStyle &s) {
                using D = DimensionStyle;
                // Divided in all styles, also in those whose text and arrows keep their size
                // below.
                times(s, 1 / factor, &D::scaleFactor);
                if (grows(s.id, drawn.dimensionStyles, onSheets.dimensionStyles))
                    times(s, factor, &D::textHeight, &D::arrowSize, &D::textGap, &D::extensionBeyond,
                          &D::extensionOffset);
            });
    }

    void settings() {
        document.changeSettings([&](Settings &s) {
            times(s, factor, &Settings::gridX, &Settings::gridY, &Settings::linetypeScale, &Settings::pointSize);
            for (Point *point : {&s.gridBase, &s.gridLimits.min, &s.gridLimits.max, &s.lastPoint})
                *point = *point * factor;
        });
        // Worked on as a copy and then set as a whole.
        Properties own = document.properties();
        files::scaleWhatOthersSaid(own, factor);
        document.setProperties(std::move(own));
        // The current text height belongs to the present space: on a sheet it is a size on paper
        // and must not grow.
        if (document.space() == document.model())
            document.changeCurrent([&](Current &current) { current.textHeight *= factor; });
        // The first layout is taken for the model, so its place in the table matters here.
        document.change(document.layouts().at(0).id, [&](Layout &model) {
            if (model.print.drawingUnits != model.print.paperMm) // else nobody has set it
                model.print.drawingUnits *= factor;
            model.print.windowFrom = model.print.windowFrom * factor;
            model.print.windowTo = model.print.windowTo * factor;
            model.properties.items.edit([&](std::vector<Property> &items) {
                for (Property &item : items) {
                    if (item.tag->startsWith(etiqueta::VentanaImpresa)) item.value = item.real() * factor;
                    // Other items give an empty text, from which no number can be read, so the
                    // next step passes them over.
                    const QString scale = item.tag == etiqueta::EscalaImpresa ? item.text() : QString();
                    // "1=250" becomes "1=250000" with a factor of 1000. The 12 digits matter: with
                    // the usual 6, 2500000 would be written as "2.5e+06", which LeeNumeroDecimal
                    // does not read the next time.
                    if (const Leido units = LeeNumeroDecimal(scale.section('=', 1))) // 1=250, mm of paper to its units
                        item.value = scale.section('=', 0, 0) + '=' + QString::number(*units * factor, 'g', 12);
                }
            });
        });
    }

    // The program's own blocks are named for their sizes.
    void names() {
        // Collected first, so that no block is changed while the table is being walked through.
        std::vector<std::pair<BlockId, QString>> named;
        for (const Block &block : document.blocks()) {
            QString name = NombreEscalado(block.name, factor);
            // For a pillar, the name made from its present measures replaces the one that
            // NombreEscalado gave.
            if (const auto pillar = LeePilar(document, block.id)) name = NombrePilar(*pillar);
            if (name != block.name && grows(block.id)) named.emplace_back(block.id, name);
        }
        // Leaves a block as it is when the name is already taken, so that two never share one.
        const auto rename = [&](BlockId id, const QString &name) {
            if (!document.blocks().find(name)) document.change(id, [&](Block &block) { block.name = name; });
        };
        // With a factor of 10, "A10" may become "A100" while the old "A100" is still waiting to
        // become "A1000". The first pass moves all of them to names with an asterisk, which frees
        // the old ones for the second pass.
        for (const auto &[id, name] : named) // one may have the name that another one gets
            rename(id, "*" + name);
        for (const auto &[id, name] : named)
            rename(id, name);
    }

    Document &document;
    const double factor;
    const Used drawn, onSheets;
    std::set<BlockId> arrows;
};

} // namespace

void PonUnidadCotas(Document &document, int unit) {
    // Stored one higher than the program's own number: unit 0 is kept as 1.
    document.changeSettings([unit](Settings &values) { values.displayUnits = unit + 1; });
}

bool SoloEnPapel(const Document &document, BlockId block) {
    // False also for a block that is used nowhere. Both sets are built anew at each call, which
    // walks through the whole document twice.
    return usedIn(document, true).blocks.contains(block) && !usedIn(document, false).blocks.contains(block);
}

void ConvierteVentanas(Document &document, int from, int unit) {
    const double factor = FactoresUnidad[from] / FactoresUnidad[unit];
    const WithoutUndo quiet(document);
    // The filter lets only windows through, so as<Viewport>() needs no test for null.
    for (const Id id : document.all({.kinds = {Kind::Viewport}}, document.model()))
        document.change(id, [&](Entity &entity) { showSame(*entity.as<Viewport>(), factor); });
}

void ConvierteUnidad(Document &document, int unit) {
    // The old unit must be read before PonUnidad records the new one at the end.
    const double factor = FactoresUnidad[UnidadDe(document)] / FactoresUnidad[unit];
    const WithoutUndo quiet(document);
    // Units of equal size leave the geometry untouched, but the new unit is still recorded.
    if (factor != 1) {
        prepareUnit(document, 1, 1);
        // Built only after prepareUnit, so that its record of what is used matches the document it
        // is about to change.
        Conversion(document, factor).run();
    }
    PonUnidad(document, unit, true);
}
