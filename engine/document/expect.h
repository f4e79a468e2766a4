// For walks through all entities of a space.
#pragma once

#include "document/entity.h"

namespace engine {

// Entities lie all over the memory, which takes longer to answer than most of them to be looked at: those that come
// next are asked for ahead. Inline by force, as the compiler leaves out calls that change nothing.
inline constexpr std::size_t expected = 12; // so many further on
#ifdef __GNUC__
[[gnu::always_inline]] inline void expectNext(const std::vector<EntityPtr> &entities, std::size_t now) {
    constexpr std::size_t line = 64;
    if (now + expected >= entities.size()) return;
    const auto *next = reinterpret_cast<const char *>(entities[now + expected].get());
    __builtin_prefetch(next);
    __builtin_prefetch(next + line);
    __builtin_prefetch(next + 2 * line);
}
#else
inline void expectNext(const std::vector<EntityPtr> &, std::size_t) {}
#endif

} // namespace engine
