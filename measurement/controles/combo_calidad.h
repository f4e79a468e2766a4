// A code to choose or to type. The list shows the texts beside the codes; what is typed becomes capitals.
#pragma once

#include <QComboBox>

class ComboCalidad : public QComboBox {
    Q_OBJECT
public:
    explicit ComboCalidad(QWidget *padre = nullptr);

    void llena(const QAbstractItemModel &referencias); // codes in its first column, texts in the second one
    QString codigo() const { return currentText().trimmed().toUpper(); }
    void showPopup() override;
};

// The list of a combo with the first columns of its model, as wide as they need.
void MuestraColumnas(QComboBox &combo, int columnas);
