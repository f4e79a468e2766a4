/*
 * Tells the release of a drawing from its first six bytes, refuses what can't be read, and hands
 * the rest to the function that opens files of that release. Before 2004 that is openPlain, which
 * finds the sections through a table near the start. A Refusal carries the reason for the user of
 * openContainer, Damaged ends the work on contradictory data, and lesser faults are only counted
 * in damages.
 */
#include "files/dwg/container.h"

#include "files/dwg/check_sums.h"

namespace engine::files::dwg {
namespace {

// The file's own numbers of code pages.
int windowsPage(int number) {
    // The place in the list is the number in the file, so 29 gives 1251; entries must keep their
    // places.
    static constexpr int pages[] = {1252, 1252, 28591, 28592, 28593, 28594, 28595, 28596, 28597, 28598, 28599, 437,
                                    850,  852,  855,   857,   860,   861,   863,   864,   865,   869,   932,   10000,
                                    950,  949,  1361,  866,   1250,  1251,  1252,  936,   1253,  1254,  1255,  1256,
                                    1257, 874,  932,   936,   949,   950,   1361,  1200,  1258};
    return number >= 0 && number < static_cast<int>(std::size(pages)) ? pages[number] : 1252;
}

} // namespace

Container openContainer(QByteArrayView file) {
    using Problem = Loaded::Problem;
    static constexpr struct {
        const char *mark;
        Version version;
    } versions[] = {{"AC1014", Version::R14},   {"AC1015", Version::R2000}, {"AC1018", Version::R2004},
                    {"AC1021", Version::R2007}, {"AC1024", Version::R2010}, {"AC1027", Version::R2013},
                    {"AC1032", Version::R2018}};
    static constexpr const char *old[][2] = {{"AC1013", "R13"},  {"AC1012", "R13"}, {"AC1009", "R12"},
                                             {"AC1006", "R10"},  {"AC1004", "R9"},  {"AC1003", "R2.6"},
                                             {"AC1002", "R2.5"}, {"AC2.10", "R2.1"}};
    // A file of fewer than six bytes gives a shorter mark, which fits no release and is refused
    // below.
    const QByteArrayView mark = file.first(std::min<qsizetype>(6, file.size()));
    for (const auto &[name, release] : old)
        if (mark == name) throw Refusal{Problem::TooOld, QString::fromLatin1(release)};
    Container container;
    const auto *known =
        std::find_if(std::begin(versions), std::end(versions), [&](const auto &v) { return mark == v.mark; });
    if (known == std::end(versions)) {
        // Comparing as text works because the marks have equal lengths: AC1035 is too new, while
        // an unlisted AC1020 falls through to TooOld.
        if (mark.startsWith("AC10") && mark > QByteArrayView("AC1032"))
            throw Refusal{Problem::TooNew, QString::fromLatin1(mark)};
        throw Refusal{mark.startsWith("AC") ? Problem::TooOld : Problem::UnknownFormat, QString::fromLatin1(mark)};
    }
    container.version = known->version;
    BitReader start(file);
    start.seek(0x12 * 8);
    container.maintenance = start.rc();
    container.codePage = windowsPage(start.rs());
    if (container.version >= Version::R2004) {
        // A file that ends before this place makes seek() throw Damaged instead.
        start.seek(0x18 * 8);
        if (start.rl() & 1) throw Refusal{Problem::Unreadable, QStringLiteral("password")};
    }
    if (container.version < Version::R2004)
        openPlain(file, container);
    else if (container.version == Version::R2007)
        open2007(file, container);
    else
        open2004(file, container);
    return container;
}

QByteArray *newSection(Container &container, QStringView name, std::uint64_t size, QByteArrayView file) {
    QByteArray *section = nullptr;
    if (name == u"AcDb:Header") section = &container.header;
    if (name == u"AcDb:Classes") section = &container.classes;
    if (name == u"AcDb:Handles") section = &container.map;
    if (name == u"AcDb:AcDbObjects") section = &container.objects;
    // Null tells the caller that there is nothing to fill, for an unknown name as well as for a
    // repeated one.
    if (!section || !section->isEmpty()) return nullptr; // the first of a name counts
    if (size > std::uint64_t(mostUnpacked(file))) throw Damaged("size of a section");
    *section = QByteArray(static_cast<qsizetype>(size), '\0');
    return section;
}

QByteArrayView partOf(QByteArrayView file, std::uint64_t from, std::uint64_t size) {
    // Subtracting after the first check avoids the overflow that from + size could have.
    if (from > std::uint64_t(file.size()) || size > file.size() - from) throw Damaged("place outside of the file");
    return file.sliced(static_cast<qsizetype>(from), static_cast<qsizetype>(size));
}

void openPlain(QByteArrayView file, Container &into) {
    BitReader in(file);
    in.seek(0x15 * 8);
    const std::uint32_t count = in.rl();
    if (count > 64) throw Damaged("table of parts");
    // The number in a record is the index here. The sections share the bytes of the file without a
    // copy, so these must outlive the container.
    QByteArray *const parts[] = {&into.header, &into.classes, &into.map};
    for (std::uint32_t i = 0; i < count; ++i) {
        const unsigned number = in.rc();
        const qsizetype from = in.rl(), size = in.rl();
        // The nine bytes of the record are read by now, so skipping it leaves the reader at the
        // next one.
        if (number >= std::size(parts)) continue;
        if (from > file.size() || size > file.size() - from)
            ++into.damages;
        else
            *parts[number] = QByteArray::fromRawData(file.data() + from, size);
    }
    // The sum covers all from the start of the file to the end of the table and stands right
    // behind it. The position must be taken before rs() moves it.
    const qsizetype covered = static_cast<qsizetype>(in.position() / 8);
    if (in.rs() != crc16(file.first(covered))) ++into.damages;
    into.objects = QByteArray::fromRawData(file.data(), file.size()); // the map counts from the file's start
}

} // namespace engine::files::dwg
