/*
 * Cuts the bytes into groups, a code with its value, and gathers what stands between one code 0
 * and the next into an object. The text and the binary decoder move the same cursor, and next()
 * starts with the code 0 that the call before it, or readAhead(), left in ahead. Most texts are
 * views, so the bytes must outlive the objects read from them. Damage is noted in bad and seldom
 * ends the reading: in text files the search goes on at the next code 0 with a name. A jump to
 * another place has to drop the group read ahead.
 */
#include "files/dxf/source.h"

#include <QtEndian>
#include <charconv>

namespace engine::files::dxf {
namespace {

constexpr char binaryMark[] = "AutoCAD Binary DXF\r\n\x1a"; // with its closing zero
// 18 letters and blanks, three control characters and the zero make 22 bytes. Without the zero the
// first group would be read one byte too early.
constexpr std::size_t binaryMarkSize = sizeof binaryMark;

bool blank(char c) {
    return c == ' ' || c == '\t' || c == '\r';
}
QByteArrayView trimmed(QByteArrayView text) {
    while (!text.isEmpty() && blank(text.front()))
        text = text.sliced(1);
    while (!text.isEmpty() && blank(text.back()))
        text.chop(1);
    return text;
}

// Numbers as other programs write them: padded, with a plus sign, reals in place of integers.
bool toNumber(QByteArrayView text, double &number) {
    const char *first = text.begin(), *last = text.end();
    while (first != last && blank(*first))
        ++first;
    // from_chars takes a minus sign but no plus sign.
    if (first != last && *first == '+') ++first;
    // Only the error is looked at, not where the number stopped, so "12 " is 12 as well.
    const auto result = std::from_chars(first, last, number);
    const bool good = result.ec == std::errc() && !std::isnan(number);
    // A failed from_chars leaves the number as it was; without this the value of an earlier group
    // would stay. An infinite one becomes 0 too, but still counts as good.
    if (!good || std::isinf(number)) number = 0; // endless is the window that was once stored for an empty drawing
    return good;
}

} // namespace

Source::Source(QByteArrayView file) : from(file.data()), end(from + file.size()), at(from) {
    if (file.startsWith(QByteArrayView(binaryMark, binaryMarkSize))) {
        binary = true;
        at += binaryMarkSize;
        // The first group is code 0 with a name. With codes of one byte a letter follows the first
        // zero at once, with codes of two bytes a second zero does.
        shortCodes = end - at > 1 && at[0] == 0 && at[1] != 0;
    } else if (file.startsWith("\xEF\xBB\xBF")) {
        at += 3;
    }
}

bool Source::isDxf(QByteArrayView file) {
    // The beginning is enough, since the first group that isn't a comment (999) decides.
    Source source(file.first(std::min<qsizetype>(file.size(), 4096)));
    Group g;
    while (source.group(g))
        if (g.code != 999) return g.code == 0 && g.text == "SECTION";
    return false;
}

// Gives the line without its line feed and one carriage return before it. At the end of the file
// it gives an empty view and stays there, so callers must compare at with end to stop.
QByteArrayView Source::line() {
    const char *const start = at;
    const char *newline = static_cast<const char *>(std::memchr(at, '\n', std::size_t(end - at)));
    if (!newline) newline = end;
    at = newline == end ? end : newline + 1;
    return {start, newline > start && newline[-1] == '\r' ? newline - 1 : newline};
}

bool Source::textGroup(Group &g) {
    if (at == end) return false;
    const char *p = at;
    while (p != end && blank(*p))
        ++p;
    int code = 0;
    const auto [after, error] = std::from_chars(p, end, code);
    if (error != std::errc()) {
        // Blanks behind the last group are no damage. Anything else is, and reading goes on at the
        // next object; the code found there is a plain 0, so this calls itself only once.
        if (trimmed({at, end}).isEmpty()) return false;
        bad = true;
        return findObject() && textGroup(g);
    }
    at = after;
    // The usual line end is skipped without a search; line() takes whatever else stands behind the
    // code.
    if (end - at > 2 && at[0] == '\r' && at[1] == '\n')
        at += 2;
    else
        line();
    if (at == end) return false;
    QByteArrayView value = line();
    g.code = code;
    switch (valueOf(code)) {
    case Value::Text:
    case Value::Handle:
    case Value::Chunk:
        if (code != 1 && code != 3 && code != 1000) value = trimmed(value); // names; texts keep their blanks
        g.text = QByteArray::fromRawData(value.data(), value.size());
        break;
    default:
        g.text.clear();
        // toNumber has to come first: behind "bad ||" it would no longer run after the first
        // damage, and numbers would keep old values.
        bad = !toNumber(value, g.number) || bad;
    }
    return true;
}

// Behind garbled lines: to the next code 0 with a name behind it.
bool Source::findObject() {
    while (at != end) {
        const char *const start = at;
        // A 0 may also be a value, but then a code follows, which is no capital letter. The cursor
        // goes back to the 0, so that the whole group can be read.
        if (trimmed(line()) == "0" && at != end && *at >= 'A' && *at <= 'Z') {
            at = start;
            return true;
        }
    }
    return false;
}

bool Source::binaryGroup(Group &g) {
    const auto nextBytes = [&](std::size_t count) -> const char * {
        // Moving to the end makes every later read stop as well, instead of taking the remains for
        // another group.
        if (std::size_t(end - at) < count) {
            bad = true;
            at = end;
            return nullptr;
        }
        at += count;
        return at - count;
    };
    // The argument only tells the type. The value lands in g.number, even for codes and lengths,
    // which are taken from there before the next read overwrites it.
    const auto number = [&]<class T>(T) {
        const char *bytes = nextBytes(sizeof(T));
        g.number = bytes ? double(qFromLittleEndian<T>(bytes)) : 0;
        if (!std::isfinite(g.number)) {
            g.number = 0;
            bad = true;
        }
        return bytes != nullptr;
    };
    if (at == end) return false;
    if (!(shortCodes ? number(quint8()) : number(qint16()))) return false;
    // Among codes of one byte, 255 announces a larger code in the next two.
    if (shortCodes && g.number == 255 && !number(qint16())) return false;
    g.code = int(g.number);
    g.text.clear();
    switch (valueOf(g.code)) {
    case Value::Real:
        return number(double());
    case Value::Int16:
        return number(qint16());
    case Value::Int32:
        return number(qint32());
    case Value::Int64:
        return number(qint64());
    case Value::Bool:
        return number(quint8());
    case Value::Chunk: {
        if (!number(quint8())) return false;
        const char *bytes = nextBytes(std::size_t(g.number));
        // Becomes the hexadecimal digits that a text file would hold: the bytes 0A FF give "0AFF".
        // This text is a copy, not a view.
        if (bytes) g.text = QByteArray(bytes, qsizetype(g.number)).toHex().toUpper();
        return bytes != nullptr;
    }
    default: {
        const char *zero = static_cast<const char *>(std::memchr(at, 0, std::size_t(end - at)));
        // No closing zero: asking for one byte more than there is always fails, which notes the
        // damage and moves to the end.
        if (!zero) return nextBytes(std::size_t(end - at) + 1) != nullptr;
        g.text = QByteArray::fromRawData(at, zero - at);
        at = zero + 1;
        return true;
    }
    }
}

bool Source::readAhead() { // to the next code 0
    // The start is taken before each group, so aheadAt is where the code 0 itself begins, and
    // position() can be given to seek() later. With a group already waiting nothing is read.
    for (const char *start = at; !hasAhead; start = at) {
        if (!group(ahead)) return false;
        hasAhead = ahead.code == 0;
        aheadAt = start;
    }
    return true;
}

bool Source::next(Object &object) {
    object.clear();
    if (!readAhead()) {
        bad = true;
        return false;
    }
    Group g;
    object.type = ahead.text;
    hasAhead = false;
    if (object.type == "EOF") return false;
    bool between = false, embedded = false; // inside {…} of an application; behind "Embedded Object"
    for (const char *start = at; group(g); start = at) {
        if (g.code == 0) {
            ahead = g;
            aheadAt = start;
            hasAhead = true;
            return true;
        }
        // Tested before the braces, so data from code 1000 on is kept wherever it stands.
        if (g.code >= 1000) {
            object.data.push_back(g);
        } else if (g.code == 102) {
            // "{" with a name opens, "}" closes; the braces and what is between them are dropped.
            between = g.text.startsWith('{');
        } else if (g.code == 101) {
            embedded = true;
        } else if (!between && g.code != 999) {
            (embedded ? object.embedded : object.groups).push_back(g);
        }
    }
    bad = true; // the end came too early: the object is as far as it goes
    return true;
}

void Source::seek(std::size_t position) {
    at = from + std::min(position, std::size_t(end - from));
    // The group read ahead belongs to the old place, and next() would return it from there.
    hasAhead = false;
}

std::size_t Source::entityBehind(std::size_t position) const {
    // Binary files have no lines by which to find the next group from an arbitrary place.
    if (binary) return size();
    Source there = *this;
    there.seek(position);
    there.line(); // the rest of one
    while (there.findObject()) {
        const char *const start = there.at;
        there.line();
        const QByteArrayView type = trimmed(there.line());
        if (type != "VERTEX" && type != "ATTRIB" && type != "SEQEND") return std::size_t(start - from);
    }
    return size();
}

bool Source::entityFollows() {
    // The group stays in ahead, so the following next() still returns this object.
    if (!readAhead()) return false;
    return ahead.text != "BLOCK" && ahead.text != "ENDBLK" && ahead.text != "ENDSEC" && ahead.text != "EOF";
}

void Source::continueFrom(const Source &copy) {
    const bool before = bad;
    *this = copy;
    // Damage found before the copy took over must not be forgotten.
    bad = bad || before;
}

bool Source::seekSection(QByteArrayView name) {
    // From the end, since the sections that are wanted early come late. "SECTION" and its code 0 stand close before.
    const QByteArrayView file(from, end);
    const qsizetype before = 48;
    for (qsizetype found = file.lastIndexOf(name); found > 0; found = file.first(found).lastIndexOf(name)) {
        const qsizetype near = std::max<qsizetype>(0, found - before);
        qsizetype start = near + file.sliced(near, found - near).lastIndexOf("SECTION");
        // Without a hit lastIndexOf gives -1, and start lies one before near.
        if (start < near) continue;
        if (binary) {
            start -= shortCodes ? 1 : 2;
        } else { // the line with the 0
            while (start > 0 && file[start - 1] != '0')
                --start;
            // The loop stops just behind the 0; this steps onto it. Without any 0 it gives -1, and
            // the hit is passed over.
            --start;
        }
        if (start < 0) continue;
        // The name may also stand in some text, so the place is read as groups first, on a copy
        // that leaves this cursor and its damage mark alone.
        Source there = *this;
        there.seek(std::size_t(start));
        Group section, title;
        if (there.group(section) && section.code == 0 && section.text == "SECTION" && there.group(title) &&
            title.code == 2 && title.text == name) {
            seek(std::size_t(start));
            return true;
        }
    }
    return false;
}

} // namespace engine::files::dxf
