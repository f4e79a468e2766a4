// One object of a drawing as a list of groups, each a code and a value: what DXF files consist of, and DWG files amount
// to. The codes are those of DXF.
#pragma once

#include "document/entity.h"

#include <QByteArray>
#include <cstring>
#include <vector>

namespace engine::files::dxf {

struct Group {
    int code = 0;
    double number = 0;
    QByteArray text{}; // as in the file, in its encoding; mostly a view of the file's bytes

    std::uint64_t handle() const; // 0: the group holds no handle
};

// The type of a code's value. Handles are hexadecimal texts, or numbers without a text; chunks are bytes as
// hexadecimal text.
enum class Value : std::uint8_t { Text, Real, Int16, Int32, Int64, Bool, Handle, Chunk };
Value valueOf(int code);

using Handle = std::uint64_t;

// Groups in their order, to walk or to ask. The first of a code answers; a code that is missing reads as the fallback.
class Groups {
public:
    Groups(const Group *from, const Group *to) : first(from), last(to) {}
    const Group *begin() const { return first; }
    const Group *end() const { return last; }

    const Group *find(int code) const {
        for (const Group *g = first; g != last; ++g)
            if (g->code == code) return g;
        return nullptr;
    }
    bool has(int code) const { return find(code) != nullptr; }
    double real(int code, double fallback = 0) const {
        const Group *g = find(code);
        return g ? g->number : fallback;
    }
    int integer(int code, int fallback = 0) const;
    QByteArray text(int code) const {
        const Group *g = find(code);
        return g ? g->text : QByteArray();
    }
    Handle handle(int code) const {
        const Group *g = find(code);
        return g ? g->handle() : 0;
    }
    Point point(int code, Point fallback = {}) const;                // also code + 10 and code + 20
    double angle(int code) const { return real(code) * (pi / 180); } // degrees in files

    // Lists: every item begins with the same code. use(const Groups &) gets each, up to the next one.
    void each(int code, auto use) const {
        for (const Group *item = first, *next = first; item != last; item = next) {
            next = std::find_if(item + 1, last, [code](const Group &g) { return g.code == code; });
            if (item->code == code) use(Groups(item, next));
        }
    }
    std::vector<double> reals(int code) const;
    std::vector<Point> points(int code) const;

private:
    const Group *first, *last;
};

// A record that an object refers to: DXF has its name, DWG its handle, which stands in the group's number.
struct Reference {
    QByteArray name;
    Handle handle = 0;
};

struct Object {
    QByteArray type;
    std::vector<Group> groups;     // without what applications put in between
    std::vector<Group> data;       // extended data, each part from its 1001 on
    std::vector<Group> embedded{}; // another object in it: of a text its columns

    operator Groups() const { return {groups.data(), groups.data() + groups.size()}; }
    // What stands behind the marker of that name, up to the next one; everything where there are none. The marker is
    // 100 for a subclass, 1001 for the extended data of an application.
    Groups part(QByteArrayView name, int marker = 100) const;

    void clear() {
        groups.clear();
        embedded.clear();
        data.clear();
    }
    // To build one.
    void add(int code, const char *literal) {
        groups.push_back({code, 0, QByteArray::fromRawData(literal, qsizetype(std::strlen(literal)))});
    }
    void add(int code, QByteArray text) { groups.push_back({code, 0, std::move(text)}); }
    void add(int code, const Reference &record) { groups.push_back({code, double(record.handle), record.name}); }
    void add(int code, double number) { groups.push_back({code, std::isfinite(number) ? number : 0}); }
    void add(int code, int number) { groups.push_back({code, double(number)}); }
    void add(std::initializer_list<std::pair<int, double>> numbers) {
        for (const auto &[code, number] : numbers)
            add(code, number);
    }
    void add(int code, Point point);     // also code + 10 and code + 20
    void addFlat(int code, Point point); // without z
    void addHandle(int code, Handle handle) { groups.push_back({code, double(handle)}); }
    void addAngle(int code, double radians) { add(code, radians * (180 / pi)); }
};

} // namespace engine::files::dxf
