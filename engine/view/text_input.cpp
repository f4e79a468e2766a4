#include "view/text_input.h"

#include "render/fonts.h"

#include <QCoreApplication>
#include <QKeyEvent>
#include <QPainter>

namespace engine {

TextInput::TextInput(ViewCore &view, const Text &shape, bool severalLines)
    : Input(view), format(shape), several(severalLines) {
    asks = several ? Asks::Lines : Asks::Line;
    ownsKeys = true;
    showsCross = false;
    editor.setPlainText(format.string);
    editor.moveCursor(QTextCursor::End);
}

bool TextInput::key(QKeyEvent &event) {
    const bool enter = event.key() == Qt::Key_Return || event.key() == Qt::Key_Enter;
    if (event.key() == Qt::Key_Escape)
        cancel();
    else if (enter && (!several || event.modifiers() & Qt::ControlModifier))
        finish();
    else
        QCoreApplication::sendEvent(&editor, &event);
    event.accept(); // an arrow at the end of the text is no arrow for the program
    return true;
}

void TextInput::inputMethod(QEvent &event) {
    QCoreApplication::sendEvent(&editor, &event);
}

bool TextInput::typed(const QString &text) {
    editor.insertPlainText(text);
    finish();
    return true;
}

TextInput::Caret TextInput::caret(int position) const {
    const Document &document = *core.document;
    const QString text = editor.toPlainText();
    std::vector<QString> lines{text};
    fonts::Corners box;
    Text shown = format;
    shown.string = text.isEmpty() ? QStringLiteral("|") : text;
    if (several) {
        const MultilineText all{shown};
        lines = fonts::lines(document, all);
        box = fonts::corners(document, all, core.unitsPerMm());
    } else {
        box = fonts::corners(document, shown, core.unitsPerMm());
    }
    // The line that holds the position; wrapping leaves out the blanks between two lines.
    int line = 0, start = 0;
    for (int i = 0; i < static_cast<int>(lines.size()); ++i) {
        const int at = static_cast<int>(text.indexOf(lines[i], start));
        if (at < 0 || at > position) break;
        line = i;
        start = at;
        if (position <= at + lines[i].size()) break;
    }
    const double count = std::max<double>(1, lines.size());
    const auto width = [&](const QString &part) { return fonts::width(document, part, format.style, 1); };
    const QString current = lines.empty() ? QString() : lines[line];
    double widest = 0;
    for (const QString &each : lines)
        widest = std::max(widest, width(each));
    const double align = format.horizontal == HAlign::Left ? 0 : format.horizontal == HAlign::Right ? 1 : 0.5;
    const double along =
        widest > 0 ? ((widest - width(current)) * align + width(current.left(position - start))) / widest : align;
    const auto between = [](Point a, Point b, double part) { return a + (b - a) * part; };
    const auto up = [&](double part) {
        return between(between(box[3], box[0], part), between(box[2], box[1], part), along);
    };
    return {up((line + 1) / count), up(line / count)};
}

void TextInput::paint(QPainter &painter) {
    Entity entity;
    Text shown = format;
    shown.string = editor.toPlainText();
    if (several)
        entity.shape = MultilineText{shown};
    else
        entity.shape = shown;
    const QTextCursor cursor = editor.textCursor();
    if (cursor.hasSelection()) {
        const Caret first = caret(cursor.selectionStart()), second = caret(cursor.selectionEnd());
        QColor marked = core.look.preview;
        marked.setAlpha(70);
        painter.setPen(Qt::NoPen);
        painter.setBrush(marked);
        painter.drawPolygon(QPolygonF{core.pixel(first.bottom), core.pixel(second.bottom), core.pixel(second.top),
                                      core.pixel(first.top)});
        painter.setBrush(Qt::NoBrush);
    }
    core.paintEntities(painter, {&entity, 1}, core.look.preview);
    const Caret at = caret(cursor.position());
    painter.setPen(QPen(core.contrast(), 2 * core.ratio()));
    painter.drawLine(core.pixel(at.bottom), core.pixel(at.top));
}

} // namespace engine
