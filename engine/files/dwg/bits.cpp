/*
 * Copies the bits of one writer behind those of another, and replaces 32 bits that are written
 * already, both at places that need not start a byte.
 */
#include "files/dwg/bits.h"

namespace engine::files::dwg {

void BitWriter::append(const BitWriter &more) {
    const std::size_t whole = more.position() / 8;
    const unsigned rest = more.position() % 8;
    if (free == 0)
        buffer.insert(buffer.end(), more.buffer.begin(), more.buffer.begin() + static_cast<std::ptrdiff_t>(whole));
    else
        for (std::size_t i = 0; i < whole; ++i)
            rc(more.buffer[i]);
    if (rest > 0) bits(more.buffer[whole] >> (8 - rest), rest);
}

void BitWriter::overwriteLong(std::size_t bit, std::uint32_t value) {
    // With bit = 3, the upper five bits of each byte of value end one byte and the lower three
    // begin the next.
    const unsigned shift = bit % 8;
    const auto overwrite = [&](std::size_t at, unsigned mask, unsigned part) {
        buffer[at] = static_cast<unsigned char>((buffer[at] & ~mask) | (part & mask));
    };
    for (std::size_t at = bit / 8; at < bit / 8 + 4; ++at, value >>= 8) {
        overwrite(at, 0xFFU >> shift, (value & 0xFF) >> shift);
        if (shift > 0) overwrite(at + 1, 0xFFU << (8 - shift) & 0xFF, value << (8 - shift));
    }
}

} // namespace engine::files::dwg
