// Entities: plain values with one shape out of a closed set.
// The codes for colours, line types, weights and alignments are the ones that the program stores and compares.
#pragma once

#include "geometry/point.h"

#include <QSharedData>
#include <QString>
#include <algorithm>
#include <compare>
#include <concepts>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <variant>
#include <vector>

namespace engine {

// Names an entity for as long as its drawing lives, files included. Its text form is hexadecimal.
struct Id {
    std::uint64_t value = 0;

    explicit operator bool() const { return value != 0; }
    friend constexpr auto operator<=>(Id, Id) = default;
    QString text() const { return QString::number(value, 16).toUpper(); }
    static Id fromText(QStringView text) {
        bool ok = false;
        const Id id{text.toULongLong(&ok, 16)};
        return ok ? id : Id{};
    }
};

// Names a record of one table: RecordId<Layer>, RecordId<Block> and so on. 0 names none.
template <class Record>
struct RecordId {
    std::uint32_t value = 0;

    explicit operator bool() const { return value != 0; }
    friend constexpr auto operator<=>(RecordId, RecordId) = default;
};
struct Layer;
struct Linetype;
struct TextStyle;
struct DimensionStyle;
struct Block;
struct HatchPattern;
struct Image;
struct Layout;
using LayerId = RecordId<Layer>;
using TextStyleId = RecordId<TextStyle>;
using DimensionStyleId = RecordId<DimensionStyle>;
using BlockId = RecordId<Block>;
using ImageId = RecordId<Image>;
using LayoutId = RecordId<Layout>;

// A value that most owners don't have: one pointer, empty until edited, shared between copies.
template <class T>
class Rare {
public:
    Rare() = default;
    Rare(T value) : held(new Node(std::move(value))) {}
    explicit operator bool() const { return held.constData() != nullptr; }
    const T &operator*() const { return held ? held->value : none(); }
    const T *operator->() const { return &**this; }
    template <class Change>
    void edit(Change change) {
        T copy = **this;
        change(copy);
        held = new Node(std::move(copy));
    }
    void clear() { held.reset(); }
    friend bool operator==(const Rare &a, const Rare &b) { return a.held == b.held || *a == *b; }

private:
    struct Node : QSharedData {
        explicit Node(T v) : value(std::move(v)) {}
        T value;
    };
    static const T &none() {
        static const T value{};
        return value;
    }
    QExplicitlySharedDataPointer<const Node> held;
};

// A list that most owners don't have: one pointer to a single piece of memory, shared between copies.
template <class T>
class RareList {
public:
    RareList() = default;
    RareList(std::vector<T> items) : held(items.empty() ? nullptr : new (items.size()) Items(std::move(items))) {}
    const T *begin() const { return held ? held->first() : nullptr; }
    const T *end() const { return held ? held->first() + held->count : nullptr; }
    std::size_t size() const { return held ? held->count : 0; }
    bool empty() const { return !held; }
    template <class Change>
    void edit(Change change) { // change(std::vector<T> &)
        std::vector<T> copy(begin(), end());
        change(copy);
        *this = std::move(copy);
    }
    void clear() { held.reset(); }
    friend bool operator==(const RareList &a, const RareList &b) {
        return a.held == b.held || std::equal(a.begin(), a.end(), b.begin(), b.end());
    }

private:
    struct alignas(T) Items : QSharedData { // which follow it
        explicit Items(std::vector<T> items) : count(std::uint32_t(items.size())) {
            std::uninitialized_move(items.begin(), items.end(), first());
        }
        ~Items() { std::destroy_n(first(), count); }
        T *first() { return reinterpret_cast<T *>(this + 1); }
        const T *first() const { return reinterpret_cast<const T *>(this + 1); }
        static void *operator new(std::size_t size, std::size_t count) {
            return ::operator new(size + count * sizeof(T));
        }
        static void operator delete(void *items) { ::operator delete(items); }
        const std::uint32_t count;
    };
    QExplicitlySharedDataPointer<Items> held;
};

// Colour index: 0 by layer, 256 by block, 1 to 255 palette.
using Color = std::int16_t;
inline constexpr Color colorByLayer = 0, colorByBlock = 256;

// Line type code: 999 by layer, 998 by block, 0 continuous, 1 to 5 fixed ones, 100 + n the record n of the document.
using LinetypeCode = std::int32_t;
inline constexpr LinetypeCode linetypeByLayer = 999, linetypeByBlock = 998, linetypeContinuous = 0,
                              linetypeInvisible = 5, linetypeOwn = 100;

// Line weight in mm, or one of these.
inline constexpr float weightByLayer = -1, weightByBlock = -2;

// ---- Extended properties ------------------------------------------------------------------------------------------

// The name of an extended property. Thousands have the same: it is held once, and stays.
class Tag {
public:
    template <std::convertible_to<QString> Name = QString>
    Tag(const Name &name = {}) : held(known(name)) {}
    operator const QString &() const { return *held; }
    const QString &operator*() const { return *held; }
    const QString *operator->() const { return held; }
    friend bool operator==(Tag a, Tag b) { return a.held == b.held; }
    friend bool operator==(Tag a, const QString &b) { return *a.held == b; }

private:
    static const QString *known(const QString &name);
    const QString *held;
};

// What the program hangs on entities, layers, styles, blocks, layouts and the document.
struct Property {
    enum Type : std::int16_t {
        Text = 1000,
        Handle = 1005,
        Position = 1010,
        MovingPosition = 1011,
        Real = 1040,
        Int16 = 1070,
        Int32 = 1071
    };
    Tag tag; // compared without regard to case; may repeat
    Type type = Text;
    std::variant<QString, Id, Point, double, std::int32_t> value;

