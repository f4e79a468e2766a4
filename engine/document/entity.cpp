/*
 * Holds the working parts of entity values: shared property names, conversion between property
 * types, property lists, and the placing of blocks and images. Names are compared without regard
 * to case when a list is searched, and an edit replaces the list, so entities that share it keep
 * theirs. Thickness and hyperlink have no fields of their own but live in that list.
 */
#include "document/tables.h"

#include <QLocale>
#include <QMutex>
#include <unordered_set>

namespace engine {

const QString *Tag::known(const QString &name) {
    // Kept per thread, so this shortcut needs no lock.
    static thread_local const QString *last = nullptr; // mostly the next entity has the same
    if (last && *last == name) return last;
    static QMutex mutex;
    static std::unordered_set<QString> all;
    const QMutexLocker lock(&mutex);
    // Set elements keep their address when the set grows and none is erased, so the pointer stays
    // good and tags can be compared by pointer. Spellings that differ in case are separate
    // entries.
    return last = &*all.insert(name).first;
}

QString Property::text() const {
    // The fewest digits that read back as the same number: 0.1 stays "0.1".
    const auto number = [](double real) { return QString::number(real, 'g', QLocale::FloatingPointShortest); };
    if (const auto *string = std::get_if<QString>(&value)) return *string;
    if (const auto *id = std::get_if<Id>(&value)) return id->text();
    if (const auto *point = std::get_if<Point>(&value))
        return number(point->x) + u',' + number(point->y) + u',' + number(point->z);
    if (const auto *real = std::get_if<double>(&value)) return number(*real);
    return QString::number(std::get<std::int32_t>(value));
}

Id Property::handle() const {
    if (const auto *id = std::get_if<Id>(&value)) return *id;
    const auto *string = std::get_if<QString>(&value);
    // The text is read as hexadecimal: "1F" gives 31, and unreadable text gives none.
    return string ? Id::fromText(*string) : Id{};
}

double Property::real() const {
    if (const auto *real = std::get_if<double>(&value)) return *real;
    if (const auto *integer = std::get_if<std::int32_t>(&value)) return *integer;
    const auto *string = std::get_if<QString>(&value);
    return string ? string->toDouble() : 0;
}

std::int32_t Property::integer() const {
    if (const auto *integer = std::get_if<std::int32_t>(&value)) return *integer;
    const double rounded = std::round(real());
    // Halves round away from zero, 2.5 to 3. What doesn't fit, such as 3e9, and NaN, which fails
    // the comparison, give 0.
    return std::abs(rounded) <= std::numeric_limits<std::int32_t>::max() ? static_cast<std::int32_t>(rounded) : 0;
}

namespace {
auto named(QStringView tag) {
    return [tag](const Property &property) { return tag.compare(*property.tag, Qt::CaseInsensitive) == 0; };
}
} // namespace

const Property *Properties::find(QStringView tag) const {
    // The pointer leads into the list's shared memory, so don't keep it across an edit of the
    // list.
    const auto found = std::find_if(items.begin(), items.end(), named(tag));
    return found == items.end() ? nullptr : &*found;
}

void Properties::add(Property property) {
    items.edit([&](std::vector<Property> &all) { all.push_back(std::move(property)); });
}

void Properties::set(Property property) {
    items.edit([&](std::vector<Property> &all) {
        // The view refers to the shared name, not to the property, which is moved below.
        const auto found = std::find_if(all.begin(), all.end(), named(*property.tag));
        if (found == all.end())
            all.push_back(std::move(property));
        else
            *found = std::move(property);
    });
}

bool Properties::remove(QStringView tag) {
    const Property *found = find(tag);
    // The position is taken before the edit, which may free the memory that found points into.
    // Afterwards found is merely tested for null.
    if (found) items.edit([at = found - items.begin()](std::vector<Property> &all) { all.erase(all.begin() + at); });
    return found;
}

void Properties::removeAll(QStringView tag) {
    // Asking first avoids copying a shared list when there is nothing to remove.
    if (has(tag)) items.edit([&](std::vector<Property> &all) { std::erase_if(all, named(tag)); });
}

double Entity::thickness() const {
    const Property *kept = extras.find(thicknessTag);
    return kept ? kept->real() : 0;
}
void Entity::setThickness(double height) {
    // Zero is stored as absence, which thickness() reads back as 0.
    if (height != 0)
        extras.set({thicknessTag, Property::Real, height});
    else
        extras.remove(thicknessTag);
}

QString Entity::hyperlink() const {
    const Property *kept = extras.find(hyperlinkTag);
    return kept ? kept->text() : QString();
}
void Entity::setHyperlink(const QString &address) {
    // Setting the same address again must not drop the further entries under this tag.
    if (address == hyperlink()) return;
    extras.removeAll(hyperlinkTag); // with what others said about the old one
    if (!address.isEmpty()) extras.add(hyperlinkTag, address);
}

const Rare<Fill> *fillOf(const Shape &shape) {
    return fillOf(const_cast<Shape &>(shape));
}

Rare<Fill> *fillOf(Shape &shape) {
    return std::visit(
        [](auto &s) -> Rare<Fill> * {
            // Decided by the member itself, so a new shape with a fill needs no change here. The
            // pointer may lead to an empty Rare: it says that the shape can have a fill, not that
            // it has one.
            if constexpr (requires { s.fill; })
                return &s.fill;
            else
                return nullptr;
        },
        shape);
}

Transform insertTransform(const Insert &insert, Point base) {
    const double x = insert.xScale == 0 ? 1 : insert.xScale, y = insert.yScale == 0 ? 1 : insert.yScale;
    // Read from the right: base to the origin, scale, rotate, move. With base (1,0), scale 2, a
    // quarter turn and position (10,0), the point (3,0) goes to (2,0), (4,0), (0,4) and (10,4).
    return Transform::move(insert.position) * Transform::rotate({}, insert.rotation) * Transform::scale({}, x, y) *
           Transform::move(base * -1);
}

Transform imageTransform(const ImageReference &reference, const Image &image) {
    const double size = image.width > 0 ? reference.width / image.width : 0;
    // Pixel rows run downwards, so the image is shifted by its height and flipped. At 200 by 100
    // pixels and width 50 the size is 0.25: pixel (0,100) lands on the position, and (0,0) lies 25
    // above it when unrotated.
    return Transform::move(reference.position) * Transform::rotate({}, reference.rotation) *
           Transform::scale({}, size, -std::abs(size)) * Transform::move({0, -double(image.height)});
}

std::vector<Point> outlineOf(const ImageReference &reference, const Image &image) {
    if (reference.clip.size() > 2) return reference.clip;
    // Two clip points are opposite corners of a box; fewer show the whole image. The result is in
    // image pixels.
    const Box shown = reference.clip.size() == 2 ? Box(reference.clip[0], reference.clip[1])
                                                 : Box({}, {double(image.width), double(image.height)});
    const auto corners = shown.corners();
    return {corners.begin(), corners.end()};
}

} // namespace engine
