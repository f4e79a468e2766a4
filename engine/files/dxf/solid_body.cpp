#include "files/dxf/solid_body.h"

#include <QByteArrayList>
#include <algorithm>
#include <array>
#include <optional>

namespace engine::files::dxf {
namespace {

// Its own inverse.
QByteArray turned(QByteArray text) {
    for (char &letter : text)
        if (letter > ' ') letter = char(159 - letter);
    return text;
}

// The lines as the body's program wrote them. In a drawing "^" is followed by a blank.
QByteArrayList linesOf(const Object &solid) {
    QByteArrayList lines;
    for (const Group &g : solid.groups)
        if (g.code == 1)
            lines += g.text;
        else if (g.code == 3 && !lines.isEmpty())
            lines.back() += g.text;
    for (QByteArray &line : lines)
        line = turned(line.replace("^ ", "^"));
    return lines;
}

void putLines(Object &solid, const QByteArrayList &lines) {
    std::erase_if(solid.groups, [](const Group &g) { return g.code == 1 || g.code == 3; });
    constexpr qsizetype longest = 120; // doubled by blanks it still fits
    for (const QByteArray &line : lines)
        for (qsizetype at = 0; at == 0 || at < line.size(); at += longest)
            solid.add(at == 0 ? 1 : 3, turned(line.mid(at, longest)).replace("^", "^ "));
}

using Record = QByteArrayList; // its words, up to "#"

// After "@5" five letters are one word, whatever they are. What follows the last record stays in the text.
std::vector<Record> takeRecords(QByteArray &text) {
    std::vector<Record> records;
    Record record;
    qsizetype done = 0;
    for (qsizetype at = 0; at < text.size();) {
        qsizetype end = text.indexOf(' ', at);
        if (end < 0) end = text.size();
        if (text[at] == '@')
            end = std::min(text.size(), end + 1 + std::max(0, text.sliced(at + 1, end - at - 1).toInt()));
        if (end > at) record += text.sliced(at, end - at);
        at = end + 1;
        if (record.isEmpty() || record.back() != "#") continue;
        records.push_back(std::exchange(record, {}));
        done = std::min(at, text.size());
    }
    text.remove(0, done);
    return records;
}

// Rows of a matrix that a point is multiplied with from the left, a shift, and the size; then how it turns.
using Placement = std::array<double, 13>;
constexpr Placement nowhere{1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0, 1};

Placement moved(const Placement &old, const Transform &by) {
    const double size = by.scaling();
    const auto row = [&](const double *from, double factor) {
        const Point to = by.direction({from[0], from[1]});
        return Point{to.x / factor, to.y / factor, from[2] * size / factor};
    };
    Placement now = old;
    for (std::size_t i = 0; i < 4; ++i) {
        const Point to = row(&old[i * 3], i < 3 ? size : 1) + (i < 3 ? Point{} : Point{by.dx, by.dy, by.dz});
        now[i * 3] = to.x;
        now[i * 3 + 1] = to.y;
        now[i * 3 + 2] = to.z;
    }
    now[12] *= size;
    return now;
}

constexpr qsizetype turns = 4; // the last words of a placement: whether it turns, mirrors, shears; and "#"

std::optional<Placement> placementOf(const Record &record) {
    const qsizetype first = record.size() - turns - qsizetype(nowhere.size());
    if (first < 1 || record[0] != "transform") return {};
    Placement read;
    for (std::size_t i = 0; i < read.size(); ++i) {
        bool good = false;
        read[i] = record[first + qsizetype(i)].toDouble(&good);
        if (!good) return {};
    }
    return read;
}

Record recordOf(const Record &head, const Placement &placement) {
    Record record = head;
    for (const double value : placement)
        record += QByteArray::number(value, 'g', 17);
    const auto &p = placement;
    const bool mirrors =
        p[0] * (p[4] * p[8] - p[5] * p[7]) - p[1] * (p[3] * p[8] - p[5] * p[6]) + p[2] * (p[3] * p[7] - p[4] * p[6]) <
        0;
    return record << "rotate" << (mirrors ? "reflect" : "no_reflect") << "no_shear"
                  << "#";
}

} // namespace

bool moveBody(Object &solid, const Transform &by) {
    if (by.a == 1 && by.d == 1 && by.b == 0 && by.c == 0 && Point{by.dx, by.dy, by.dz} == Point{}) return true;
    if (!by.uniform() || !(by.scaling() > 0)) return false;
    QByteArrayList lines = linesOf(solid);
    constexpr int header = 3;
    if (lines.size() <= header) return false;
    QByteArray text = lines.sliced(header).join(' ');
    std::vector<Record> records = takeRecords(text);
    if (text.contains("History")) return false; // which counts the records too
    const std::size_t before = records.size();
    for (std::size_t i = 0; i < before; ++i) {
        if (records[i].isEmpty() || records[i][0] != "body") continue;
        // Its last three references are what it consists of, twice, and where it lies.
        std::vector<qsizetype> references;
        for (qsizetype word = 1; word < records[i].size(); ++word)
            if (records[i][word].startsWith('$')) references.push_back(word);
        if (references.size() < 4) return false;
        QByteArray &place = records[i][references.back()];
        if (const int known = place.sliced(1).toInt(); known >= 0) {
            if (std::size_t(known) >= before) return false;
            Record &record = records[std::size_t(known)];
            const std::optional<Placement> old = placementOf(record);
            if (!old) return false;
            record = recordOf(record.first(record.size() - turns - qsizetype(old->size())), moved(*old, by));
            continue;
        }
        place = '$' + QByteArray::number(qulonglong(records.size()));
        Record head{"transform"}; // what every record begins with, as this one does
        for (qsizetype word = 1; word < references[references.size() - 3]; ++word)
            head += records[i][word].startsWith('$') ? "$-1" : "-1";
        records.push_back(recordOf(head, moved(nowhere, by)));
    }
    QByteArrayList counts = lines[0].split(' ');
    if (counts.size() > 1 && counts[1].toInt() > 0) counts[1] = QByteArray::number(qulonglong(records.size()));
    lines = {counts.join(' '), lines[1], lines[2]};
    for (const Record &record : records)
        lines += record.join(' ') + ' ';
    if (!text.trimmed().isEmpty()) lines += text;
    putLines(solid, lines);
    return true;
}

} // namespace engine::files::dxf
