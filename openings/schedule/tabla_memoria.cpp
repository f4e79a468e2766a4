#include "tabla_memoria.h"

#include "textos_carpinteria.h"
#include "traduccion.h"

#include <QPainter>

namespace {
Qt::Alignment lado(int columna) {
    switch (columna) {
    case TablaMemoria::Largo:
    case TablaMemoria::Alto:
        return Qt::AlignVCenter | Qt::AlignRight;
    case TablaMemoria::Unidades:
    case TablaMemoria::Mano:
        return Qt::AlignCenter;
    default:
        return Qt::AlignVCenter | Qt::AlignLeft;
    }
}

// Empty: the openings take the colour of their layer.
QPixmap muestra(const QColor &color) {
    QPixmap imagen(28, 14);
    imagen.fill(color);
    QPainter pintor(&imagen);
    pintor.setPen(Qt::gray);
    pintor.drawRect(0, 0, 27, 13);
    return imagen;
}
} // namespace

QVariant TablaMemoria::data(const QModelIndex &celda, int papel) const {
    if (!celda.isValid()) return {}; // Ctrl+C while no cell is current
    const QString &texto = filas[celda.row()].*ColumnasFila[celda.column()];
    const bool longitud = celda.column() == Largo || celda.column() == Alto;
    if (papel == Qt::TextAlignmentRole) return int(lado(celda.column()));
    if (celda.column() == Color && papel == Qt::DecorationRole) {
        const int color = texto.toInt();
        return muestra(color > 0 && color < 256 ? QColor::fromRgb(paleta[color]) : QColor(Qt::white));
    }
    if ((papel != Qt::DisplayRole && papel != Qt::EditRole) || celda.column() == Color) return {};
    if (celda.column() == Mano && !texto.trimmed().isEmpty())
        return Traduce(texto == "I" ? "Izquierda" : "Derecha").left(1);
    return longitud ? LongitudMostrada(texto) : texto;
}

bool TablaMemoria::setData(const QModelIndex &celda, const QVariant &valor, int papel) {
    if (papel != Qt::EditRole) return false;
    QString texto = valor.toString();
    if (celda.column() == Unidades) {
        bool numero = false;
        if (texto.toInt(&numero) < 0 || !numero) return false;
    }
    if (celda.column() == Largo || celda.column() == Alto) {
        if (texto == data(celda, Qt::EditRole)) return true; // what is shown is rounded
        texto = LongitudGuardada(texto);
        if (!MetrosDe(texto) && !texto.trimmed().isEmpty() && texto != "--") return false;
    }
    filas[celda.row()].*ColumnasFila[celda.column()] = texto;
    emit dataChanged(celda, celda);
    return true;
}

QVariant TablaMemoria::headerData(int seccion, Qt::Orientation orientacion, int papel) const {
    if (orientacion != Qt::Horizontal) return {};
    if (papel == Qt::TextAlignmentRole) return int(lado(seccion));
    return papel == Qt::DisplayRole ? QString(textos::TitulosMemoria[seccion]) : QVariant();
}

Qt::ItemFlags TablaMemoria::flags(const QModelIndex &celda) const {
    const bool editable = celda.column() >= Descripcion && celda.column() <= Bloque;
    return QAbstractTableModel::flags(celda) | (editable ? Qt::ItemIsEditable : Qt::NoItemFlags);
}
