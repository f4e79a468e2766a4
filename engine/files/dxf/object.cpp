/*
 * Turns flat lists of groups into typed values and builds points back into groups. valueOf sorts
 * codes into kinds; handles, integers, points and lists are read on demand from a span that does
 * not own its groups, so the Object behind a Groups must outlive it and not grow meanwhile. part()
 * narrows an object to one subclass or application, and the same queries then run on what it
 * returns.
 */
#include "files/dxf/object.h"

#include <charconv>

namespace engine::files::dxf {

Value valueOf(int code) {
    struct Range {
        int last;
        Value value;
    };
    using enum Value;
    static constexpr Range ranges[] = {
        {4, Text},     {5, Handle},    {9, Text},     {59, Real},   {79, Int16},   {99, Int32},   {104, Text},
        {105, Handle}, {149, Real},    {169, Int64},  {179, Int16}, {239, Real},   {289, Int16},  {299, Bool},
        {309, Text},   {319, Chunk},   {369, Handle}, {389, Int16}, {399, Handle}, {409, Int16},  {419, Text},
        {429, Int32},  {439, Text},    {459, Int32},  {469, Real},  {479, Text},   {481, Handle}, {1003, Text},
        {1004, Chunk}, {1005, Handle}, {1009, Text},  {1059, Real}, {1070, Int16}, {1071, Int32}};
    static const std::array<Value, 1072> table = [] {
        std::array<Value, 1072> values{};
        std::size_t code_ = 0;
        // A range begins where the one before it ended, so the list must stay ascending: 40 is
        // past 9 and within 59, hence Real.
        for (const Range &range : ranges)
            while (code_ <= std::size_t(range.last))
                values[code_++] = range.value;
        return values;
    }();
    return code >= 0 && code < int(table.size()) ? table[std::size_t(code)] : Text;
}

static Handle toHandle(QByteArrayView text) {
    const char *from = text.begin(), *to = text.end();
    while (from != to && *from == ' ')
        ++from;
    Handle value = 0;
    // Text that is unreadable or too large gives 0, which stands for no handle; "1F" gives 31.
    return std::from_chars(from, to, value, 16).ec == std::errc() ? value : 0;
}

std::uint64_t Group::handle() const {
    return text.isEmpty() ? Handle(std::max(number, 0.)) : toHandle(text);
}

int Groups::integer(int code, int fallback) const {
    const Group *g = find(code);
    // NaN fails this comparison too, so the cast stays within the range of int.
    return g && std::abs(g->number) < 2147483648.0 ? int(g->number) : fallback;
}

Point Groups::point(int code, Point fallback) const {
    const Group *g = find(code);
    if (!g) return fallback;
    Point p{g->number, 0, 0}; // the rest follows at once
    // y and z count only right behind x, as in 10, 20, 30. A 10 followed by a 40 gives y = 0, not
    // the fallback's y.
    if (++g != last && g->code == code + 10) {
        p.y = g->number;
        if (++g != last && g->code == code + 20) p.z = g->number;
    }
    return p;
}

std::vector<double> Groups::reals(int code) const {
    std::vector<double> all;
    each(code, [&](const Groups &item) { all.push_back(item.real(code)); });
    return all;
}

std::vector<Point> Groups::points(int code) const {
    std::vector<Point> all;
    each(code, [&](const Groups &item) { all.push_back(item.point(code)); });
    return all;
}

Groups Object::part(QByteArrayView name, int marker) const {
    const std::vector<Group> &all = marker == 1001 ? data : groups;
    const Group *from = all.data(), *const end = from + all.size();
    const auto begins = [&](const Group &g) { return g.code == marker; };
    const Group *found = std::find_if(from, end, [&](const Group &g) { return begins(g) && g.text == name; });
    // Where there are markers but none of this name, the span is empty, so that a missing part is
    // not answered from another one.
    if (found == end) return std::any_of(from, end, begins) ? Groups(end, end) : Groups(from, end);
    return {found + 1, std::find_if(found + 1, end, begins)};
}

void Object::add(int code, Point point) {
    addFlat(code, point);
    add(code + 20, point.z);
}
void Object::addFlat(int code, Point point) {
    add(code, point.x);
    add(code + 10, point.y);
}

} // namespace engine::files::dxf