    QString text() const; // any value as text; a handle in hexadecimal
    Id handle() const;    // also of a text that holds one; none otherwise
    double real() const;  // of a real or integer, or a text that holds one; 0 otherwise
    std::int32_t integer() const;
    friend bool operator==(const Property &, const Property &) = default;
};

class Properties {
public:
    const Property *find(QStringView tag) const; // the first of that tag
    bool has(QStringView tag) const { return find(tag) != nullptr; }
    void add(Tag tag, QString text) { add({tag, Property::Text, std::move(text)}); }
    void add(Tag tag, Id handle) { add({tag, Property::Handle, handle}); }
    void add(Tag tag, double real) { add({tag, Property::Real, real}); }
    void add(Tag tag, std::int32_t integer, Property::Type type = Property::Int16) { add({tag, type, integer}); }
    void add(Tag tag, Point point, Property::Type type = Property::Position) { add({tag, type, point}); }
    void add(Property property);
    void set(Property property);     // replaces the first of its tag, or appends
    bool remove(QStringView tag);    // the first of that tag
    void removeAll(QStringView tag); // every one of that tag

    RareList<Property> items;
    friend bool operator==(const Properties &, const Properties &) = default;
};

// ---- Shapes -------------------------------------------------------------------------------------------------------

struct Fill {
    enum Kind : std::uint8_t {
        None = 0,
        Solid = 1,
        Slash = 2,
        Plus = 3,
        X = 4,
        Backslash = 5,
        Horizontal = 6,
        Vertical = 7,
        Picture = 8,
        Lines = 9,
        Crossed = 10,
        BlockTile = 11,
        Pattern = 12
    };
    Kind kind = None;
    Color color = colorByLayer; // by layer: the entity's own colour
    Color second = colorByLayer;
    QString name{};   // pattern, block or image file
    double angle = 0; // radians
    double scale = 1; // spacing for Lines and Crossed
    bool outline = true;
    bool mask = false; // hides what lies below, in the background colour; whatever kind and colour say
    friend bool operator==(const Fill &, const Fill &) = default;
};

struct Line {
    Point start{}, end{};
    friend bool operator==(const Line &, const Line &) = default;
};
// Always counter-clockwise from start to end; angles are kept as given, so end may pass 2π.
struct Arc {
    Point centre{};
    double radius = 0, start = 0, end = 0;
    Rare<Fill> fill{};
    friend bool operator==(const Arc &, const Arc &) = default;
};
struct Circle {
    Point centre{};
    double radius = 0;
    Rare<Fill> fill{};
    friend bool operator==(const Circle &, const Circle &) = default;
};
struct Ellipse {
    Point centre{};
    double major = 0, minor = 0, rotation = 0; // half axes
    double start = 0, end = 2 * pi;            // parameters; a part only in drawings from elsewhere
    Rare<Fill> fill{};
    friend bool operator==(const Ellipse &, const Ellipse &) = default;
};
struct Vertex {
    Point at{};
    double bulge = 0; // tan(θ/4) of the segment that follows, positive counter-clockwise
    float startWidth = 0, endWidth = 0;
    friend bool operator==(const Vertex &, const Vertex &) = default;
};
struct Polyline {
    std::vector<Vertex> vertices{};
    bool closed = false; // may stand beside a repeated first vertex
    bool smooth = false; // a curve through the vertices; bulges don't count then
    Rare<Fill> fill{};
    friend bool operator==(const Polyline &, const Polyline &) = default;
};
// Width and height may be negative.
struct Rectangle {
    Point corner{};
    double width = 0, height = 0, rotation = 0;
    Rare<Fill> fill{};
    friend bool operator==(const Rectangle &, const Rectangle &) = default;
};

enum class HAlign : std::uint8_t { Left = 0, Right = 2, Centre = 6 };
enum class VAlign : std::uint8_t { Top = 0, Bottom = 8, Baseline = 24, Middle = 100 };

struct Text {
    QString string{}; // %%c, %%d and %%p are shown as signs
    Point position{};
    double height = 0; // 0: the style's
    double rotation = 0;
    float widthFactor = 1;
    std::int32_t fixedHeight = 0; // −100 × mm: keeps that height on paper and screen at any zoom; 0: off
    TextStyleId style{};
    HAlign horizontal = HAlign::Left;
    VAlign vertical = VAlign::Baseline;
    friend bool operator==(const Text &, const Text &) = default;
};
// How the letters of a multi-line text look from one of them on, until the next such place.
struct LetterLook {
    std::int32_t from = 0;
    float height = 1;      // to that of the text
    float widthFactor = 0; // 0: the style's
    Color color = 0;       // 0: the entity's
    std::uint8_t look = 0; // as in text styles, and added to theirs
    QString font{};        // empty: the style's
    friend bool operator==(const LetterLook &, const LetterLook &) = default;
};
// Several lines, wrapped at a width when it is above 0.
struct MultilineText {
    Text text{{}, {}, 0, 0, 1, 0, {}, HAlign::Left, VAlign::Top};
    float width = 0;
    float lineSpacing = 1; // 1, 1.5 or 2
    Rare<std::vector<LetterLook>> looks{};
    friend bool operator==(const MultilineText &, const MultilineText &) = default;
};
// Letters centred along the outside of an arc.
struct ArcText {
    QString string{};
    Point centre{};
    double radius = 0, start = 0, end = 0, height = 0;
    TextStyleId style{};
    friend bool operator==(const ArcText &, const ArcText &) = default;
};

struct Attribute {
    QString tag{}, prompt{};
    Text text{};
    LayerId layer{};
    Color color = colorByLayer;
    bool hidden = false;
    friend bool operator==(const Attribute &, const Attribute &) = default;
};
struct Insert {
    BlockId block{};
    Point position{};
    double xScale = 1, yScale = 1; // negative mirrors; 0 counts as 1
    double rotation = 0;
    std::vector<Attribute> attributes{};
    friend bool operator==(const Insert &, const Insert &) = default;
};
// The place of an attribute inside a block definition.
struct AttributeDefinition {
    Rare<Attribute> attribute;
    friend bool operator==(const AttributeDefinition &, const AttributeDefinition &) = default;
};

// Values that one dimension has instead of its style's, and what only some kinds need.
struct DimensionDetails {
    std::optional<double> textHeight, arrowSize, textGap, scaleFactor, extensionBeyond, extensionOffset;
    std::optional<Color> textColor, lineColor, extensionColor;
    std::optional<int> precision;
    std::optional<std::uint8_t> linearUnit; // as DimensionStyle has it
    std::optional<QString> arrowBlock;
    std::optional<TextStyleId> textStyle;
    QString text{};              // empty: what is measured
    std::optional<Point> textAt; // placed by hand
    Point vertex{};              // Angular: the vertex; AngularLines: where the second line starts
    Point end{};                 // AngularLines: where it ends
    friend bool operator==(const DimensionDetails &, const DimensionDetails &) = default;
};
struct Dimension {
    enum Kind : std::uint8_t { Linear = 0, Aligned = 1, AngularLines = 2, Diameter = 3, Radius = 4, Angular = 5 };
    Kind kind = Aligned;
    DimensionStyleId style{};
    // Linear, Aligned: the two measured points. Angular: a point on each side. AngularLines: the first line.
    // Diameter, Radius: centre and the point on the curve.
    Point first{}, second{};
    Point line{}; // a point of the dimension line or arc; Diameter, Radius: outside the curve the text goes there
    double rotation = 0; // Linear: direction of the dimension line
    Rare<DimensionDetails> own{};
    friend bool operator==(const Dimension &, const Dimension &) = default;
};

struct Loop {
    std::vector<Vertex> vertices{}; // always closed
    bool cutOut = false;            // what it covers is taken away, even where it sticks out or overlaps another
    bool smooth = false;
    friend bool operator==(const Loop &, const Loop &) = default;
};
struct Hatch {
    std::vector<Loop> loops{};
    Rare<Fill> fill{};
    friend bool operator==(const Hatch &, const Hatch &) = default;
};

struct ImageReference {
    ImageId image{};
    Point position{}; // lower left corner
    double width = 0, rotation = 0;
    std::vector<Point> clip{}; // image pixels, origin top left, y down; empty: shown whole
    friend bool operator==(const ImageReference &, const ImageReference &) = default;
};
// Drawn in the document's point mode.
struct PointMark {
    Point position{};
    std::int32_t fixedSize = 0; // like a text's fixed height
    friend bool operator==(const PointMark &, const PointMark &) = default;
};
// A window of a paper layout into the model.
struct Viewport {
    Point centre{};
    double width = 0, height = 0;
    Point viewCentre{};  // the model point in the middle
    double scale = 1;    // paper drawing units per model drawing unit
    double rotation = 0; // of the view
    Id outline{};        // entity that clips it
    Rare<std::vector<LayerId>> frozen{};

