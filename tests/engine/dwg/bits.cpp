// The packed values of DWG files, their check sums, and whole objects in both directions.
#include "files/dwg/check_sums.h"
#include "files/dwg/entity_objects.h"
#include "files/dwg/table_objects.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace engine::files::dwg;

namespace {

// Gives the bytes in hex. Bits that don't fill the last byte show as zeros behind the value.
QByteArray written(auto write) {
    BitWriter out;
    write(out);
    return QByteArray(reinterpret_cast<const char *>(out.bytes().data()), qsizetype(out.bytes().size())).toHex(' ');
}

} // namespace

TEST(DwgBits, NumbersTakeTheirShortestForm) {
    // Two bits tell the form: 01 and the byte 00000101 make 0100 0001 01, filled up to 41 40. For
    // 256 the two bits 11 are enough.
    EXPECT_EQ(written([](BitWriter &w) { w.bs(5); }), "41 40");
    EXPECT_EQ(written([](BitWriter &w) { w.bs(256); }), "c0");
    EXPECT_EQ(written([](BitWriter &w) { w.bs(-2); }), "3f bf c0");
    EXPECT_EQ(written([](BitWriter &w) { w.bl(256); }), "00 00 40 00 00");
    EXPECT_EQ(written([](BitWriter &w) { w.umc(300); }), "ac 02");
    EXPECT_EQ(written([](BitWriter &w) { w.mc(-5); }), "45");
    // The bit 0x40 of the last byte is the sign, as in 45 for -5. So 64 no longer fits into one
    // byte, and a second one follows.
    EXPECT_EQ(written([](BitWriter &w) { w.mc(64); }), "c0 00");
    EXPECT_EQ(written([](BitWriter &w) { w.mc(-100); }), "e4 40");
    // 40000 is 0x9C40. Its lower 15 bits go first, with the top bit set because more follows, and
    // the remaining 1 goes into the next word.
    EXPECT_EQ(written([](BitWriter &w) { w.ms(40000); }), "40 9c 01 00");
    EXPECT_EQ(written([](BitWriter &w) { w.handle(0x10, HardPointer); }), "51 10");
    EXPECT_EQ(written([](BitWriter &w) { w.handle(0, HardOwner); }), "30");
    // The upper half of the number equals that of the default 3, so just the lower four bytes
    // follow the two bits of the form.
    EXPECT_EQ(written([](BitWriter &w) { w.dd(3.0000001, 3); }), "53 7e 5a c3 40");
}

TEST(DwgBits, EveryValueComesBackAtAnyPlace) {
    const double reals[] = {0, -0.0, 1, 3, 3.0000001, 3.001, -7e300, 0.1};
    const std::int64_t whole[] = {0, 1, 63, 64, 127, 255, 256, 32767, 32768, 65535, 1000000, 2147483647};
    // Up to seven bits in front make the values begin at different places within a byte.
    for (unsigned shift = 0; shift < 8; ++shift) {
        BitWriter out;
        for (unsigned i = 0; i < shift; ++i)
            out.b(true);
        for (const double x : reals) {
            out.bd(x);
            out.dd(x, 3);
        }
        for (const std::int64_t x : whole) {
            out.bl(x);
            out.bl(-x);
            out.umc(std::uint64_t(x) << 20);
            out.mc(-x);
            out.ms(std::uint32_t(x) & 0x3FFFFFFF);
            out.bs(std::int16_t(x));
            out.handle(Handle(x) << 24, SoftOwner);
        }
        BitReader in(QByteArrayView(out.bytes().data(), qsizetype(out.bytes().size())));
        in.skip(shift);
        for (const double x : reals) {
            // 0 and -0.0 compare equal, so the sign bit has to be asked for.
            EXPECT_EQ(std::signbit(in.bd()), std::signbit(x));
            EXPECT_EQ(in.dd(3), x);
        }
        for (const std::int64_t x : whole) {
            EXPECT_EQ(in.bl(), x);
            EXPECT_EQ(in.bl(), -x);
            EXPECT_EQ(in.umc(), std::uint64_t(x) << 20);
            EXPECT_EQ(in.mc(), -x);
            EXPECT_EQ(in.ms(), std::uint32_t(x) & 0x3FFFFFFF);
            EXPECT_EQ(in.bs(), std::int16_t(x));
            EXPECT_EQ(in.handle(0), Handle(x) << 24);
        }
        // What is left may be no more than the filling of the last byte. That is too little for a
        // whole real, so reading one must throw.
        EXPECT_LT(in.left(), 8u);
        EXPECT_THROW(in.rd(), Damaged);
    }
}

TEST(DwgBits, CheckSums) {
    EXPECT_EQ(crc16("123456789"), 0x7E6C);
    // The lower half is the sum of the characters, 49 + 50 + … + 57 = 477 = 0x1DD. The upper half
    // adds up the sums on the way, 2325 = 0x915.
    EXPECT_EQ(pageSum("123456789", 0), 0x091501DDu);
}

// A line from (0, 0) to (100, 50) as other programs write it.
TEST(DwgBits, ALineIsReadAndWrittenAsEverywhere) {
    const QByteArray bytes = QByteArray::fromHex("310044D6C04000004C253421D8000000000000000600000000"
                                                 "0000B280000000000000000180000000000024A06608080A22005F35");
    FieldReader f(Version::R2000, 1252, bytes, 0);
    EntityHead head;
    LineObject line;
    fields(f, head);
    // The fields have no marks between them, so the head must be read before the line, and written
    // before it below.
    fields(f, line);
    EXPECT_TRUE(f.soundSum && f.atEnd());
    EXPECT_EQ(f.type, unsigned(LineType));
    EXPECT_EQ(f.own, 0x30u);
    EXPECT_EQ(head.layer, 0x10u);
    EXPECT_EQ(line.end, Point(100, 50, 0));

    FieldWriter out;
    out.begin(LineType, 0x30);
    out.extended({});
    fields(out, head);
    fields(out, line);
    EXPECT_EQ(out.finished().toHex(), bytes.toHex());
}
