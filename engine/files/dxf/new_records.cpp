#include "files/dxf/new_records.h"

#include "files/exchange/hatches.h"

namespace engine::files::dxf {
namespace {

const QChar patternMark = QChar(0xFFFF); // begins the name of a new pattern, with its place behind

// The record of that name, or this one.
template <class Record>
RecordId<Record> recordIn(Loading &loading, Record record) {
    const RecordId<Record> there = loading.document().table<Record>().id(record.name);
    return there ? there : loading.add(std::move(record));
}

// A dimension that writes its numbers otherwise than its style has a style of its own, which no list shows.
DimensionStyleId hiddenStyleIn(Loading &loading, DimensionStyle style) {
    const QString name = style.name;
    for (int number = 2;; ++number) {
        style.name = name + u'_' + QString::number(number);
        const DimensionStyle *there = loading.document().dimensionStyles().find(style.name);
        if (!there) return loading.add(std::move(style));
        if (there->hidden && there->properties == style.properties) return there->id;
    }
}

} // namespace

NewRecords::Pattern NewRecords::add(HatchPattern pattern) {
    named = true;
    for (std::size_t i = 0; i < patterns.size(); ++i)
        if (patterns[i].name == pattern.name)
            if (const auto factor = patternRatio(patterns[i], pattern))
                return {patternMark + QString::number(i), *factor};
    patterns.push_back(std::move(pattern));
    return {patternMark + QString::number(patterns.size() - 1)};
}

template <class Record>
void NewRecords::addAll(Loading &loading) {
    auto &[records, ids] = std::get<Of<Record>>(added);
    for (Record &record : records) {
        settleRecord(record);
        if constexpr (std::is_same_v<Record, DimensionStyle>)
            if (record.hidden) {
                ids.push_back(hiddenStyleIn(loading, std::move(record)));
                continue;
            }
        ids.push_back(recordIn(loading, std::move(record)));
    }
}

void NewRecords::addTo(Loading &loading) {
    addAll<TextStyle>(loading); // a kind comes after the kinds that it names
    addAll<Linetype>(loading);
    addAll<Layer>(loading);
    addAll<DimensionStyle>(loading);
    addAll<Block>(loading);
    for (HatchPattern &pattern : patterns) {
        const auto [name, factor] = patternIn(loading.document(), std::move(pattern));
        patternsThere.push_back({name, factor});
    }
}

void NewRecords::settle(Entity &entity) const {
    settleRecord(entity);
    Rare<Fill> *fill = fillOf(entity.shape);
    if (!fill || !*fill || !(*fill)->name.startsWith(patternMark)) return;
    fill->edit([&](Fill &own) {
        const Pattern &there = patternsThere[own.name.sliced(1).toULongLong()];
        own.name = there.name;
        own.scale *= there.factor;
    });
}

} // namespace engine::files::dxf
