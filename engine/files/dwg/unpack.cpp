/*
 * Unpacks two byte codes of one kind: a code either copies literal bytes from the input or repeats
 * bytes already put out. Input hands out the bytes, while Output gathers the result and refuses
 * what would pass the limit or reach back before the start. Both unpackers hold the current code
 * in `op`, which their lambdas share, so the order of the reads matters. A refused step ends the
 * work, and what came out before it is returned.
 */
#include "files/dwg/unpack.h"

#include <algorithm>
#include <cstring>

namespace engine::files::dwg {
namespace {

using Byte = unsigned char;

// Reading at the end gives 0 and leaves `at` where it is, so a loop that waits for another value
// has to test used() too.
struct Input {
    const Byte *at, *end;
    explicit Input(QByteArrayView bytes) : at(reinterpret_cast<const Byte *>(bytes.data())), end(at + bytes.size()) {}
    bool used() const { return at >= end; }
    qsizetype left() const { return end - at; }
    unsigned byte() { return at < end ? *at++ : 0; }
    unsigned pair() {
        // Read in a statement of its own, since the two sides of | may be evaluated in either
        // order.
        const unsigned low = byte();
        return low | byte() << 8;
    }
};

// Grows with what really comes out, never by what the file claims.
class Output {
public:
    explicit Output(qsizetype limit) : most(limit) {}

