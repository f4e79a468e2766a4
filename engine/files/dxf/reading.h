// The readers of single objects look up layers, styles and blocks here. Several threads read entities, so no reader
// changes the drawing: a record that it lacks is noted, and added together with the entity that names it.
#pragma once

#include "files/dxf/new_records.h"
#include "files/dxf/object.h"
#include "files/exchange/dimension_values.h"
#include "files/exchange/extended_data.h"
#include "files/exchange/notes.h"

#include <QHash>
#include <atomic>
#include <map>
#include <unordered_map>

namespace engine::files::dxf {

inline constexpr int utf8 = 65001;

// The tables of the file. They are complete before entities are read.
struct FileTables {
    int codePage = 1252;
    int version = 0;                                // behind "AC" in the file: 1009 is R12, 1015 R2000
    std::unordered_map<Handle, QByteArray> names{}; // of layers, line types, styles and block records
    std::unordered_map<Handle, ImageId> images{};
    std::map<QString, DimensionValues> dimensionValues{}; // by the style's folded name
    template <class Record>
    using Ids = QHash<QByteArray, RecordId<Record>>; // by the file's names, which may not be quite ours
    std::tuple<Ids<Layer>, Ids<Linetype>, Ids<TextStyle>, Ids<DimensionStyle>, Ids<Block>> ids{};
    mutable std::atomic<int> copiesLeft = 200'000; // that inserts in rows and columns may make, in all

    QByteArray name(Handle record) const { // empty for one that is not known
        const auto found = names.find(record);
        return found == names.end() ? QByteArray() : found->second;
    }
    DimensionValues dimensionStyle(const QString &name) const { // as others take it, when there is none
        const auto found = dimensionValues.find(name.toCaseFolded());
        return found == dimensionValues.end() ? DimensionValues() : found->second;
    }
};

class Reading {
public:
    // The drawing has the records that are known by now, and stays as it is while this one reads.
    Reading(const FileTables &tables, const Document &drawing);

    const FileTables &file;
    const Document &document;
    NewRecords missing{}; // in that drawing
    Messages messages{};  // of what did not fit

    QString text(QByteArrayView bytes) const; // names and contents, from the file's encoding
    std::vector<ApplicationData> data(const Object &object) const;
    Properties properties(const Object &object) const;

    // Records by their names; one that no table has told of is new.
    LayerId layer(const QByteArray &name) { return named<Layer>(name); }
    TextStyleId textStyle(const QByteArray &name) { return named<TextStyle>(name); }
    DimensionStyleId dimensionStyle(const QByteArray &name) { return named<DimensionStyle>(name); }
    BlockId block(const QByteArray &name) { return named<Block>(name); }
    LinetypeCode linetype(const QByteArray &name);
    template <class Record>
    const Record &operator[](RecordId<Record> id) const { // the usual one where a file gives an empty name
        static const Record usual{};
        const Record *record = missing.find(id);
        if (!record) record = document.table<Record>().find(id);
        return record ? *record : usual;
    }

private:
    template <class Record>
    struct Known {
        FileTables::Ids<Record> ids;
        QByteArray last{}; // that was asked for; mostly the next one is the same
        RecordId<Record> lastId{};
    };
    template <class Record>
    RecordId<Record> named(const QByteArray &name);
    std::tuple<Known<Layer>, Known<Linetype>, Known<TextStyle>, Known<DimensionStyle>, Known<Block>> known;
};

// ---- Records of the tables, and what DXF keeps among its other objects. No value: we have no use for the record.
Layer readLayer(const Object &object, Reading &reading);
std::optional<Linetype> readLinetype(const Object &object, Reading &reading);
std::optional<TextStyle> readTextStyle(const Object &object, Reading &reading);
DimensionValues readDimensionStyle(const Object &object, Reading &reading);
Image readImage(const Object &object, const Reading &reading);
Layout readLayout(const Object &object, const Reading &reading);
EntityGroup readGroup(const Object &object, const Reading &reading); // but for its name

// The view of a window that shows the whole drawing or sheet; none for other windows.
std::optional<View> sheetView(const Groups &window, double height);
// The nearest of our colours when the file gives an exact one, which is stored in `keeper`.
Color colorOf(const Groups &object, int usual, Properties &keeper);

// ---- Entities. Each reader adds the shapes that its object amounts to: none, one, or several.
using Shapes = std::vector<Shape>;
using ReadShapes = void(const Object &, Reading &, Shapes &);
struct ShapeReader {
    ReadShapes *read;
    bool planar = false;  // its points lie in the plane of its normal
    bool redrawn = false; // becomes something simpler, and stays so
};
const ShapeReader *shapeReader(QByteArrayView type); // null for a kind that only other programs know

ReadShapes readLine, readArc, readCircle, readEllipse, readPoint, readLightPolyline, readSpline, readSolid, readFace,
    readEndlessLine, readMultiline, readLeader, readMultileader, readWipeout, readText, readMultilineText,
    readAttributeDefinition, readInsert, readDimension, readHatch, readImageReference, readViewport, readBody;
ReadShapes readForeign; // whatever else there is

Attribute readAttribute(const Object &object, Reading &reading);
// Into a text whose height is known; gives the '\n' behind which another column begins.
std::vector<qsizetype> setFormatted(const QString &content, MultilineText &text);
// Ours have no columns: each becomes a text of its own. `layout` says how large they are.
std::vector<MultilineText> partColumns(const MultilineText &text, const std::vector<qsizetype> &ends,
                                       const Groups &layout, const Document &document);
// On a sheet: what a viewport shows, by a factor below 0, which counts only there, or tied to the model; then nothing
// but the figure that was measured tells.
void readSheetMeasure(const Object &, Dimension &, const Reading &);

} // namespace engine::files::dxf
