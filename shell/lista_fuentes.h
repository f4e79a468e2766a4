// The system's fonts, each name in its own letters, and the .shx fonts that are added to them.
#pragma once

#include <QComboBox>

class TFontComboBox : public QComboBox {
    Q_OBJECT
public:
    explicit TFontComboBox(QWidget *parent = nullptr);
    void anade(const QStringList &ficherosShx);
};
