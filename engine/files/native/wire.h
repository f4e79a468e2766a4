// Bytes of our own format: numbered fields in ascending order, laid out as in Protocol Buffers.
// One list of fields for each struct (fields.h) serves both the Writer and the Reader.
#pragma once

#include "document/references.h"
#include "files/repeated.h"

#include <cstring>
#include <tuple>
#include <type_traits>

namespace engine::files::native {

enum Wire : std::uint8_t { Varint = 0, Fixed64 = 1, Bytes = 2, Fixed32 = 5 };

// A line type code in a type of its own, since codes from 100 on name a record.
struct LinetypeRef {
    LinetypeCode code = 0;
    friend bool operator==(LinetypeRef, LinetypeRef) = default;
};

template <class T>
inline constexpr bool isRecordId = false;
template <class Record>
inline constexpr bool isRecordId<RecordId<Record>> = true;

// How a single value is stored; anything else is a length and its content.
template <class T>
constexpr Wire wireOf() {
    // The order of the tests counts: std::uint32_t is integral too but has to be caught before, as
    // four plain bytes, while other integers become varints.
    if constexpr (std::is_same_v<T, double>)
        return Fixed64;
    else if constexpr (std::is_same_v<T, float> || std::is_same_v<T, std::uint32_t>)
        return Fixed32;
    else if constexpr (std::is_integral_v<T> || std::is_enum_v<T> || isRecordId<T> || std::is_same_v<T, Id> ||
                       std::is_same_v<T, LinetypeRef>)
        return Varint;
    else
        return Bytes;
}

// References are written as places in their table, counted from 1; these lead there and back.
template <class Record>
struct Places {
    std::vector<std::uint32_t> places; // by id
    std::vector<RecordId<Record>> ids; // by place − 1

    // Ids 5 and then 2 make ids {5, 2}, with places[5] = 1 and places[2] = 2; the gap at 3 stays
    // 0, which means no place. Of an id added twice the later place is written, but both lead back
    // to it.
    void add(RecordId<Record> id) {
        ids.push_back(id);
        places.resize(std::max<std::size_t>(places.size(), id.value + 1));
        places[id.value] = std::uint32_t(ids.size());
    }
    std::uint32_t place(RecordId<Record> id) const { return id.value < places.size() ? places[id.value] : 0; }
    RecordId<Record> at(std::uint64_t place) const {
        return place > 0 && place <= ids.size() ? ids[place - 1] : RecordId<Record>{};
    }
};
using Tables = std::tuple<Places<TextStyle>, Places<Linetype>, Places<Layer>, Places<DimensionStyle>,
                          Places<HatchPattern>, Places<Image>, Places<Block>, Places<Layout>>;

inline constexpr std::uint64_t ownLinetypes = 1000; // in files: 1000 + place; the codes below are the fixed ones

class Writer {
public:
    explicit Writer(const Tables &known) : tables(known) {}

    // Left out when it is `fallback`, which a reader then takes.
    template <class T>
    void operator()(std::uint32_t number, const T &value, const std::type_identity_t<T> &fallback = {}) {
        if (!(value == fallback)) field(number, value);
    }
    template <class T>
    void operator()(std::uint32_t number, const std::vector<T> &values) {
        // Values with a length each take a field of their own; single ones share one field,
        // without a key for each.
        if constexpr (wireOf<T>() == Bytes) {
            for (const T &value : values)
                field(number, value);
        } else if (!values.empty()) {
            packed(number, values);
        }
    }
    template <class T>
    void operator()(std::uint32_t number, const RareList<T> &values) {
        for (const T &value : values)
            field(number, value);
    }
    template <class T, std::size_t count>
    void operator()(std::uint32_t number, const std::array<T, count> &values) {
        // Written even when all are zero, and without a fallback: the Reader leaves elements that
        // the file lacks as they were.
        packed(number, values);
    }
    template <class T>
    void operator()(std::uint32_t number, const Rare<T> &value) {
        if (value) (*this)(number, std::optional<T>(*value));
    }
    template <class T>
    void operator()(std::uint32_t number, const std::optional<T> &value) {
        // What counts is whether there is a value, not which: a 0 that is present is stored and
        // stays different from none.
        if (value) field(number, *value);
    }
    // The field `first + index`: its number tells the type.
    template <class... Types>
    bool alternatives(std::uint32_t first, const std::variant<Types...> &value) {
        std::visit([&](const auto &v) { field(first + std::uint32_t(value.index()), v); }, value);
        return true;
    }
    template <class Content>
    void nested(std::uint32_t number, Content content) {
        // The key of a field: for number 16 and Bytes it is 16 * 8 + 2 = 130, which takes two
        // bytes, while numbers up to 15 take one.
        varint(number << 3 | Bytes);
        const qsizetype start = out.size();
        // The length is known only after the content has been written, straight into `out`. One
        // byte is reserved; 300 bytes of content need two, 172 and 2, so the first goes into the
        // room and the second is inserted, which moves the content along.
        out.append('\0'); // the room for a length below 128
        content();
        char bytes[10];
        int count = 0;
        std::uint64_t length = std::uint64_t(out.size() - start - 1);
        for (; length > 127; length >>= 7)
            bytes[count++] = char(length | 128);
        bytes[count++] = char(length);
        out[start] = bytes[0];
        if (count > 1) out.insert(start + 1, bytes + 1, count - 1);
    }

