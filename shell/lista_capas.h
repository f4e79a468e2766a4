// Layers with two marks that can be clicked, frozen and locked: as a combo and as a list. They only show and toggle the
// states; whoever fills them reads the states back.
#pragma once

#include <QComboBox>
#include <QListWidget>

namespace estadoCapa {
enum : int { Normal = 0, Congelada = 1, Bloqueada = 2 }; // bits
inline constexpr int Rol = Qt::UserRole + 1;             // of the items' data
} // namespace estadoCapa

class TLayerComboBox : public QComboBox {
    Q_OBJECT
public:
    explicit TLayerComboBox(QWidget *parent = nullptr);
    void anade(const QString &capa, int estado);
    int estado(int fila) const { return itemData(fila, estadoCapa::Rol).toInt(); }
    void ponEstado(int fila, int estado) { setItemData(fila, estado, estadoCapa::Rol); }

signals:
    void abierta(); // the list is about to drop down
    void cerrada(); // the states that the user left are to be applied

protected:
    void showPopup() override;
    bool eventFilter(QObject *objeto, QEvent *evento) override;

private:
    bool desplegada = false;
};

class TLayerListBox : public QListWidget {
    Q_OBJECT
public:
    explicit TLayerListBox(QWidget *parent = nullptr);
    void anade(const QString &capa, int estado);
    int estado(int fila) const { return item(fila)->data(estadoCapa::Rol).toInt(); }
    void ponEstado(int fila, int estado) { item(fila)->setData(estadoCapa::Rol, estado); }

protected:
    void mousePressEvent(QMouseEvent *evento) override;
};
