// The table in which the lists of the measurement are read and typed. A cell is written when it is left, Enter goes on
// to the next one and after the last one to a new row.
#pragma once

#include "formato.h"

#include <QTableView>

struct QStyleOptionViewItem;

class Rejilla : public QTableView {
    Q_OBJECT
public:
    explicit Rejilla(QWidget *padre = nullptr);

    // `ocultas`: fields that this grid doesn't show. Codes of qualities are chosen from `referencias`.
    void muestraLista(medicion::Registros &registros, const QList<const char *> &ocultas = {},
                      const QAbstractItemModel *referencias = nullptr);
    medicion::Registros *registros() const { return lista; }
    const QAbstractItemModel *codigos() const { return referencias; }
    void muestraColumna(const char *campo, bool visible);
    int anchoPropio() const; // of its columns, when the description takes the least

    std::function<void(const QModelIndex &, QStyleOptionViewItem &)>
        viste;                    // colours that a row's values give its cells
    bool preguntaAlBorrar = true; // not where a dialog can be cancelled

    // What dropping a row here would do, as it is shown while it hangs over the list. Nothing: it can't be dropped.
    struct Llegada {
        QString texto;
        std::function<bool()> haz;
    };
    std::function<std::optional<Llegada>(int fila, const QByteArray &origen, qint64 id, bool ctrl)> recibe;

    void siguienteCelda(); // to the next cell that can be typed
    void celdaAnterior();  // to the one before
    static constexpr int Todas = 1 << 30;
    void salta(int filas); // up or down, as far as there are any
    void anadeFila();
    void borraFilas();

    // What deletes and undoes is for the grids, from a click into one until the pointer is in the drawing.
    inline static bool enUso = false;

signals:
    void enfocada();
    void leida(); // the rows, or the current one, have changed
    void cabeceraPulsada(int column);
    void derecho(const QPoint &lugar); // the right button

protected:
    bool event(QEvent *evento) override;
    void keyPressEvent(QKeyEvent *tecla) override;
    void mousePressEvent(QMouseEvent *raton) override;
    void mouseMoveEvent(QMouseEvent *raton) override;
    void mouseReleaseEvent(QMouseEvent *raton) override;
    void dragEnterEvent(QDragEnterEvent *arrastre) override;
    void dragMoveEvent(QDragMoveEvent *arrastre) override;
    void dragLeaveEvent(QDragLeaveEvent *arrastre) override;
    void dropEvent(QDropEvent *arrastre) override;
    void mouseDoubleClickEvent(QMouseEvent *raton) override;
    void focusInEvent(QFocusEvent *evento) override;
    void focusOutEvent(QFocusEvent *evento) override;
    void resizeEvent(QResizeEvent *evento) override;
    void showEvent(QShowEvent *evento) override;
    void changeEvent(QEvent *evento) override;
    void paintEvent(QPaintEvent *evento) override;
    void currentChanged(const QModelIndex &ahora, const QModelIndex &antes) override;
    void closeEditor(QWidget *editor, QAbstractItemDelegate::EndEditHint fin) override;

private:
    void sincroniza();
    std::optional<Llegada> llegadaDe(const QDropEvent &arrastre) const;
    void pintaLlegada(QPainter &pintor) const;
    void quitaVacia(); // a new row in which nothing was typed
    QString nombre(int fila) const;
    void ponColores();
    void reparteColumnas();
    void portapapeles(const QKeyEvent &tecla);
    void dice(const QString &texto);            // below the current cell
    QString reparo(const QString &texto) const; // why that can't stand there; empty: it can
    int ancho(int columna) const;
    int anchoJusto(int columna) const;
    int anchoValores(int columna, int limite = 1000) const;
    bool cede(int columna) const; // takes the width that is left
    bool seTeclea(int columna) const;

    medicion::Registros *lista = nullptr;
    const QAbstractItemModel *referencias = nullptr;
    bool pulsada = false;         // the current cell, once more
    bool enVacio = false;         // the last click hit none
    QPersistentModelIndex tocada; // the cell of the last click since the focus came
    QPoint desde;                 // where the button was pressed
    int filaLlegada = -1;
    QString textoLlegada; // of the drag over this list
};
