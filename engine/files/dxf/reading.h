// What the readers of single objects share while a DXF file becomes a document.
#pragma once

#include "files/dxf/object.h"
#include "files/exchange/dimension_values.h"
#include "files/exchange/extended_data.h"
#include "files/exchange/notes.h"
#include "files/loading.h"

#include <QHash>
#include <map>
#include <unordered_map>

namespace engine::files::dxf {

inline constexpr int utf8 = 65001;

class Reading {
public:
    explicit Reading(Loading &to) : into(to) {}
    // To read entities on a thread of its own while the drawing stays as it is. What would change it, or tell of
    // something, throws Waits there: that entity has to wait for its turn.
    Reading beside() const {
        Reading helper = *this;
        helper.helps = true;
        return helper;
    }
    struct Waits {};

    const Document &document() const { return into.document(); }
    Loading &loading() {
        if (helps) throw Waits();
        return into;
    }
    int codePage = 1252;
    int version = 0; // the number behind "AC" in the file's version: 1009 is R12, 1015 R2000
    int &copies() {  // that inserts in rows and columns may still make
        loading();
        return copiesLeft;
    }

    QString text(QByteArrayView bytes) const; // names and contents, from the file's encoding

    // Records by their names; one that no table has told of is made. A name mostly is the one that came before.
    LayerId layer(const QByteArray &name) { return named<Layer>(name); }
    TextStyleId textStyle(const QByteArray &name) { return named<TextStyle>(name); }
    DimensionStyleId dimensionStyle(const QByteArray &name) { return named<DimensionStyle>(name); }
    BlockId block(const QByteArray &name) { return named<Block>(name); }
    LinetypeCode linetype(const QByteArray &name);
    // Adds a record that the file has under that name, which may not be quite ours.
    template <class Record>
    RecordId<Record> add(Record record, const QByteArray &name);
    // And by their handles, where the file gives those.
    std::unordered_map<Handle, QByteArray> names; // of layers, line types, styles and block records
    QByteArray name(Handle record) const {        // empty for one that is not known
        const auto found = names.find(record);
        return found == names.end() ? QByteArray() : found->second;
    }
    std::unordered_map<Handle, ImageId> images;
    std::map<QString, DimensionValues> dimensionValues; // by the style's folded name

    std::vector<ApplicationData> data(const Object &object) const;
    Properties properties(const Object &object) const;

private:
    Loading &into;
    bool helps = false;
    int copiesLeft = 200'000;
    template <class Record>
    struct Known {
        QHash<QByteArray, RecordId<Record>> ids;
        QByteArray last;
        RecordId<Record> lastId;
    };
    template <class Record>
    RecordId<Record> named(const QByteArray &name);
    std::tuple<Known<Layer>, Known<Linetype>, Known<TextStyle>, Known<DimensionStyle>, Known<Block>> known;
};

// ---- Records: of the tables, and of what DXF keeps among its other objects
void readLayer(const Object &object, Reading &reading);
void readLinetype(const Object &object, Reading &reading);
void readTextStyle(const Object &object, Reading &reading);
void readDimensionStyle(const Object &object, Reading &reading);
void readImage(const Object &object, Reading &reading);
Layout readLayout(const Object &object, Reading &reading);
EntityGroup readGroup(const Object &object, Reading &reading); // but for its name

// The nearest of ours when the file gives an exact one, which is kept.
Color colorOf(const Groups &object, int usual, Properties &keeper);

// ---- Entities. Each reader adds the shapes that its object amounts to: none, one, or several.
using Shapes = std::vector<Shape>;
struct EntityReader {
    void (*read)(const Object &, Reading &, Shapes &);
    bool planar = false;  // its points lie in the plane of its normal
    bool redrawn = false; // becomes something simpler, and stays so
};
const EntityReader *entityReader(QByteArrayView type);

void readLine(const Object &, Reading &, Shapes &);
void readArc(const Object &, Reading &, Shapes &);
void readCircle(const Object &, Reading &, Shapes &);
void readEllipse(const Object &, Reading &, Shapes &);
void readPoint(const Object &, Reading &, Shapes &);
void readLightPolyline(const Object &, Reading &, Shapes &);
void readSpline(const Object &, Reading &, Shapes &);
void readSolid(const Object &, Reading &, Shapes &);
void readFace(const Object &, Reading &, Shapes &);
void readEndlessLine(const Object &, Reading &, Shapes &);
void readMultiline(const Object &, Reading &, Shapes &);
void readLeader(const Object &, Reading &, Shapes &);
void readMultileader(const Object &, Reading &, Shapes &);
void readWipeout(const Object &, Reading &, Shapes &);
void readText(const Object &, Reading &, Shapes &);
void readMultilineText(const Object &, Reading &, Shapes &);
void putFormatted(const QString &content, MultilineText &text); // whose height is known
void readAttributeDefinition(const Object &, Reading &, Shapes &);
void readInsert(const Object &, Reading &, Shapes &);
void readDimension(const Object &, Reading &, Shapes &);
void readHatch(const Object &, Reading &, Shapes &);
void readImageReference(const Object &, Reading &, Shapes &);
// On a sheet: what a viewport shows, by a factor below 0, which counts only there, or tied to the model; then nothing
// but the figure that was measured tells.
void readSheetMeasure(const Object &, Dimension &, Reading &);
void readViewport(const Object &, Reading &, Shapes &);
void readForeign(const Object &, Reading &, Shapes &); // whatever else there is
void readBody(const Object &, Reading &, Shapes &);

Attribute readAttribute(const Object &object, Reading &reading);

} // namespace engine::files::dxf
