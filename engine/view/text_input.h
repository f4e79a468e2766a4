// A text typed in its place in the drawing, as large and as turned as it will be.
#pragma once

#include "render/fonts.h"
#include "view/core.h"

#include <QPlainTextEdit>

namespace engine {

class TextInput : public Input {
public:
    TextInput(ViewCore &core, Shape format); // a text of one or of several lines
    QString text() const { return editor.toPlainText(); }

    bool key(QKeyEvent &event) override;
    void inputMethod(QEvent &event) override;
    bool typed(const QString &text) override;
    void pressed(Qt::KeyboardModifiers) override { finish(); }
    void finish() override { core.end(*this, End::Value); }
    void paint(QPainter &painter) override;

private:
    Shape shown() const; // with what is typed so far
    fonts::Caret caret(int position) const;

    Shape format;
    bool several;
    QPlainTextEdit editor; // never shown: it knows what keys, clipboard and input methods do to a text
};

} // namespace engine
