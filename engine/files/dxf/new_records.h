// Records that the readers of entities have found missing in the drawing. Until they are added, whatever names them has
// ids that no drawing gives.
#pragma once

#include "document/references.h"
#include "files/loading.h"

namespace engine::files::dxf {

class NewRecords {
public:
    template <class Record>
    RecordId<Record> add(Record record) {
        std::vector<Record> &all = std::get<Of<Record>>(added).records;
        if (all.empty() || !(all.back() == record)) all.push_back(std::move(record));
        named = true;
        return {first + std::uint32_t(all.size()) - 1};
    }
    template <class Record>
    const Record *find(RecordId<Record> id) const { // null: the drawing has it
        return isNew(id.value) ? &std::get<Of<Record>>(added).records[id.value - first] : nullptr;
    }
    static bool isNew(std::uint32_t id) { return id >= first; }
    // For a fill: the pattern's name until it is in the drawing, and how much larger it is drawn there.
    struct Pattern {
        QString name;
        double factor = 1;
    };
    Pattern add(HatchPattern pattern);
    bool named = false; // whether the entity that is being read names one of them

    void addTo(Loading &loading);
    void settle(Entity &entity) const; // then: with the real ids
    void settleRecord(auto &record) const {
        references(record, [this](auto &&reference) { resolve(reference); });
    }

private:
    static constexpr std::uint32_t first = 1u << 30;
    template <class Record>
    struct Of {
        std::vector<Record> records{};
        std::vector<RecordId<Record>> ids{}; // in the drawing
    };
    template <class Record>
    void resolve(RecordId<Record> &id) const {
        if (isNew(id.value)) id = std::get<Of<Record>>(added).ids[id.value - first];
    }
    void resolve(ImageId &) const {} // all are known before entities are read
    void resolve(LinetypeCode &code) const {
        RecordId<Linetype> own = ownLinetype(code);
        if (!isNew(own.value)) return;
        resolve(own);
        code = linetypeOwn + LinetypeCode(own.value);
    }
    template <class Record, class String>
    void resolve(const Name<Record, String> &) const {}
    template <class Record>
    void addAll(Loading &loading);

    std::tuple<Of<TextStyle>, Of<Linetype>, Of<Layer>, Of<DimensionStyle>, Of<Block>> added;
    std::vector<HatchPattern> patterns;
    std::vector<Pattern> patternsThere;
};

} // namespace engine::files::dxf
