// The values of an object under the codes that DXF has for them: what DXF and DWG have in common is read and written in
// one place, from these. Like fields(), codes(g, object) serves both directions; g is a ToGroups or a FromGroups.
#pragma once

#include "files/dwg/fields.h"
#include "files/dxf/object.h"
#include "files/exchange/formatted_text.h"

#include <functional>

namespace engine::files::dwg {

// The names of the file's records, in UTF-8: DXF refers by name to what DWG has by handle.
using RecordNames = std::function<QByteArray(Handle)>;

// As DXF has texts since 2007.
inline QByteArray encoded(const QString &text) {
    return withCarets(text).toUtf8();
}

// A value that is left out reads as the usual one.
class ToGroups {
public:
    static constexpr bool reading = false;
    ToGroups(dxf::Object &object, const RecordNames &records) : to(object), names(records) {}

    void real(int code, double x, double usual = 0) {
        if (x != usual) to.add(code, x);
    }
    void always(int code, double x, double /*usual*/ = 0) { to.add(code, x); }
    void number(int code, int x, int usual = 0) {
        if (x != usual) to.add(code, x);
    }
    void angle(int code, double x, double usual = 0) {
        if (x != usual) to.addAngle(code, x);
    }
    void point(int code, Point p) { to.add(code, p); }
    void raised(int code, Point p, double elevation) { to.add(code, Point{p.x, p.y, elevation}); }
    void normal(Point n) {
        if (!(n == Point{0, 0, 1})) to.add(210, n);
    }
    void text(int code, const QString &text) { to.add(code, encoded(text)); }
    void longText(int code, int /*more*/, const QString &content) { text(code, content); }
    void name(int code, Handle record) {
        if (record) to.add(code, names(record));
    }
    void handle(int code, Handle x) {
        if (x) to.addHandle(code, x);
    }
    void handles(int code, const std::vector<Handle> &all) {
        for (const Handle x : all)
            to.addHandle(code, x);
    }

    void reals(int code, const std::vector<double> &all) {
        for (const double x : all)
            to.add(code, x);
    }
    void points(int code, const std::vector<Point> &all) {
        for (const Point &p : all)
            to.add(code, p);
    }
    // codes(g, item) for each; its first code is this one.
    void list(int /*first*/, auto &items, auto codes) {
        for (auto &item : items)
            codes(*this, item);
    }
    void part(const char *subclass) { to.add(100, subclass); }

    dxf::Object &to;
    const RecordNames &names;
};

class FromGroups {
public:
    static constexpr bool reading = true;
    explicit FromGroups(const dxf::Object &object) : whole(object), from(object) {}

    void real(int code, double &x, double usual = 0) { x = from.real(code, usual); }
    template <class T>
    void always(int code, T &x, double usual = 0) {
        x = static_cast<T>(from.real(code, usual));
    }
    template <class T>
    void number(int code, T &x, int usual = 0) {
        x = static_cast<T>(from.integer(code, usual));
    }
    void angle(int code, double &x, double usual = 0) { x = from.has(code) ? from.angle(code) : usual; }
    void point(int code, Point &p) { p = from.point(code, p); }
    void raised(int code, Point &p, double &elevation) {
        p = from.point(code, p);
        if (from.has(code)) elevation = p.z;
    }
    void normal(Point &n) { n = from.point(210, {0, 0, 1}); }
    void text(int code, QString &text) { text = decoded(from.text(code)); }
    void longText(int code, int more, QString &text) { // in pieces, all but the last under another code
        QByteArray content;
        for (const dxf::Group &group : from)
            if (group.code == more) content += group.text;
        text = decoded(content + from.text(code));
    }
    void name(int code, Handle &record) { record = static_cast<Handle>(from.real(code)); }
    void handle(int code, Handle &x) { x = from.handle(code); }
    void handles(int code, std::vector<Handle> &all) {
        for (const dxf::Group &group : from)
            if (group.code == code) all.push_back(group.handle());
    }
    void reals(int code, std::vector<double> &all) { all = from.reals(code); }
    void points(int code, std::vector<Point> &all) { all = from.points(code); }
    void list(int first, auto &items, auto codes) {
        from.each(first, [&](const dxf::Groups &item) {
            FromGroups g = *this;
            g.from = item;
            codes(g, items.emplace_back());
        });
    }
    void part(const char *subclass) { from = whole.part(subclass); }

    static QString decoded(const QByteArray &text) { return withoutCarets(fromCodePage(text, 1252)); }

    const dxf::Object &whole;
    dxf::Groups from;
};

} // namespace engine::files::dwg
