// One description of an object serves both directions: fields(f, object) names its values in the order of the file,
// and f is a FieldReader or a FieldWriter. A value that nobody needs is given as a constant: read and forgotten,
// written as it stands there.
#pragma once

#include "files/code_pages.h"
#include "files/dwg/bits.h"
#include "geometry/point.h"

#include <QString>
#include <optional>

namespace engine::files::dwg {

// Whether an object owns the one that it refers to, and needs it. Readers don't care, writers must say it.
enum Link : unsigned { Own = 0, SoftOwner = 2, HardOwner = 3, SoftPointer = 4, HardPointer = 5 };

struct Colour {
    int index = 256;                    // 0 by block, 256 by layer
    std::optional<std::uint32_t> rgb{}; // true colour 0xRRGGBB
};

// Values of one application that hang on an object.
struct ExtendedData {
    Handle application = 0;
    QByteArray bytes;
};

class FieldReader {
public:
    static constexpr bool reading = true;

    FieldReader(Version version, int codePage) : release(version), page(codePage) {}
    // Reads the beginning of an object, up to its own fields.
    FieldReader(Version version, int codePage, QByteArrayView objects, std::uint64_t offset);
    // Header variables and classes: a section between its sentinels. True when its check sum is right.
    bool openSection(QByteArrayView section, int maintenance);

    unsigned type = 0;
    Handle own = 0;
    std::vector<ExtendedData> extended;
    bool soundSum = true;
    std::size_t wholeSize = 0; // of the whole object, with its check sum
    BitReader data, texts, links;

    bool since(Version version) const { return release >= version; }
    int codePage() const { return page; }
    // Fields end where their streams do; anything else means that they were read wrongly.
    bool atEnd() const { return data.left() == 0 && texts.left() == 0 && links.left() < 8; }

    static void set(auto &x, auto value) { x = static_cast<std::remove_reference_t<decltype(x)>>(value); }
    void b(auto &&...x) { (set(x, data.b()), ...); }
    void bb(auto &&...x) { (set(x, data.bb()), ...); }
    void rc(auto &&...x) { (set(x, data.rc()), ...); }
    void rl(auto &&...x) { (set(x, data.rl()), ...); }
    void bs(auto &&...x) { (set(x, data.bs()), ...); }
    void bl(auto &&...x) { (set(x, data.bl()), ...); }
    void bll(auto &&...x) { (set(x, data.bll()), ...); }
    void rd(auto &&...x) { ((x = data.rd()), ...); }
    void bd(auto &&...x) { ((x = data.bd()), ...); }
    void dd(double &x, double known) { x = data.dd(known); }
    void bits(unsigned count, unsigned &&x) { x = static_cast<unsigned>(data.bits(count)); }
    void point(auto &&...p) { ((p.x = data.bd(), p.y = data.bd(), p.z = data.bd()), ...); }
    void point2(auto &&...p) { ((p.x = data.rd(), p.y = data.rd()), ...); }
    void normal(Point &n) {
        n = {0, 0, 1};
        if (!since(Version::R2000) || !data.b()) point(n);
    }
    void thickness(double &x) { x = since(Version::R2000) && data.b() ? 0 : data.bd(); }
    void t(auto &&...x) { ((x = text()), ...); }
    void h(unsigned /*code*/, auto &&...x) { ((x = linkBits().handle(own)), ...); }
    void inlineHandle(Handle &x) { x = data.handle(own); }
    void colour(Colour &c);
    void colour(Colour &&c) { colour(c); }

