// Values of odd lengths as DWG packs them: bits from the highest of each byte on, nothing aligned.
// The names are the ones that the format's descriptions use: BS a packed 16-bit number, BD a packed double, and so on.
#pragma once

#include <QByteArray>
#include <QtEndian>
#include <algorithm>
#include <bit>
#include <cstdint>
#include <cstring>
#include <stdexcept>
#include <vector>

namespace engine::files::dwg {

// The order counts: openContainer compares releases with < and >=, so another one belongs at its
// place in time.
enum class Version : std::uint8_t { R14, R2000, R2004, R2007, R2010, R2013, R2018 };

// Thrown when a part of the file contradicts itself.
struct Damaged : std::runtime_error {
    using std::runtime_error::runtime_error;
};

using Handle = std::uint64_t; // names an object of the file; 0 none

// Reads bytes that it doesn't own, so they must outlive it. The position never passes limit, nor
// limit the end of the data; a read that would go further throws Damaged. A default reader has no
// bits to give.
class BitReader {
public:
    BitReader() = default;
    // from counts bits, not bytes.
    explicit BitReader(QByteArrayView bytes, std::size_t from = 0)
        : data(reinterpret_cast<const unsigned char *>(bytes.data())), size(static_cast<std::size_t>(bytes.size())),
          limit(size * 8) {
        seek(from);
    }

    std::size_t position() const { return at; }
    std::size_t left() const { return limit - at; }
    void seek(std::size_t bit) { at = bit <= limit ? bit : throw Damaged("place outside of the data"); }
    // A later call may move the end out again, as far as the data goes. A position behind the new
    // end is pulled back to it.
    void endAt(std::size_t bit) { // nothing is read from there on
        if (bit > size * 8) throw Damaged("end outside of the data");
        limit = bit;
        at = std::min(at, limit);
    }