    QByteArray out;

private:
    template <class T>
    void field(std::uint32_t number, const T &value) {
        if constexpr (wireOf<T>() != Bytes) {
            varint(number << 3 | wireOf<T>());
            single(value);
        } else if constexpr (std::is_same_v<T, QString>) {
            field(number, value.toUtf8());
        } else if constexpr (std::is_same_v<T, QByteArray>) {
            varint(number << 3 | Bytes);
            varint(std::uint64_t(value.size()));
            out.append(value);
        } else if constexpr (std::is_same_v<T, Point>) {
            varint(number << 3 | Bytes);
            // This byte is the length: x and y, with z only when it is not 0. The Reader tells the
            // two cases by it.
            out.append(char(value.z == 0 ? 16 : 24));
            single(value.x);
            single(value.y);
            if (value.z != 0) single(value.z);
        } else {
            nested(number, [&] { fields(*this, value); });
        }
    }
    template <class Values>
    void packed(std::uint32_t number, const Values &values) {
        nested(number, [&] {
            for (const auto &value : values)
                single(value);
        });
    }
    // One value without its key. An enum goes as its underlying type. Signed integers are folded
    // so that small negative ones stay short: 0, -1, 1, -2 become 0, 1, 2, 3. A line type that
    // names a record becomes 1000 plus its place.
    template <class T>
    void single(const T &value) {
        if constexpr (std::is_floating_point_v<T>)
            if (!std::isfinite(value)) return single(T{}); // which would be read as damage
        if constexpr (wireOf<T>() != Varint)
            out.append(reinterpret_cast<const char *>(&value), sizeof value);
        else if constexpr (std::is_same_v<T, Id>)
            varint(value.value);
        else if constexpr (std::is_same_v<T, LinetypeRef>)
            varint(ownLinetype(value.code) ? ownLinetypes + place(ownLinetype(value.code)) : std::uint64_t(value.code));
        else if constexpr (isRecordId<T>)
            varint(place(value));
        else if constexpr (std::is_enum_v<T>)
            single(std::underlying_type_t<T>(value));
        else if constexpr (std::is_signed_v<T>)
            varint((std::uint64_t(value) << 1) ^ std::uint64_t(std::int64_t(value) >> 63));
        else
            varint(value);
    }
    template <class Record>
    std::uint32_t place(RecordId<Record> id) const {
        return std::get<Places<Record>>(tables).place(id);
    }
    void varint(std::uint64_t value) {
        // Seven bits a byte, lowest first, with the top bit set on all but the last: 300 becomes
        // 172 and 2.
        for (; value > 127; value >>= 7)
            out.append(char(value | 128));
        out.append(char(value));
    }

    const Tables &tables;
};

// Trusts no byte: whatever does not fit sets `damaged` and reads as the field's fallback.
class Reader {
public:
    Reader(QByteArrayView data, const Tables &known, bool &damaged)
        : at(data.data()), end(at + data.size()), tables(known), bad(damaged) {
        next();
    }

