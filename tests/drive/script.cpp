// Reading scripts and comparing output.
#include "script.h"

#include <QFile>
#include <QRegularExpression>
#include <cmath>
#include <cstdio>

Script::Script(const QStringList &files) {
    for (const QString &name : files) {
        QFile file(name);
        if (!file.open(QIODevice::ReadOnly)) throw Impossible("cannot read " + name);
        int count = 0;
        static const QRegularExpression repeated("^(@key \\S+) (\\d+)$");
        for (const QString &text : QString::fromUtf8(file.readAll()).split('\n')) {
            const Step step{text, QString("%1:%2").arg(name).arg(++count)};
            if (const auto keys = repeated.match(text); keys.hasMatch())
                lines.insert(lines.end(), keys.captured(2).toUInt(), {keys.captured(1), step.place});
            else
                lines.push_back(step);
        }
    }
}

const Step *Script::next() {
    while (at < static_cast<int>(lines.size())) {
        const Step &line = lines[at++];
        if (line.text.trimmed().isEmpty() || line.text.startsWith('#')) continue;
        if (verbose) std::printf("%s\n", qPrintable(line.text));
        if (line.text.startsWith("= ") || line.text == "=")
            throw Different("expected, but nothing more was printed: " + line.text.mid(2));
        return &line;
    }
    return nullptr;
}

void Script::print(const QStringList &output) {
    const auto expects = [&] {
        return at < static_cast<int>(lines.size()) && (lines[at].text.startsWith("= ") || lines[at].text == "=");
    };
    if (!expects()) {
        for (const QString &text : output)
            std::printf("%s\n", qPrintable(text));
        return;
    }
    for (const QString &text : output) {
        if (!expects()) throw Different("printed, but not expected: " + text);
        if (const QString wanted = lines[at++].text.mid(2); !alike(text, wanted))
            throw Different("\n  expected: " + wanted + "\n  printed:  " + text);
    }
    if (expects()) throw Different("expected, but not printed: " + lines[at++].text.mid(2));
}

bool alike(const QString &a, const QString &b) {
    static const QRegularExpression number("-?\\d+(?:\\.\\d+)?");
    const auto parts = [](const QString &text) {
        QStringList between;
        std::vector<double> numbers;
        qsizetype end = 0;
        for (auto found = number.globalMatch(text); found.hasNext();) {
            const QRegularExpressionMatch match = found.next();
            between += text.mid(end, match.capturedStart() - end);
            numbers.push_back(match.captured().toDouble());
            end = match.capturedEnd();
        }
        return std::pair{between + QStringList{text.mid(end)}, numbers};
    };
    const auto [betweenA, numbersA] = parts(a.trimmed());
    const auto [betweenB, numbersB] = parts(b.trimmed());
    return betweenA == betweenB && std::equal(numbersA.begin(), numbersA.end(), numbersB.begin(), numbersB.end(),
                                              [](double x, double y) { return std::abs(x - y) < 0.0001001; });
}

QStringList words(const QString &text) {
    static const QRegularExpression word("\"([^\"]*)\"|(\\S+)");
    QStringList all;
    for (auto found = word.globalMatch(text); found.hasNext();) {
        const QRegularExpressionMatch match = found.next();
        all += match.capturedStart(1) >= 0 ? match.captured(1) : match.captured(2);
    }
    return all;
}

QString number(double value) {
    QString text = QString::number(value, 'f', 4);
    while (text.endsWith('0'))
        text.chop(1);
    if (text.endsWith('.')) text.chop(1);
    return text == "-0" ? "0" : text;
}
