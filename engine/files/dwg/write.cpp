// Writes DWG files of release 2000.
#include "files/dwg/assembler.h"
#include "files/dwg/check_sums.h"

#include <QDateTime>
#include <QUuid>
#include <array>

namespace engine::files::dwg {
namespace {

using Sentinel = std::array<unsigned char, 16>;
// The other marks open a section as they stand and close it with their bits inverted. This one is
// written once, as it stands, behind the start of the file.
constexpr Sentinel startEnd{0x95, 0xA0, 0x4E, 0x28, 0x99, 0x82, 0x1A, 0xE5,
                            0x5E, 0x41, 0xE0, 0x5F, 0x9D, 0x3A, 0x4D, 0x00};
constexpr Sentinel previewMark{0x1F, 0x25, 0x6D, 0x07, 0xD4, 0x36, 0x28, 0x28,
                               0x9D, 0x57, 0xCA, 0x3F, 0x9D, 0x44, 0x10, 0x2B};
constexpr Sentinel headerMark{0xCF, 0x7B, 0x1F, 0x23, 0xFD, 0xDE, 0x38, 0xA9,
                              0x5F, 0x7C, 0x68, 0xB8, 0x4E, 0x6D, 0x33, 0x5F};
constexpr Sentinel classesMark{0x8D, 0xA1, 0xC4, 0xB8, 0xC4, 0xA9, 0xF8, 0xC5,
                               0xC0, 0xDC, 0xF4, 0x5F, 0xE7, 0xCF, 0xB6, 0x8A};
constexpr Sentinel secondMark{0xD4, 0x7B, 0x21, 0xCE, 0x28, 0x93, 0x9F, 0xBF,
                              0x53, 0x24, 0x40, 0x09, 0x12, 0x3C, 0xAA, 0x01};

constexpr unsigned program = 0x17, maintenance = 6, codePage = 30; // as the release's own program

// 13 bytes, written in both headers. The length 11 is given because the text would otherwise end
// at its first zero.
const QByteArray release = QByteArray("AC1015\0\0\0\0\0", 11) + char(maintenance) + '\1';

// `from` counts bytes from the start of the file, and `number` is also the index in `parts`.
struct Part {
    unsigned number = 0;
    qsizetype from = 0, size = 0;
};

// Builds the whole file in `out`, whose size is therefore the place of whatever comes next. It
// refers to the assembler and its header without owning them, and build() moves `out` away, so it
// can be called once.
class File {
public:
    explicit File(Assembler &from) : drawing(from), header(from.header) {
        for (unsigned i = 0; i < parts.size(); ++i)
            parts[i].number = i;
        // The clock is read once, before anything is written, so that the header variables, the
        // auxiliary header and the free space part carry the same dates: a Julian day and the
        // milliseconds since midnight.
        const QDateTime now = QDateTime::currentDateTime();
        header.created =
            header.updated = {static_cast<std::int32_t>(now.date().toJulianDay()), now.time().msecsSinceStartOfDay()};
        for (QString *id : {&header.fingerprint, &header.versionId})
            *id = QUuid::createUuid().toString().toUpper();
    }

    QByteArray build() {
        out.reserve(static_cast<qsizetype>(drawing.content.size()) + 0x100000);
        // The start lists places that are known only at the end, so its room is filled with zeros
        // now and replaced by writeStart().
        out.fill('\0', startSize);
        part(5, auxiliaryHeader());
        // The preview is empty: a size of 1 and that one byte, 0, between its marks. The start of
        // the file points to the opening mark.
        const qsizetype preview = out.size();
        out += mark(previewMark) + numbers({1}) + '\0' + mark(previewMark, true);

        FieldWriter variables(true);
        fields(variables, header);
        part(0, section(headerMark, variables.data));
        FieldWriter classes(true);
        for (ClassObject &one : drawing.classes)
            fields(classes, one);
        part(1, section(classesMark, classes.data));

        out += numbers({0x0DCA});
        // Taken behind the four bytes just added and before writeObjects() appends anything;
        // freeSpace() writes it down later.
        firstObject = out.size();
        // The argument is evaluated first and appends the objects to `out`, so part() then notes
        // the place behind them, where the map begins.
        part(2, writeObjects());
        part(3, freeSpace());
        writeSecondHeader();
        part(4, QByteArray("\0\0\1\0", 4)); // no description, metric
        writeStart(preview);
        return std::move(out);
    }

private:
    // 25 bytes up to the count of parts, 6 parts of 9 bytes, 2 of check sum and 16 of the mark
    // make 97. It has to change with the number of parts.
    static constexpr qsizetype startSize = 0x61;