    template <class T>
    void operator()(std::uint32_t wanted, T &value, const std::type_identity_t<T> &fallback = {}) {
        // Set first, so that a field which is absent or of the wrong type does not leave an
        // earlier value behind.
        value = fallback;
        if (seek(wanted)) field(value);
    }
    template <class T>
    void operator()(std::uint32_t wanted, std::vector<T> &values) {
        values.clear();
        // Both field and packed go on to the next key, which is what ends this loop. Several
        // packed fields of the same number are joined.
        while (seek(wanted)) {
            if constexpr (wireOf<T>() == Bytes) {
                field(values.emplace_back());
            } else {
                packed([&] { return &values.emplace_back(); });
            }
        }
    }
    template <class T>
    void operator()(std::uint32_t wanted, RareList<T> &values) {
        std::vector<T> all;
        (*this)(wanted, all);
        values = std::move(all);
    }
    template <class T, std::size_t count>
    void operator()(std::uint32_t wanted, std::array<T, count> &values) {
        std::size_t index = 0;
        if (seek(wanted)) packed([&] { return index < count ? &values[index++] : nullptr; });
    }
    template <class T>
    void operator()(std::uint32_t wanted, Rare<T> &value) {
        value.clear();
        if (seek(wanted)) {
            T content{};
            field(content);
            value = Rare<T>(std::move(content));
        }
    }
    template <class T>
    void operator()(std::uint32_t wanted, std::optional<T> &value) {
        value.reset();
        if (seek(wanted)) field(value.emplace());
    }
    // False for an alternative that this version does not know.
    template <class... Types>
    bool alternatives(std::uint32_t first, std::variant<Types...> &value) {
        // Goes no further than the first number that is `first` or above; which one it is tells
        // the alternative. With 16 and three alternatives, 16 to 18 are read, while 19 or the end
        // of the data gives false.
        seek(first);
        if (!number || number < first || number - first >= sizeof...(Types)) return false;
        [&]<std::size_t... index>(std::index_sequence<index...>) {
            // Kept apart because field moves `number` on. The fold turns this run-time index into
            // a compile-time one: it compares one after the other and stops at the match.
            const std::size_t wanted = number - first;
            (void)((wanted == index && (field(value.template emplace<index>()), true)) || ...);
        }
        (std::index_sequence_for<Types...>());
        return true;
    }
    // The content of a nested field, to be read later or elsewhere.
    bool nested(std::uint32_t wanted, QByteArrayView &content) {
        if (!seek(wanted)) return false;
        // Only a view, so the data has to stay as long as it is used. Asking again gives the next
        // field of the same number.
        content = bytes();
        next();
        return true;
    }

private:
    // Skips what this version does not know, up to the wanted field.
    bool seek(std::uint32_t wanted) {
        // The wire type is enough to step over a value of unknown meaning. Fields passed here are
        // gone, so callers must ask in ascending order.
        while (number && number < wanted) {
            if (wire == Varint)
                varint();
            else if (wire == Bytes)
                bytes();
            else
                nextBytes(wire == Fixed64 ? 8 : 4);
            next();
        }
        return number && number == wanted;
    }
    void next() {
        // Kept to check the order: the same number may come again, for lists, but a lower one is
        // damage, and so is 0.
        const std::uint32_t before = number;
        number = 0;
        if (at == end) return;
        const std::uint64_t key = varint();
        wire = Wire(key & 7);
        if (key >> 3 > 0xFFFFFF || key >> 3 < std::max(before, 1u) ||
            (wire != Varint && wire != Fixed64 && wire != Bytes && wire != Fixed32))
            return fail();
        number = std::uint32_t(key >> 3);
    }
    // Ends this Reader only: nothing is left, so later fields take their fallback. An outer Reader
    // has already stepped over the content and goes on behind it, but shares the flag.
    void fail() {
        bad = true;
        at = end;
        number = 0;
    }

