/*
 * Turns a dimension into the lines, arcs, arrows and text that show it, and tells what it
 * measures. Everything starts from styleOf, which lays the dimension's own values over its style;
 * the text and its width follow from that, and Builder then places the parts by the kind of
 * dimension. The drawing and the measurement of angles both go through angleOf, so that the arc
 * and its number agree. Straight dimensions share their direction with the measurement in the same
 * way.
 */
#include "document/dimension_parts.h"

#include "document/number_look.h"
#include "geometry/curves.h"
#include "render/fonts.h"

namespace engine {
namespace {

// 5' 3-1/2", fractions down to 1/2^precision, or 5' 3.50" with that many decimals.
QString feetAndInches(double inches, int precision, bool fractions) {
    // The sign is taken off first, because floor and the remainder below would split a negative
    // length wrongly.
    const QString sign = inches < 0 ? "-" : "";
    inches = std::abs(inches);
    if (!fractions) {
        // Rounded before it is split, so that 11.999 with two decimals gives 1' 0.00" and not 0'
        // 12.00". The 1e-9 lets a quotient just under a whole foot count as that foot.
        const double unit = std::pow(10, -precision), rounded = std::round(inches / unit) * unit;
        const double feet = std::floor(rounded / 12 + 1e-9);
        return sign + QString::number(feet, 'f', 0) + "' " +
               QString::number(std::max(0., rounded - feet * 12), 'f', precision) + '"';
    }
    // The length is counted in whole fractions of an inch: 63.5 with precision 4 is 1016
    // sixteenths, which leaves 8/16, and 63 whole inches make 5' 3". The limit of 1e12 times at
    // most 65536 still fits into 64 bits.
    const std::int64_t parts = std::int64_t{1} << std::clamp(precision, 0, 16);
    const std::int64_t all = std::llround(std::min(inches, 1e12) * static_cast<double>(parts));
    std::int64_t numerator = all % parts, denominator = parts;
    // Halves both numbers while the numerator is even: 8/16 becomes 1/2 in three steps.
    for (; numerator > 0 && numerator % 2 == 0; numerator /= 2)
        denominator /= 2;
    QString text = sign + QString("%1' %2").arg(all / parts / 12).arg(all / parts % 12);
    if (numerator > 0) text += QString("-%1/%2").arg(numerator).arg(denominator);
    return text + '"';
}

QString angleText(double angle, const DimensionStyle &style) {
    const int precision = std::clamp<int>(style.angularPrecision, 0, 8);
    const double degrees = angle * 180 / pi;
    const auto number = [look = NumberLook::in(style.properties), precision](double value) {
        return look.decimal(value, precision, true);
    };
    switch (style.angularUnit) {
    case DimensionStyle::Grads:
        return number(angle * 200 / pi) + 'g';
    case DimensionStyle::Radians:
        return number(angle) + 'r';
    case DimensionStyle::DegreesMinutesSeconds: { // 0: degrees, 1: minutes, 2: seconds, above: their decimals
        // The smallest shown step, in seconds: 3600, 60, 1, then 0.1 and so on. Rounding to it
        // once, before the split, keeps 60 minutes or seconds from showing. 30.51 degrees with
        // precision 1 are 109836 seconds, rounded to 109860, hence 30 degrees and 31 minutes.
        const double unit = precision == 0 ? 3600 : precision == 1 ? 60 : std::pow(10, 2 - precision);
        const double seconds = std::round(degrees * 3600 / unit) * unit;
        const double whole = std::floor(seconds / 3600 + 1e-9),
                     minutes = std::floor((seconds - whole * 3600) / 60 + 1e-9);
        QString text = QString::number(whole, 'f', 0) + "%%d";
        if (precision > 0) text += QString::number(minutes, 'f', 0).rightJustified(2, '0') + '\'';
        // Seconds are padded to two digits before the point: with precision 3, 5.5 becomes 05.5,
        // four characters wide.
        if (precision > 1)
            text += QString::number(std::max(0., seconds - whole * 3600 - minutes * 60), 'f', precision - 2)
                        .rightJustified(precision > 2 ? precision + 1 : 2, '0') +
                    "''";
        return text;
    }
    default:
        return number(degrees) + "%%d";
    }
}

// The arc on which an angular dimension lies, and where its extension lines start.
struct Angle {
    Point vertex, from, to;
    // The end is the start plus the sweep, so it may pass a full turn; their difference is the
    // measured angle in radians and must not be taken from normalised values.
    double radius = 0, start = 0, end = 0;
};

std::optional<Angle> angleOf(const Dimension &d) {
    Angle a{d.own->vertex, d.first, d.second};
    double first = 0, second = 0;
    // How far the given point of the arc lies counterclockwise past a direction.
    const auto place = [&](double direction) { return normalAngle(angle(a.vertex, d.line) - direction); };
    if (d.kind == Dimension::AngularLines) {
        const auto crossing = curves::lineIntersection(d.first, d.second, d.own->vertex, d.own->end);
        // Parallel lines have no vertex: no parts are built then, and the measurement is 0.
        if (!crossing) return {};
        a.vertex = *crossing;
        // Both lines run in two directions. The two next to the given point, before and behind it, are measured.
        const double one = angle(d.first, d.second), other = angle(d.own->vertex, d.own->end);
        std::array<double, 4> directions{one, one + pi, other, other + pi};
        // The first is the nearest direction before the point, the last the nearest behind it.
        // With lines at 0 and 60 degrees and the point at 100, the directions 0, 60, 180 and 240
        // lie 100, 40, 280 and 220 away, so the angle runs from 60 to 180.
        std::sort(directions.begin(), directions.end(), [&](double x, double y) { return place(x) < place(y); });
        first = normalAngle(directions.front());
        second = normalAngle(directions.back());
        const auto farthest = [&](double direction) {
            // The sine of the difference is 0 for both ways of a line, so the smaller one tells
            // which line the direction belongs to. Of its two points the one farther out is taken,
            // or the vertex when both lie on the other side.
            const bool onFirst = std::abs(std::sin(direction - one)) < std::abs(std::sin(direction - other));
            const Point p = onFirst ? d.first : d.own->vertex, q = onFirst ? d.second : d.own->end;
            const Point along = polar({}, direction, 1);
            const Point far = dot(p - a.vertex, along) > dot(q - a.vertex, along) ? p : q;
            return dot(far - a.vertex, along) > 0 ? far : a.vertex;
        };
        a.from = farthest(first);
        a.to = farthest(second);
    } else {
        first = angle(a.vertex, d.first);
        second = angle(a.vertex, d.second);
        // Two directions leave two angles, and the one that holds the given point is meant. With
        // directions at 0 and 90 degrees and the point at 200, 200 is more than 90, so they change
        // places and the arc sweeps 270 degrees.
        if (place(first) > normalAngle(second - first)) {
            std::swap(first, second);
            std::swap(a.from, a.to);
        }
    }
    a.radius = distance(a.vertex, d.line);
    a.start = first;
    a.end = first + normalAngle(second - first);
    return a;
}

// Puts together the parts of one dimension.
class Builder {
public:
    // The entity has to be a dimension, which dimensionParts checks before. The text needs the
    // style and the width needs both, so the order of these members matters. Document and entity
    // are held by reference and must outlive the builder.
    Builder(const Document &of, const Entity &e, bool extensionLines)
        : document(of), entity(e), dimension(*e.as<Dimension>()), style(styleOf(of, dimension)), string(textOf()),
          width(string.isEmpty() ? 0 : fonts::width(of, string, style.textStyle, style.textHeight)) {
        // Otherwise the size stays 0, which leaves out the arrows and also the room that texts and
        // lines would keep for them.
        if (!style.arrowBlock.isEmpty() && style.arrowBlock.compare(u"VDDIM_NONE", Qt::CaseInsensitive) != 0)
            arrowSize = style.arrowSize;
        style.extensionLines &= extensionLines;
    }