    static QByteArray bytesOf(const BitWriter &w) {
        return {reinterpret_cast<const char *>(w.bytes().data()), static_cast<qsizetype>(w.bytes().size())};
    }
    static QByteArray numbers(std::initializer_list<std::uint32_t> all) {
        BitWriter w;
        for (const std::uint32_t number : all)
            w.rl(number);
        return bytesOf(w);
    }
    static QByteArray mark(const Sentinel &sentinel, bool atEnd = false) {
        QByteArray bytes;
        for (const unsigned char byte : sentinel)
            bytes += static_cast<char>(atEnd ? ~byte : byte);
        return bytes;
    }
    // Lowest byte first, unlike the check sums in the map of the objects.
    static QByteArray sum(QByteArrayView bytes) {
        const std::uint16_t value = crc16(bytes);
        return QByteArray(1, static_cast<char>(value)) + static_cast<char>(value >> 8);
    }
    // The size counts the data alone, but the check sum covers the size as well.
    static QByteArray section(const Sentinel &sentinel, const BitWriter &data) {
        const QByteArray content = numbers({static_cast<std::uint32_t>(data.bytes().size())}) + bytesOf(data);
        return mark(sentinel) + content + sum(content) + mark(sentinel, true);
    }
    // Notes the place before it appends, so the content must not be in `out` already.
    void part(unsigned number, const QByteArray &content) {
        parts[number] = {number, out.size(), content.size()};
        out += content;
    }

    QByteArray auxiliaryHeader() const {
        BitWriter w;
        const auto shorts = [&](std::initializer_list<unsigned> all) {
            for (const unsigned x : all)
                w.rs(x);
        };
        for (const unsigned byte : {0xFF, 0x77, 0x01})
            w.rc(byte);
        shorts({program, maintenance});
        w.rl(1);
        w.rl(0xFFFFFFFF);
        shorts({1, 0, 0, 0, program, maintenance, program, maintenance, 5, 0x893, 5, 0x893, 0, 1});
        for (int i = 0; i < 5; ++i)
            w.rl(0);
        for (const auto &date : {header.created, header.updated}) {
            w.rl(static_cast<std::uint32_t>(date.day));
            w.rl(static_cast<std::uint32_t>(date.milliseconds));
        }
        w.rl(static_cast<std::uint32_t>(header.seed));
        w.rl(0);
        shorts({0, 1});
        for (const unsigned number : {0, 0, 0, 1, 0, 0, 0, 0})
            w.rl(number);
        return bytesOf(w);
    }

    // Returns the map of the objects: pages of differences, highest byte first where all else has the lowest.
    QByteArray writeObjects() {
        // The map holds, for each object, how far its handle and its place are from those before.
        // Handles 1 and 5 at places 1000 and 1200 give 1, 1000 and then 4, 200.
        QByteArray map;
        BitWriter page;
        Handle handle = 0;
        qsizetype offset = 0;
        // The size counts its own two bytes but not the check sum: 2001 bytes of entries give
        // 2003, written as 07 D3. Handle and place go back to 0, so a page can be read without the
        // one before.
        const auto finishPage = [&] {
            const auto size = static_cast<unsigned>(page.bytes().size()) + 2;
            QByteArray content = QByteArray(1, static_cast<char>(size >> 8)) + static_cast<char>(size) + bytesOf(page);
            const std::uint16_t value = crc16(content);
            map += content + static_cast<char>(value >> 8) + static_cast<char>(value);
            page.clear();
            handle = 0;
            offset = 0;
        };
        // Handles have to rise within a page, since their differences are written without a sign.
        for (const Assembler::WrittenObject &object : drawing.written) {
            page.umc(object.handle - handle);
            page.mc(out.size() - offset);
            handle = object.handle;
            offset = out.size();
            out.append(drawing.content.data() + object.from, object.size);
            if (page.bytes().size() > 2000) finishPage();
        }
        if (!page.bytes().empty()) finishPage();
        // An empty page, just its size of 2 and the check sum, ends the map, even when there are
        // no objects.
        finishPage();
        return map;
    }

