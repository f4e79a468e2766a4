// Tools that draw arcs, ellipses, rectangles and curves, and the one that edits a text in its place.
#include "geometry/curves.h"
#include "view/tools.h"

#include <QPointer>

namespace engine::tools {

// By three points, all of them go to arcThrough(). Otherwise the first is the centre, the second
// gives radius and start angle, and the third only the direction of the end. The preview and the
// final arc both come from drawn(), so they can't differ.
Id arc(DrawingView &view, ArcBy by, const QString &first, const QString &second, const QString &third) {
    const auto a = view.askPoint({.prompt = first});
    if (!a) return {};
    const auto b = view.askPoint({.prompt = second, .from = *a});
    if (!b) return {};
    const auto drawn = [&](Point c) -> std::optional<Arc> {
        if (by == ArcBy::ThreePoints) return curves::arcThrough(*a, *b, c);
        const double radius = distance(*a, *b), start = angle(*a, *b), end = angle(*a, c);
        // Without a radius, or with the end in the direction of the start, there is no arc.
        if (!(radius > 0) || end == start) return {};
        // The end is kept above the start: from 270 to 90 degrees is stored as 270 to 450.
        return Arc{*a, radius, start, end < start ? end + 2 * pi : end};
    };
    const auto preview = [&](Point at) {
        const auto arc = drawn(at);
        return arc ? std::vector{Entity{.shape = *arc}} : std::vector<Entity>();
    };
    const PointPrompt how{.prompt = third, .from = by == ArcBy::ThreePoints ? *b : *a, .preview = preview};
    while (const auto c = view.askPoint(how)) {
        if (const auto made = drawn(*c)) return view.document().add(*made);
        view.refuse(); // three points in a row make no arc: the last one is asked for again
    }
    return {};
}

Id ellipse(DrawingView &view, const QString &centre, const QString &axisEnd, const QString &otherHalfAxis) {
    const auto middle = view.askPoint({.prompt = centre});
    if (!middle) return {};
    const auto end = view.askPoint({.prompt = axisEnd, .from = *middle});
    if (!end) return {};
    // Without a distance the axis has no direction.
    if (*end == *middle) {
        view.refuse();
        return {};
    }
    const double half = distance(*middle, *end), turn = angle(*middle, *end);
    // The longer half axis comes first and gives the direction. With half 3 at angle 0 and other
    // 5, the result has 5 and 3 and is turned by a quarter.
    const auto drawn = [&](double other) {
        return other > half ? Ellipse{*middle, other, half, normalAngle(turn + pi / 2)}
                            : Ellipse{*middle, half, other, turn};
    };
    const auto preview = [&](Point at) { return std::vector{Entity{.shape = drawn(distance(*middle, at))}}; };
    // Either a typed length or the distance of a given point from the centre, which is why the
    // preview measures from there too.
    const auto other =
        view.askDistance({.prompt = otherHalfAxis, .from = *middle, .preview = preview, .straight = false});
    if (!other) return {};
    // A half axis of zero or less is refused and ends the tool, whereas arc and rectangle ask
    // again.
    if (*other > 0) return view.document().add(drawn(*other));
    view.refuse();
    return {};
}

Id rectangle(DrawingView &view, const QString &corner, const QString &opposite) {
    const auto from = view.askPoint({.prompt = corner});
    if (!from) return {};
    const double turn = view.document().settings().orthoAngle;
    const auto drawn = [&](Point at) {
        // Both corners are turned back by the ortho angle, so that a plain box gives width and
        // height; its lower corner is then turned into the drawing again. The corners may be given
        // in any order.
        const Transform upright = Transform::rotate({}, -turn);
        const Box box(upright(*from), upright(at));
        return Rectangle{upright.inverse()(box.min), box.width(), box.height(), turn};
    };
    const auto preview = [&](Point at) { return std::vector{Entity{.shape = drawn(at)}}; };
    const PointPrompt how{.prompt = opposite, .from = *from, .band = Band::None, .preview = preview, .straight = false};
    while (const auto to = view.askPoint(how)) {
        const Rectangle made = drawn(*to);
        const auto [less, more] = std::minmax(made.width, made.height);
        // Relative to the longer side, so it works at every scale. Two equal corners fail as well,
        // since 0 is not greater than 0.
        if (less > 1e-9 * more) return view.document().add(made);
        view.refuse(); // a line is no rectangle: the corner is asked for again
    }
    return {};
}

// Collects points until the input ends without a word. Only accepted points are in drawn; the
// preview adds the pointer to a copy.
Id curve(DrawingView &view, const QString &firstPoint, const QString &nextPoint) {
    Polyline drawn{.smooth = true};
    const auto with = [&](Point at) {
        Polyline next = drawn;
        next.vertices.push_back({at});
        return next;
    };
    while (true) {
        const bool begun = !drawn.vertices.empty();
        PointPrompt how{.prompt = begun ? nextPoint : firstPoint, .band = Band::None};
        if (begun) {
            how.from = drawn.vertices.back().at;
            how.preview = [&](Point at) { return std::vector{Entity{.shape = with(at)}}; };
            how.words = {QStringLiteral("CLOSE"), QStringLiteral("UNDO")};
        }
        if (const auto at = view.askPoint(how)) {
            // A point given twice in a row is passed over, so that no piece has zero length.
            if (!begun || !(drawn.vertices.back().at == *at)) drawn = with(*at);
        } else if (begun && view.word() == u"UNDO") {
            // Undoing the only point leaves none, and the first point is asked for again.
            drawn.vertices.pop_back();
        } else if (begun && view.word() == u"CLOSE" && drawn.vertices.size() > 2) {
            // Closing needs three points. With fewer, the word has no effect and the next point is
            // asked for.
            drawn.closed = true;
            break;
        } else if (view.word().isEmpty()) {
            break; // also cancelled: what was drawn stays
        }
    }
    return drawn.vertices.size() > 1 ? view.document().add(std::move(drawn)) : Id{};
}

// Returns true only when the text was changed. A cancelled, blank or unchanged text leaves the
// entity alone.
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
            // Runs on every way out, after the change below. The pointer turns null if the view
            // was deleted while the input waited.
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
