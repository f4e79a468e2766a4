// Hatch patterns and line types from text files, as they are exchanged between programs.
#include "files/code_pages.h"
#include "files/files.h"

#include <QFile>
#include <QRegularExpression>

namespace engine::files {
namespace {

QStringList linesOf(const QString &path) {
    const QString found = findFile(path);
    QFile file(found);
    if (found.isEmpty() || !file.open(QIODevice::ReadOnly)) return {};
    QStringList lines;
    for (const QString &line : fromText(file.readAll()).split(u'\n'))
        if (const QString text = line.section(u';', 0, 0).trimmed(); !text.isEmpty()) lines += text;
    return lines;
}

double number(QStringView text, bool &good) {
    bool isNumber = false;
    const double value = text.trimmed().toDouble(&isNumber);
    good = good && isNumber && std::isfinite(value);
    return value;
}

// *NAME, description
template <class Record>
Record named(const QString &line) {
    Record record;
    record.name = line.section(u',', 0, 0).mid(1).trimmed();
    record.description = line.section(u',', 1).trimmed();
    return record;
}

// ["GAS",STANDARD,S=.1,R=0,X=-.1,Y=-.05]; a shape from a file has no quotes, and is left out.
void addText(Linetype::Element &element, const QString &text) {
    static const QRegularExpression form(R"re(^\["([^"]*)"\s*,[^,]*(.*)\]$)re");
    const QRegularExpressionMatch parts = form.match(text);
    if (!parts.hasMatch()) return;
    element.text = parts.captured(1);
    for (const QString &setting : parts.captured(2).split(u',', Qt::SkipEmptyParts)) {
        bool good = true;
        const double value = number(QStringView(setting).mid(setting.indexOf(u'=') + 1), good);
        if (!good) continue;
        const QChar name = setting.trimmed().at(0).toUpper();
        if (name == u'S') element.scale = value;
        if (name == u'R' || name == u'A' || name == u'U') element.rotation = value * pi / 180;
        if (name == u'X') element.offset.x = value;
        if (name == u'Y') element.offset.y = value;
    }
}

} // namespace

std::vector<HatchPattern> readPatterns(const QString &path) {
    std::vector<HatchPattern> patterns;
    for (const QString &line : linesOf(path)) {
        if (line.startsWith(u'*')) {
            patterns.push_back(named<HatchPattern>(line));
            continue;
        }
        bool good = !patterns.empty();
        std::vector<double> numbers;
        for (const QString &text : line.split(u','))
            numbers.push_back(number(text, good));
        // Rows without a distance would cover everything.
        if (!good || numbers.size() < 5 || std::abs(numbers[4]) < 1e-9) continue;
        patterns.back().rows.push_back({.angle = numbers[0] * pi / 180,
                                        .origin = {numbers[1], numbers[2]},
                                        .step = {numbers[3], numbers[4]},
                                        .dashes = {numbers.begin() + 5, numbers.end()}});
    }
    std::erase_if(patterns, [](const HatchPattern &p) { return p.name.isEmpty() || p.rows.empty(); });
    return patterns;
}

std::vector<Linetype> readLinetypes(const QString &path) {
    static const QRegularExpression item(R"(\[[^\]]*\]|[^,]+)");
    std::vector<Linetype> linetypes;
    for (const QString &line : linesOf(path)) {
        if (line.startsWith(u'*')) {
            linetypes.push_back(named<Linetype>(line));
            continue;
        }
        if (linetypes.empty() || !line.startsWith(u'A', Qt::CaseInsensitive)) continue;
        std::vector<Linetype::Element> &elements = linetypes.back().elements;
        for (QRegularExpressionMatchIterator items = item.globalMatch(line.section(u',', 1)); items.hasNext();) {
            const QString text = items.next().captured().trimmed();
            bool good = true;
            if (text.startsWith(u'[')) {
                if (!elements.empty()) addText(elements.back(), text);
            } else if (const double length = number(text, good); good) {
                elements.push_back({.length = length});
            }
        }
    }
    std::erase_if(linetypes, [](const Linetype &l) { return l.name.isEmpty() || l.elements.empty(); });
    return linetypes;
}

std::optional<double> patternRatio(const HatchPattern &a, const HatchPattern &b) {
    if (a.rows.size() != b.rows.size() || a.rows.empty()) return {};
    const double factor = length(b.rows[0].step) / length(a.rows[0].step);
    if (!std::isfinite(factor) || factor <= 0) return {};
    const auto near = [&](Point p, Point q) { return distance(p * factor, q) <= 1e-3 * length(b.rows[0].step); };
    for (std::size_t i = 0; i < a.rows.size(); ++i) {
        const HatchPattern::Row &one = a.rows[i], &other = b.rows[i];
        const double turned = normalAngle(one.angle - other.angle + 1e-4);
        if (turned > 2e-4 || !near(one.step, other.step) || one.dashes.size() != other.dashes.size() ||
            !near(one.origin - a.rows[0].origin, other.origin - b.rows[0].origin))
            return {};
        for (std::size_t k = 0; k < one.dashes.size(); ++k)
            if (!near({one.dashes[k]}, {other.dashes[k]})) return {};
    }
    return factor;
}

} // namespace engine::files
