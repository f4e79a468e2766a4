// A text typed in its place in the drawing, as large and as turned as it will be.
#pragma once

#include "view/core.h"

#include <QPlainTextEdit>

namespace engine {

class TextInput : public Input {
public:
    TextInput(ViewCore &core, const Text &format, bool severalLines);
    QString text() const { return editor.toPlainText(); }

    bool key(QKeyEvent &event) override;
    void inputMethod(QEvent &event) override;
    bool typed(const QString &text) override;
    void pressed(Qt::KeyboardModifiers) override { finish(); }
    void finish() override { core.end(*this, End::Value); }
    void paint(QPainter &painter) override;

private:
    struct Caret {
        Point bottom, top;
    };
    Caret caret(int position) const; // between the letters

    Text format;
    bool several;
    QPlainTextEdit editor; // never shown: it knows what keys, clipboard and input methods do to a text
};

} // namespace engine