    // 1 to 57 of them, the first the highest.
    std::uint64_t bits(unsigned count) {
        if (count > limit - at) throw Damaged("unexpected end");
        const std::size_t byte = at / 8;
        // Eight bytes are loaded with the first one highest; the left shift drops the bits before
        // the position, the right one those after the value. At position 10, three bits come from
        // byte 1 by shifts of 2 and 61. Up to seven bits are dropped, which leaves the 57 that one
        // call can give; a count of 0 would shift by 64, which C++ leaves undefined.
        const std::uint64_t window = byte + 8 <= size ? qFromBigEndian<std::uint64_t>(data + byte) : lastBytes(byte);
        const std::uint64_t value = window << (at % 8) >> (64 - count);
        at += count;
        return value;
    }
    bool b() { return bits(1); }
    unsigned bb() { return static_cast<unsigned>(bits(2)); }
    std::uint8_t rc() { return static_cast<std::uint8_t>(bits(8)); }
    // The low byte comes first in the file: 0x34 0x12 arrives as 0x3412 and becomes 0x1234.
    std::uint16_t rs() { return swapped(static_cast<std::uint16_t>(bits(16))); }
    unsigned highFirst() { // an RS the other way round
        // Read in a statement of its own, as C++ doesn't fix which operand of | is evaluated
        // first.
        const unsigned high = rc();
        return high << 8 | rc();
    }
    std::uint32_t rl() { return swapped(static_cast<std::uint32_t>(bits(32))); }
    std::uint64_t rll() {
        const std::uint64_t low = rl();
        return low | std::uint64_t(rl()) << 32;
    }
    double rd() { return std::bit_cast<double>(rll()); }
    std::int16_t bs() {
        switch (bb()) {
        case 0:
            // The cast restores the sign: 0xFFFF is -1.
            return static_cast<std::int16_t>(rs());
        case 1:
            return rc();
        case 2:
            return 0;
        default:
            return 256;
        }
    }
    std::int32_t bl() {
        switch (bb()) {
        case 0:
            return static_cast<std::int32_t>(rl());
        case 1:
            return rc();
        case 2:
            return 0;
        default:
            throw Damaged("impossible number");
        }
    }
    std::uint64_t bll() {
        std::uint64_t value = 0;
        // Up to seven bytes follow, the lowest first; a count of 0 means the value 0.
        const auto count = static_cast<unsigned>(bits(3));
        for (unsigned i = 0; i < count; ++i)
            value |= std::uint64_t(rc()) << 8 * i;
        return value;
    }
    unsigned ot() { // the type of an object, since 2010
        const unsigned form = bb();
        if (form == 0) return rc();
        // One byte covers 0x1F0 to 0x2EF here: 0x05 stands for 0x1F5.
        return form == 1 ? rc() + 0x1F0 : rs();
    }
    double bd() {
        switch (bb()) {
        case 0:
            return rd();
        case 1:
            return 1;
        case 2:
            return 0;
        default:
            throw Damaged("impossible real number");
        }
    }
    // A double that shares its upper bytes with one that is known.
    double dd(double known) {
        const auto value = std::bit_cast<std::uint64_t>(known);
        switch (bb()) {
        case 0:
            return known;
        case 1:
            return std::bit_cast<double>((value & 0xFFFFFFFF00000000) | rl());
        case 2: {
            // The two bytes above the lower half come before that half, so they are taken first.
            // BitWriter::dd writes them in the same order, and both sides need the same known
            // value.
            const std::uint64_t upper = rs();
            return std::bit_cast<double>((value & 0xFFFF000000000000) | upper << 32 | rl());
        }
        default:
            return rd();
        }
    }
    std::uint64_t umc() { // unsigned, seven bits in each byte
        std::uint64_t value = 0;
        // The lowest seven bits come first, and the highest bit of a byte tells that another
        // follows: 0x96 0x01 is 22 + (1 << 7) = 150. Ten bytes are the most before the number
        // counts as damaged.
        for (unsigned shift = 0; shift < 64; shift += 7) {
            const std::uint8_t byte = rc();
            value |= std::uint64_t(byte & 0x7F) << shift;
            if (!(byte & 0x80)) return value;
        }
        throw Damaged("endless number");
    }
    std::int64_t mc() { // the same with a sign in the last byte
        std::int64_t value = 0;
        // The last byte has only six bits of the number, as 0x40 is its sign: 0xE4 0x40 is -100.
        // After eight bytes without an end it gives up.
        for (unsigned shift = 0; shift < 56; shift += 7) {
            const std::uint8_t byte = rc();
            if (byte & 0x80) {
                value |= std::int64_t(byte & 0x7F) << shift;
                continue;
            }
            value |= std::int64_t(byte & 0x3F) << shift;
            return byte & 0x40 ? -value : value;
        }
        throw Damaged("endless number");
    }
    std::uint32_t ms() { // fifteen bits in each pair of bytes
        const std::uint32_t low = rs();
        // The highest bit of the first pair says that a second one follows: 0xA345 0x0002 gives
        // 0x2345 + (2 << 15) = 0x12345.
        return low & 0x8000 ? (low & 0x7FFF) | std::uint32_t(rs()) << 15 : low;
    }
    Handle handle(Handle own) {
        // The upper half of the first byte is a code, the lower half the number of bytes that
        // follow, highest first. Codes 6, 8, 0xA and 0xC count from own, the others give the
        // handle itself: 0xA2 0x01 0x00 with own = 0x20 is 0x120.
        const std::uint8_t head = rc();
        const unsigned count = head & 15;
        if (count > 8) throw Damaged("impossible handle");
        // Read in two steps, since eight bytes are more than bits() can give at once.
        Handle value = count > 4 ? bits((count - 4) * 8) : 0;
        if (count > 0) value = value << 32 | bits(std::min(count, 4U) * 8);
        switch (head >> 4) {
        case 6:
            return own + 1;
        case 8:
            return own - 1;
        case 0xA:
            return own + value;
        case 0xC:
            return own - value;
        default:
            return value;
        }
    }
    QByteArray bytes(std::size_t count) {
        // Checked before the memory is taken, so a damaged length can't ask for more than the data
        // has; dividing left() avoids an overflow of count * 8.
        if (count > left() / 8) throw Damaged("unexpected end");
        QByteArray result(static_cast<qsizetype>(count), Qt::Uninitialized);
        if (at % 8 == 0) {
            std::memcpy(result.data(), data + at / 8, count);
            at += count * 8;
        } else {
            for (char &byte : result)
                byte = static_cast<char>(rc());
        }
        return result;
    }
    // A count that is too large becomes a place behind the end, so that seek() throws; at + count
    // itself might overflow.
    void skip(std::size_t count) { seek(count <= left() ? at + count : limit + 1); }

private:
    template <class T>
    static T swapped(T value) {
        if constexpr (sizeof(T) == 2)
            return static_cast<T>(value << 8 | value >> 8);
        else
            return value << 24 | (value & 0xFF00) << 8 | (value >> 8 & 0xFF00) | value >> 24;
    }
    // Stands in for the load of eight bytes near the end of the data: what lies beyond counts as
    // 0, and the check in bits() keeps those zeros out of the values.
    std::uint64_t lastBytes(std::size_t byte) const {
        std::uint64_t value = 0;
        for (std::size_t i = byte; i < byte + 8; ++i)
            value = value << 8 | (i < size ? data[i] : 0);
        return value;
    }

    const unsigned char *data = nullptr;
    std::size_t size = 0, at = 0, limit = 0;
};

// The counterpart of BitReader. Bytes are added as zeros and filled from the highest bit down, so
// writing only has to set bits; free tells how many low bits of the last byte remain.
class BitWriter {
public:
    std::size_t position() const { return buffer.size() * 8 - free; }
    const std::vector<unsigned char> &bytes() const { return buffer; } // the rest of the last byte is 0
    void clear() {
        buffer.clear();
        free = 0;
    }
    // The bits passed over stay 0, and the next write starts a byte.
    void align() { free = 0; }

