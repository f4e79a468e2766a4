// The time as the program sees it: a test can put it forward.
#pragma once

#include <QDateTime>

inline qint64 adelantoReloj = 0; // seconds
inline QDateTime Ahora() {
    return QDateTime::currentDateTime().addSecs(adelantoReloj);
}
