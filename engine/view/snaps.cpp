#include "view/snaps.h"

#include "document/construction_lines.h"
#include "document/dimension_parts.h"
#include "document/editing.h"
#include "document/entity_count.h"
#include "geometry/segment.h"

namespace engine {

namespace {

// The best point so far. Points near the pointer come first, then those that an entity near it leads to
// (a centre, a foot, a tangent point), then any place on an entity.
struct Best {
    const SnapQuery &query;
    std::optional<Snapped> found{};
    int rank = 3;
    double distance = 0;

    void offer(Snap kind, Point point, Id id) {
        if (!(query.kinds & kind)) return;
        const double far = engine::distance(point, query.near);
        const bool leads = kind == SnapCentre || kind == SnapPerpendicular || kind == SnapTangent;
        const int its = kind == SnapNearest ? 2 : far <= query.reach ? 0 : leads ? 1 : 3;
        if (its < rank || (its == rank && its < 3 && far < distance - 1e-6 * query.reach)) {
            found = Snapped{point, kind, id};
            rank = its;
            distance = far;
        }
    }
};

bool within(const Arc &arc, double direction) {
    return normalAngle(direction - arc.start) <= arc.end - arc.start + 1e-9;
}

void offerRound(Best &best, Point centre, double major, double minor, double rotation, const Arc *part, Id id) {
    const Transform turn = Transform::rotate({}, rotation);
    const auto at = [&](double parameter) {
        return centre + turn.direction({major * std::cos(parameter), minor * std::sin(parameter)});
    };
    const auto offer = [&](Snap kind, double parameter) {
        if (!part || within(*part, parameter)) best.offer(kind, at(parameter), id);
    };
    best.offer(SnapCentre, centre, id);
    for (int quadrant = 0; quadrant < 4; ++quadrant)
        offer(SnapQuadrant, quadrant * pi / 2);
    if (!best.query.from || major <= 0 || minor <= 0) return;
    const Point seen = turn.inverse().direction(*best.query.from - centre);
    // On the unit circle, which keeps tangents.
    const Point unit{seen.x / major, seen.y / minor};
    const double far = length(unit);
    if (far > 1)
        for (const double side : {-1.0, 1.0})
            offer(SnapTangent, std::atan2(unit.y, unit.x) + side * std::acos(1 / far));
    if (major == minor && far > 0)
        for (const double side : {0.0, pi})
            offer(SnapPerpendicular, std::atan2(unit.y, unit.x) + side);
}

void offerFeet(Best &best, const Shape &curve, Id id) {
    if (best.query.from && best.query.kinds & SnapPerpendicular)
        for (const Point point : curves::feet(curve, *best.query.from))
            best.offer(SnapPerpendicular, point, id);
}
void offerTangentPoints(Best &best, const Shape &curve, Id id) {
    if (best.query.from && best.query.kinds & SnapTangent)
        for (const Point point : curves::tangentPoints(curve, *best.query.from))
            best.offer(SnapTangent, point, id);
}

void offerPiece(Best &best, const Shape &shape, Id id) {
    if (const auto *line = std::get_if<Line>(&shape)) {
        best.offer(SnapEnd, line->start, id);
        best.offer(SnapEnd, line->end, id);
        best.offer(SnapMiddle, midpoint(line->start, line->end), id);
        const Point along = line->end - line->start;
        if (best.query.from && dot(along, along) > 0)
            best.offer(SnapPerpendicular,
                       line->start + along * (dot(*best.query.from - line->start, along) / dot(along, along)), id);
    } else if (const auto *arc = std::get_if<Arc>(&shape)) {
        for (const double end : {arc->start, arc->end})
            best.offer(SnapEnd, polar(arc->centre, end, arc->radius), id);
        best.offer(SnapMiddle, polar(arc->centre, (arc->start + arc->end) / 2, arc->radius), id);
        offerRound(best, arc->centre, arc->radius, arc->radius, 0, arc, id);
    } else if (const auto *circle = std::get_if<Circle>(&shape)) {
        offerRound(best, circle->centre, circle->radius, circle->radius, 0, nullptr, id);
    } else if (const auto *ellipse = std::get_if<Ellipse>(&shape)) {
        const Arc part{{}, 1, ellipse->start, ellipse->end};
        const bool whole = ellipse->end - ellipse->start >= 2 * pi - 1e-9;
        if (!whole)
            for (const Point end : {curves::start(shape), curves::end(shape)})
                best.offer(SnapEnd, end, id);
        offerRound(best, ellipse->centre, ellipse->major, ellipse->minor, ellipse->rotation, whole ? nullptr : &part,
                   id);
        if (ellipse->major != ellipse->minor) offerFeet(best, shape, id);
    } else if (const auto *smooth = std::get_if<Polyline>(&shape)) {
        for (const Vertex &vertex : smooth->vertices)
            best.offer(SnapEnd, vertex.at, id);
        offerFeet(best, shape, id);
        offerTangentPoints(best, shape, id);
    }
    if (best.query.kinds & SnapNearest && best.rank >= 2)
        if (const auto nearest = curves::nearest(shape, best.query.near)) best.offer(SnapNearest, nearest->point, id);
}

} // namespace

void Snapper::collect(const Entity &entity, Id id, std::vector<Piece> &pieces) const {
    const auto add = [&](Shape shape) {
        const Box box = curves::box(shape);
        pieces.push_back({std::move(shape), box, id});
    };
    const auto addCurve = [&](const Shape &curve) {
        const auto *polyline = std::get_if<Polyline>(&curve);
        const bool round = std::holds_alternative<Ellipse>(curve) || std::holds_alternative<Circle>(curve);
        if (round || (polyline && polyline->smooth))
            add(curve);
        else
            for (Shape &piece : curves::pieces(curve))
                add(std::move(piece));
    };
    switch (entity.kind()) {
    case Kind::Dimension: // its extension lines end next to the corner that is meant
        for (const Entity &part : dimensionParts(document, entity, false))
            collect(part, id, pieces);
        break;
    case Kind::Insert:
        for (const Entity &part : editing::parts(document, entity))
            collect(part, id, pieces);
        break;
    case Kind::Hatch:
        for (const Loop &loop : entity.as<Hatch>()->loops)
            addCurve(Polyline{loop.vertices, true, loop.smooth});
        break;
    case Kind::Foreign:
        for (const std::vector<Point> &line : entity.as<Foreign>()->lines)
            for (std::size_t i = 1; i < line.size(); ++i)
                add(Line{line[i - 1], line[i]});
        break;
    case Kind::Viewport:
        addCurve(curves::ring(entity.as<Viewport>()->box().corners()));
        break;
    case Kind::Image:
        if (const Image *image = document.images().find(entity.as<ImageReference>()->image);
            image && image->width > 0) {
            const ImageReference &shown = *entity.as<ImageReference>();
            const double height = std::abs(shown.width) * image->height / image->width;
            addCurve(Rectangle{shown.position, shown.width, height, shown.rotation});
        }
        break;
    default:
        if (curves::isCurve(entity.shape)) addCurve(entity.shape);
    }
}

std::optional<Snapped> Snapper::find(const SnapQuery &query) {
    if (query.kinds == SnapNone || query.reach <= 0) return {};
    const Box near = Box(query.near, query.near).grown(query.reach);
    Best best{query};
    std::vector<Piece> pieces;
    const auto addNear = [&](const std::vector<Piece> &from) {
        for (const Piece &piece : from)
            if (piece.box.meets(near)) pieces.push_back(piece);
    };
    for (const Id id : document.in(near, Reach::Crossing, {}, query.unitsPerMm, query.in)) {
        const EntityPtr entity = document.find(id);
        if (std::ranges::count(query.hidden, entity->layer) > 0) continue;
        if (const auto *insert = entity->as<Insert>()) {
            best.offer(SnapInsertion, insert->position, id);
            auto known = std::ranges::find(kept, entity, &Kept::insert);
            const Block *block = document.blocks().find(insert->block);
            if (known == kept.end() && block && entityCount(document, block->space) > 200'000) continue;
            if (known == kept.end()) {
                if (kept.size() >= 16) kept.erase(kept.begin());
                Kept apart{entity, {}};
                collect(*entity, id, apart.pieces);
                known = kept.insert(kept.end(), std::move(apart));
            }
            addNear(known->pieces);
            continue;
        }
        if (const auto *text = entity->as<Text>())
            best.offer(SnapInsertion, text->position, id);
        else if (const auto *lines = entity->as<MultilineText>())
            best.offer(SnapInsertion, lines->text.position, id);
        else if (const auto *image = entity->as<ImageReference>())
            best.offer(SnapInsertion, image->position, id);
        else if (const auto *mark = entity->as<PointMark>())
            best.offer(SnapPoint, mark->position, id);
        if (const auto *foreign = entity->as<Foreign>(); foreign && isEndless(*foreign)) {
            const Line line = partOf(*foreign, near);
            pieces.push_back({line, curves::box(line), id});
            continue;
        }
        std::vector<Piece> own;
        collect(*entity, id, own);
        addNear(own);
    }
    for (const Piece &piece : pieces)
        if (const auto on = curves::nearest(piece.shape, query.near); on && on->distance <= query.reach)
            offerPiece(best, piece.shape, piece.id);
    if (query.kinds & SnapIntersection) {
        const std::size_t count = std::min<std::size_t>(pieces.size(), 60); // more is a blot, not a drawing
        for (std::size_t i = 0; i < count; ++i)
            for (std::size_t j = i + 1; j < count; ++j)
                for (const Point point : curves::intersections(pieces[i].shape, pieces[j].shape))
                    best.offer(SnapIntersection, point, pieces[i].id);
    }
    return best.found;
}

Point alongAxes(Point from, Point point, double angle) {
    const Point along{std::cos(angle), std::sin(angle)}, across{-along.y, along.x};
    const Point by = point - from;
    const double u = dot(by, along), v = dot(by, across);
    Point at = from + (std::abs(u) >= std::abs(v) ? along * u : across * v);
    at.z = point.z;
    return at;
}

} // namespace engine
