/*
 * Keeps entities that have no shape of our own as text in the form of a DXF file, and makes
 * objects of it again for writing. addPart() stores an object without class markers, handles and
 * the values that entities share; objectsOf() parses that text, puts the markers back and applies
 * any move made since. It returns either the whole set or nothing, and then the entity can only be
 * drawn as lines.
 */
#include "files/dxf/foreign.h"

#include "document/construction_lines.h"
#include "document/foreign_moves.h"
#include "files/code_pages.h"
#include "files/dxf/source.h"

#include <charconv>

namespace engine::files::dxf {
namespace {

// The class names of a kind that release 2000 knows and that stands for itself; none for all others.
std::vector<const char *> classesOf(const Object &object) {
    static constexpr std::pair<const char *, const char *> known[] = {{"3DFACE", "AcDbFace"},
                                                                      {"RAY", "AcDbRay"},
                                                                      {"XLINE", "AcDbXline"},
                                                                      {"LEADER", "AcDbLeader"},
                                                                      {"TOLERANCE", "AcDbFcf"},
                                                                      {"3DSOLID", "AcDbModelerGeometry"},
                                                                      {"REGION", "AcDbModelerGeometry"},
                                                                      {"BODY", "AcDbModelerGeometry"}};
    for (const auto &[type, name] : known)
        if (object.type == type) return {name};
    const int flags = Groups(object).integer(70);
    if (object.type == "POLYLINE") return {flags & 64 ? "AcDbPolyFaceMesh" : "AcDbPolygonMesh"};
    if (object.type != "VERTEX") return {};
    // For a VERTEX, 70 = 128 is a face record, 70 = 192 (128 + 64) a vertex of a polyface mesh,
    // and 70 = 64 one of a polygon mesh.
    if (!(flags & 64)) return {"AcDbFaceRecord"};
    return {"AcDbVertex", flags & 128 ? "AcDbPolyFaceMeshVertex" : "AcDbPolygonMeshVertex"};
}

// Codes that all entities have: those are among our own values.
bool common(int code) {
    // Must stay in ascending order for the binary search.
    static constexpr int codes[] = {5, 6, 8, 39, 48, 60, 62, 66, 67, 92, 310, 370, 410, 420, 430, 440};
    return std::ranges::binary_search(codes, code);
}

// Codes 10 to 13 are points, but a direction in some kinds; 211 to 213 are directions.
void move(Object &object, const Transform &by) {
    std::vector<Group> &groups = object.groups;
    const bool line = object.type == "RAY" || object.type == "XLINE" || object.type == "TOLERANCE";
    for (std::size_t i = 0; i + 2 < groups.size(); ++i) {
        const int code = groups[i].code;
        const bool direction = (code == 11 && line) || (code >= 211 && code <= 213);
        // A point is a run of neighbouring groups, such as 10, 20, 30. Without the second it is
        // left alone; without the third its z counts as 0 and the new z is not stored.
        if (!(direction || (code >= 10 && code <= 13)) || groups[i + 1].code != code + 10) continue;
        const bool deep = groups[i + 2].code == code + 20;
        const Point old{groups[i].number, groups[i + 1].number, deep ? groups[i + 2].number : 0};
        // A direction is turned and scaled but not shifted, unlike a point.
        const Point now = direction ? by.direction(old) : by(old);
        groups[i].number = now.x;
        groups[i + 1].number = now.y;
        if (deep) groups[i + 2].number = now.z;
    }
}

} // namespace

void addPart(Foreign &to, const Object &part, const Reading &reading) {
    QByteArray &data = to.data;
    data += "0\n" + part.type + '\n';
    // Where there are class markers, groups count only after the first that isn't AcDbEntity. An
    // object without markers, as old releases write it, counts from its beginning.
    bool own = std::none_of(part.groups.begin(), part.groups.end(), [](const Group &g) { return g.code == 100; });
    for (const Group &g : part.groups) {
        if (g.code == 100) own = g.text != "AcDbEntity";
        const Value value = valueOf(g.code);
        if (!own || g.code == 100 || common(g.code) || value == Value::Handle)
            continue; // what handles named will not be there
        data += QByteArray::number(g.code) + '\n';
        if (value == Value::Text || value == Value::Chunk) {
            // The data is in code page 1252 whatever the file has, which is also what Output
            // expects of texts.
            data += reading.file.codePage == 1252 ? g.text : toCodePage(reading.text(g.text), 1252);
        } else {
            char digits[32];
            // std::to_chars does not depend on the locale and gives digits that read back as the
            // same number.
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

void readBody(const Object &object, Reading &reading, Shapes &out) {
    out.push_back(foreign(object, reading));
    // Tries at once whether the body could be written again. If not, it is kept all the same, but
    // the user learns that it will be lines.
    if (objectsOf(std::get<Foreign>(out.back())).empty())
        reading.messages.add(Loaded::Problem::Redrawn, reading.text(object.type));
}

std::vector<Object> objectsOf(const Foreign &foreign) {
    std::vector<Object> objects;
    // The start that addPart() gives to data; anything else, empty data included, can't be written
    // back.
    if (!foreign.data.startsWith("0\n")) return objects;
    const std::optional<Transform> moved = movedBy(foreign);
    Source source(foreign.data);
    for (Object object; source.next(object);) {
        const std::vector<const char *> classes = classesOf(object);
        // Later releases keep the body of a solid elsewhere.
        if (classes.empty() || (classes[0] == QByteArrayView("AcDbModelerGeometry") && !Groups(object).has(1)))
            return {};
        if (isEndless(foreign)) { // it may have been moved
            const Point from = foreign.lines.front()[0], along = foreign.lines.front()[1] - from;
            object.clear();
            object.add(10, from);
            // Code 11 is a direction of length 1: from (1, 2, 0) to (4, 6, 0) it becomes (0.6,
            // 0.8, 0). The lower bound avoids a division by zero when both points are the same.
            object.add(11, along * (1 / std::max(length(along), 1e-300)));
        } else if (classes[0] == QByteArrayView("AcDbModelerGeometry")) {
            // The body's data can't be moved here. With an empty result, EntityWriter draws the
            // lines instead.
            if (moved) return {};               // better its outline in the right place
        } else if (object.type != "POLYLINE") { // its vertices say where it is
            move(object, moved.value_or(Transform{}));
        }
        std::vector<Group> groups;
        for (const char *name : classes)
            groups.push_back({100, 0, name});
        groups.insert(groups.end(), object.groups.begin(), object.groups.end());
        // The handle of the text was dropped by addPart(), so code 73 must not promise one; 3
        // stands for none.
        if (object.type == "LEADER") // without its text
            for (Group &g : groups)
                if (g.code == 73) g.number = 3;
        objects.push_back({object.type, std::move(groups), {}});
    }
    return objects;
}

} // namespace engine::files::dxf
