// Stroke fonts in compiled shape files (.shx): plain shapes, unifont and bigfont.
// The file is foreign input: every offset is checked, and a letter can neither recurse nor run without end.
#pragma once

#include <QByteArray>
#include <QPainterPath>
#include <optional>
#include <unordered_map>

namespace engine::fonts {

class ShxFont {
public:
    static std::optional<ShxFont> read(QByteArray file); // empty when it is no font
    double above = 0, below = 0; // of a capital letter over, of the deepest one under the base line

    struct Strokes {
        QPainterPath path;
        double advance = 0;
    };
    std::optional<Strokes> letter(char32_t sign) const; // in the file's units, y upwards

private:
    struct Pen;
    void run(Pen &pen, std::uint32_t code, int depth) const;

    QByteArray bytes;
    struct Shape {
        int from = 0, size = 0;
    };
    std::unordered_map<std::uint32_t, Shape> shapes;
    bool unicode = false, big = false;
};

} // namespace engine::fonts
