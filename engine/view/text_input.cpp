/*
 * Lets the user type a text where it stands in the drawing. A hidden editor holds the string, the
 * cursor and the undo steps, while the format passed in stays as it was given. Key and input
 * method events go to the editor unless they end or cancel the input. Painting and the caret's
 * place build a fresh shape from the format and the editor's string, so they follow what is typed
 * without a second copy to keep in step.
 */
#include "view/text_input.h"

#include "document/editing.h"

#include <QCoreApplication>
#include <QKeyEvent>
#include <QPainter>

namespace engine {

TextInput::TextInput(ViewCore &view, Shape shape)
    : Input(view), format(std::move(shape)), several(std::holds_alternative<MultilineText>(format)) {
    asks = several ? Asks::Lines : Asks::Line;
    ownsKeys = true;
    showsCross = false;
    editor.setPlainText(several ? std::get<MultilineText>(format).text.string : std::get<Text>(format).string);
    // setPlainText leaves the cursor at the start, but typing goes on after the existing text.
    editor.moveCursor(QTextCursor::End);
}

bool TextInput::key(QKeyEvent &event) {
    const bool enter = event.key() == Qt::Key_Return || event.key() == Qt::Key_Enter;
    // Undo stays with the editor while that has something to take back. Plain Enter ends a single
    // line but is a line break in several, where Ctrl+Enter ends.
    if (event.key() == Qt::Key_Escape)
        cancel();
    else if (event.matches(QKeySequence::Undo) && !editor.document()->isUndoAvailable())
        core.undoAnswer(); // its place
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
    // Replaces the selection, if there is one.
    editor.insertPlainText(text);
    finish();
    return true;
}

Shape TextInput::shown() const {
    Shape now = format;
    if (several) {
        MultilineText &text = std::get<MultilineText>(now);
        text.text.string = editor.toPlainText();
        editing::followText(text, std::get<MultilineText>(format));
    } else {
        std::get<Text>(now).string = editor.toPlainText();
    }
    return now;
}

fonts::Caret TextInput::caret(int position) const {
    const Shape now = shown();
    return several ? fonts::caret(*core.document, std::get<MultilineText>(now), position, core.unitsPerMm())
                   : fonts::caret(*core.document, std::get<Text>(now), position, core.unitsPerMm());
}

void TextInput::paint(QPainter &painter) {
    const Entity entity{.shape = shown()};
    const QTextCursor cursor = editor.textCursor();
    if (cursor.hasSelection()) {
        const fonts::Caret first = caret(cursor.selectionStart()), second = caret(cursor.selectionEnd());
        QColor marked = core.look.highlight;
        marked.setAlpha(70);
        painter.setPen(Qt::NoPen);
        painter.setBrush(marked);
        // Along the bottom and back along the top, so that the outline doesn't cross itself.
        painter.drawPolygon(QPolygonF{core.pixel(first.bottom), core.pixel(second.bottom), core.pixel(second.top),
                                      core.pixel(first.top)});
        painter.setBrush(Qt::NoBrush);
    }
    core.paintEntities(painter, {&entity, 1}, core.look.highlight);
    const fonts::Caret at = caret(cursor.position());
    painter.setPen(QPen(core.contrast(), 2 * core.ratio()));
    painter.drawLine(core.pixel(at.bottom), core.pixel(at.top));
}

} // namespace engine
