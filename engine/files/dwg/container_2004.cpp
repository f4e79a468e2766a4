// The container of 2004, 2010, 2013 and 2018: pages in any order, packed, with a map of pages and one of sections.
#include "files/dwg/check_sums.h"
#include "files/dwg/container.h"
#include "files/dwg/unpack.h"

#include <unordered_map>

namespace engine::files::dwg {
namespace {

// The header lies behind a stream of pseudo-random numbers.
QByteArray clearHeader(QByteArrayView file) {
    // The key byte for each place comes from the state after one more step, so the bytes must be
    // taken from the first on without a gap. The first step gives 0x343FD + 0x269EC3 = 0x29E2C0,
    // whose bits from 16 up make the key byte 0x29.
    QByteArray clear = partOf(file, 0x80, 0x6C).toByteArray();
    std::uint32_t state = 1;
    for (char &byte : clear) {
        state = state * 0x343FD + 0x269EC3;
        byte = static_cast<char>(byte ^ static_cast<char>(state >> 16));
    }
    if (!clear.startsWith("AcFssFcAJMB")) throw Damaged("header");
    return clear;
}

// Both maps lie in pages of this form: a head of 20 bytes with kind, size, packed size, packing
// and sum, then the data. A wrong kind ends the loading, while a wrong sum is only counted and the
// data are used all the same.
QByteArray systemPage(QByteArrayView file, std::uint64_t from, std::uint32_t kind, Container &container) {
    BitReader in(partOf(file, from, 20));
    if (in.rl() != kind) throw Damaged("map of pages");
    const std::uint32_t size = in.rl(), packed = in.rl(), packing = in.rl(), sum = in.rl();
    const QByteArrayView data = partOf(file, from + 20, packed);
    // The sum covers the head too, with its own four bytes taken as zero. The sum of the head is
    // then the start for that of the data.
    QByteArray head = partOf(file, from, 16).toByteArray() + QByteArray(4, '\0');
    if (pageSum(data, pageSum(head, 0)) != sum) ++container.damages;
    return packing == 2 ? unpack2004(data, std::min<qsizetype>(size, mostUnpacked(file))) : data.toByteArray();
}

} // namespace

void open2004(QByteArrayView file, Container &into) {
    const QByteArray header = clearHeader(file);
    BitReader in(header);
    in.seek(0x54 * 8);
    // Stored places count from 0x100, so 0x400 means byte 0x500 of the file.
    const std::uint64_t pageMapAt = in.rll() + 0x100;
    const std::uint32_t sectionMapPage = in.rl();

    std::unordered_map<std::uint32_t, std::uint64_t> pages; // their places in the file
    const QByteArray pageMap = systemPage(file, pageMapAt, 0x41630E3B, into);
    // The map gives sizes but no places. Pages lie one behind the other, so each place is the sum
    // of the sizes before it: after a first page of 0x80 bytes the second is at 0x180.
    std::uint64_t place = 0x100;
    for (in = BitReader(pageMap); in.left() >= 64;) {
        const auto number = static_cast<std::int32_t>(in.rl());
        const std::uint32_t size = in.rl();
        // An entry with a number of zero or below is no page to be found, and has up to 128 bits
        // more that must be skipped. Its size still counts, or all later places would be wrong.
        if (number > 0)
            pages.emplace(number, place);
        else
            in.skip(std::min<std::size_t>(128, in.left()));
        place += size;
    }
    const auto sectionMapAt = pages.find(sectionMapPage);
    if (sectionMapAt == pages.end()) throw Damaged("map of sections");

    const QByteArray sectionMap = systemPage(file, sectionMapAt->second, 0x4163003B, into);
    in = BitReader(sectionMap);
    const std::uint32_t sections = in.rl();
    in.skip(128);
    // One allowance for all pages together, so that many small pages cannot add up to more than a
    // single large one may.
    qsizetype budget = mostUnpacked(file);
    for (std::uint32_t s = 0; s < sections && in.left() > 0; ++s) {
        const std::uint64_t size = in.rll();
        const std::uint32_t pageCount = in.rl(), fullPage = in.rl();
        in.rl();
        const bool packed = in.rl() == 2;
        in.rl();
        const bool encrypted = in.rl() == 1;
        const QByteArray name = in.bytes(64);
        QByteArray *section = newSection(into, QString::fromLatin1(name.split('\0').first()), size, file);
        if (section && encrypted) throw Damaged("encrypted section");
        for (std::uint32_t p = 0; p < pageCount; ++p) {
            const std::uint32_t number = in.rl(), packedSize = in.rl();
            const std::uint64_t offset = in.rll();
            // Only after its three fields are read may a page be passed over, since the next entry
            // starts right behind them.
            if (!section) continue;
            const auto page = pages.find(number);
            // A page that cannot be used costs only its own part of the section. The test of the
            // offset also keeps size - offset below from wrapping around.
            if (page == pages.end() || page->second + 32 + packedSize > std::uint64_t(file.size()) || offset > size) {
                ++into.damages;
                continue;
            }
            QByteArray head = partOf(file, page->second, 32).toByteArray();
            // The mask depends on the place of the page: at 0x100 it is 0x4164526B, laid over the
            // head as 6B 52 64 41, again and again.
            const std::uint32_t mask = 0x4164536B ^ static_cast<std::uint32_t>(page->second);
            for (int i = 0; i < 32; ++i)
                head[i] = static_cast<char>(head[i] ^ static_cast<char>(mask >> 8 * (i % 4)));
            BitReader sum(head);
            sum.seek(28 * 8);
            const QByteArrayView data = partOf(file, page->second + 32, packedSize);
            if (sum.rl() != pageSum(data, 0)) ++into.damages;
            const qsizetype room = std::min<qsizetype>(fullPage, budget);
            const QByteArray content =
                packed ? unpack2004(data, room) : data.first(std::min(room, data.size())).toByteArray();
            budget -= content.size();
            std::copy_n(content.begin(), std::min<std::uint64_t>(content.size(), size - offset),
                        section->begin() + static_cast<qsizetype>(offset));
        }
    }
}

} // namespace engine::files::dwg
