// A script: lines to play, and what must be printed. Output goes to the standard output, or is compared with the lines
// that follow and begin with "= ".
#pragma once

#include <QStringList>
#include <stdexcept>

struct Step {
    QString text, place; // place: file and number
};

// A line that a user could not do, or that makes no sense.
struct Impossible : std::runtime_error {
    explicit Impossible(const QString &what) : std::runtime_error(what.toStdString()) {}
};
struct Different : std::runtime_error {
    explicit Different(const QString &what) : std::runtime_error(what.toStdString()) {}
};

class Script {
public:
    explicit Script(const QStringList &files);
    void skipTo(int index) { at = index; }
    int position() const { return at; }
    const Step *next(); // null at the end; comments and empty lines are passed over
    const Step &current() const { return lines[at - 1]; }
    void print(const QStringList &output); // compares with what follows; throws Different

    bool verbose = false;

private:
    std::vector<Step> lines;
    int at = 0;
};

// Equal but for numbers that differ by less than 0.0001.
bool alike(const QString &a, const QString &b);
// Blanks part the words; double quotes hold them together.
QStringList words(const QString &text);
QString number(double value); // at most four decimals, no trailing zeros
