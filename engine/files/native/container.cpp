/*
 * Puts the content of a drawing into its container and takes it out again. A file starts as the
 * bytes of head() with the content behind them; compressed() swaps in the shrunken content where
 * that pays, sets the flag and fills in the check sum. unpacked() goes the other way, from the
 * magic over version and sum to the inflated content, and returns what it could get together with
 * the problem it met. The sum is a CRC-32, whose parts can be computed apart and joined.
 */
#include "files/native/container.h"

#include <QtConcurrent>
#include <QtEndian>
#include <algorithm>
#include <zlib.h>

namespace engine::files::native {
namespace {

// magic, version, 0 or 1 for compressed, check sum of what follows the head
constexpr char magic[] = "VARKO\r\n\x1a";
constexpr qsizetype magicSize = 8;
static_assert(sumAt == magicSize + 2 && headSize == sumAt + 4);

} // namespace

std::uint32_t checksum(QByteArrayView bytes) { // of much by several cores
    struct Part {
        QByteArrayView bytes;
        uLong sum = 0;
    };
    std::vector<Part> parts;
    // Parts of 4 MiB: 10 MiB become 4, 4 and 2, while up to 4 MiB stay with the calling thread.
    constexpr qsizetype most = 1 << 22;
    for (; bytes.size() > most; bytes = bytes.sliced(most))
        parts.push_back({bytes.first(most)});
    parts.push_back({bytes});
    const auto add = [](Part &part) {
        part.sum = crc32_z(0, reinterpret_cast<const Bytef *>(part.bytes.data()), std::size_t(part.bytes.size()));
    };
    if (parts.size() > 1)
        QtConcurrent::blockingMap(parts, add);
    else
        add(parts[0]);
    uLong whole = 0;
    for (const Part &part : parts)
        whole = crc32_combine(whole, part.sum, z_off_t(part.bytes.size()));
    return std::uint32_t(whole);
}
std::uint32_t checksum(std::uint32_t before, std::uint32_t after, qsizetype size) {
    return std::uint32_t(crc32_combine(before, after, z_off_t(size)));
}

namespace {

// As far as it goes: a damaged end costs only what comes after it. Drawings shrink to a tenth or so, and a file that
// pretends to hold far more wants nothing but our memory.
constexpr qsizetype mostGrowth = 50, blockSize = 1 << 20;
QByteArray inflated(QByteArrayView bytes, bool &whole) {
    QByteArray out;
    z_stream stream{};
    whole = false;
    if (inflateInit(&stream) != Z_OK) return out;
    stream.next_in = reinterpret_cast<Bytef *>(const_cast<char *>(bytes.data()));
    qsizetype left = bytes.size(), filled = 0;
    int state = Z_OK;
    // Ends with the stream, with an error or when the input runs out, and also once the output has
    // passed 1 MiB plus 50 times the input, about 1.1 MB for 1000 bytes. This is checked between
    // rounds, so the last one may go beyond it.
    while (state == Z_OK && filled <= blockSize + bytes.size() * mostGrowth) {
        if (out.size() - filled < blockSize) out.resize(std::max(out.size() * 2, 4 * blockSize));
        if (stream.avail_in == 0) {
            // zlib counts in 32 bits, so longer input and output go in steps of at most 1 GiB.
            stream.avail_in = uInt(std::min<qsizetype>(left, 1 << 30));
            left -= stream.avail_in;
        }
        const uInt room = uInt(std::min<qsizetype>(out.size() - filled, 1 << 30));
        stream.next_out = reinterpret_cast<Bytef *>(out.data() + filled);
        stream.avail_out = room;
        state = inflate(&stream, Z_NO_FLUSH);
        filled += room - stream.avail_out;
    }
    inflateEnd(&stream);
    whole = state == Z_STREAM_END;
    out.truncate(filled);
    return out;
}

} // namespace

QByteArray head() {
    // Behind the 8 of the magic come the version, the flag and four bytes for the sum: 8 + 1 + 5
    // makes the 14 of headSize.
    return QByteArray(magic, magicSize) + char(version) + QByteArray(5, '\0');
}

QByteArray compressed(QByteArray file) {
    const QByteArrayView content = QByteArrayView(file).sliced(headSize);
    const QByteArray all = qCompress(reinterpret_cast<const uchar *>(content.data()), content.size());
    const QByteArrayView small = QByteArrayView(all).sliced(4); // without its length
    // 1000000 bytes must leave at least 20000, otherwise inflated() could stop too early; the file
    // then stays uncompressed.
    if (content.size() <= small.size() * mostGrowth) {          // one that shrank further would not be believed
        file.truncate(headSize);
        file[magicSize + 1] = 1;
        file.append(small);
    }
    // Comes last, since it covers the content as it is stored, compressed or not.
    qToLittleEndian(checksum(QByteArrayView(file).sliced(headSize)), file.data() + sumAt);
    return file;
}

Unpacked unpacked(QByteArrayView file) {
    if (!file.startsWith(QByteArrayView(magic, magicSize))) return {Unpacked::Foreign, {}, {}};
    if (file.size() < headSize) return {Unpacked::Damaged, {}, {}};
    if (file[magicSize] > version || file[magicSize + 1] > 1) return {Unpacked::TooNew, {}, {}};
    Unpacked result;
    result.content = file.sliced(headSize);
    bool whole = qFromLittleEndian<std::uint32_t>(file.data() + sumAt) == checksum(result.content);
    if (file[magicSize + 1] == 1) {
        bool complete;
        result.inflated = inflated(result.content, complete);
        // A view into result.inflated. Without compression it points into the caller's `file`,
        // which must then outlive it.
        result.content = result.inflated;
        whole = whole && complete;
    }
    result.problem = whole ? Unpacked::None : Unpacked::Damaged;
    return result;
}

} // namespace engine::files::native
