/*
 * Merges single-page PDF files into one file with one page. Objects finds the objects of a source
 * through its cross-reference table; Writer copies them under new numbers and notes the byte at
 * which each begins. writePage() reserves the numbers of catalogue, page tree and page before it
 * writes them, because they refer to each other, and then takes over contents and resources of the
 * sources. Several sources become forms that a small content stream paints one after the other.
 * finish() has to come last, as it writes the table from the places noted until then.
 */
#include "render/pdf_page.h"

#include <QIODevice>
#include <QRegularExpression>
#include <algorithm>
#include <map>
#include <vector>

namespace engine::printing {

namespace {

// The objects of a file by their numbers.
class Objects {
public:
    // The number after "startxref" is where the table begins. Its third row belongs to object 0,
    // so an index in `places` is an object's number. The first row that is too short ends the
    // table.
    explicit Objects(const QByteArray &pdf) : file(pdf) {
        const qsizetype table = file.mid(file.lastIndexOf("startxref") + 9).trimmed().split('\n').first().toLongLong();
        const QList<QByteArray> rows = file.mid(table, file.lastIndexOf("trailer") - table).split('\n');
        for (qsizetype i = 2; i < rows.size() && rows[i].size() > 17; ++i) // "xref", "0 11", then a row for each
            places.push_back(rows[i].left(10).toLongLong());
        ends = places;
        ends.push_back(table);
        std::ranges::sort(ends);
    }
    // What stands between "obj" and "endobj"; nothing when there is none.
    QByteArray operator[](std::size_t number) const {
        if (number == 0 || number >= places.size()) return {};
        // The next higher place is where the following object, or the table, begins. Searching
        // backwards from there finds the object's own end even if its stream happens to contain
        // "endobj".
        const qsizetype end = *std::ranges::upper_bound(ends, places[number]);
        const qsizetype from = file.indexOf("obj", places[number]) + 3;
        return file.mid(from, file.lastIndexOf("endobj", end) - from).trimmed();
    }
    QByteArray page() const {
        // The line break in the pattern keeps "/Type /Pages" from matching, and the limit of 40
        // bytes keeps the search out of streams.
        for (std::size_t i = 1; i < places.size(); ++i)
            if (const QByteArray object = (*this)[i]; object.left(40).contains("/Type /Page\n")) return object;
        return {};
    }
    QByteArray trailer() const { return file.mid(file.lastIndexOf("trailer")); }

private:
    // Not a copy: the bytes must outlive this object.
    const QByteArray &file;
    std::vector<qsizetype> places, ends;
};

class Writer {
public:
    explicit Writer(QIODevice &device) : to(device) { write("%PDF-1.4\n%\xE2\xE3\xCF\xD3\n"); }

    // Gives out a number that others can refer to before its object is written. Its place stays 0
    // until put() sets it, so a reserved number has to be put before finish().
    int reserve() {
        places.push_back(0);
        return int(places.size());
    }
    int put(const QByteArray &object, int number) {
        places[number - 1] = at;
        write(QByteArray::number(number) + " 0 obj\n");
        write(object);
        write("\nendobj\n");
        return number;
    }
    int put(const QByteArray &object) { return put(object, reserve()); }

    // What an entry of a dictionary refers to, with all that this refers to. `more`: further entries of its own.
    int take(const Objects &from, const QByteArray &dictionary, const char *entry, const QByteArray &more = {}) {
        // From "/Resources 5 0 R" it reads 5 and copies that object. Without the entry the result
        // is 0, a number that put() never gives.
        const qsizetype found = dictionary.indexOf(entry);
        return found < 0
                   ? 0
                   : take(from, dictionary.mid(found + qstrlen(entry)).trimmed().split(' ').first().toInt(), more);
    }
    // Numbers mean something within one source only. Without this, object 5 of the second file
    // would be taken for the copy of the first one's.
    void next() { taken.clear(); } // another file