    void bits(std::uint64_t value, unsigned count) { // the lowest ones of value
        while (count > 0) {
            if (free == 0) {
                buffer.push_back(0);
                free = 8;
            }
            const unsigned now = std::min(count, free);
            // Takes the highest of the bits still to come. With free = 2, the three bits 101 put
            // 10 at the end of the last byte and 1 at the top of a new one.
            buffer.back() |= static_cast<unsigned char>((value >> (count - now) & ((1U << now) - 1)) << (free - now));
            free -= now;
            count -= now;
        }
    }
    void b(bool value) { bits(value, 1); }
    void bb(unsigned value) { bits(value, 2); }
    void rc(unsigned value) {
        // With free = 3, the upper three bits end the old byte and the lower five begin the new
        // one. Eight bits are added in all, so free stays as it is.
        if (free > 0) buffer.back() |= static_cast<unsigned char>((value & 0xFF) >> (8 - free));
        buffer.push_back(static_cast<unsigned char>(value << free));
    }
    void rs(unsigned value) {
        rc(value);
        rc(value >> 8);
    }
    void rl(std::uint32_t value) {
        rs(value & 0xFFFF);
        rs(value >> 16);
    }
    void rll(std::uint64_t value) {
        rl(static_cast<std::uint32_t>(value));
        rl(static_cast<std::uint32_t>(value >> 32));
    }
    void rd(double value) { rll(std::bit_cast<std::uint64_t>(value)); }
    void bs(int value) {
        if (value == 0) {
            bb(2);
        } else if (value == 256) {
            bb(3);
        } else if (value > 0 && value < 256) {
            bb(1);
            rc(static_cast<unsigned>(value));
        } else {
            // Negative numbers end here too: -1 goes out as 0xFFFF, and bs() of the reader makes
            // it -1 again.
            bb(0);
            rs(static_cast<unsigned>(value));
        }
    }
    void bl(std::int64_t value) {
        if (value == 0) {
            bb(2);
        } else if (value > 0 && value < 256) {
            bb(1);
            rc(static_cast<unsigned>(value));
        } else {
            // 256 has no short form here, unlike in bs(): the reader refuses code 3. Only the
            // lowest 32 bits are kept.
            bb(0);
            rl(static_cast<std::uint32_t>(value));
        }
    }
    void bd(double value) {
        if (value == 1) {
            bb(1);
        } else if (std::bit_cast<std::uint64_t>(value) == 0) {
            // The bits are compared, as -0.0 == 0 holds and the short form would lose the sign;
            // -0.0 is written in full.
            bb(2);
        } else {
            bb(0);
            rd(value);
        }
    }
    void dd(double value, double known) {
        // Equal bits give 0 in differ, so the shifts below test whether the upper four or the
        // upper two bytes are shared.
        const auto bytes = std::bit_cast<std::uint64_t>(value), differ = bytes ^ std::bit_cast<std::uint64_t>(known);
        if (differ == 0) {
            bb(0);
        } else if (differ >> 32 == 0) {
            bb(1);
            rl(static_cast<std::uint32_t>(bytes));
        } else if (differ >> 48 == 0) {
            bb(2);
            rs(bytes >> 32 & 0xFFFF);
            rl(static_cast<std::uint32_t>(bytes));
        } else {
            bb(3);
            rd(value);
        }
    }
    void umc(std::uint64_t value) {
        for (; value > 0x7F; value >>= 7)
            rc((value & 0x7F) | 0x80);
        rc(static_cast<unsigned>(value));
    }
    void mc(std::int64_t value) {
        std::uint64_t rest = value < 0 ? -value : value;
        // Stops at 0x3F, not 0x7F, to leave 0x40 of the last byte for the sign; 100 therefore
        // takes two bytes.
        for (; rest > 0x3F; rest >>= 7)
            rc((rest & 0x7F) | 0x80);
        rc(static_cast<unsigned>(rest) | (value < 0 ? 0x40 : 0));
    }
    void ms(std::uint32_t value) {
        // Room for 31 bits in all: what lies above them is lost.
        if (value > 0x7FFF) rs((value & 0x7FFF) | 0x8000);
        rs(value > 0x7FFF ? value >> 15 : value);
    }
    void handle(Handle value, unsigned code) {
        // The fewest bytes that hold the value: 0x1FF has nine bits and takes two, 0 takes none
        // and leaves just the first byte.
        const unsigned count = (static_cast<unsigned>(std::bit_width(value)) + 7) / 8;
        rc(code << 4 | count);
        for (unsigned i = count; i-- > 0;)
            rc(static_cast<unsigned>(value >> 8 * i) & 0xFF);
    }
    void append(QByteArrayView more) {
        for (const char byte : more)
            rc(static_cast<unsigned char>(byte));
    }
    void append(const BitWriter &more);
    void overwriteLong(std::size_t bit, std::uint32_t value); // an RL over what stands there

private:
    std::vector<unsigned char> buffer;
    unsigned free = 0; // bits of the last byte that are not used yet
};

} // namespace engine::files::dwg
