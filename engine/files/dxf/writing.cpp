#include "files/dxf/writing.h"

#include "document/references.h"
#include "files/code_pages.h"
#include "files/dxf/foreign.h"
#include "files/exchange/codes.h"
#include "files/exchange/dimension_values.h"
#include "files/exchange/formatted_text.h"
#include "files/exchange/notes.h"
#include "files/exchange/true_color.h"

#include <QSet>

namespace engine::files::dxf {

QByteArray encoded(const QString &text) {
    return toCodePage(withCarets(text), 1252);
}

Writing::Writing(const Document &from) : document(from) {
    const auto look = [&](SpaceId space) { next = std::max(next, from.last(space).value + 1); };
    for (const Block &block : from.blocks())
        look(block.space);
    for (const Layout &layout : from.layouts())
        look(layout.space);
    Records records;
    name(from.textStyles(), records);
    name(from.linetypes(), records);
    name(from.layers(), records);
    name(from.dimensionStyles(), records);
    name(from.images(), records);
    name(from.blocks(), records);
    for (const LinetypeCode code :
         {linetypeByBlock, linetypeByLayer, linetypeContinuous, 1, 2, 3, 4, linetypeInvisible})
        records.fixedLinetypes[code] = {fixedLinetypeName(code).toLatin1(), fresh()};
    known = std::make_shared<const Records>(std::move(records));
    plotStyle = fresh();
    noArrow = fresh();
    const DimensionStyle &ours = from.dimensionStyles().at(0);
    if (withoutOurStyle(from) && !from.used(ours.id)) {
        spareStyle = ours.id;
        spareArrow = from.blocks().id(ours.arrowBlock);
    }
}

Writing Writing::beside() const {
    Writing helper(document, known);
    helper.unitsPerMm = unitsPerMm;
    helper.knowsLooks = knowsLooks;
    helper.applications = applications;
    helper.noArrow = noArrow;
    helper.spareArrow = spareArrow;
    helper.needed = needed;
    helper.helps = true;
    return helper;
}

template <class Record>
void Writing::name(const Table<Record> &table, Records &records) {
    QSet<QString> taken;
    for (const Record &record : table) {
        QString allowed = record.name;
        for (qsizetype i = 0; i < allowed.size(); ++i)
            if (allowed[i] < u' ' || QStringView(u"<>/\\\":;?|,=`").contains(allowed[i]) ||
                (allowed[i] == u'*' && i > 0))
                allowed[i] = u'_';
        const QString wanted = allowed;
        for (int number = 2; taken.contains(allowed.toCaseFolded()); ++number)
            allowed = wanted + u'_' + QString::number(number);
        taken.insert(allowed.toCaseFolded());
        std::get<Names<Record>>(records.names)[record.id.value] = {encoded(allowed), fresh(), allowed != record.name};
    }
}

Reference Writing::linetype(LinetypeCode code) const {
    const auto &fixed = known->fixedLinetypes;
    if (code > linetypeContinuous && code <= linetypeInvisible) needed->linetypes[std::size_t(code)] = true;
    if (const auto found = fixed.find(code); found != fixed.end()) return found->second;
    const RecordId<Linetype> own = ownLinetype(code); // none for a code that a damaged file brought
    return document.linetypes().find(own) ? of(own) : fixed.at(linetypeByLayer);
}

Reference Writing::application(const QByteArray &name) {
    Handle &handle = applications[name];
    if (!handle) handle = fresh();
    return {name, handle};
}

Handle Writing::arrow(const QString &block) const {
    if (arrowTo(block) == u"_None") {
        needed->noArrow = true;
        return noArrow;
    }
    const BlockId id = document.blocks().id(block);
    return id ? inserted(id).handle : 0;
}

const Writing::Named &Writing::inserted(BlockId block) const {
    if (block == spareArrow) needed->spareArrow = true;
    return of(block);
}

void Writing::addData(Object &to, const Properties &properties) {
    const auto elsewhere = [this](const Property &p) { // in groups of its own
        return p.tag == thicknessTag || p.tag == asItCame || p.tag == noteOf || (knowsLooks && saysLook(p));
    };
    Properties rest = properties;
    if (std::ranges::any_of(rest.items, elsewhere))
        rest.items.edit([&](std::vector<Property> &items) { std::erase_if(items, elsewhere); });
    for (const ApplicationData &part : dataOf(rest)) {
        const Reference user = application(encoded(part.application));
        to.data.push_back({1001, double(user.handle), user.name});
        for (const DataItem &item : part.items) {
            if (const QString *text = std::get_if<QString>(&item.value)) {
                const LayerId layer = item.code == 1003 ? document.layers().id(*text) : LayerId();
                to.data.push_back({item.code, layer ? double(of(layer).handle) : 0, encoded(*text)});
            } else if (const Id *id = std::get_if<Id>(&item.value)) {
                to.data.push_back({item.code, 0, id->text().toLatin1()});
            } else if (const Point *p = std::get_if<Point>(&item.value)) {
                for (int i = 0; i < 3; ++i)
                    to.data.push_back({item.code + i * 10, i == 0 ? p->x : i == 1 ? p->y : p->z});
            } else if (const double *real = std::get_if<double>(&item.value)) {
                to.data.push_back({item.code, *real});
            } else {
                to.data.push_back({item.code, double(std::get<std::int32_t>(item.value))});
            }
        }
    }
}

} // namespace engine::files::dxf