    std::vector<Entity> parts() && {
        switch (dimension.kind) {
        case Dimension::Linear:
        case Dimension::Aligned:
            buildStraight();
            break;
        case Dimension::Diameter:
        case Dimension::Radius:
            buildRound();
            break;
        default:
            if (const auto angle = angleOf(dimension)) buildAngular(*angle);
        }
        return std::move(result);
    }

private:
    static Point direction(Point from, Point to) {
        // Two points in one place have no direction; the x axis stands in, so that nothing is
        // divided by 0.
        const double size = distance(from, to);
        return size > 0 ? Point{(to.x - from.x) / size, (to.y - from.y) / size} : Point{1, 0};
    }

    void add(Shape shape, Color color) {
        // A part begins as a copy of the dimension to take over its other values, such as the
        // layer. It is no entity of the drawing, so it has neither an id nor extras. A colour by
        // block leaves the dimension's own colour.
        Entity part = entity;
        part.id = {};
        part.extras = {};
        if (color != colorByBlock) part.color = color;
        part.shape = std::move(shape);
        result.push_back(std::move(part));
    }
    void addLine(Point from, Point to) {
        if (distance(from, to) > 0) add(Line{from, to}, style.lineColor);
    }

    // From the measured point to beyond its foot on the dimension line; `otherwise`: the direction when both are one.
    void addExtension(Point from, Point foot, Point otherwise) {
        if (!style.extensionLines) return;
        const double far = distance(from, foot);
        const Point along = far > 0 ? direction(from, foot) : otherwise;
        // The gap cannot go past the foot: with offset 2 and 3 beyond, a point 10 away gets a line
        // from 2 to 13, one 1 away a line from 1 to 4. Nothing is drawn if no length remains.
        if (const double start = std::min(style.extensionOffset, far); far + style.extensionBeyond > start)
            add(Line{from + along * start, foot + along * style.extensionBeyond}, style.extensionColor);
    }

