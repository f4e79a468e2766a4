#include "enlaces.h"

#include "combo_calidad.h"
#include "formato.h"

#include <QCheckBox>

using namespace medicion;

void Enlaza(QLineEdit &linea, Registros &lista, const char *campo, Formato formato) {
    const auto lee = [&linea, &lista, campo, formato] {
        if (!linea.isModified()) linea.setText(TextoDe(lista.valor(campo), formato));
        linea.setCursorPosition(0);
    };
    QObject::connect(&lista, &Registros::leida, &linea, lee);
    QObject::connect(&linea, &QLineEdit::editingFinished, &linea, [&linea, &lista, campo, formato, lee] {
        if (!linea.isModified()) return;
        linea.setModified(false);
        if (lista.filaActual() >= 0)
            lista.ponValor(lista.filaActual(), campo, ValorDe(linea.text(), formato, lista.valor(campo)));
        lee();
    });
    lee();
}

void Enlaza(QCheckBox &casilla, Registros &lista, const char *campo) {
    const auto lee = [&casilla, &lista, campo] { casilla.setChecked(lista.valor(campo).toBool()); };
    QObject::connect(&lista, &Registros::leida, &casilla, lee);
    QObject::connect(&casilla, &QCheckBox::clicked, &casilla, [&lista, campo](bool marcada) {
        if (lista.filaActual() >= 0) lista.ponValor(lista.filaActual(), campo, marcada);
    });
    lee();
}

void Enlaza(QComboBox &combo, Registros &lista, const char *campo, int columnas) {
    combo.setModel(&lista);
    MuestraColumnas(combo, columnas);
    combo.setModelColumn(lista.columna(campo));
    const auto lee = [&combo, &lista] { combo.setCurrentIndex(lista.filaActual()); };
    QObject::connect(&lista, &Registros::leida, &combo, lee);
    QObject::connect(&combo, &QComboBox::activated, &combo, [&lista](int fila) { lista.veFila(fila); });
    lee();
}
