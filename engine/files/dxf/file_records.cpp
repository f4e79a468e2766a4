/*
 * Gives the records of a drawing their names and handles once, in the constructor, for later
 * lookups. Ids of entities serve as handles too, so numbering starts above the highest of them and
 * `free` then counts on.
 */
#include "files/dxf/file_records.h"

#include "document/references.h"
#include "files/dxf/others_codes.h"
#include "files/dxf/written_values.h"
#include "files/exchange/codes.h"
#include "files/exchange/dimension_values.h"

#include <QSet>

namespace engine::files::dxf {

FileRecords::FileRecords(const Document &from) : document(from) {
    // With 40 and 25 as the last ids of two spaces, `free` becomes 41.
    const auto passIdsIn = [&](SpaceId space) { free = std::max(free, from.last(space).value + 1); };
    for (const Block &block : from.blocks())
        passIdsIn(block.space);
    for (const Layout &layout : from.layouts())
        passIdsIn(layout.space);
    name(from.textStyles());
    name(from.linetypes());
    name(from.layers());
    name(from.dimensionStyles());
    name(from.images());
    name(from.blocks());
    for (const LinetypeCode code :
         {linetypeByBlock, linetypeByLayer, linetypeContinuous, 1, 2, 3, 4, linetypeInvisible})
        fixedLinetypes[code] = {fixedLinetypeName(code).toLatin1(), free++};
    for (const DimensionStyle &style : from.dimensionStyles())
        scales[style.id] = dxf::scaleOf(style);
    plotStyle = free++;
    noArrow = free++;
}

template <class Record>
void FileRecords::name(const Table<Record> &table) {
    // Names need to be unique within one table only, and regardless of capitals.
    QSet<QString> taken;
    for (const Record &record : table) {
        QString allowed = record.name;
        for (qsizetype i = 0; i < allowed.size(); ++i)
            if (allowed[i] < u' ' || QStringView(u"<>/\\\":;?|,=`").contains(allowed[i]) ||
                (allowed[i] == u'*' && i > 0))
                allowed[i] = u'_';
        const QString wanted = allowed;
        // "a/b" and "a:b" both become "a_b"; the second is then tried as "a_b_2", and `changed` is
        // set for both.
        for (int number = 2; taken.contains(allowed.toCaseFolded()); ++number)
            allowed = wanted + u'_' + QString::number(number);
        taken.insert(allowed.toCaseFolded());
        std::get<Names<Record>>(names)[record.id.value] = {encoded(allowed), free++, allowed != record.name};
    }
}

Reference FileRecords::linetype(LinetypeCode code) const {
    if (const auto found = fixedLinetypes.find(code); found != fixedLinetypes.end()) return found->second;
    const RecordId<Linetype> own = ownLinetype(code); // none for a code that a damaged file brought
    // A linetype that isn't in the drawing falls back to the one by layer, so that a valid
    // reference is written.
    return document.linetypes().find(own) ? of(own) : fixedLinetypes.at(linetypeByLayer);
}

Handle FileRecords::arrow(const QString &block) const {
    // noArrow is a block of its own, because 0 already means the usual solid arrow. An unknown
    // block gets 0 too.
    if (arrowTo(block) == u"_None") return noArrow;
    const BlockId id = document.blocks().id(block);
    return id ? of(id).handle : 0;
}

} // namespace engine::files::dxf