    // Needs a distance of at least 1. With "ab" put out, distance 2 and length 5 add "ababa",
    // partly from bytes this same copy wrote.
    bool repeat(qsizetype distance, qsizetype length) {
        if (distance > used || !room(length)) return false;
        char *to = bytes.data() + used;
        for (qsizetype i = 0; i < length; ++i) // the copy may run into itself
            to[i] = to[i - distance];
        used += length;
        return true;
    }
    bool literal(const Byte *from, qsizetype length) {
        if (!room(length)) return false;
        std::memcpy(bytes.data() + used, from, length);
        used += length;
        return true;
    }
    QByteArray result() {
        bytes.resize(used);
        return std::move(bytes);
    }

private:
    bool room(qsizetype length) {
        // Subtracting from `most` cannot overflow, as adding a huge length to `used` might.
        if (length > most - used) return false;
        if (used + length > bytes.size())
            bytes.resize(std::min(most, std::max<qsizetype>(2 * (used + length), 0x8000)));
        return true;
    }
    QByteArray bytes;
    qsizetype used = 0, most;
};

// How a literal run of less than 32 bytes was cut in 2007: lengths of the pieces, the last one first.
constexpr const char *pieces[32] = {"",    "1",    "11",    "111",    "4",    "14",    "141",    "1141",
                                    "8",   "18",   "181",   "1181",   "48",   "148",   "1481",   "11481",
                                    "88",  "818",  "1881",  "11188",  "488",  "1488",  "11488",  "111488",
                                    "888", "8188", "18188", "118188", "4888", "14888", "114888", "1488811"};

// Blocks of 32 give their groups of 8 bytes last to first. The rest is taken from its end: for 5
// bytes, "14" puts out byte 4, then bytes 0 to 3.
bool permutedLiteral(Output &out, Input &in, qsizetype length) {
    if (length > in.left()) return false;
    for (; length >= 32; length -= 32, in.at += 32)
        for (int group = 24; group >= 0; group -= 8)
            if (!out.literal(in.at + group, 8)) return false;
    const Byte *end = in.at + length;
    in.at = end;
    for (const char *piece = pieces[length]; *piece; ++piece) {
        end -= *piece - '0';
        if (!out.literal(end, *piece - '0')) return false;
    }
    return true;
}

} // namespace

QByteArray unpack2004(QByteArrayView packed, qsizetype most) {
    Input in(packed);
    Output out(most);
    unsigned op = in.byte();
    // A count of 0 in the code means that it goes on in the next bytes: mask 31 with bytes 0 and 5
    // gives 31 + 255 + 5 = 291. Without the test of used(), zeros at the end of the input would
    // never stop.
    const auto number = [&](unsigned mask) -> qsizetype {
        qsizetype n = op & mask;
        if (n == 0) {
            n = mask;
            unsigned more = in.byte();
            for (; more == 0 && !in.used(); more = in.byte())
                n += 255;
            n += more;
        }
        return n;
    };
    const auto literal = [&](qsizetype length) {
        if (length > in.left() || !out.literal(in.at, length)) return false;
        in.at += length;
        return true;
    };
    if (op < 0x10) {
        if (!literal(number(15) + 3)) return out.result();
        op = in.byte();
    }
    // 0x11 ends the stream. A literal run, below 0x10, is taken inside the loop and has no place
    // here.
    while (op != 0x11 && op >= 0x10 && !in.used()) {
        qsizetype length, distance;
        unsigned follow;
        // Code 0x5A and then 3 repeat 4 bytes from distance (12 | 2) + 1 = 15, and 2 literal bytes
        // follow.
        if (op >= 0x40) {
            length = (op >> 4) - 1;
            distance = (in.byte() << 2 | (op >> 2 & 3)) + 1;
            follow = op & 3;
        } else {
            // Any further bytes of the length come before the two of the distance, so number()
            // must run first.
            length = number(op >= 0x20 ? 31 : 7) + 2;
            const unsigned low = in.byte();
            distance = (in.byte() << 6 | low >> 2) + (op >= 0x20 ? 1 : ((op & 8) << 11) + 0x4000);
            follow = low & 3;
        }
        if (!out.repeat(distance, length)) break;
        if (follow == 0) {
            op = in.byte();
            if (op >= 0x10) continue;
            if (!literal(number(15) + 3)) break;
        } else if (!literal(follow)) {
            break;
        }
        op = in.byte();
    }
    return out.result();
}

QByteArray unpack2007(QByteArrayView packed, qsizetype most) {
    Input in(packed);
    Output out(most);
    unsigned op = in.byte();
    qsizetype literal = 0, length = 0, distance = 0;
    // Sets length and distance and leaves its last byte in `op`, whose low three bits count the
    // literals that follow. Code 0x35 and then 0x0A give length 3, distance 5 + 16 + 1 = 22 and 2
    // literals.
    const auto match = [&] {
        switch (op >> 4) {
        case 0:
            length = (op & 15) + 0x13;
            distance = in.byte();
            op = in.byte();
            length += op >> 3 & 16;
            distance += ((op & 0x78) << 5) + 1;
            break;
        case 1:
            length = (op & 15) + 3;
            distance = in.byte();
            op = in.byte();
            distance += ((op & 0xF8) << 5) + 1;
            break;
        case 2:
            distance = in.pair();
            length = op & 7;
            if ((op & 8) == 0) {
                op = in.byte();
                length += op & 0xF8;
            } else {
                ++distance;
                length += in.byte() << 3;
                op = in.byte();
                length += ((op & 0xF8) << 8) + 0x100;
            }
            break;
        default:
            length = op >> 4;
            distance = op & 15;
            op = in.byte();
            distance += ((op & 0xF8) << 1) + 1;
        }
    };
    if ((op & 0xF0) == 0x20) {
        in.pair();
        literal = in.byte() & 7;
    }
    while (!in.used()) {
        if (literal == 0) {
            literal = op + 8;
            // Code 15 gives 23 and goes on: a byte 0xFF and then the pair 16 make 23 + 255 + 16 =
            // 294.
            if (literal == 0x17) {
                unsigned more = in.byte();
                literal += more;
                if (more == 0xFF) {
                    do {
                        more = in.pair();
                        literal += more;
                    } while (more == 0xFFFF);
                }
            }
        }
        if (!permutedLiteral(out, in, literal) || in.used()) break;
        op = in.byte();
        for (;;) {
            match();
            // Only the shorter form of case 2 can give distance 0, which repeat() would not
            // refuse.
            if (distance == 0 || !out.repeat(distance, length)) return out.result();
            literal = op & 7;
            if (literal > 0 || in.used()) break;
            op = in.byte();
            // Straight after a repeat, a code below 0x10 starts a literal run, so the repeats of
            // case 0 come as 0xF0 and above.
            if (op < 0x10) break;
            if (op >= 0xF0) op &= 15;
        }
    }
    return out.result();
}

} // namespace engine::files::dwg
