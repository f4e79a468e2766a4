// A field for numbers in which the point of the number block is a comma. There is one.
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
