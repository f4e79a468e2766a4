// Hatch patterns and line types from text files.
#include "files/files.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>

using namespace engine;

namespace {

class Patterns : public testing::Test {
protected:
    // Returns the full path. The QFile is closed when the function ends, so the text is on disk
    // before a reader opens it.
    QString file(const char *name, const QByteArray &text) {
        QFile out(folder.filePath(name));
        EXPECT_TRUE(out.open(QIODevice::WriteOnly));
        out.write(text);
        return out.fileName();
    }
    QTemporaryDir folder;
};

} // namespace

TEST_F(Patterns, HatchRows) {
    // The row above the first header belongs to no pattern. The byte F3 is not valid UTF-8 here
    // and has to become an ó. BAD has a row without a step, one with nan and one that is too
    // short, so no row remains and the pattern goes too.
    const auto patterns = files::readPatterns(
        file("a.pat", ";; mine\r\n45,0,0,0,1\r\n*BRICK, Hormig\xF3n, gris\r\n0, 0,0, 0,.25 ; bed\r\n"
                      "90, .5,0, .1,.2, .3,-.2\r\n*BAD, x\r\n0,0,0,0,0\r\n0,0,0,0,nan\r\n1,2\r\n"));
    ASSERT_EQ(patterns.size(), 1u) << "rows without a distance are none";
    EXPECT_EQ(patterns[0].description, "Hormigón, gris");
    ASSERT_EQ(patterns[0].rows.size(), 2u);
    const HatchPattern::Row &row = patterns[0].rows[1];
    EXPECT_DOUBLE_EQ(row.angle, pi / 2);
    EXPECT_EQ(row.origin, (Point{0.5, 0}));
    EXPECT_EQ(row.step, (Point{0.1, 0.2}));
    EXPECT_EQ(row.dashes, (std::vector{0.3, -0.2}));
    EXPECT_TRUE(files::readPatterns(folder.filePath("none.pat")).empty());
}

TEST_F(Patterns, LinetypesWithTexts) {
    // A text in brackets belongs to the length before it, so three lengths give three elements and
    // GAS sits on the second. Its R=90 is in degrees and becomes pi / 2.
    const auto linetypes = files::readLinetypes(file(
        "a.lin",
        "*GAS,Gas --- GAS "
        "---\nA,.8,-.25,[\"GAS\",STANDARD,S=.15,R=90,X=-.18,Y=-.075],-.25\n*X,zigzag\nA,.1,[ZIG,a.shx,S=1],-.1\n"));
    ASSERT_EQ(linetypes.size(), 2u);
    ASSERT_EQ(linetypes[0].elements.size(), 3u);
    const Linetype::Element &gas = linetypes[0].elements[1];
    EXPECT_EQ(gas.length, -0.25);
    EXPECT_EQ(gas.text, "GAS");
    EXPECT_EQ(gas.scale, 0.15);
    EXPECT_DOUBLE_EQ(gas.rotation, pi / 2);
    EXPECT_EQ(gas.offset, (Point{-0.18, -0.075}));
    EXPECT_EQ(linetypes[1].elements.size(), 2u) << "without the shape";
}