    Box box() const {
        return Box({centre.x - width / 2, centre.y - height / 2}, {centre.x + width / 2, centre.y + height / 2});
    }
    friend bool operator==(const Viewport &, const Viewport &) = default;
};
// Meshes, faces and whatever else a file brings: kept, drawn as lines, written back.
struct Foreign {
    QString type{}; // the file's own name for it
    std::vector<std::vector<Point>> lines{};
    QByteArray data{}; // what its file format needs to write it again
    friend bool operator==(const Foreign &, const Foreign &) = default;
};

// Stored drawings name a shape by its place here: new ones go to the end.
using Shape = std::variant<Line, Arc, Circle, Ellipse, Polyline, Rectangle, Text, MultilineText, ArcText, Insert,
                           AttributeDefinition, Dimension, Hatch, ImageReference, PointMark, Viewport, Foreign>;

template <class T, class... Types>
consteval std::uint8_t placeIn(std::type_identity<std::variant<Types...>>) {
    std::uint8_t place = 0;
    (void)((std::is_same_v<T, Types> || (++place, false)) || ...);
    return place;
}
template <class T>
inline constexpr std::uint8_t placeInShape = placeIn<T>(std::type_identity<Shape>{});

enum class Kind : std::uint8_t {
    Line = placeInShape<engine::Line>,
    Arc = placeInShape<engine::Arc>,
    Circle = placeInShape<engine::Circle>,
    Ellipse = placeInShape<engine::Ellipse>,
    Polyline = placeInShape<engine::Polyline>,
    Rectangle = placeInShape<engine::Rectangle>,
    Text = placeInShape<engine::Text>,
    MultilineText = placeInShape<engine::MultilineText>,
    ArcText = placeInShape<engine::ArcText>,
    Insert = placeInShape<engine::Insert>,
    AttributeDefinition = placeInShape<engine::AttributeDefinition>,
    Dimension = placeInShape<engine::Dimension>,
    Hatch = placeInShape<engine::Hatch>,
    Image = placeInShape<engine::ImageReference>,
    Point = placeInShape<engine::PointMark>,
    Viewport = placeInShape<engine::Viewport>,
    Foreign = placeInShape<engine::Foreign>
};

// Properties that other programs have too, and what they are called when they are extended ones.
inline const QString thicknessTag = QStringLiteral("THICKNESS"), hyperlinkTag = QStringLiteral("@PE_URL");

// ---- The entity ---------------------------------------------------------------------------------------------------

struct Entity {
    Id id{};         // given by the document
    LayerId layer{}; // none: the current one, when it is added
    LinetypeCode linetype = linetypeByLayer;
    float linetypeScale = 1;
    float weight = weightByLayer;
    Color color = colorByLayer;
    Shape shape{};
    Properties extras{}; // the extended ones

