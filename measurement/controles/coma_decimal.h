// A field for a size: only digits can be typed, and one comma, for which a point stands too. Feet and inches are typed
// as they are written.
#pragma once

#include <QObject>

class QLineEdit;

class ComaDecimal : public QObject {
public:
    explicit ComaDecimal(QLineEdit &field);

protected:
    bool eventFilter(QObject *, QEvent *evento) override;

private:
    QLineEdit &campo;
};