    // Needs `firstObject`, so it comes after the objects are written.
    QByteArray freeSpace() const {
        return numbers({0, static_cast<std::uint32_t>(drawing.written.size()),
                        static_cast<std::uint32_t>(header.updated.day),
                        static_cast<std::uint32_t>(header.updated.milliseconds),
                        static_cast<std::uint32_t>(firstObject)}) +
               '\4' + numbers({0x32, 0, 0x64, 0, 0x200, 0, 0xFFFFFFFF, 0});
    }

    void writeSecondHeader() {
        BitWriter w;
        w.rl(0);
        // `out` has not grown yet, so this is the place of the opening mark.
        w.bl(out.size());
        w.append(release);
        w.bs(program | maintenance << 8);
        w.rs(codePage);
        w.bs(static_cast<int>(parts.size()));
        for (const Part &one : parts) {
            w.rc(one.number);
            w.bl(one.from);
            w.bl(one.size);
        }
        // The index is written with the handle, so the order of this list is part of the format.
        const Handle roots[] = {header.seed,
                                header.blocks,
                                header.layers,
                                header.textStyles,
                                header.linetypes,
                                header.views,
                                header.coordinateSystems,
                                header.windows,
                                header.applications,
                                header.dimensionStyles,
                                header.viewportTable,
                                header.dictionary,
                                header.multilineStyles,
                                header.groups};
        w.bs(static_cast<int>(std::size(roots)));
        for (unsigned i = 0; i < std::size(roots); ++i) {
            // As many bytes as the handle needs, highest first: 0x1A3 has 9 bits and becomes 2
            // bytes, 01 A3. A handle of 0 has size 0 and no bytes.
            const unsigned size = (static_cast<unsigned>(std::bit_width(roots[i])) + 7) / 8;
            w.rc(size);
            w.rc(i);
            for (unsigned byte = size; byte-- > 0;)
                w.rc(static_cast<unsigned>(roots[i] >> 8 * byte) & 0xFF);
        }
        // The last byte has to be filled up before the bytes are counted and summed.
        w.align();
        // Replaces the 0 written first. The count includes its own four bytes, the check sum and
        // the 8 zeros, but not the opening mark; the check sum needs it in place.
        w.overwriteLong(0, static_cast<std::uint32_t>(w.bytes().size() + 2 + 8)); // up to the mark at the end
        const QByteArray content = bytesOf(w);
        out += mark(secondMark) + content + sum(content) + QByteArray(8, '\0') + mark(secondMark, true);
    }

    void writeStart(qsizetype preview) {
        BitWriter w;
        w.append(release);
        w.rl(static_cast<std::uint32_t>(preview));
        w.rc(program);
        w.rc(maintenance);
        w.rs(codePage);
        w.rl(static_cast<std::uint32_t>(parts.size()));
        for (const Part &one : parts) {
            w.rc(one.number);
            w.rl(static_cast<std::uint32_t>(one.from));
            w.rl(static_cast<std::uint32_t>(one.size));
        }
        const QByteArray content = bytesOf(w);
        // Must be exactly as long as the room it replaces, or what lies behind would move away
        // from the places just written.
        out.replace(0, startSize, content + sum(content) + mark(startEnd));
    }

    Assembler &drawing;
    HeaderVariables &header;
    QByteArray out;
    qsizetype firstObject = 0;
    std::array<Part, 6> parts{};
};

} // namespace

// The file is built in memory before `to` gets a byte, so a drawing that fails leaves the device
// untouched. `lost` may be null. A write that takes fewer bytes than the file has counts as a
// failure.
bool write(const Document &document, QIODevice &to, const Progress &progress, std::vector<Loaded::Message> *lost) {
    Assembler drawing;
    if (!dxf::writeDrawing(document, drawing, progress, lost)) return false;
    drawing.finish();
    if (lost)
        for (const auto &[type, count] : drawing.leftOut)
            lost->push_back({Loaded::Problem::Skipped, QString::fromLatin1(type), count});
    const QByteArray file = File(drawing).build();
    return to.write(file) == file.size();
}

} // namespace engine::files::dwg