    Kind kind() const { return static_cast<Kind>(shape.index()); }
    template <class S>
    const S *as() const {
        return std::get_if<S>(&shape);
    }
    template <class S>
    S *as() {
        return std::get_if<S>(&shape);
    }
    const Properties &properties() const { return extras; }
    template <class Change>
    void editProperties(Change change) {
        change(extras);
    }
    double thickness() const; // extrusion height
    void setThickness(double height);
    QString hyperlink() const;
    void setHyperlink(const QString &address);
    friend bool operator==(const Entity &, const Entity &) = default;
};
static_assert(sizeof(Entity) < 160);

// A snapshot: never changes, cheap to keep, and may be read by any thread.
class EntityPtr {
public:
    EntityPtr(std::nullptr_t = nullptr) {}
    explicit EntityPtr(Entity entity) : held(new Node{{}, std::move(entity)}) {}
    explicit operator bool() const { return held.constData() != nullptr; }
    const Entity *get() const { return held ? &held->entity : nullptr; }
    const Entity &operator*() const { return held->entity; }
    const Entity *operator->() const { return &held->entity; }
    int use_count() const { return held ? held->ref.loadRelaxed() : 0; }
    // For whoever has just made it: it changes in its place while nobody else has it.
    template <class Change>
    void edit(Change change) { // change(Entity &)
        if (use_count() > 1) held = new Node{{}, held->entity};
        change(const_cast<Node *>(held.constData())->entity);
    }
    friend bool operator==(const EntityPtr &, const EntityPtr &) = default;

private:
    struct Node : QSharedData {
        Entity entity;
    };
    QExplicitlySharedDataPointer<const Node> held;
};

// The fill of a closed shape; none for the others.
const Rare<Fill> *fillOf(const Shape &shape);
Rare<Fill> *fillOf(Shape &shape);

// From a block's own points to where an insert shows them.
Transform insertTransform(const Insert &insert, Point base);
// The shape and the extended properties that move with it.
Entity transformed(const Entity &entity, const Transform &by);

} // namespace engine

template <>
struct std::hash<engine::Id> {
    std::size_t operator()(engine::Id id) const noexcept { return std::hash<std::uint64_t>{}(id.value); }
};
template <class Record>
struct std::hash<engine::RecordId<Record>> {
    std::size_t operator()(engine::RecordId<Record> id) const noexcept { return id.value; }
};
