// Drawings that other programs wrote, one of each version, against what is written beside them about their content.
// They are not part of the project: VARKO_DWG_SAMPLES names their folder.
#include "strict.h"

#include <QDir>
#include <QRegularExpression>
#include <gtest/gtest.h>

using namespace engine;
using namespace engine::files;

namespace {

// Anything nearer to 0 than 1e-9 becomes a plain 0, which also removes the sign of -0.0 and of
// small rounding errors. Eight digits must agree with rounded(), which uses this same function.
QString number(double x) {
    return QString::number(std::abs(x) < 1e-9 ? 0 : x, 'g', 8);
}
QString point(Point p, bool flat = false) {
    return u'(' + number(p.x) + ", " + number(p.y) + (flat ? QString() : ", " + number(p.z)) + u')';
}

// In the words of the descriptions; empty for what they tell otherwise.
QString words(const Entity &e, const Document &d) {
    if (const Line *s = e.as<Line>()) return "start " + point(s->start) + " end " + point(s->end);
    if (const PointMark *s = e.as<PointMark>()) return "at " + point(s->position);
    if (const Circle *s = e.as<Circle>()) return "centre " + point(s->centre) + " radius " + number(s->radius);
    if (const Arc *s = e.as<Arc>())
        return "centre " + point(s->centre) + " radius " + number(s->radius) + " start " + number(s->start) + " end " +
               number(normalAngle(s->end));
    // Filled and smooth polylines fall through to the empty result, as do texts with another
    // alignment and blocks whose names begin with an asterisk. The test then passes over them.
    if (const Polyline *s = e.as<Polyline>(); s && !s->fill && !s->smooth) {
        QString text = QString("%1, %2 points").arg(s->closed ? "closed" : "open").arg(s->vertices.size());
        // At most six vertices are named, while the count in front is that of all.
        for (std::size_t i = 0; i < std::min<std::size_t>(6, s->vertices.size()); ++i)
            text += u' ' + point(s->vertices[i].at, true);
        return text;
    }
    if (const Text *s = e.as<Text>(); s && s->horizontal == HAlign::Left && s->vertical == VAlign::Baseline)
        return u'"' + s->string + "\" insert " + point(s->position, true) + " height " + number(s->height);
    if (const Insert *s = e.as<Insert>(); s && !d.blocks()[s->block].name.startsWith(u'*')) {
        QString text = "block \"" + d.blocks()[s->block].name + "\" insert " + point(s->position);
        return text;
    }
    return {};
}

// Gives what stands between quotes, in capitals. A line without quotes gives an empty list.
QStringList names(const QString &line) { // "a", "b", …
    QStringList all;
    static const QRegularExpression quoted("\"([^\"]*)\"");
    for (auto found = quoted.globalMatch(line); found.hasNext();)
        all << found.next().captured(1).toUpper();
    return all;
}

// Touches just numbers with a decimal point: "(1.0, 2.50) 3 points" becomes "(1, 2.5) 3 points".
// Counts and handles stay as they are.
QString rounded(const QString &text) { // to as many digits as words() gives
    static const QRegularExpression real("-?\\d+\\.\\d+(e-?\\d+)?");
    QString result;
    qsizetype from = 0;
    for (auto found = real.globalMatch(text); found.hasNext();) {
        const auto match = found.next();
        result += text.mid(from, match.capturedStart() - from) + number(match.captured().toDouble());
        // The text between two numbers is copied from here on, and what follows the last one is
        // added at the end.
        from = match.capturedEnd();
    }
    return result + text.mid(from);
}

} // namespace

TEST(DwgSamples, HoldWhatTheirDescriptionsSay) {
    const QDir folder(qEnvironmentVariable("VARKO_DWG_SAMPLES"));
    if (!qEnvironmentVariableIsSet("VARKO_DWG_SAMPLES")) GTEST_SKIP() << "VARKO_DWG_SAMPLES is not set";
    const QStringList drawings = folder.entryList({"*.dwg"});
    ASSERT_FALSE(drawings.isEmpty());
    for (const QString &name : drawings) {
        SCOPED_TRACE(name.toStdString());
        QFile file(folder.filePath(name));
        // baseName() ends at the first dot, so the description of "a.b.dwg" would be looked for as
        // "a.txt".
        QFile about(folder.filePath(QFileInfo(name).baseName() + ".txt"));
        ASSERT_TRUE(file.open(QIODevice::ReadOnly) && about.open(QIODevice::ReadOnly));
        const Loaded loaded = readSound(file.readAll());
        const Document &document = *loaded.document;
        int compared = 0;
        for (const QString &line : QString::fromUtf8(about.readAll()).split(u'\n')) {
            // These two sorts of line list names of records. Blocks whose names begin with an
            // asterisk need not be found.
            const bool layers = line.startsWith(u"layers: "), blocks = line.startsWith(u"blocks: ");
            for (const QString &record : layers || blocks ? names(line) : QStringList()) {
                EXPECT_TRUE(layers ? document.layers().find(record) != nullptr
                                   : record.startsWith(u'*') || document.blocks().find(record))
                    << record.toStdString();
            }
            static const QRegularExpression form("^#([0-9A-F]+) (\\S+) .*layer \"([^\"]*)\" colour (\\d+): (.*)$");
            // The parts are the handle, the type, the name of the layer, the colour and the
            // description. In a line of another form they are all empty.
            const QRegularExpressionMatch parts = form.match(line);
            const EntityPtr entity = document.find(Id::fromText(parts.captured(1)));
            if (!entity) continue;
            const QString told = words(*entity, document);
            // A polyline is compared only where the description calls it LWPOLYLINE, since other
            // types that are read as polylines are described differently.
            if (told.isEmpty() || (entity->as<Polyline>() && parts.captured(2) != u"LWPOLYLINE")) continue;
            EXPECT_EQ(document.layers()[entity->layer].name, parts.captured(3));
            // 256 and 0 are no colours of their own: they stand for the colour of the layer and
            // that of the block.
            EXPECT_EQ(entity->color, parts.captured(4) == u"256" ? colorByLayer
                                     : parts.captured(4) == u"0" ? colorByBlock
                                                                 : parts.captured(4).toInt());
            // The description may go on after what words() tells, so it is cut to that length
            // before the two are compared.
            EXPECT_EQ(rounded(parts.captured(5)).left(told.size()).toStdString(), told.toStdString())
                << line.toStdString();
            ++compared;
        }
        // Lines that don't fit are passed over in silence. Without this a drawing of which nothing
        // was compared would pass.
        EXPECT_GT(compared, 3);
    }
}
