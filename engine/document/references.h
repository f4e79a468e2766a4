// Every place where an entity or a record names another record, walked by one function for each.
// visit gets a RecordId<…> &, a LinetypeCode &, or a Name<…> for records that are named by text.
#pragma once

#include "document/tables.h"

#include <type_traits>

namespace engine {

// The type says in which table the text is to be looked up, which the string alone could not. As
// it holds a reference, assigning to text renames in the owner itself.
template <class Record, class String>
struct Name {
    String &text; // const or not, as the owner is
};

// The record of a line type code; none for the fixed ones, by layer and by block.
inline RecordId<Linetype> ownLinetype(LinetypeCode code) {
    // A code of linetypeOwn + 5 gives id 5; codes up to linetypeOwn give 0, which stands for no
    // record.
    const bool own = code > linetypeOwn && code != linetypeByLayer && code != linetypeByBlock;
    return {own ? static_cast<std::uint32_t>(code - linetypeOwn) : 0};
}

namespace detail {
// Rarely used details are skipped when absent. A const owner is only read, while one that may
// change goes through edit, so pass const when nothing is to be written.
template <class R, class Visit>
void look(R &rare, Visit visit) {
    if (!rare) return;
    if constexpr (std::is_const_v<R>)
        visit(*rare);
    else
        rare.edit(visit);
}
template <class Record, class Visit, class String>
void byName(String &text, Visit &visit) {
    if (!text.isEmpty()) visit(Name<Record, String>{text});
}
} // namespace detail

// The same walk serves to read and to rewrite, depending on whether the entity is const. The
// visitor must accept all three forms of reference, and a field left out here would make a record
// in use look unused and be purged.
template <class E, class Visit>
requires std::same_as<std::remove_const_t<E>, Entity>
void references(E &entity, Visit visit) {
    using detail::byName, detail::look;
    visit(entity.layer);
    visit(entity.linetype);
    const auto attribute = [&](auto &a) {
        visit(a.layer);
        visit(a.text.style);
    };
    std::visit(
        [&](auto &shape) {
            using S = std::remove_cvref_t<decltype(shape)>;
            if constexpr (requires { shape.fill; })
                look(shape.fill, [&](auto &fill) {
                    // The kind decides which table the one name field belongs to; other kinds of
                    // fill refer to nothing.
                    if (fill.kind == Fill::Picture) byName<Image>(fill.name, visit);
                    if (fill.kind == Fill::BlockTile) byName<Block>(fill.name, visit);
                    if (fill.kind == Fill::Pattern) byName<HatchPattern>(fill.name, visit);
                });
            if constexpr (std::same_as<S, Text> || std::same_as<S, ArcText> || std::same_as<S, Dimension>)
                visit(shape.style);
            if constexpr (std::same_as<S, MultilineText>) visit(shape.text.style);
            if constexpr (std::same_as<S, AttributeDefinition>) look(shape.attribute, attribute);
            if constexpr (std::same_as<S, ImageReference>) visit(shape.image);
            if constexpr (std::same_as<S, Insert>) {
                visit(shape.block);
                for (auto &a : shape.attributes)
                    attribute(a);
            }
            if constexpr (std::same_as<S, Dimension>)
                look(shape.own, [&](auto &own) {
                    // Only what the dimension overrides is visited here; its style was visited
                    // above and brings its own references when the tables are walked.
                    if (own.textStyle) visit(*own.textStyle);
                    if (own.arrowBlock) byName<Block>(*own.arrowBlock, visit);
                });
            if constexpr (std::same_as<S, Viewport>)
                look(shape.frozen, [&](auto &layers) {
                    for (auto &layer : layers)
                        visit(layer);
                });
        },
        entity.shape);
}

// Records without references, such as images, pass through without a visit, so callers can walk
// every table alike.
template <class R, class Visit>
requires(!std::same_as<std::remove_const_t<R>, Entity>) void references(R &record, Visit visit) {
    using T = std::remove_const_t<R>;
    if constexpr (std::same_as<T, Layer>) visit(record.linetype);
    // A text style can be in use through a line type alone.
    if constexpr (std::same_as<T, Linetype>)
        for (auto &element : record.elements)
            visit(element.style);
    if constexpr (std::same_as<T, DimensionStyle> || std::same_as<T, Current>) visit(record.textStyle);
    if constexpr (std::same_as<T, DimensionStyle>) detail::byName<Block>(record.arrowBlock, visit);
    if constexpr (std::same_as<T, Current>) {
        visit(record.layer);
        visit(record.linetype);
        visit(record.dimensionStyle);
    }
}

} // namespace engine
