// The container of 2007: pages whose bytes are interleaved with an error correction that is not used here.
#include "files/dwg/container.h"
#include "files/dwg/unpack.h"

#include <array>
#include <unordered_map>

namespace engine::files::dwg {
namespace {

constexpr std::uint64_t firstPage = 0x480;

// Coded blocks have 255 bytes, `useful` of them data; byte j of block i stands at j · blocks + i.
QByteArray inOrder(QByteArrayView file, std::uint64_t from, std::uint64_t size, unsigned useful, unsigned repeat = 1) {
    // The size is rounded up to whole numbers of 8 bytes, repeated, and divided into blocks,
    // rounding up. For the header that is 712 bytes, so (712 + 238) / 239 = 3 blocks, or 765 bytes
    // in the file.
    const std::uint64_t blocks = ((size + 7) / 8 * 8 * repeat + useful - 1) / useful;
    // The size is tested first, so a count of blocks that wrapped around with a huge size is never
    // relied on. The test of `from` must come before the subtraction for the same reason.
    if (size > std::uint64_t(file.size()) || repeat > 255 || from > std::uint64_t(file.size()) ||
        blocks * 255 > file.size() - from)
        throw Damaged("place outside of the file");
    QByteArray data(static_cast<qsizetype>(size), Qt::Uninitialized);
    const char *const start = file.data() + from;
    char *to = data.data(), *const end = to + size;
    // Blocks are read one after the other, though their bytes lie apart: with 3 blocks, block 1
    // takes bytes 1, 4, 7 and so on. The blocks hold at least `size` useful bytes, so the whole
    // array is filled.
    for (std::uint64_t block = 0; to < end; ++block)
        for (unsigned i = 0; i < useful && to < end; ++i)
            *to++ = start[i * blocks + block];
    return data;
}

// Nothing marks packed data but their length: if they are shorter than the size they should have,
// they are unpacked, otherwise they are given back as they are.
QByteArray unpacked(const QByteArray &packed, std::uint64_t size, qsizetype most) {
    return std::uint64_t(packed.size()) < size
               ? unpack2007(packed, static_cast<qsizetype>(std::min<std::uint64_t>(size, most)))
               : packed;
}

} // namespace

void open2007(QByteArrayView file, Container &into) {
    qsizetype budget = mostUnpacked(file);
    const QByteArray coded = inOrder(file, 0x80, 3 * 239 - 5, 239); // three blocks, in whole numbers
    BitReader in(coded);
    // The fourth number is the packed size, and the data begin behind it at byte 32. A size of
    // zero or below, or one above the 680 bytes that are left, means that the numbers are not
    // packed.
    in.skip(3 * 64);
    const auto packedSize = static_cast<std::int64_t>(in.rll());
    constexpr int headerNumbers = 34;
    const QByteArray plain = packedSize > 0 && packedSize <= coded.size() - 32
                                 ? unpack2007(coded.sliced(32, packedSize), headerNumbers * 8)
                                 : coded.sliced(32);
    std::array<std::uint64_t, headerNumbers> header{};
    in = BitReader(plain);
    for (std::uint64_t &number : header)
        number = in.rll();

    std::unordered_map<std::int64_t, std::uint64_t> pages; // their places in the file
    const QByteArray pageMap = unpacked(
        inOrder(file, firstPage + header[7], header[10], 239, static_cast<unsigned>(header[3])), header[11], budget);
    // As in 2004, places are sums of sizes, but here each entry is entered under its number,
    // whatever its sign.
    std::uint64_t place = firstPage;
    for (in = BitReader(pageMap); in.left() >= 128;) {
        const std::uint64_t size = in.rll();
        const auto number = static_cast<std::int64_t>(in.rll());
        pages.emplace(number, place);
        place += size;
    }
    const auto sectionMapAt = pages.find(static_cast<std::int64_t>(header[24]));
    if (sectionMapAt == pages.end()) throw Damaged("map of sections");

    const QByteArray sectionMap = unpacked(
        inOrder(file, sectionMapAt->second, header[22], 239, static_cast<unsigned>(header[27])), header[25], budget);
    // Eight numbers stand before the name of a section; a shorter rest at the end is no section.
    for (in = BitReader(sectionMap); in.left() >= 8 * 64;) {
        const std::uint64_t size = in.rll();
        in.skip(3 * 64);
        const std::uint64_t nameSize = in.rll();
        in.rll();
        const std::uint64_t coding = in.rll(), pageCount = in.rll();
        const QByteArray name = in.bytes(nameSize);
        // The size of the name is in bytes and includes a closing zero: 24 bytes are 11
        // characters. Without the lower limit an empty name would give -1, which makes fromUtf16
        // search for a zero by itself.
        const QString title = QString::fromUtf16(reinterpret_cast<const char16_t *>(name.data()),
                                                 std::max<qsizetype>(0, name.size() / 2 - 1));
        QByteArray *section = newSection(into, title, size, file);
        for (std::uint64_t p = 0; p < pageCount; ++p) {
            const std::uint64_t offset = in.rll();
            in.rll();
            const auto number = static_cast<std::int64_t>(in.rll());
            const std::uint64_t full = in.rll(), packed = in.rll();
            in.skip(128);
            // The entry has been read to its end by now, as the next one needs, even where the
            // section is of no use.
            if (!section) continue;
            const auto page = pages.find(number);
            if (page == pages.end() || offset > size) {
                ++into.damages;
                continue;
            }
            // Under coding 4 the blocks have 251 useful bytes, not the 239 of the maps; under
            // others the bytes stand in their plain order.
            const QByteArray data = coding == 4 ? inOrder(file, page->second, packed, 251)
                                                : partOf(file, page->second, packed).toByteArray();
            const QByteArray content = unpacked(data, full, budget);
            budget -= content.size();
            const auto used = std::min<std::uint64_t>(content.size(), size - offset);
            std::copy_n(content.begin(), used, section->begin() + static_cast<qsizetype>(offset));
        }
    }
}

} // namespace engine::files::dwg
