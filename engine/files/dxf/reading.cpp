#include "files/dxf/reading.h"

#include "files/code_pages.h"
#include "files/exchange/codes.h"
#include "files/exchange/formatted_text.h"
#include "files/exchange/notes.h"
#include "files/repeated.h"

namespace engine::files::dxf {

QString Reading::text(QByteArrayView bytes) const {
    return repeated(
        withoutCarets(codePage != utf8 ? fromCodePage(bytes, codePage) : withoutEscapes(QString::fromUtf8(bytes))));
}

template <class Record>
RecordId<Record> Reading::named(const QByteArray &name) {
    auto &[ids, last, lastId] = std::get<Known<Record>>(known);
    if (name == last && lastId) return lastId;
    RecordId<Record> &id = ids[name];
    if (!id && !name.isEmpty()) {
        const QString spelt = text(name);
        id = document().table<Record>().id(spelt);
        if (!id) id = loading().add(Record{.id = {}, .name = spelt});
    }
    last = name;
    return lastId = id;
}
template LayerId Reading::named(const QByteArray &);
template TextStyleId Reading::named(const QByteArray &);
template DimensionStyleId Reading::named(const QByteArray &);
template BlockId Reading::named(const QByteArray &);

template <class Record>
RecordId<Record> Reading::add(Record record, const QByteArray &name) {
    if (onlyForOthers(record.properties)) return {};
    if (const QString original = takeName(record.properties); !original.isEmpty()) record.name = original;
    return std::get<Known<Record>>(known).ids[name] = loading().add(std::move(record));
}
template LayerId Reading::add(Layer, const QByteArray &);
template RecordId<Linetype> Reading::add(Linetype, const QByteArray &);
template TextStyleId Reading::add(TextStyle, const QByteArray &);
template DimensionStyleId Reading::add(DimensionStyle, const QByteArray &);

LinetypeCode Reading::linetype(const QByteArray &name) {
    if (name.isEmpty()) return linetypeByLayer;
    if (const auto fixed = fixedLinetype(text(name))) return *fixed;
    return linetypeOwn + LinetypeCode(named<Linetype>(name).value);
}

std::vector<ApplicationData> Reading::data(const Object &object) const {
    std::vector<ApplicationData> all;
    for (const Group *g = object.data.data(), *end = g + object.data.size(); g != end; ++g) {
        if (g->code == 1001) {
            all.push_back({text(g->text), {}});
            continue;
        }
        if (all.empty()) continue;
        DataItem item{g->code, {}};
        if (g->code == 1005) {
            item.value = Id{toHandle(g->text)};
        } else if (g->code < 1010) {
            item.value = text(g->text);
        } else if (g->code < 1020) {
            const Point p = Groups(g, end).point(g->code);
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
            if (part.application != u"ACAD") takeData(part, items); // a style's font, read with it
    return {std::move(items)};
}

} // namespace engine::files::dxf
