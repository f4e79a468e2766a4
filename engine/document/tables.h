// The records that entities refer to, and the settings that a drawing keeps.
#pragma once

#include "document/entity.h"

#include <QByteArray>
#include <QSizeF>
#include <array>
#include <utility>

namespace engine {

// Every record has an id that is never used again, a name found without regard to case, and properties of its own.

struct Layer {
    LayerId id{};
    QString name{};
    Color color = 7;
    LinetypeCode linetype = linetypeContinuous;
    float weight = weightByLayer; // by layer: the thinnest
    bool frozen = false;          // not shown, not found
    bool locked = false;          // shown in a shade, found on request, not editable
    bool off = false;             // from files only; like frozen, but of its blocks, parts on other layers are shown
    Properties properties{};
    friend bool operator==(const Layer &, const Layer &) = default;
};

struct Linetype {
    RecordId<Linetype> id{};
    QString name{}, description{};
    // Lengths in drawing units at scale 1: above 0 a dash, below 0 a gap, 0 a dot; a shape or text may stand on a dash.
    struct Element {
        double length = 0;
        QString text{}; // drawn at the end of the element
        TextStyleId style{};
        double scale = 1, rotation = 0;
        Point offset{};
        friend bool operator==(const Element &, const Element &) = default;
    };
    std::vector<Element> elements{};
    Properties properties{};
    friend bool operator==(const Linetype &, const Linetype &) = default;
};

struct TextStyle {
    enum Look : std::uint8_t { Bold = 2, Italic = 4, Underline = 8, StrikeOut = 16 };
    enum Effect : std::uint8_t { Mirrored = 2, UpsideDown = 4 };
    TextStyleId id{};
    QString name{};
    QString font = "Arial"; // a family, or an .shx file
    double height = 0;      // 0: the document's current text height
    double widthFactor = 1;
    double oblique = 0; // radians
    std::uint8_t look = 0, effects = 0;
    Properties properties{};
    friend bool operator==(const TextStyle &, const TextStyle &) = default;
};

struct DimensionStyle {
    enum LinearUnit : std::uint8_t {
        Decimal = 2,
        Engineering = 3,
        Architectural = 4
    }; // the last two in feet and inches
    enum AngularUnit : std::uint8_t { Degrees = 0, DegreesMinutesSeconds = 1, Grads = 2, Radians = 3 };
    DimensionStyleId id{};
    QString name{};
    bool extensionLines = true, dimensionLine = true;
    Color extensionColor = colorByBlock, lineColor = colorByBlock, textColor = colorByBlock;
    double extensionBeyond = 0.05, extensionOffset = 0.05;
    QString arrowBlock{}; // empty or "VDDIM_NONE": none
    double arrowSize = 0.15;
    TextStyleId textStyle{};
    double textHeight = 0.15, textGap = 0.05;
    bool textHorizontal = false; // else along the dimension line
    bool textAbove = true;       // else in the line
    std::uint8_t linearUnit = Decimal, angularUnit = Degrees;
    std::int16_t linearPrecision = 2, angularPrecision = 0; // decimals; architectural: denominator 2^n
    double scaleFactor = 1;
    double minimumThickness = 0; // kept for the program
    bool hidden = false;         // left out of lists
    Properties properties{};
    friend bool operator==(const DimensionStyle &, const DimensionStyle &) = default;
};

struct HatchPattern {
    RecordId<HatchPattern> id{};
    QString name{}, description{};
    struct Row {
        double angle = 0;       // radians
        Point origin{}, step{}; // step: along the line, and across to the next one
        std::vector<double> dashes{};
        friend bool operator==(const Row &, const Row &) = default;
    };
    std::vector<Row> rows{};
    Properties properties{};
    friend bool operator==(const HatchPattern &, const HatchPattern &) = default;
};

struct Image {
    ImageId id{};
    QString name{};            // the file, as the user gave it
    int width = 0, height = 0; // pixels
    Properties properties{};
    friend bool operator==(const Image &, const Image &) = default;
};

// From the picture's pixels, origin top left and y down, to where it is shown.
Transform imageTransform(const ImageReference &reference, const Image &image);
std::vector<Point> outlineOf(const ImageReference &reference, const Image &image); // of the visible part, in pixels

// Where entities live: a layout's paper, the model, or a block definition.
struct SpaceId {
    std::uint32_t value = 0;
    explicit operator bool() const { return value != 0; }
    friend constexpr auto operator<=>(SpaceId, SpaceId) = default;
};

struct Block {
    BlockId id{};
    QString name{};
    Point base{};
    QString file{};  // external reference: reloaded from there, the last content kept when it is missing
    SpaceId space{}; // given by the document
    Properties properties{};
    friend bool operator==(const Block &, const Block &) = default;
};

// What a pen of the drawing looks like on paper. Index: the drawing colour.
struct Pens {
    std::array<float, 256> width{};         // mm; 0: what the entity says
    std::array<std::uint32_t, 256> color{}; // 0xRRGGBB
    friend bool operator==(const Pens &, const Pens &) = default;
};

struct PrintSettings {
    double paperMm = 1, drawingUnits = 1;            // that many mm of paper show that many drawing units
    Point windowFrom{}, windowTo{};                  // kept ordered; in the drawing as it is turned
    double rotation = 0;                             // of the drawing on the paper, counter-clockwise
    double left = 0, top = 0, right = 0, bottom = 0; // margins in mm as given
    bool landscape = false, extents = false, fit = false, centred = false, blackAndWhite = false;
    QString paper = "A4";
    QSizeF paperSize{210, 297}; // mm, upright
    QString printer{};
    int copies = 1;
    Rare<Pens> pens{}; // none: as on the screen
    friend bool operator==(const PrintSettings &, const PrintSettings &) = default;
};

struct View {
    Point centre{};
    double height = 10; // drawing units shown from top to bottom
    double rotation = 0;
    friend bool operator==(const View &, const View &) = default;
};

struct Layout {
    LayoutId id{};
    QString name{};
    SpaceId space{};                     // given by the document
    std::uint32_t background = 0x000000; // 0xRRGGBB
    PrintSettings print{};
    Properties properties{};
    friend bool operator==(const Layout &, const Layout &) = default;
};

using Palette = std::array<std::uint32_t, 256>; // 0xRRGGBB; entry 0 is unused
const Palette &defaultPalette();

// Object snaps, a bit set.
enum Snap : std::uint32_t {
    SnapNone = 0,
    SnapEnd = 1,
    SnapMiddle = 2,
    SnapCentre = 4,
    SnapInsertion = 8,
    SnapPerpendicular = 16,
    SnapNearest = 32,
    SnapPoint = 128,
    SnapQuadrant = 256,
    SnapTangent = 512,
    SnapIntersection = 1024
};
inline constexpr std::uint32_t allSnaps = 2047 - 64;

// Given to every new entity; part of undo.
struct Current {
    LayerId layer{};
    Color color = colorByLayer;
    LinetypeCode linetype = linetypeByLayer;
    float weight = weightByLayer;
    TextStyleId textStyle{};
    double textHeight = 0.15;
    HAlign horizontal = HAlign::Left;
    VAlign vertical = VAlign::Baseline;
    DimensionStyleId dimensionStyle{};
    friend bool operator==(const Current &, const Current &) = default;
};

// Kept with the drawing, not in undo, and not a change that has to be saved.
struct Settings {
    std::uint32_t snaps = SnapNone;
    bool ortho = false;
    double orthoAngle = 0; // radians
    bool gridShown = false, gridSnap = false;
    double gridX = 1, gridY = 1;
    Point gridBase{};
    Box gridLimits{};
    int pointMode = 3;
    double pointSize = 0; // drawing units; 0: from the view
    double linetypeScale = 1;
    Point lastPoint{};
    bool masks = true;                   // fills that hide what lies below
    int displayUnits = 0, realUnits = 0; // as the program stores them
    Palette palette = defaultPalette();
    friend bool operator==(const Settings &, const Settings &) = default;
};

} // namespace engine
