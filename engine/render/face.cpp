/*
 * Finds the face for a font name and makes its letters when they are first asked for. face() tries
 * the calling thread's last answer, find() the shared table, and only then is an .shx file read or
 * a system font opened. glyph() keeps what createGlyph() returns, measured in capital heights.
 * Each face has a lock for its letters, and the table has another. Faces and glyphs stay in place
 * once made, so callers may hold pointers to them.
 */
#include "render/face.h"
#include "render/fonts.h"
#include "render/shx_font.h"

#include <QDir>
#include <QFileInfo>
#include <QFontDatabase>
#include <QRawFont>
#include <QThread>
#include <shared_mutex>

namespace engine::fonts {

// The first 256 signs need no lock once made: the release store follows the finished glyph, so a
// thread that loads the pointer with acquire sees all of it.
const Glyph &Face::glyph(char32_t sign) const {
    const bool quick = sign < common.size();
    if (quick)
        if (const Glyph *known = common[sign].load(std::memory_order_acquire)) return *known;
    const std::lock_guard lock(making);
    const Glyph *&known = others[sign];
    if (!known) {
        // A deque does not move its elements when it grows at the end, so pointers to earlier
        // glyphs stay valid. createGlyph() may take the lock of the DejaVu Sans face while this
        // one is held; that face borrows from no other, so the two cannot wait for each other.
        Glyph &made = glyphs.emplace_back(createGlyph(sign));
        // Curves are flattened at 12 pixels a capital, which gives them no more corners than that
        // size needs, then scaled back to capitals 1 high.
        constexpr double pixels = smallLetters;
        for (const QPolygonF &line : made.path.toSubpathPolygons(QTransform::fromScale(pixels, pixels)))
            made.small.addPolygon(QTransform::fromScale(1 / pixels, 1 / pixels).map(line));
        known = &made;
    }
    if (quick) common[sign].store(known, std::memory_order_release);
    return *known;
}

namespace {

// Fonts that drawings ask for by family or file name, and the one that stands in for each. The stand-ins have the same
// widths, but not always the same height: the last column is that of the capital letters, in ems.
struct Known {
    const char *file, *family, *standIn;
    double capital; // 0: as measured
};
constexpr Known knownFonts[] = {
    {"arial", "Arial", "Liberation Sans", 0.7158},
    {"arialn", "Arial Narrow", "Liberation Sans Narrow", 0.7158},
    {"times", "Times New Roman", "Liberation Serif", 0},
    {"cour", "Courier New", "Liberation Mono", 0.5713},
    {"calibri", "Calibri", "Carlito", 0},
    {"cambria", "Cambria", "Caladea", 0},
    {"verdana", "Verdana", "DejaVu Sans", 0},
    {"tahoma", "Tahoma", "DejaVu Sans Condensed", 0},
    {"helvetica", "Helvetica", "Liberation Sans", 0.7158},
};

bool same(const QString &a, const char *b) {
    return a.compare(QLatin1String(b), Qt::CaseInsensitive) == 0;
}

const Known *known(const QString &font) {
    // A name ending in .ttf is looked up by file, any other by family: "arialn.ttf" and "Arial
    // Narrow" find the same record.
    const bool file = font.endsWith(QLatin1String(".ttf"), Qt::CaseInsensitive);
    const QString name = file ? font.chopped(4) : font;
    for (const Known &candidate : knownFonts)
        if (same(name, file ? candidate.file : candidate.family)) return &candidate;
    return nullptr;
}

bool installed(const QString &family) {
    // Taken once, at the first call: families added to the database later are not seen. "Name
    // [Maker]" counts as "name".
    static const QStringList families = [] {
        QStringList lower;
        for (const QString &name : QFontDatabase::families())
            lower += name.section(QLatin1String(" ["), 0, 0).toLower();
        return lower;
    }();
    return families.contains(family.toLower());
}

// The installed family that a missing one is drawn with.
QString standIn(const QString &family) {
    const Known *record = known(family);
    // The real family comes first, so "calibri.ttf" gives Calibri where it is installed and
    // Carlito where only that is.
    for (const QString &candidate : {record ? QString::fromLatin1(record->family) : family,
                                     record ? QString::fromLatin1(record->standIn) : QString(), QStringLiteral("Arial"),
                                     QStringLiteral("Liberation Sans")})
        if (!candidate.isEmpty() && installed(candidate)) return candidate;
    return QFont().family();
}

constexpr double size = 2048; // pixels for an em: outlines without rounding

class SystemFace : public Face {
public:
    SystemFace(const QString &family, double capital, bool bold, bool italic) : font(family) {
        font.setPixelSize(int(size));
        font.setHintingPreference(QFont::PreferNoHinting);
        font.setBold(bold);
        font.setItalic(italic);
        load();
        unit = capital > 0 ? capital * size : raw.pathForGlyph(index(U'H')).boundingRect().height();
        if (unit <= 0) unit = 0.7 * size;
        ascent = raw.ascent() / unit;
        descent = raw.descent() / unit;
    }

private:
    void load() const {
        raw = QRawFont::fromFont(font);
        owner = QThread::currentThread();
    }
    quint32 index(char32_t sign) const {
        const QList<quint32> found = raw.glyphIndexesForString(QString::fromUcs4(&sign, 1));
        return found.isEmpty() ? 0 : found[0];
    }
    Glyph createGlyph(char32_t sign) const override {
        if (owner != QThread::currentThread()) // a raw font belongs to the thread that made it
            load();
        const quint32 found = index(sign);
        // Index 0 means that the font lacks the sign. The borrowed glyph is in capital heights
        // already and is not scaled again. DejaVu Sans is left out, or it would wait for its own
        // lock.
        if (found == 0 && sign > 0x20 && !same(font.family(), "DejaVu Sans") &&
            installed(QStringLiteral("DejaVu Sans")))
            return face(QStringLiteral("DejaVu Sans"), font.bold(), font.italic()).glyph(sign);
        const QList<QPointF> advance = raw.advancesForGlyphIndexes({found});
        return {advance.isEmpty() ? 0 : advance[0].x() / unit,
                QTransform::fromScale(1 / unit, -1 / unit).map(raw.pathForGlyph(found))};
    }