    // A list whose length was read before; each item takes at least one bit of the object.
    void list(auto &items, std::uint64_t count, auto item) {
        if (count > data.left() + texts.left() + links.left()) throw Damaged("impossible count");
        items.resize(count);
        for (auto &x : items)
            item(x);
    }
    void handles(unsigned code, std::vector<Handle> &items, std::uint64_t count) {
        if (count > linkBits().left() / 8) throw Damaged("impossible count");
        items.resize(count);
        for (Handle &x : items)
            h(code, x);
    }
    void raw(QByteArray &x, std::uint64_t count) { x = data.bytes(count); }
    void skip(std::uint64_t byteCount) { data.skip(byteCount <= data.left() / 8 ? byteCount * 8 : data.left() + 1); }
    void bitSize14() { // in R14 the size of the data stands among the common fields
        if (release == Version::R14) splitAt(data.rl());
    }

private:
    BitReader &linkBits() { return oneStream ? data : links; }
    QString text();
    void splitAt(std::uint64_t bit); // the data end there, counted from the object's start

    Version release;
    int page;
    bool oneStream = false; // handles stand among the data
    std::size_t start = 0;
};

class FieldWriter {
public:
    static constexpr bool reading = false;

    explicit FieldWriter(bool one = false) : oneStream(one) {}

    BitWriter data, links;

    void begin(unsigned type, Handle own); // a new object; extended data may follow, then its fields
    void extended(const std::vector<ExtendedData> &parts);
    const QByteArray &finished(); // the whole object with its check sum; good until the next one

    static constexpr bool since(Version version) { return version <= Version::R2000; }

    void b(const auto &...x) { (data.b(static_cast<bool>(x)), ...); }
    void bb(const auto &...x) { (data.bb(static_cast<unsigned>(x)), ...); }
    void rc(const auto &...x) { (data.rc(static_cast<unsigned>(x)), ...); }
    void rl(const auto &...x) { (data.rl(static_cast<std::uint32_t>(x)), ...); }
    void bs(const auto &...x) { (data.bs(static_cast<int>(x)), ...); }
    void bl(const auto &...x) { (data.bl(static_cast<std::int64_t>(x)), ...); }
    void bll(const auto &...) {} // never in R2000
    void rd(const auto &...x) { (data.rd(finite(x)), ...); }
    void bd(const auto &...x) { (data.bd(finite(x)), ...); }
    void dd(double x, double known) { data.dd(finite(x), finite(known)); }
    void bits(unsigned count, unsigned x) { data.bits(x, count); }
    void point(const auto &...p) { (bd(p.x, p.y, p.z), ...); }
    void point2(const auto &...p) { (rd(p.x, p.y), ...); }
    void normal(const Point &n) {
        const bool usual = n == Point{0, 0, 1};
        data.b(usual);
        if (!usual) point(n);
    }
    void thickness(double x) {
        data.b(x == 0);
        if (x != 0) bd(x);
    }
    void t(const auto &...x) { (text(x), ...); }
    void h(unsigned code, const auto &...x) { ((oneStream ? data : links).handle(x, code), ...); }
    void inlineHandle(Handle x) { data.handle(x, Own); }
    void colour(const Colour &c) { data.bs(c.index); }
    void list(auto &items, std::uint64_t, auto item) {
        for (auto &x : items)
            item(x);
    }
    void handles(unsigned code, const std::vector<Handle> &items, std::uint64_t) {
        for (const Handle x : items)
            h(code, x);
    }
    void raw(const QByteArray &x, std::uint64_t count) {
        data.append(x.leftJustified(static_cast<qsizetype>(count), '\0', true));
    }
    void skip(std::uint64_t) {}
    void bitSize14() {}

private:
    static double finite(double x) { return std::isfinite(x) ? x : 0; } // other programs refuse anything else
    void text(const QString &text);

    bool oneStream; // handles stand among the data
    std::size_t sizeAt = 0;
    QByteArray whole;
};

// Values that several objects have and nobody needs: how a view is lit, and axes of its own.
void lightFields(auto &f) {
    if (!f.since(Version::R2007)) return;
    f.b(0);
    f.rc(0);
    f.bd(0.0, 0.0);
    f.colour(Colour());
}
void axisFields(auto &f) {
    f.point(Point{}, Point{1, 0, 0}, Point{0, 1, 0});
    f.bd(0.0);
    f.bs(0);
}

} // namespace engine::files::dwg
