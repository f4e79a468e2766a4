// The names and handles that the records of a drawing have in its file.
#pragma once

#include "document/document.h"
#include "files/dxf/object.h"

#include <map>

namespace engine::files::dxf {

class FileRecords {
public:
    explicit FileRecords(const Document &from);
    const Document &document;
    Handle free = 1;      // above all that entities and records have
    Handle plotStyle = 0; // of all layers
    Handle noArrow = 0;   // an empty block

    struct Named : Reference {
        bool changed = false; // the name is not quite ours: others don't allow every sign
    };
    template <class Record>
    const Named &of(RecordId<Record> id) const {
        const auto &all = std::get<Names<Record>>(names);
        const auto found = all.find(id.value);
        return found == all.end() ? all.begin()->second : found->second;
    }
    Reference linetype(LinetypeCode code) const;
    Handle arrow(const QString &block) const;      // the block record's; 0: the usual solid arrow
    double scaleOf(DimensionStyleId style) const { // of the sizes that its dimensions have of their own
        const auto found = scales.find(style);
        return found == scales.end() ? 1 : found->second;
    }

private:
    template <class Record>
    struct Names : std::map<std::uint32_t, Named> {};
    template <class Record>
    void name(const Table<Record> &table);
    std::tuple<Names<TextStyle>, Names<Linetype>, Names<Layer>, Names<DimensionStyle>, Names<Image>, Names<Block>>
        names;
    std::map<LinetypeCode, Reference> fixedLinetypes;
    std::map<DimensionStyleId, double> scales;
};

} // namespace engine::files::dxf