    void finish(int catalogue, int info) {
        // Readers find a row by its number, so all have the same 20 bytes: ten digits and the ten
        // characters after them.
        const qsizetype table = at;
        write("xref\n0 " + QByteArray::number(places.size() + 1) + "\n0000000000 65535 f \n");
        for (const qsizetype place : places)
            write(QByteArray::number(place).rightJustified(10, '0') + " 00000 n \n");
        write("trailer\n<<\n/Size " + QByteArray::number(places.size() + 1) + reference("\n/Info ", info) +
              reference("\n/Root ", catalogue) + "\n>>\nstartxref\n" + QByteArray::number(table) + "\n%%EOF\n");
    }
    static QByteArray reference(const char *entry, int number) { return entry + QByteArray::number(number) + " 0 R"; }

private:
    int take(const Objects &from, int number, const QByteArray &more) {
        // An object is copied once per source; `more` counts only at that first time.
        if (const auto known = taken.find(number); known != taken.end()) return known->second;
        const QByteArray object = from[number];
        // The new number is noted before the links are followed, so objects that refer to each
        // other in a circle do not recurse forever.
        const int mine = taken[number] = reserve();
        // Only the part before the stream is searched for links. The stream's bytes are copied as
        // they are, since something like "3 0 R" in them would be mere chance.
        const qsizetype stream = object.indexOf("stream\n");
        const QString words = QString::fromLatin1(object.left(stream < 0 ? object.size() : stream));
        static const QRegularExpression links(QStringLiteral(R"(\b(\d+) 0 R\b)"));
        QString own;
        qsizetype done = 0;
        for (auto link = links.globalMatch(words); link.hasNext();) {
            const auto match = link.next();
            // If object 12 gets number 31 here, "12 0 R" becomes "31 0 R". The objects linked to
            // are written first, which is why places are kept by number and not by order of
            // writing.
            own += words.mid(done, match.capturedStart() - done) +
                   QString::number(take(from, match.captured(1).toInt(), {})) + QStringLiteral(" 0 R");
            done = match.capturedEnd();
        }
        own += words.mid(done);
        if (!more.isEmpty()) own.insert(own.indexOf(u"<<") + 2, QString::fromLatin1(more));
        return put(own.toLatin1() + (stream < 0 ? QByteArray() : object.mid(stream)), mine);
    }
    void write(const QByteArray &bytes) {
        to.write(bytes);
        at += bytes.size();
    }

    QIODevice &to;
    qsizetype at = 0;
    // Byte offsets; that of object n is at n - 1.
    std::vector<qsizetype> places;
    std::map<int, int> taken; // from the file at hand: its numbers, and ours
};

} // namespace

bool writePage(QIODevice &to, std::span<const QByteArray> files, QSizeF paper) {
    Writer writer(to);
    const int catalogue = writer.reserve(), pages = writer.reserve(), page = writer.reserve();
    int info = 0;
    QByteArray box, around, content, names, resources;
    for (const QByteArray &file : files) {
        const Objects objects(file);
        const QByteArray made = objects.page();
        static const QRegularExpression size(QStringLiteral(R"(/MediaBox \[0 \S+ \S+ ([\d.]+)\])"));
        const auto height = size.match(QString::fromLatin1(made));
        // Also ends here when no page was found, as `made` is empty then. The header is already on
        // the device at this point.
        if (!height.hasMatch()) return false;
        writer.next();
        if (box.isEmpty()) {
            const QSizeF points = paper * 72 / 25.4;
            // Heights in a PDF count upwards, so the lower edge moves. For a sheet 297 mm high, or
            // 841.8898 points, and a source page of 842, the box starts at 0.1102.
            const double top = height.captured(1).toDouble(); // the upper left corner stays
            const auto number = [](double value) { return QByteArray::number(value, 'f', 4); };
            box = "[0 " + number(top - points.height()) + ' ' + number(points.width()) + ' ' + number(top) + ']';
            // A form is clipped to its box. This one reaches beyond the page on all sides, so that
            // it cuts off nothing on the paper.
            around = "[" + number(-top) + ' ' + number(-top) + ' ' + number(2 * points.width()) + ' ' +
                     number(2 * top) + ']';
            info = writer.take(objects, objects.trailer(), "/Info ");
        }
        const int its = writer.take(objects, made, "/Resources ");
        // A single source needs no forms: the page uses its contents and resources directly.
        if (files.size() == 1) {
            resources = Writer::reference("", its);
            content = Writer::reference("", writer.take(objects, made, "/Contents "));
            break;
        }
        // Each keeps names of its own for what it uses.
        const QByteArray name = "/Part" + QByteArray::number(names.count('\n')) + ' ';
        names += name +
                 Writer::reference("", writer.take(objects, made, "/Contents ",
                                                   "\n/Type /XObject /Subtype /Form /BBox " + around +
                                                       Writer::reference(" /Resources ", its))) +
                 '\n';
        // The order of these calls is the order of painting, so later files cover earlier ones.
        content += name + "Do\n";
    }
    if (files.size() > 1) {
        resources = "<<\n/XObject <<\n" + names + ">>\n>>";
        content = Writer::reference("", writer.put("<<\n/Length " + QByteArray::number(content.size()) +
                                                   "\n>>\nstream\n" + content + "endstream"));
    }
    writer.put("<<\n/Type /Page" + Writer::reference("\n/Parent ", pages) + "\n/Contents " + content + "\n/Resources " +
                   resources + "\n/MediaBox " + box + "\n>>",
               page);
    writer.put("<<\n/Type /Pages\n/Kids [" + Writer::reference("", page) + "]\n/Count 1\n>>", pages);
    writer.put("<<\n/Type /Catalog" + Writer::reference("\n/Pages ", pages) + "\n>>", catalogue);
    writer.finish(catalogue, info);
    return true;
}

} // namespace engine::printing
