// One font as the letters that were needed so far: outlines of a system font, or strokes of an .shx file.
// Sizes are those of text with capital letters 1 high; the base line is y = 0, y upwards. Usable from any thread.
#pragma once

#include <QPainterPath>
#include <QString>
#include <array>
#include <atomic>
#include <deque>
#include <mutex>
#include <unordered_map>

namespace engine::fonts {

struct Glyph {
    double advance = 0;
    QPainterPath path;
    QPainterPath small{}; // the same of straight lines, for letters of a few pixels
};

inline constexpr double smallLetters = 12; // pixels

class Face {
public:
    virtual ~Face() = default;
    const Glyph &glyph(char32_t sign) const;
    double ascent = 1.26, descent = 0.3;
    bool strokes = false;

protected:
    virtual Glyph createGlyph(char32_t sign) const = 0; // called by one thread at a time

private:
    mutable std::mutex making;
    mutable std::deque<Glyph> glyphs;
    mutable std::array<std::atomic<const Glyph *>, 256> common{};
    mutable std::unordered_map<char32_t, const Glyph *> others;
};

// The font of that name (a family, the file of one, or an .shx file) or its stand-in; lives as long as the program.
const Face &face(const QString &font, bool bold = false, bool italic = false);

} // namespace engine::fonts