    void addArrow(Point tip, double towards) {
        if (arrowSize <= 0) return;
        const Transform place =
            Transform::move(tip) * Transform::rotate({}, towards) * Transform::scale({}, arrowSize, arrowSize);
        if (const BlockId block = document.blocks().id(style.arrowBlock))
            return add(Insert{block, tip, arrowSize, arrowSize, towards}, style.lineColor);
        // Without a block of that name in the document, a solid triangle is drawn with its tip at
        // the origin and its body behind it, then scaled, turned and moved to the tip, in this
        // order.
        Polyline solid{{{place({0, 0})}, {place({-1, 0.13})}, {place({-1, -0.13})}}, true};
        solid.fill = Fill{.kind = Fill::Solid};
        add(std::move(solid), style.lineColor);
    }

    // At the ends of a dimension line, pointing outwards. Without room between them they stand outside, and on an arc
    // (`bend`) each lies along its chord.
    void addArrows(Point from, double outwards, Point to, double outwardsThere, double room, double bend = 0) {
        const bool roomy = room >= 2 * arrowSize;
        addArrow(from, normalAngle(roomy ? outwards + bend : outwards + pi - bend));
        addArrow(to, normalAngle(roomy ? outwardsThere - bend : outwardsThere + pi + bend));
    }

    // Half of what the text takes along a line of that direction, with the gap; and across it.
    double halfAlong(Point along, double turned) const {
        const Point own = polar({}, turned, 1);
        const double x = std::abs(dot(along, own)), y = std::abs(cross(along, own));
        // A line leaves the rectangle of the text through its nearer side. For a text 20 wide and
        // 4 high that is 10 along it and 2 across it. A line parallel to a side does not meet it,
        // and width plus height is then large enough to lose in the minimum.
        return std::min(x > 1e-9 ? width / 2 / x : width + style.textHeight,
                        y > 1e-9 ? style.textHeight / 2 / y : width + style.textHeight) +
               style.textGap;
    }
    double halfAcross(Point along, double turned) const {
        const Point own = polar({}, turned, 1);
        return std::abs(cross(along, own)) * width / 2 + std::abs(dot(along, own)) * style.textHeight / 2 +
               style.textGap;
    }

