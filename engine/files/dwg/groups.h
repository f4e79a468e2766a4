// The values of an object under the codes that DXF has for them: what DXF and DWG have in common is read and written in
// one place, from these. Like fields(), codes(g, object) serves both directions; g is a ToGroups or a FromGroups.
#pragma once

#include "files/dwg/fields.h"
#include "files/dxf/object.h"

#include <functional>

namespace engine::files::dwg {

// DXF names the records that DWG has by handle.
struct RecordNames {
    virtual ~RecordNames() = default;
    virtual QByteArray name(Handle record) const = 0; // in UTF-8
    virtual Handle record(unsigned table, const QByteArray &name) const = 0;
};

class ToGroups {
public:
    static constexpr bool reading = false;
    ToGroups(dxf::Object &object, const RecordNames &records) : to(object), names(records) {}

    void real(int code, double x, double usual = 0) {
        if (x != usual) to.add(code, x);
    }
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
    void text(int code, const QString &text) { to.add(code, text.toUtf8()); }
    void name(int code, Handle record, unsigned /*table*/) {
        if (record) to.add(code, names.name(record));
    }
    void handle(int code, Handle x) {
        if (x) to.addHandle(code, x);
    }

    void part(const char *subclass) { to.add(100, subclass); }

    dxf::Object &to;
    const RecordNames &names;
};

class FromGroups {
public:
    static constexpr bool reading = true;
    FromGroups(const dxf::Object &object, const RecordNames &records) : whole(object), from(object), names(records) {}

    void real(int code, double &x, double usual = 0) { x = from.real(code, usual); }
    template <class T>
    void number(int code, T &x, int usual = 0) {
        x = static_cast<T>(from.integer(code, usual));
    }
    void angle(int code, double &x, double usual = 0) { x = from.has(code) ? from.angle(code) : usual; }
    void point(int code, Point &p) { p = from.point(code); }
    void raised(int code, Point &p, double &elevation) {
        p = from.point(code);
        elevation = p.z;
    }
    void normal(Point &n) { n = from.point(210, {0, 0, 1}); }
    void text(int code, QString &text) { text = QString::fromUtf8(from.text(code)); }
    void name(int code, Handle &record, unsigned table) { record = names.record(table, from.text(code)); }
    void handle(int code, Handle &x) { x = from.handle(code); }

    void part(const char *subclass) { from = whole.part(subclass); }

    const dxf::Object &whole;
    dxf::Groups from;
    const RecordNames &names;
};

} // namespace engine::files::dwg
