/*
 * Turns what a file's objects hold into our terms: bytes into text, names into ids, extended data
 * into properties. A name is sought among the file's names, then, decoded, in the drawing, and is
 * otherwise noted in `missing`; the answer is kept in this object's own copy of the names. The
 * shared tables and the drawing are only read, so each thread can work with a Reading of its own.
 */
#include "files/dxf/reading.h"

#include "files/code_pages.h"
#include "files/exchange/codes.h"
#include "files/exchange/formatted_text.h"
#include "files/repeated.h"

namespace engine::files::dxf {

Reading::Reading(const FileTables &tables, const Document &drawing) : file(tables), document(drawing) {
    // Each kind takes its names by type. This happens once, so names added to the tables later are
    // not seen here. The hashes share their contents until one is written to.
    std::apply([&](auto &...kinds) { ((kinds.ids = std::get<decltype(kinds.ids)>(file.ids)), ...); }, known);
}

QString Reading::text(QByteArrayView bytes) const {
    const bool isUtf8 = file.codePage == utf8;
    return repeated(
        withoutCarets(isUtf8 ? withoutEscapes(QString::fromUtf8(bytes)) : fromCodePage(bytes, file.codePage)));
}

template <class Record>
RecordId<Record> Reading::named(const QByteArray &name) {
    auto &[ids, last, lastId] = std::get<Known<Record>>(known);
    // Only a real id is remembered; after an empty answer the name is looked up again.
    if (name != last || !lastId) {
        last = name;
        lastId = std::as_const(ids).value(name);
        if (!lastId && !name.isEmpty()) {
            const QString spelt = text(name);
            lastId = document.table<Record>().id(spelt);
            if (!lastId) lastId = missing.add(Record{.id = {}, .name = spelt});
            ids.insert(name, lastId);
        }
    }
    // Outside the lookup, so that a remembered answer sets the mark too.
    missing.named |= NewRecords::isNew(lastId.value);
    return lastId;
}
template LayerId Reading::named(const QByteArray &);
template TextStyleId Reading::named(const QByteArray &);
template DimensionStyleId Reading::named(const QByteArray &);
template BlockId Reading::named(const QByteArray &);

LinetypeCode Reading::linetype(const QByteArray &name) {
    if (name.isEmpty()) return linetypeByLayer;
    if (const auto fixed = fixedLinetype(text(name))) return *fixed;
    // Own line types are numbered from linetypeOwn on: id 3 gives linetypeOwn + 3.
    return linetypeOwn + LinetypeCode(named<Linetype>(name).value);
}

std::vector<ApplicationData> Reading::data(const Object &object) const {
    std::vector<ApplicationData> all;
    for (const Group *g = object.data.data(), *end = g + object.data.size(); g != end; ++g) {
        if (g->code == 1001) {
            all.push_back({text(g->text), {}});
            continue;
        }
        // Values before the first application name belong to nobody and are dropped.
        if (all.empty()) continue;
        DataItem item{g->code, {}};
        // Handles lie within the range of the texts, so they must be tested first.
        if (g->code == 1005) {
            item.value = Id{g->handle()};
        } else if (g->code < 1010) {
            item.value = text(g->text);
        } else if (g->code < 1020) {
            const Point p = Groups(g, end).point(g->code);
            // The point has taken its other coordinates already, from the groups 1020 to 1039
            // behind it; they must not become items of their own.
            while (g + 1 != end && g[1].code > 1019 && g[1].code < 1040)
                ++g;
            item.value = p;
        } else if (g->code < 1060) {
            item.value = g->number;
        } else {
            item.value = std::int32_t(g->number);
        }
        all.back().items.push_back(std::move(item));
    }
    return all;
}

Properties Reading::properties(const Object &object) const {
    std::vector<Property> items;
    if (!object.data.empty())
        for (const ApplicationData &part : data(object))
            if (part.application != u"ACAD") addProperties(part, items); // a style's font, read with it
    return {std::move(items)};
}

} // namespace engine::files::dxf
