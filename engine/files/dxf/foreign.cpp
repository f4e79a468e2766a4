#include "files/dxf/foreign.h"

#include "files/code_pages.h"
#include "files/dxf/source.h"

#include <charconv>

namespace engine::files::dxf {
namespace {

// Kinds that release 2000 knows and that stand for themselves, with their class names where older files lack them.
struct Kind {
    const char *type;
    std::initializer_list<const char *> classes;
};
const Kind kept[] = {{"3DFACE", {"AcDbFace"}},
                     {"RAY", {"AcDbRay"}},
                     {"XLINE", {"AcDbXline"}},
                     {"LEADER", {"AcDbLeader"}},
                     {"TOLERANCE", {"AcDbFcf"}},
                     {"3DSOLID", {"AcDbModelerGeometry", "AcDb3dSolid"}},
                     {"REGION", {"AcDbModelerGeometry"}},
                     {"BODY", {"AcDbModelerGeometry"}},
                     {"POLYLINE", {}},
                     {"VERTEX", {}}};

// What every entity has, and we keep ourselves.
bool common(int code) {
    switch (code) {
    case 5:
    case 6:
    case 8:
    case 39:
    case 48:
    case 60:
    case 62:
    case 66:
    case 67:
    case 92:
    case 310:
    case 370:
    case 410:
    case 420:
    case 430:
    case 440:
        return true;
    default:
        return false;
    }
}

} // namespace

void addPart(Foreign &to, const Object &part, const Reading &reading) {
    QByteArray &data = to.data;
    data += "0\n" + part.type + '\n';
    bool own = std::none_of(part.groups.begin(), part.groups.end(), [](const Group &g) { return g.code == 100; });
    for (const Group &g : part.groups) {
        if (g.code == 100) own = g.text != "AcDbEntity";
        const Value value = valueOf(g.code);
        if (!own || common(g.code) || value == Value::Handle) continue; // what handles named will not be there
        data += QByteArray::number(g.code) + '\n';
        if (value == Value::Text || value == Value::Chunk) {
            data += reading.codePage == 1252 ? g.text : toCodePage(reading.text(g.text), 1252);
        } else {
            char digits[32];
            data.append(digits, std::to_chars(digits, digits + sizeof digits, g.number).ptr - digits);
        }
        data += '\n';
    }
}

Foreign foreign(const Object &object, const Reading &reading) {
    Foreign foreign{reading.text(object.type)};
    addPart(foreign, object, reading);
    return foreign;
}

void readForeign(const Object &object, Reading &reading, Shapes &out) {
    out.push_back(foreign(object, reading));
}

std::vector<Object> objectsOf(const Foreign &foreign) {
    std::vector<Object> objects;
    if (foreign.data.startsWith("0\n")) {
        Source source(foreign.data);
        for (Object object; source.next(object);) {
            const Kind *kind =
                std::find_if(std::begin(kept), std::end(kept), [&](const Kind &k) { return object.type == k.type; });
            if (kind == std::end(kept)) return {};
            const Groups groups = object;
            if (kind->classes.size() > 0 && QByteArrayView(*kind->classes.begin()) == "AcDbModelerGeometry" &&
                !groups.has(1))
                return {}; // later releases keep the body elsewhere
            if (!groups.has(100)) {
                std::vector<Group> marks;
                for (const char *name : kind->classes)
                    marks.push_back({100, 0, name});
                object.groups.insert(object.groups.begin(), marks.begin(), marks.end());
            }
            if (object.type == "LEADER") { // without its text
                for (Group &g : object.groups)
                    if (g.code == 73) g.number = 3;
            }
            objects.push_back(object);
        }
    }
    return objects;
}

} // namespace engine::files::dxf