    template <class T>
    void field(T &value) {
        if (wire != wireOf<T>()) return fail();
        if constexpr (wireOf<T>() != Bytes) {
            single(value);
        } else {
            const QByteArrayView content = bytes();
            if constexpr (std::is_same_v<T, QString>) {
                value = repeated(QString::fromUtf8(content));
            } else if constexpr (std::is_same_v<T, QByteArray>) {
                value = content.toByteArray();
            } else if constexpr (std::is_same_v<T, Point>) {
                if (content.size() != 16 && content.size() != 24) return fail();
                value = {real<double>(content.data()), real<double>(content.data() + 8),
                         content.size() == 24 ? real<double>(content.data() + 16) : 0};
            } else {
                Reader reader(content, tables, bad);
                fields(reader, value);
            }
        }
        next();
    }
    template <class Next>
    void packed(Next place) {
        if (wire != Bytes) return fail();
        // The window is narrowed to the list, so that single cannot read beyond it, and then set
        // back. A value that breaks off ends the list but not the fields after it.
        const char *const outer = end;
        const QByteArrayView content = bytes();
        const char *const after = at;
        at = content.data();
        end = at + content.size();
        while (at != end) {
            auto *value = place();
            if (!value) break;
            single(*value);
        }
        at = after;
        end = outer;
        next();
    }
    template <class T>
    void single(T &value) {
        if constexpr (wireOf<T>() != Varint) {
            if (const char *from = nextBytes(sizeof value)) value = real<T>(from);
        } else if constexpr (std::is_same_v<T, Id>) {
            value.value = varint();
        } else if constexpr (std::is_same_v<T, LinetypeRef>) {
            const std::uint64_t code = varint();
            const auto own =
                code > ownLinetypes ? std::get<Places<Linetype>>(tables).at(code - ownLinetypes) : RecordId<Linetype>{};
            // Below 1000 the code stands as it is. 1003 becomes the third line type of the table;
            // 1000, or a place that the table lacks, becomes by layer, which the next line
            // overrules only when a record was found.
            value.code = code < ownLinetypes ? LinetypeCode(code) : linetypeByLayer;
            if (own) value.code = linetypeOwn + LinetypeCode(own.value);
        } else if constexpr (std::is_enum_v<T>) {
            std::underlying_type_t<T> code;
            single(code);
            value = T(code);
        } else if constexpr (std::is_signed_v<T>) {
            const std::uint64_t v = varint();
            // Unfolds what the Writer folded: 3 is 1 with the lowest bit set, and 1 ^ -1 gives -2.
            value = T(std::int64_t(v >> 1) ^ -std::int64_t(v & 1));
        } else {
            value = T(varint());
        }
    }
    template <class Record>
    void single(RecordId<Record> &value) {
        value = std::get<Places<Record>>(tables).at(varint());
    }
    template <class T>
    T real(const char *from) {
        T value;
        // Copied, because a number can start at any byte and need not be aligned for its type.
        std::memcpy(&value, from, sizeof value);
        if constexpr (std::is_floating_point_v<T>) {
            if (!std::isfinite(value)) { // endless is the window that was once stored for an empty drawing
                bad = bad || std::isnan(value);
                value = 0;
            }
        }
        return value;
    }
    const char *nextBytes(std::size_t count) {
        // Compares with what is left before moving `at`, so that it does not get behind the end;
        // bytes() does the same with whatever length the file claims.
        if (std::size_t(end - at) < count) {
            fail();
            return nullptr;
        }
        at += count;
        return at - count;
    }
    QByteArrayView bytes() {
        const std::uint64_t length = varint();
        if (length > std::uint64_t(end - at)) {
            fail();
            return {};
        }
        at += length;
        return {at - length, qsizetype(length)};
    }
    std::uint64_t varint() {
        std::uint64_t value = 0;
        // At most ten bytes, enough for 64 bits. Data that ends in the middle, or a tenth byte
        // that promises more, is damage and reads as 0.
        for (int shift = 0; shift < 64; shift += 7) {
            if (at == end) break;
            const std::uint8_t byte = std::uint8_t(*at++);
            value |= std::uint64_t(byte & 127) << shift;
            if (byte < 128) return value;
        }
        fail();
        return 0;
    }

    const char *at, *end;
    const Tables &tables;
    bool &bad;
    // Goes with `wire`: both come from a key already read, so `at` stands at the value of this
    // field.
    std::uint32_t number = 0; // of the field that comes next; 0: none
    Wire wire = Varint;
};

template <class Archive>
inline constexpr bool reads = std::is_same_v<Archive, Reader>;
// What a list of fields is given: only the Reader may write into it.
template <class Archive, class Struct>
using Of = std::conditional_t<reads<Archive>, Struct, const Struct>;

} // namespace engine::files::native