    QFont font;
    mutable QRawFont raw;
    mutable QThread *owner = nullptr;
    double unit = 0;
};

class ShxFace : public Face {
public:
    explicit ShxFace(ShxFont loaded) : font(std::move(loaded)) {
        strokes = true;
        ascent = 1 + font.below / font.above; // room for accents
        descent = font.below / font.above;
    }

private:
    Glyph createGlyph(char32_t sign) const override {
        std::optional<ShxFont::Strokes> strokesOf = font.letter(sign);
        if (!strokesOf && sign > 0x20 && installed(QStringLiteral("DejaVu Sans")))
            return face(QStringLiteral("DejaVu Sans"), false, false).glyph(sign); // its outline, better than a "?"
        // With no "?" either, the sign becomes a gap as wide as a capital is high.
        if (!strokesOf) strokesOf = font.letter(U'?');
        if (!strokesOf) return {1, {}};
        return {strokesOf->advance / font.above,
                QTransform::fromScale(1 / font.above, 1 / font.above).map(strokesOf->path)};
    }
    ShxFont font;
};

struct Key {
    QString font;
    bool bold, italic;
    bool operator==(const Key &) const = default;
};
struct KeyHash {
    std::size_t operator()(const Key &key) const { return qHash(key.font, key.bold + 2 * key.italic); }
};

// Faces are never taken back: texts elsewhere may hold their letters.
struct Faces {
    std::shared_mutex access;
    std::unordered_map<Key, const Face *, KeyHash> byName;
    std::deque<std::unique_ptr<const Face>> all;
    QStringList shxFolders;
};
Faces &faces() {
    static Faces faces;
    return faces;
}

bool isShx(const QString &font) {
    return font.endsWith(QLatin1String(".shx"), Qt::CaseInsensitive);
}

std::unique_ptr<const Face> loadShx(const QString &name, const QStringList &folders) {
    // Drawings may name a whole path: "C:\fonts\Txt.shx" is searched as "Txt.shx", in any case of
    // letters.
    const QString plain = QFileInfo(QString(name).replace(u'\\', u'/')).fileName();
    for (const QString &folder : folders)
        for (const QFileInfo &entry : QDir(folder).entryInfoList({QStringLiteral("*.shx")}, QDir::Files)) {
            if (entry.fileName().compare(plain, Qt::CaseInsensitive) != 0) continue;
            QFile file(entry.filePath());
            if (file.open(QIODevice::ReadOnly))
                if (std::optional<ShxFont> font = ShxFont::read(file.read(64 << 20)))
                    return std::make_unique<ShxFace>(std::move(*font));
        }
    return {};
}

const Face &find(const Key &key) {
    Faces &known = faces();
    const QString &font = key.font;
    QStringList folders;
    {
        // Held for the lookup only. Loading a font can take long, so it works on a copy of the
        // folders, without the lock.
        const std::shared_lock lock(known.access);
        if (const auto found = known.byName.find(key); found != known.byName.end()) return *found->second;
        folders = known.shxFolders;
    }
    std::unique_ptr<const Face> made;
    if (isShx(font)) made = loadShx(font, folders);
    if (!made) {
        const QString family = standIn(font);
        const Known *record = fonts::known(font);
        const double capital = record && same(family, record->standIn) ? record->capital : 0;
        made = std::make_unique<SystemFace>(family, capital, key.bold, key.italic);
    }
    const std::lock_guard lock(known.access);
    // Another thread may have made the same face meanwhile; then that one is kept and `made` is
    // dropped.
    const Face *&place = known.byName[key];
    if (!place) place = known.all.emplace_back(std::move(made)).get();
    return *place;
}

} // namespace

const Face &face(const QString &font, bool bold, bool italic) {
    // Text after text has the same one: threads that draw side by side would wait for each other at the lock.
    thread_local Key last;
    thread_local const Face *its = nullptr;
    if (its && last.font == font && last.bold == bold && last.italic == italic) return *its;
    const Face &found = find({font, bold, italic});
    // Not remembered, because addShxFolder() clears the shared table but cannot reach the `its` of
    // other threads.
    if (isShx(font) && !found.strokes) return found; // a folder that is added may have the right one
    last = {font, bold, italic};
    its = &found;
    return found;
}

void addShxFolder(const QString &folder) {
    Faces &known = faces();
    const std::lock_guard lock(known.access);
    if (known.shxFolders.contains(folder)) return;
    known.shxFolders += folder;
    // Names that got a system font instead of strokes are forgotten, so that the next find()
    // searches again. Their faces live on in `all`, which owns them.
    std::erase_if(known.byName, [](const auto &entry) { return isShx(entry.first.font) && !entry.second->strokes; });
}

} // namespace engine::fonts
