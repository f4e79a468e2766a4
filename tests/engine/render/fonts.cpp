/*
 * Checks where text lands and how large it is, from boxes and ink to wrapped lines and carets,
 * then the reading of stroke fonts. The Fonts tests share a document with one style and, where
 * they can, compare results with sums built from width(), so they hold for other letter widths
 * too. The ShxFont tests need no document: small builders make three kinds of font file in memory
 * from the same shape bytes, and ShxFont::read has to get the same letter out of each.
 */
#include "render/fonts.h"
#include "render/shx_font.h"
#include "render/text_run.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace engine::fonts;

namespace {

struct Fonts : testing::Test {
    Document document;
    Fonts() { // whose capital letters fill the whole height
        style = document.add(TextStyle{.name = QStringLiteral("S"), .font = QStringLiteral("Liberation Sans")});
    }
    TextStyleId style;
};

// For Centre and Top, a text 1 high at (10, 20) has its box begin half a width left of 10 and its
// capitals stand from 19 to 20. As y grows upwards in the drawing, ink.top(), the smaller y, is
// the lower edge.
TEST_F(Fonts, AlignmentsPlaceCapitalLetters) {
    const struct {
        HAlign horizontal;
        VAlign vertical;
        double left, bottom; // of a text 1 high, in its widths and heights from the point
    } cases[] = {{HAlign::Left, VAlign::Baseline, 0, 0},
                 {HAlign::Centre, VAlign::Top, -0.5, -1},
                 {HAlign::Right, VAlign::Middle, -1, -0.5}};
    for (const auto &c : cases) {
        const Text text{QStringLiteral("HH"), {10, 20}, 1, 0, 1, 0, style, c.horizontal, c.vertical};
        const double wide = width(document, text.string, style, 1);
        const Corners box = corners(document, text);
        const QRectF ink = runs(document, text, 0).front().path().boundingRect();
        EXPECT_NEAR(box[0].x, 10 + c.left * wide, 1e-9);
        EXPECT_NEAR(box[1].x - box[0].x, wide, 1e-9);
        EXPECT_NEAR(ink.top(), 20 + c.bottom, 1e-3);
        EXPECT_NEAR(ink.height(), 1, 1e-3);
        EXPECT_LT(box[0].y, ink.top());
        EXPECT_GT(box[2].y, ink.bottom());
    }
    // Turned by a right angle, the base line runs up along y, twice as long from the width factor
    // 2, and the box lies to its left.
    const Text turned{QStringLiteral("HH"), {10, 20}, 1, pi / 2, 2, 0, style};
    const Corners box = corners(document, turned);
    EXPECT_NEAR(box[1].y - box[0].y, 2 * width(document, turned.string, style, 1), 1e-9);
    EXPECT_LT(box[3].x, box[0].x);
}

TEST_F(Fonts, EffectsMirrorAboutThePointAndKeepTheBoxUpright) {
    const auto mirrored = document.add(TextStyle{.name = QStringLiteral("M"),
                                                 .font = QStringLiteral("Arial"),
                                                 .effects = TextStyle::Mirrored | TextStyle::UpsideDown});
    // The letters run left from the point and hang below it, yet the corners keep their order: 0
    // to 1 goes right, 0 to 3 up.
    const Text text{QStringLiteral("L"), {}, 1, 0, 1, 0, mirrored};
    const QRectF ink = runs(document, text, 0).front().path().boundingRect();
    EXPECT_LT(ink.right(), 0);
    EXPECT_LE(ink.bottom(), 1e-9);
    const Corners box = corners(document, text);
    EXPECT_LT(box[0].x, box[1].x);
    EXPECT_LT(box[0].y, box[3].y);
}

TEST_F(Fonts, AMissingArialKeepsItsWidths) {
    // An H is 1479 units wide and 1466 high there.
    EXPECT_NEAR(width(document, QStringLiteral("H"), document.add(TextStyle{.name = QStringLiteral("A")}), 1),
                1479. / 1466, 1e-3);
    EXPECT_EQ(width(document, QStringLiteral("%%c20 %%p1%%D"), style, 2),
              width(document, QStringLiteral("Ø20 ±1°"), style, 2));
}

TEST_F(Fonts, FixedHeightsFollowThePaper) {
    // A negative fixed height is in hundredths of a millimetre on paper: -250 is 2.5 mm, which at
    // 0.1 drawing units per mm gives 0.25. Without a scale the box shrinks to the point.
    Text text{QStringLiteral("H"), {5, 5}, 1, 0, 1, -250, style};
    EXPECT_EQ(corners(document, text)[2], (Point{5, 5}));
    EXPECT_NEAR(height(document, text, 0.1), 0.25, 1e-9);
    text.fixedHeight = 0;
    text.height = 0;
    document.changeCurrent([](Current &current) { current.textHeight = 0.4; });
    EXPECT_EQ(height(document, text), 0.4);
}

TEST_F(Fonts, LinesWrapAtWordsAndStackDownwards) {
    MultilineText text;
    text.text = {QStringLiteral("uno dos tres\ncuatro"), {0, 0}, 1, 0, 1, 0, style, HAlign::Left, VAlign::Top};
    // The extra 0.01 keeps rounding to float from making the width too narrow for its own words.
    text.width = float(width(document, QStringLiteral("uno dos"), style, 1) + 0.01);
    EXPECT_EQ(lines(document, text),
              (std::vector{QStringLiteral("uno dos"), QStringLiteral("tres"), QStringLiteral("cuatro")}));
    const double single = corners(document, text)[3].y - corners(document, text)[0].y;
    text.lineSpacing = 2;
    const double twice = corners(document, text)[3].y - corners(document, text)[0].y;
    // Three lines have two gaps, and one more unit of spacing widens each by 5/3 of the text
    // height.
    EXPECT_NEAR(twice - single, 2 * 5. / 3, 1e-6);
}

TEST_F(Fonts, LettersOfAMultilineTextLookDifferent) {
    MultilineText text;
    text.text = {QStringLiteral("Notas\nuna dos"), {0, 0}, 1, 0, 1, 0, style, HAlign::Left, VAlign::Top};
    // Places count from 0 and include the line break: "Notas" is 0 to 4, the break 5, "una " 6 to
    // 9, "dos" from 10. A look holds until the next begins.
    text.looks = std::vector{LetterLook{0, 2, 0, 1}, LetterLook{5}, LetterLook{10, 1, 0, 3}};
    const auto parts = pieces(document, text);
    ASSERT_EQ(parts.size(), 3);
    EXPECT_EQ(parts[0].first.height, 2);
    EXPECT_EQ(parts[0].first.position, (Point{0, -2}));
    EXPECT_EQ(parts[0].second, 1);
    EXPECT_NEAR(parts[1].first.position.y, -2 - 5. / 3, 1e-6) << "the second line is as high as its own letters";
    EXPECT_EQ(parts[2].first.string, "dos");
    EXPECT_NEAR(parts[2].first.position.x, width(document, QStringLiteral("una "), style, 1), 1e-6);

    const Caret first = caret(document, text, 0), second = caret(document, text, 7);
    EXPECT_NEAR(second.bottom.x, width(document, QStringLiteral("u"), style, 1), 1e-6);
    EXPECT_NEAR(distance(first.bottom, first.top), 2 * distance(second.bottom, second.top), 1e-6);

    // They keep their looks when others are typed.
    const Id id = document.add(text);
    // Two letters go in before "dos", so its look moves from 10 to 12.
    document.change(id, [](Entity &e) { e.as<MultilineText>()->text.string = "Notas\nuna y dos"; });
    EXPECT_EQ(document[id].as<MultilineText>()->looks->back().from, 12);
}

// ---- Stroke fonts

QByteArray number(int value) {
    return QByteArray(1, char(value)) + QByteArray(1, char(value >> 8));
}
// The length is given because the bytes contain zeros, at which a plain C string would end.
const QByteArray description("font\0\x0A\x02\0\0", 9); // 10 units above the base line, 2 below
// Up 10, pen up, 6 to the right and 10 down; then a quarter circle of radius 2 from the pen's place, 0° to 90°.
const QByteArray bar("\0\x01\xA4\x02\x08\x06\xF6\0", 8), quarter("\0\x0A\x02\x02\0", 5), itself("\0\x07\0\x42\0", 5);

QByteArray unifont() {
    QByteArray file("made up unifont 1.0\r\n\x1A");
    file += number(4);
    for (const auto &[code, shape] : {std::pair{0, description}, {'A', bar}, {'q', quarter}, {'B', itself}})
        file += number(code) + number(shape.size()) + shape;
    return file;
}
QByteArray shapes() {
    QByteArray file("made up shapes 1.1\r\n\x1A");
    file +=
        number(0) + number('A') + number(2) + number(0) + number(description.size()) + number('A') + number(bar.size());
    return file + description + bar;
}
QByteArray bigfont() {
    QByteArray file("made up bigfont 1.0\r\n\x1A");
    // Place of the first shape byte: what is written so far, three numbers (6 bytes), one pair (4)
    // and two entries of 8. The header has 22 bytes, so data is 48 and the bar begins at 48 + 9 =
    // 57.
    const int data = file.size() + 6 + 4 + 2 * 8;
    file += number(8) + number(2) + number(1) + number(0x80) + number(0xFF);
    file += number(0) + number(description.size()) + number(data) + number(0);
    file += number('A') + number(bar.size()) + number(data + description.size()) + number(0);
    return file + description + bar;
}

TEST(ShxFont, ReadsTheThreeForms) {
    for (const QByteArray &file : {unifont(), shapes(), bigfont()}) {
        const auto font = ShxFont::read(file);
        ASSERT_TRUE(font) << file.left(20).constData();
        EXPECT_EQ(font->above, 10);
        const auto letter = font->letter('A');
        ASSERT_TRUE(letter);
        EXPECT_EQ(letter->path.boundingRect(), QRectF(0, 0, 0, 10));
        EXPECT_EQ(letter->advance, 6);
    }
    const auto arc = ShxFont::read(unifont())->letter('q');
    // The arc begins at the pen's place (0, 0) at 0°, so its centre is (-2, 0) and 90° lies at
    // (-2, 2).
    EXPECT_NEAR(arc->path.currentPosition().x(), -2, 1e-9);
    EXPECT_NEAR(arc->path.currentPosition().y(), 2, 1e-9);
}

// Has no expectations: a crash or an endless loop is the failure. It cuts each file at every
// length, swaps one byte at a time in a new copy, and asks for the signs below 256 from whatever
// can still be read.
TEST(ShxFont, DamagedFilesDoNoHarm) {
    const auto use = [](const QByteArray &file) {
        if (const auto font = ShxFont::read(file))
            for (char32_t sign = 0; sign < 256; ++sign)
                font->letter(sign);
    };
    for (const QByteArray &whole : {unifont(), shapes(), bigfont()})
        for (int i = 0; i < whole.size(); ++i) {
            use(whole.left(i));
            for (const int value : {0, 7, 255}) {
                QByteArray changed = whole;
                changed[i] = char(value);
                use(changed);
            }
        }
}

} // namespace
