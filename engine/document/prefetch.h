// Fetches entities into the cache ahead of a walk through all of a space.
#pragma once

#include "document/entity.h"

namespace engine {

// Entities lie all over the memory, and fetching one takes longer than most work on it. Inline by force, as the
// compiler leaves out calls that change nothing.
#ifdef __GNUC__
[[gnu::always_inline]] inline void prefetch(const EntityPtr &entity) {
    constexpr std::size_t line = 64;
    const auto *first = reinterpret_cast<const char *>(entity.get());
    __builtin_prefetch(first);
    __builtin_prefetch(first + line);
    __builtin_prefetch(first + 2 * line);
}
[[gnu::always_inline]] inline void prefetchNext(const std::vector<EntityPtr> &entities, std::size_t now) {
    constexpr std::size_t ahead = 12;
    if (now + ahead < entities.size()) prefetch(entities[now + ahead]);
}
#else
inline void prefetch(const EntityPtr &) {}
inline void prefetchNext(const std::vector<EntityPtr> &, std::size_t) {}
#endif

} // namespace engine