    // The text at a place of the dimension line, above it or in it. Gives half of what it covers of the line: nothing
    // when it stands above, or somewhere else.
    double addText(Point at, Point along, double room) {
        if (string.isEmpty()) return 0;
        double turned = style.textHorizontal ? 0 : normalAngle(angle({}, along));
        // To be read from below or from the right, along a wall that leans a little to the left too.
        constexpr double lean = 5 * pi / 180;
        // Turns by half what would stand on its head: 180 degrees becomes 0 and 270 becomes 90,
        // while 94 stays.
        if (turned > pi / 2 + lean && turned <= 3 * pi / 2 + lean) turned -= pi;
        Point normal = polar({}, angle({}, along) + pi / 2, 1);
        // The normal has to point to the upper side of the text, so that above means above for its
        // reader. The small margin keeps the sign when a horizontal text stands at a vertical
        // line, where neither side is the upper one.
        if (dot(normal, polar({}, turned + pi / 2, 1)) < -1e-9) normal = normal * -1;
        const double half = halfAlong(along, turned);
        // A text that would not fit between the arrows goes above the line, even if the style
        // wants it in the line.
        const bool inLine = !style.textAbove && 2 * half < room;
        if (dimension.own->textAt)
            at = *dimension.own->textAt;
        else if (!inLine)
            at = at + normal * halfAcross(along, turned);
        add(Text{string, at, style.textHeight, normalAngle(turned), 1, 0, style.textStyle, HAlign::Centre,
                 VAlign::Middle},
            style.textColor);
        return inLine && !dimension.own->textAt ? half : 0;
    }

    void buildStraight() {
        const auto foot = [&](Point p) {
            const Point f = onItsLine(dimension, p);
            return Point{f.x, f.y, p.z};
        };
        const Point from = foot(dimension.first), to = foot(dimension.second);
        const double size = distance(from, to);
        // With both feet in one place the line has no direction of its own, so it follows the
        // measured one.
        const Point along = size > 0 ? direction(from, to) : measuredWay(dimension);
        const Point across{-along.y, along.x};
        // A measured point that lies on the dimension line gives its extension no direction. It
        // then goes to the side where the other point's extension goes, so that both stick out the
        // same way.
        const auto side = [&](Point p, Point f, Point q, Point g) { // of a point on the line: that of the other one
            return distance(p, f) == 0 && dot(g - q, across) < 0 ? across * -1 : across;
        };
        addExtension(dimension.first, from, side(dimension.first, from, dimension.second, to));
        addExtension(dimension.second, to, side(dimension.second, to, dimension.first, from));
        const double covered = addText(midpoint(from, to), along, size - 2 * arrowSize);
        if (style.dimensionLine) {
            const Point middle = midpoint(from, to);
            if (covered > 0) {
                addLine(from, middle - along * covered);
                addLine(middle + along * covered, to);
            } else {
                addLine(from, to);
            }
        }
        const double outward = angle({}, along);
        addArrows(from, outward + pi, to, outward, size);
    }

