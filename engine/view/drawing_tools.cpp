// Tools that draw arcs, ellipses, rectangles and curves, and the one that edits a text in its place.
#include "geometry/curves.h"
#include "view/given.h"

#include <QPointer>

namespace engine::tools {

namespace {

template <class S>
std::vector<Entity> single(const std::optional<S> &shape) {
    return shape ? std::vector<Entity>{shown(*shape)} : std::vector<Entity>{};
}

} // namespace

Id arc(DrawingView &view, ArcBy by, Given<Point> first, Given<Point> second, Given<Point> third) {
    const auto a = get(view, first);
    if (!a) return {};
    const auto b = get(view, second, {.from = *a});
    if (!b) return {};
    const auto drawn = [&](Point c) -> std::optional<Arc> {
        if (by == ArcBy::ThreePoints) return curves::arcThrough(*a, *b, c);
        const double radius = distance(*a, *b), start = angle(*a, *b), end = angle(*a, c);
        if (!(radius > 0) || end == start) return {};
        return Arc{*a, radius, start, end < start ? end + 2 * pi : end};
    };
    const Point base = by == ArcBy::ThreePoints ? *b : *a;
    // Three points in a row make no arc: the last one is asked for again.
    while (const auto c = get(view, third, {.from = base, .preview = [&](Point at) { return single(drawn(at)); }})) {
        if (const auto made = drawn(*c)) return view.document().add(*made);
        view.refuse();
        if (third.value) break;
    }
    return {};
}

Id ellipse(DrawingView &view, Given<Point> centre, Given<Point> axisEnd, Given<double> otherHalfAxis) {
    const auto middle = get(view, centre);
    if (!middle) return {};
    const auto end = get(view, axisEnd, {.from = *middle});
    if (!end) return {};
    if (*end == *middle) return refuse(view);
    const double half = distance(*middle, *end), turn = angle(*middle, *end);
    const auto drawn = [&](double other) {
        return other > half ? Ellipse{*middle, other, half, normalAngle(turn + pi / 2)}
                            : Ellipse{*middle, half, other, turn};
    };
    const auto other = otherHalfAxis.value ? otherHalfAxis.value
                                           : view.askDistance({.prompt = otherHalfAxis.prompt,
                                                               .from = *middle,
                                                               .preview = [&](Point at) -> std::vector<Entity> {
                                                                   return {shown(drawn(distance(*middle, at)))};
                                                               },
                                                               .straight = false});
    if (!other) return {};
    return *other > 0 ? view.document().add(drawn(*other)) : refuse(view);
}

Id rectangle(DrawingView &view, Given<Point> corner, Given<Point> opposite) {
    const auto from = get(view, corner);
    if (!from) return {};
    const double turn = view.document().settings().orthoAngle;
    const auto drawn = [&](Point at) {
        const Transform upright = Transform::rotate({}, -turn);
        const Box box(upright(*from), upright(at));
        return Rectangle{upright.inverse()(box.min), box.width(), box.height(), turn};
    };
    const auto preview = [&](Point at) { return std::vector{shown(drawn(at))}; };
    const PointPrompt how{.from = *from, .band = Band::None, .preview = preview, .straight = false};
    while (const auto to = get(view, opposite, how)) { // a line is none: the corner is asked for again
        const Rectangle made = drawn(*to);
        const auto [less, more] = std::minmax(made.width, made.height);
        if (less > 1e-9 * more) return view.document().add(made);
        view.refuse();
        if (opposite.value) break;
    }
    return {};
}

Id curve(DrawingView &view, const QString &firstPrompt, const QString &nextPrompt, bool smooth) {
    Polyline drawn;
    drawn.smooth = smooth;
    const auto with = [&](Point at) {
        Polyline next = drawn;
        next.vertices.push_back({at});
        return next;
    };
    while (true) {
        const bool begun = !drawn.vertices.empty();
        PointPrompt how{.prompt = begun ? nextPrompt : firstPrompt, .band = Band::None};
        if (begun) {
            how.from = drawn.vertices.back().at;
            how.preview = [&](Point at) -> std::vector<Entity> { return {shown(with(at))}; };
            how.words = {QStringLiteral("CLOSE"), QStringLiteral("UNDO")};
        }
        if (const auto at = view.askPoint(how)) {
            if (!begun || !(drawn.vertices.back().at == *at)) drawn = with(*at);
        } else if (begun && view.word() == u"UNDO") {
            drawn.vertices.pop_back();
        } else if (begun && view.word() == u"CLOSE" && drawn.vertices.size() > 2) {
            drawn.closed = true;
            break;
        } else if (view.word().isEmpty()) {
            break; // also cancelled: what was drawn stays
        }
    }
    return drawn.vertices.size() > 1 ? view.document().add(std::move(drawn)) : Id{};
}

bool editText(DrawingView &view, Id id) {
    Document &document = view.document();
    const EntityPtr entity = document.find(id);
    if (!entity) return false;
    const auto *several = entity->as<MultilineText>();
    const Text *format = several ? &several->text : entity->as<Text>();
    if (!format) return false;
    struct Hidden { // the old text, while the new one is typed over it
        QPointer<DrawingView> view;
        Id id;
        ~Hidden() {
            if (view) view->document().hide(id, false);
        }
    } hidden{&view, id};
    document.hide(id);
    const auto typed = several ? view.askText(*several) : view.askText(*format);
    if (!typed || typed->trimmed().isEmpty() || *typed == format->string) return false;
    document.change(id, [&](Entity &changed) {
        (several ? changed.as<MultilineText>()->text : *changed.as<Text>()).string = *typed;
    });
    return true;
}

} // namespace engine::tools
