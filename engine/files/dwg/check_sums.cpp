/*
 * Computes a 16-bit sum with tables, eight bytes to a step, and a 32-bit one made of two running
 * sums.
 */
#include "files/dwg/check_sums.h"

#include <array>

namespace engine::files::dwg {

std::uint16_t crc16(QByteArrayView bytes) {
    // A table for each of eight bytes that go in one step: the sum runs over every byte of a drawing.
    static constexpr auto tables = [] {
        std::array<std::array<std::uint16_t, 256>, 8> t{};
        for (unsigned i = 0; i < 256; ++i) {
            unsigned sum = i;
            for (int bit = 0; bit < 8; ++bit)
                sum = sum & 1 ? sum >> 1 ^ 0xA001 : sum >> 1;
            t[0][i] = static_cast<std::uint16_t>(sum);
        }
        // Each table carries the one before it over one more zero byte, so t[n] tells what a byte
        // amounts to with n bytes behind it.
        for (unsigned n = 1; n < 8; ++n)
            for (unsigned i = 0; i < 256; ++i)
                t[n][i] = static_cast<std::uint16_t>(t[n - 1][i] >> 8 ^ t[0][t[n - 1][i] & 0xFF]);
        return t;
    }();
    std::uint16_t sum = 0xC0C1;
    const auto *at = reinterpret_cast<const unsigned char *>(bytes.data()), *const end = at + bytes.size();
    for (; end - at >= 8; at += 8) {
        // Only the first two bytes meet the old sum, which has just 16 bits; the others go in as
        // they are.
        sum = tables[7][(sum ^ at[0]) & 0xFF] ^ tables[6][(sum >> 8 ^ at[1]) & 0xFF];
        for (int i = 2; i < 8; ++i)
            sum ^= tables[7 - i][at[i]];
    }
    for (; at < end; ++at)
        sum = static_cast<std::uint16_t>(sum >> 8 ^ tables[0][(sum ^ *at) & 0xFF]);
    return sum;
}

std::uint32_t pageSum(QByteArrayView bytes, std::uint32_t seed) {
    std::uint64_t a = seed & 0xFFFF, b = seed >> 16;
    for (qsizetype i = 0; i < bytes.size();) {
        // The remainders are taken once in 5000 bytes, long before the 64-bit sums could overflow.
        // Empty input returns the seed unchanged.
        for (const qsizetype end = std::min<qsizetype>(bytes.size(), i + 5000); i < end; ++i) {
            a += static_cast<unsigned char>(bytes[i]);
            b += a;
        }
        a %= 0xFFF1;
        b %= 0xFFF1;
    }
    return static_cast<std::uint32_t>(b << 16 | a);
}

} // namespace engine::files::dwg
