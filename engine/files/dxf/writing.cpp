/*
 * Turns the properties of an object into its extended data, and begins objects with type, handle,
 * owner and class. Properties that have groups of their own are dropped first; dataOf() then sorts
 * the rest by application. As the data of an application begin, its name is noted in the shared
 * set of applications.
 */
#include "files/dxf/writing.h"

#include "files/dxf/foreign.h"
#include "files/exchange/extended_data.h"
#include "files/exchange/notes.h"
#include "files/exchange/true_color.h"

namespace engine::files::dxf {

// Must come before the items of the application, since a reader gives those behind a 1001 to the
// name in it. The set keeps a repeated name once.
void Writing::addApplication(Object &to, const QByteArray &name) {
    applications.insert(name);
    to.data.push_back({1001, 0, name});
}

void Writing::addData(Object &to, const Properties &properties) {
    const auto isElsewhere = [this](const Property &p) { // in groups of its own
        return p.tag == thicknessTag || p.tag == asItCame || p.tag == noteOf || (knowsLooks && saysLook(p));
    };
    Properties rest = properties;
    // Works on a copy, and edits it only if there is something to remove.
    if (std::ranges::any_of(rest.items, isElsewhere))
        rest.items.edit([&](std::vector<Property> &items) { std::erase_if(items, isElsewhere); });
    for (const ApplicationData &part : dataOf(rest)) {
        addApplication(to, encoded(part.application));
        for (const DataItem &item : part.items) {
            if (const QString *text = std::get_if<QString>(&item.value)) {
                // Code 1003 names a layer, so its handle goes along with the name; 0 if the
                // drawing has no such layer.
                const LayerId layer = item.code == 1003 ? document.layers().id(*text) : LayerId();
                to.data.push_back({item.code, layer ? double(of(layer).handle) : 0, encoded(*text)});
            } else if (const Id *id = std::get_if<Id>(&item.value)) {
                to.data.push_back({item.code, double(id->value)});
            } else if (const Point *p = std::get_if<Point>(&item.value)) {
                // A point becomes three groups, ten apart: 1010 gives 1010, 1020 and 1030.
                int code = item.code;
                for (const double coordinate : {p->x, p->y, p->z})
                    to.data.push_back({std::exchange(code, code + 10), coordinate});
            } else if (const double *real = std::get_if<double>(&item.value)) {
                to.data.push_back({item.code, *real});
            } else {
                to.data.push_back({item.code, double(std::get<std::int32_t>(item.value))});
            }
        }
    }
}

Object framed(const QByteArray &type, Handle handle, Handle owner, const char *subclass) {
    Object o;
    o.type = type;
    // In a DIMSTYLE the handle stands under 105 instead of 5.
    o.addHandle(type == "DIMSTYLE" ? 105 : 5, handle);
    o.addHandle(330, owner);
    o.add(100, subclass);
    return o;
}

} // namespace engine::files::dxf
