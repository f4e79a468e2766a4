#include "document/construction_lines.h"

namespace engine {

bool isEndless(const Foreign &foreign) {
    return (foreign.type == u"XLINE" || foreign.type == u"RAY") && !foreign.lines.empty() &&
           foreign.lines.front().size() == 2;
}

Line partOf(const Foreign &endless, const Box &region) {
    const Point from = endless.lines.front()[0], to = endless.lines.front()[1];
    const double size = distance(from, to);
    double far = size;
    if (!region.empty())
        for (const Point corner : region.corners())
            far = std::max(far, distance(from, corner));
    if (!(size > 0) || !std::isfinite(far)) return {from, from};
    // Its length changes rarely, so that dashes stay in their places; no end or middle comes near the region.
    const Point reach = (to - from) * (std::exp2(std::ceil(std::log2(far)) + 2) / size);
    return {endless.type == u"RAY" ? from : from - reach, from + reach};
}

} // namespace engine
