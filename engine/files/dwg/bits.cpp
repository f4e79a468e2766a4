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

void BitWriter::putLong(std::size_t bit, std::uint32_t value) {
    BitWriter number;
    number.rl(value);
    for (unsigned i = 0; i < 32; ++i, ++bit) {
        const bool set = number.buffer[i / 8] >> (7 - i % 8) & 1;
        const auto mask = static_cast<unsigned char>(1 << (7 - bit % 8));
        buffer[bit / 8] = static_cast<unsigned char>(set ? buffer[bit / 8] | mask : buffer[bit / 8] & ~mask);
    }
}

} // namespace engine::files::dwg
