#include "document/tables.h"

#include <QLocale>

namespace engine {

QString Property::text() const {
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
    return std::abs(rounded) <= std::numeric_limits<std::int32_t>::max() ? static_cast<std::int32_t>(rounded) : 0;
}

namespace {
auto named(QStringView tag) {
    return [tag](const Property &property) { return tag.compare(property.tag, Qt::CaseInsensitive) == 0; };
}
} // namespace

const Property *Properties::find(QStringView tag) const {
    const auto found = std::find_if(items.begin(), items.end(), named(tag));
    return found == items.end() ? nullptr : &*found;
}

void Properties::add(QString tag, QString text) {
    items.push_back({std::move(tag), Property::Text, std::move(text)});
}
void Properties::add(QString tag, Id handle) {
    items.push_back({std::move(tag), Property::Handle, handle});
}
void Properties::add(QString tag, double real) {
    items.push_back({std::move(tag), Property::Real, real});
}
void Properties::add(QString tag, std::int32_t integer, Property::Type type) {
    items.push_back({std::move(tag), type, integer});
}
void Properties::add(QString tag, Point point, Property::Type type) {
    items.push_back({std::move(tag), type, point});
}

void Properties::set(Property property) {
    const auto found = std::find_if(items.begin(), items.end(), named(property.tag));
    if (found == items.end())
        items.push_back(std::move(property));
    else
        *found = std::move(property);
}

bool Properties::remove(QStringView tag) {
    const auto found = std::find_if(items.begin(), items.end(), named(tag));
    if (found == items.end()) return false;
    items.erase(found);
    return true;
}

void Properties::removeAll(QStringView tag) {
    std::erase_if(items, named(tag));
}

const Rare<Fill> *fillOf(const Shape &shape) {
    return fillOf(const_cast<Shape &>(shape));
}

Rare<Fill> *fillOf(Shape &shape) {
    return std::visit(
        [](auto &s) -> Rare<Fill> * {
            if constexpr (requires { s.fill; })
                return &s.fill;
            else
                return nullptr;
        },
        shape);
}

Transform placement(const Insert &insert, Point base) {
    const double x = insert.xScale == 0 ? 1 : insert.xScale, y = insert.yScale == 0 ? 1 : insert.yScale;
    return Transform::move(insert.position) * Transform::rotate({}, insert.rotation) * Transform::scale({}, x, y) *
           Transform::move(base * -1);
}

Transform placement(const ImageReference &reference, const Image &image) {
    const double size = image.width > 0 ? reference.width / image.width : 0;
    return Transform::move(reference.position) * Transform::rotate({}, reference.rotation) *
           Transform::scale({}, size, -std::abs(size)) * Transform::move({0, -double(image.height)});
}

std::vector<Point> outlineOf(const ImageReference &reference, const Image &image) {
    if (reference.clip.size() > 2) return reference.clip;
    const Box shown = reference.clip.size() == 2 ? Box(reference.clip[0], reference.clip[1])
                                                 : Box({}, {double(image.width), double(image.height)});
    const auto corners = shown.corners();
    return {corners.begin(), corners.end()};
}

} // namespace engine
