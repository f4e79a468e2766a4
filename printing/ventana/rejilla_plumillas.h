// The grid of pens: a row for each colour that the drawing uses, and the two lists below that change the selected rows.
#pragma once

#include "plumillas.h"

#include <QObject>

class QComboBox;
class QTableWidget;

class RejillaPlumillas : public QObject {
    Q_OBJECT
public:
    RejillaPlumillas(QTableWidget &tabla, QComboBox &colores, QComboBox &grosores, Plumillas &plumillas,
                     const engine::Document &documento);
    void inicializaColores(); // the pens are others

    std::set<int> elegidos() const; // colours of the drawing

signals:
    void cambiada();
    void seleccionada();

protected:
    bool eventFilter(QObject *objeto, QEvent *evento) override;

private:
    // The colour and width that all selected rows have; 0: they differ.
    struct Comun {
        int color = 0, grosor = 0;
    };
    void muestraFila(int fila);
    void colorSeleccion(); // finds and shows them
    void muestraComun();
    void coloraRango(int color); // 0: each its own
    void gruesoaRango(int grosor);
    void pulsaDosVeces(int fila, int columna);
    void nuevoColor(int color);
    void nuevoGrueso(int grosor);

    QTableWidget &tabla;
    QComboBox &listaColores, &listaGrosores;
    Plumillas &plumillas;
    engine::Palette paleta; // as it looks on paper
    std::vector<int> colores;
    Comun comun, anterior; // of this selection, and of the one before: what a double click hands on
};
