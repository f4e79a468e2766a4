// The head of a file in our own format, and the numbers of the drawing's outermost fields.
#pragma once

#include <QByteArray>
#include <cstdint>
#include <optional>

namespace engine::files::native {

enum DrawingField : std::uint32_t {
    TextStyles = 1,
    Linetypes,
    Layers,
    DimensionStyles,
    Patterns,
    Images,
    Blocks,
    Layouts,
    SettingsField,
    CurrentField,
    PropertiesField,
    ActiveLayout,
    ActiveViewport,
    Spaces
};
enum SpaceField : std::uint32_t { SpaceBlock = 1, SpaceLayout, SpaceView, SpaceEntities };
inline constexpr std::size_t pieceSize = 4096; // entities of a space that are written as one field

// Raised only when older versions could not make sense of the file; they skip new fields by themselves.
inline constexpr int version = 1;

// A file begins with its head, into which the check sum of the content behind it is put at last.
QByteArray head();
inline constexpr qsizetype headSize = 14, sumAt = 10;
std::uint32_t checksum(QByteArrayView content);
std::uint32_t checksum(std::uint32_t before, std::uint32_t after, qsizetype size); // of both; the size of the second
QByteArray compressed(QByteArray file);                                            // with its check sum

struct Unpacked {
    enum Problem { None, Foreign, TooNew, Damaged } problem = None; // Damaged: `content` is what could be saved
    QByteArray inflated;                                            // holds a compressed content
    QByteArrayView content;
};
Unpacked unpacked(QByteArrayView file);

} // namespace engine::files::native