    void buildRound() {
        const Point centre = dimension.first, on = dimension.second, along = direction(centre, on);
        const double radius = distance(centre, on), place = dot(dimension.line - centre, along);
        const Point start = dimension.kind == Dimension::Diameter ? centre - along * radius : centre;
        const bool outside = place > radius * (1 + 1e-9);
        const Point end = outside ? centre + along * place : on;
        const double size = distance(start, on);
        const Point middle = midpoint(start, on);
        const double turned = style.textHorizontal ? 0 : angle({}, along);
        // Outside the circle the text begins where the line ends, and nothing limits it, so the
        // room is as good as endless. Inside, it has to fit between the arrows.
        const double covered = addText(outside ? end + along * halfAlong(along, turned) : middle, along,
                                       outside ? 1e300 : size - 2 * arrowSize);
        if (style.dimensionLine) {
            if (covered > 0 && !outside) {
                addLine(start, middle - along * covered);
                addLine(middle + along * covered, on);
            } else { // under a text that stands above it too
                const bool under = outside && covered == 0 && !string.isEmpty() && !dimension.own->textAt;
                // The text is centred half its length beyond the end, so a line under it has to
                // run on by twice that: with a half of 8, the centre is at 8 and the line reaches
                // 16.
                addLine(start, under ? end + along * 2 * halfAlong(along, turned) : end);
            }
        }
        const double outward = angle({}, along);
        if (dimension.kind == Dimension::Diameter)
            addArrows(start, outward + pi, on, outward, size);
        else
            addArrow(on, outward);
    }

    void buildAngular(const Angle &a) {
        if (a.radius <= 0) return;
        const auto at = [&](double direction) { return polar(a.vertex, direction, a.radius); };
        const Point from = at(a.start), to = at(a.end);
        // Between two lines, an extension is needed where the measured line ends short of the arc;
        // a longer one already meets it.
        if (dimension.kind == Dimension::Angular || distance(a.vertex, a.from) < a.radius)
            addExtension(a.from, from, polar({}, a.start, 1));
        if (dimension.kind == Dimension::Angular || distance(a.vertex, a.to) < a.radius)
            addExtension(a.to, to, polar({}, a.end, 1));
        const double sweep = a.end - a.start, middle = a.start + sweep / 2, size = sweep * a.radius;
        // addText works in lengths along the line, so the result is divided by the radius to
        // become an angle: 5 on a radius of 50 is 0.1.
        const double covered = addText(at(middle), polar({}, middle + pi / 2, 1), size - 2 * arrowSize) / a.radius;
        if (style.dimensionLine) {
            if (covered > 0) {
                add(Arc{a.vertex, a.radius, a.start, middle - covered}, style.lineColor);
                add(Arc{a.vertex, a.radius, middle + covered, a.end}, style.lineColor);
            } else {
                add(Arc{a.vertex, a.radius, a.start, a.end}, style.lineColor);
            }
        }
        // A chord leans from the tangent by half the angle that it spans: an arrow of 3 on a
        // radius of 10 spans about 0.3, so it leans by 0.15. The limit keeps large arrows on small
        // arcs from turning further than 45 degrees.
        const double bend = std::min(arrowSize / a.radius / 2, pi / 4);
        addArrows(from, a.start - pi / 2, to, a.end + pi / 2, size, bend);
    }

    QString textOf() const {
        const QString &own = dimension.own->text;
        if (own.isEmpty()) return measuredText(document, dimension);
        QString text = own;
        // The mark <> stands for the measured value, so that a text around it still follows the
        // geometry.
        return text.replace("<>", measuredText(document, dimension)).trimmed();
    }

