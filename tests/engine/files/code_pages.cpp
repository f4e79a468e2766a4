// Texts of old drawings in their code pages, and what stands outside them.
#include "files/code_pages.h"

#include <gtest/gtest.h>

using namespace engine::files;

TEST(CodePages, TextsComeInTheirPage) {
    const struct {
        const char *bytes;
        int page;
        const char16_t *text;
    } cases[] = {
        {"Ba\xF1o \x80", 1252, u"Baño €"},
        {"\xC7\xE4\xE0\xED", 1251, u"Здан"},
        {"pl\xA4n", 850, u"plñn"},
        {"\x93\x8C\x8B\x9E", 932, u"東京"},
        {"\\U+00F1 \\M+1938C", 1252, u"ñ 東"},
        {"\\U+00Z1 \\U+", 1252, u"\\U+00Z1 \\U+"},
        {"ni\xF1o", 4711, u"niño"},
    };
    // \M+1938C gives 東 from the bytes 93 8C, as in page 932. Malformed escapes stay as they are,
    // and with the unknown page 4711 F1 is still read as ñ.
    for (const auto &c : cases)
        EXPECT_EQ(fromCodePage(c.bytes, c.page), QString::fromUtf16(c.text)) << c.page;
    // On the way back, 東 is missing from page 1252 and is escaped.
    EXPECT_EQ(toCodePage(u"Baño € Š 東", 1252), "Ba\xF1o \x80 \x8A \\U+6771");
}
