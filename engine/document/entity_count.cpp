/*
 * Adds up the entities of a space, where an insert counts as one plus all that its block's space
 * holds; each space is summed once and then looked up.
 */
#include "document/entity_count.h"

#include <unordered_map>

namespace engine {

double entityCount(const Document &document, SpaceId space) {
    // Doubles, as nesting multiplies: ten levels of 100 inserts each make 1e20, past 64 bits.
    std::unordered_map<std::uint32_t, double> counts;
    const auto count = [&](const auto &self, SpaceId in) -> double {
        if (const auto known = counts.find(in.value); known != counts.end()) return known->second;
        double sum = 0;
        for (const EntityPtr &entity : document.entities(in)) {
            const Insert *insert = entity->as<Insert>();
            const Block *block = insert ? document.blocks().find(insert->block) : nullptr;
            sum += 1 + (block ? self(self, block->space) : 0);
        }
        return counts[in.value] = sum;
    };
    return count(count, space);
}

} // namespace engine