    const Document &document;
    const Entity &entity;
    const Dimension &dimension;
    DimensionStyle style;
    QString string;
    double width, arrowSize = 0;
    std::vector<Entity> result;
};

} // namespace

std::vector<Entity> dimensionParts(const Document &document, const Entity &dimension, bool extensionLines) {
    if (!dimension.as<Dimension>()) return {};
    return Builder(document, dimension, extensionLines).parts();
}

DimensionStyle styleOf(const Document &document, const Dimension &dimension) {
    const DimensionStyle *found = document.dimensionStyles().find(dimension.style);
    // An unknown style gives the default one, so that a dimension can still be drawn and measured.
    DimensionStyle style = found ? *found : DimensionStyle{};
    const DimensionDetails &own = *dimension.own;
    const auto replace = [](auto &value, const auto &instead) {
        if (instead) value = *instead;
    };
    for (const auto &size : ownSizes)
        replace(style.*size.inStyle, own.*size.inDimension);
    for (const auto &color : ownColors)
        replace(style.*color.inStyle, own.*color.inDimension);
    replace(style.scaleFactor, own.scaleFactor);
    replace(style.arrowBlock, own.arrowBlock);
    replace(style.linearUnit, own.linearUnit);
    replace(style.textStyle, own.textStyle);
    // A dimension has one precision of its own, and it serves lengths and angles alike.
    if (own.precision) style.linearPrecision = style.angularPrecision = static_cast<std::int16_t>(*own.precision);
    // A height that is not positive falls back first to that of the style, then to the document's
    // current one.
    if (style.textHeight <= 0 && found) style.textHeight = found->textHeight;
    if (style.textHeight <= 0) style.textHeight = document.current().textHeight;
    if (style.scaleFactor == 0) style.scaleFactor = 1;
    return style;
}

// Gives a reference into the dimension or its style, good while these stay unchanged; the static
// empty name serves where there is neither. styleOf would not do here, as it returns a temporary
// copy.
const QString &arrowOf(const Document &document, const Dimension &dimension) {
    static const QString none;
    if (dimension.own->arrowBlock) return *dimension.own->arrowBlock;
    const DimensionStyle *style = document.dimensionStyles().find(dimension.style);
    return style ? style->arrowBlock : none;
}

Point measuredWay(const Dimension &dimension) {
    const bool linear = dimension.kind == Dimension::Linear;
    return polar({}, linear ? dimension.rotation : angle(dimension.first, dimension.second), 1);
}

Point onItsLine(const Dimension &dimension, Point p) {
    const Point along = measuredWay(dimension);
    // The foot of the perpendicular from the point: on a horizontal line through (0, 20), the
    // point (7, 3) has its foot at (7, 20).
    return dimension.line + along * dot(p - dimension.line, along);
}

double measurement(const Dimension &dimension) {
    const double size = distance(dimension.first, dimension.second);
    switch (dimension.kind) {
    case Dimension::Linear:
        // Only the part along the rotation counts: from (0, 0) to (30, 40) with rotation 0 this is
        // 30, while an aligned dimension gives 50.
        return std::abs(dot(dimension.second - dimension.first, measuredWay(dimension)));
    case Dimension::Diameter:
        return 2 * size;
    case Dimension::Angular:
    case Dimension::AngularLines: {
        const auto angle = angleOf(dimension);
        return angle ? angle->end - angle->start : 0;
    }
    default:
        return size;
    }
}

QString measuredText(const Document &document, const Dimension &dimension) {
    const DimensionStyle style = styleOf(document, dimension);
    // The scale factor belongs to lengths; angles go on with the unscaled value in radians.
    const double measured = measurement(dimension), size = measured * style.scaleFactor;
    const int precision = std::clamp<int>(style.linearPrecision, 0, 15);
    if (dimension.kind == Dimension::Angular || dimension.kind == Dimension::AngularLines)
        return angleText(measured, style);
    const QString sign = dimension.kind == Dimension::Radius ? "R" : dimension.kind == Dimension::Diameter ? "%%c" : "";
    const NumberLook look = NumberLook::in(style.properties);
    const bool feet =
        style.linearUnit == DimensionStyle::Architectural || style.linearUnit == DimensionStyle::Engineering;
    // For the formats in feet the scaled size is taken as inches. The precision means a power of
    // two for the architectural format and decimals for the other two.
    return look.length(feet ? feetAndInches(size, precision, style.linearUnit == DimensionStyle::Architectural)
                            : look.decimal(size, precision),
                       sign);
}

} // namespace engine
