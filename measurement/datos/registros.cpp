/*
 * Holds the rows of one statement in memory for a grid and passes what the user edits to the
 * functions of its Lista. A change of the base makes a list without a master read anew; lists that
 * hang on another follow its leida, so reading runs from parent to child. For another parent
 * muestra resets the model, while refresca lets iguala fit the fresh rows into the old ones by
 * key. A row being typed has the key 0 and stands last until crea gives it a real one. Meanwhile
 * ocupada holds back refresca and irAFila.
 */
#include "registros.h"

#include <QMimeData>
#include <QSet>

namespace medicion {

Registros::Registros(Base &from, Lista list) : base(from), lista(std::move(list)) {
    connect(&base, &Base::cambiada, this, [this] {
        if (!maestro) refresca(); // the others follow it
    });
    if (!QByteArrayView(lista.consulta).contains("?1")) muestra(0); // else it waits for its parent
}

// An ErrorBase ends here as a signal, and the caller gets the empty value of T: false, 0, no rows
// or an empty text. Other exceptions pass through.
template <class T>
T Registros::intenta(const std::function<T()> &action) const {
    try {
        return action();
    } catch (const ErrorBase &error) {
        emit base.error(QString::fromUtf8(error.what()));
        return {};
    }
}

void Registros::cuelgaDe(Registros &master, bool deEllaMisma) {
    maestro = &master;
    const auto suPadre = [this, deEllaMisma] {
        return deEllaMisma && !maestro->rowCount() ? maestro->padre() : maestro->actual();
    };
    // Follows leida and not cambiaActual, because the master emits it only after its own rows are
    // in place. The same parent means a gentle reread, another one a reset.
    connect(maestro, &Registros::leida, this, [this, suPadre] {
        if (idPadre == suPadre())
            refresca();
        else
            muestra(suPadre());
    });
    muestra(suPadre());
}

void Registros::aplazaLectura(bool hidden) {
    aplazada = hidden;
    // muestra and refresca leave pendiente set while the list is hidden, so showing it again costs
    // a read only when something was missed.
    if (!aplazada && pendiente) refresca();
}

std::vector<Registros::Fila> Registros::lee() {
    if (maestro && !idPadre) return {};
    return intenta<std::vector<Fila>>([this] {
        std::vector<Fila> rows;
        Consulta query(base, lista.lado, lista.consulta);
        const int columns = query.columnas();
        // The names come from the statement itself, once, at the first read. Column 0 is the key
        // and is left out, so campos[0] belongs to column 1 of the query.
        if (campos.empty()) {
            for (int i = 1; i < columns; ++i)
                campos.emplace_back(query.nombre(i));
            for (const Columna &shown : lista.columnas) // what is typed there would vanish
                if (lugar(shown.campo) < 0)
                    throw ErrorBase(ErrorBase::Causa::Otra,
                                    QStringLiteral("%1 does not select %2").arg(lista.nombre, shown.campo));
        }
        if (QByteArrayView(lista.consulta).contains("?2"))
            query.con(idPadre, tecleadas.constData());
        else if (QByteArrayView(lista.consulta).contains("?1"))
            query.con(idPadre);
        while (query.siguienteFila()) {
            Fila &row = rows.emplace_back(query.valor<qint64>(0));
            row.valores.reserve(std::size_t(columns));
            for (int i = 1; i < columns; ++i)
                row.valores.push_back(query.valor<QVariant>(i));
        }
        return rows;
    });
}

// The rows of another parent: nothing of the old ones remains.
void Registros::muestra(qint64 padre) {
    idPadre = padre;
    // The comma at the start lets each key stand between two commas, so a search for ",3," does
    // not hit 13 or 31.
    tecleadas = ",";
    pendiente = aplazada;
    if (aplazada) return;
    beginResetModel();
    filas = lee();
    endResetModel();
    if (const auto same = std::ranges::find(filas, idActual, &Fila::id); same != filas.end())
        ponActual(int(same - filas.begin())); // a key that has the new letter, too
    else
        ponActual(filas.empty() ? -1 : 0);
    emit leida();
}

void Registros::refresca() {
    // While ponValor creates a row the request is only noted; it calls refresca itself once that
    // row has its key.
    pendiente = aplazada || ocupada;
    if (pendiente) return;
    iguala(lee());
    emit leida();
}

// Row by row, so that the grid keeps its place and a cell that is being edited.
void Registros::iguala(std::vector<Fila> nuevas) {
    // The signals below make a grid move its current cell, and irAFila must not take that for a
    // choice of the user.
    ocupada = true;
    if (!filas.empty() && !filas.back().id) nuevas.push_back(filas.back()); // still being typed
    QSet<qint64> wanted, there;
    for (const Fila &row : nuevas)
        wanted += row.id;
    // Goes from the end, so that rows still to be looked at keep their numbers, and takes
    // neighbours together. With keys 1,2,3,4 of which 1 and 4 are wanted, rows 1 to 2 go in one
    // step.
    for (int last = rowCount() - 1; last >= 0; --last) {
        if (wanted.contains(id(last))) continue;
        int first = last;
        while (first > 0 && !wanted.contains(id(first - 1)))
            --first;
        beginRemoveRows({}, first, last);
        filas.erase(filas.begin() + first, filas.begin() + last + 1);
        endRemoveRows();
        last = first;
    }

    for (const Fila &row : filas)
        there += row.id;
    // The surviving rows in their new order. Both sides now hold the same keys, so only the order
    // can differ.
    std::vector<Fila> kept;
    for (const Fila &row : nuevas)
        if (there.contains(row.id)) kept.push_back(row);
    if (!std::ranges::equal(kept, filas, {}, &Fila::id, &Fila::id)) {
        emit layoutAboutToBeChanged();
        const QModelIndexList before = persistentIndexList();
        QModelIndexList after;
        for (const QModelIndex &index : before) {
            // Persistent indexes follow their key to its new row; this must be worked out before
            // filas is replaced, since id() still reads the old order.
            const auto at = std::ranges::find(kept, id(index.row()), &Fila::id);
            after += this->index(int(at - kept.begin()), index.column());
        }
        filas = kept;
        changePersistentIndexList(before, after);
        emit layoutChanged();
    }

    // Fills the gaps, again in runs: with 1,4 present and 1,2,3,4 wanted, keys 2 and 3 enter
    // together as rows 1 to 2. The rows are copied, as nuevas is compared once more below.
    for (int row = 0; row < int(nuevas.size()); ++row) {
        if (row < rowCount() && id(row) == nuevas[std::size_t(row)].id) continue;
        int last = row;
        while (last + 1 < int(nuevas.size()) && !there.contains(nuevas[std::size_t(last) + 1].id))
            ++last;
        beginInsertRows({}, row, last);
        filas.insert(filas.begin() + row, nuevas.begin() + row, nuevas.begin() + last + 1);
        endInsertRows();
        row = last;
    }

    // Keys now agree row by row, so values can be compared by position. One signal covers
    // everything from the first to the last changed row.
    int first = -1, last = -1;
    for (int row = 0; row < rowCount(); ++row)
        if (Fila &old = filas[std::size_t(row)], &now = nuevas[std::size_t(row)]; old.valores != now.valores) {
            std::swap(old, now);
            if (first < 0) first = row;
            last = row;
        }
    if (first >= 0) emit dataChanged(index(first, 0), index(last, columnCount() - 1));

    const auto same = std::ranges::find(filas, idActual, &Fila::id);
    // Released before ponActual, whose signal may lead to another read or move. If the current key
    // is gone, the row number stays, cut to the end: row 4 of 3 remaining rows becomes 2, and an
    // empty list gives −1.
    ocupada = false;
    ponActual(same != filas.end() ? int(same - filas.begin()) : std::min(std::max(fila, 0), rowCount() - 1));
}

// Tells whether the key changed, not the row number. No row and a row being typed both count as 0,
// so going from one to the other is no change and emits nothing.
bool Registros::ponActual(int row) {
    fila = row;
    const qint64 now = row < 0 ? 0 : id(row);
    if (now == idActual) return false;
    idActual = now;
    nueva = 0;
    emit cambiaActual(now);
    return true;
}

void Registros::irAFila(int row) {
    if (ocupada || row < 0 || row >= rowCount()) return; // a grid moves while its rows change
    if (ponActual(row)) emit leida();
}

void Registros::irA(qint64 wanted) {
    if (const auto at = std::ranges::find(filas, wanted, &Fila::id); at != filas.end())
        irAFila(int(at - filas.begin()));
}

// Position among the values of a row, which differs from columna(): that one counts the columns of
// the grid.
int Registros::lugar(const char *campo) const {
    const auto at = std::ranges::find(campos, campo);
    return at == campos.end() ? -1 : int(at - campos.begin());
}

QVariant Registros::valor(int row, const char *campo) const {
    const int at = lugar(campo);
    return at < 0 ? QVariant() : filas[std::size_t(row)].valores[std::size_t(at)];
}

int Registros::columna(const char *campo) const {
    const auto at = std::ranges::find(lista.columnas, QByteArrayView(campo), &Columna::campo);
    return at == lista.columnas.end() ? -1 : int(at - lista.columnas.begin());
}

bool Registros::puedeAnadir() const {
    return lista.crea && (!maestro || idPadre);
}
bool Registros::esperaPadre() const {
    // Asks up the whole chain, since a grandparent without a key leaves this list without a parent
    // just as well.
    return maestro && ((maestro->rowCount() && !maestro->filas.back().id) || maestro->esperaPadre());
}
bool Registros::puedeBorrar(int row) const {
    // A row being typed has nothing in the database to check, so it can go wherever the list
    // allows deleting at all.
    if (!lista.borra || !id(row) || !lista.sePuedeBorrar) return bool(lista.borra);
    return intenta<bool>([&] { return lista.sePuedeBorrar(base, id(row)); });
}

bool Registros::vacia(int row) const {
    return std::ranges::all_of(lista.columnas, [&](const Columna &shown) { return valor(row, shown.campo).isNull(); });
}
QString Registros::impide(const QModelIndex &index, const QVariant &value) const {
    if (!lista.impide) return {};
    return intenta<QString>([&] { return lista.impide(base, id(index.row()), columna(index.column()).campo, value); });
}

int Registros::rowCount(const QModelIndex &parent) const {
    return parent.isValid() ? 0 : int(filas.size());
}
int Registros::columnCount(const QModelIndex &parent) const {
    return parent.isValid() ? 0 : int(lista.columnas.size());
}

QVariant Registros::headerData(int section, Qt::Orientation orientation, int role) const {
    if (orientation != Qt::Horizontal) return {};
    if (role == Qt::DisplayRole) return columna(section).titulo;
    if (role == Qt::ToolTipRole) return columna(section).ayuda;
    return {};
}

Qt::ItemFlags Registros::flags(const QModelIndex &index) const {
    const Qt::ItemFlags plain = QAbstractTableModel::flags(index);
    if (!index.isValid() || !lista.cambia || !columna(index.column()).editable) return plain;
    return plain | (columna(index.column()).formato == Formato::Casilla ? Qt::ItemIsUserCheckable : Qt::ItemIsEditable);
}

QVariant Registros::data(const QModelIndex &index, int role) const {
    if (!index.isValid()) return {};
    const Columna &shown = columna(index.column());
    const QVariant value = valor(index.row(), shown.campo);
    if (shown.formato == Formato::Casilla && role == Qt::CheckStateRole)
        return value.toBool() ? Qt::Checked : Qt::Unchecked;
    // A check box shows its value through the check state alone; as display text it would stand
    // beside the box a second time.
    return role == Qt::EditRole || (role == Qt::DisplayRole && shown.formato != Formato::Casilla) ? value : QVariant();
}

bool Registros::setData(const QModelIndex &index, const QVariant &value, int role) {
    if (!index.isValid() || (role != Qt::EditRole && role != Qt::CheckStateRole)) return false;
    // A check state arrives as a number, Qt::Checked being 2, and is stored as true or false.
    return ponValor(index.row(), columna(index.column()).campo, role == Qt::EditRole ? value : value.toInt() != 0);
}

bool Registros::ponValor(int row, const char *campo, const QVariant &value) {
    const int at = lugar(campo);
    if (at < 0) return false;
    QVariant &typed = filas[std::size_t(row)].valores[std::size_t(at)];
    if (typed == value) return true;
    if (const int column = columna(campo); column >= 0 && !impide(index(row, column), value).isEmpty()) return false;
    // Noted before the change, because cambia can already cause the reread that binds tecleadas to
    // ?2. The new value is not put into filas here; that reread brings it.
    if (id(row)) tecleadas += QByteArray::number(id(row)) + ',';
    if (id(row)) return lista.cambia && intenta<bool>([&] { return lista.cambia(base, id(row), campo, value); });

    typed = value;
    // crea gets everything typed so far, without the Null fields, and may still answer 0 until
    // enough is there.
    Valores values;
    for (std::size_t i = 0; i < campos.size(); ++i)
        if (const QVariant &given = filas[std::size_t(row)].valores[i]; !given.isNull()) values[campos[i]] = given;
    ocupada = true; // the new row is this one, not one more
    const qint64 made = intenta<qint64>([&] { return lista.crea(base, idPadre, values); });
    ocupada = false;
    if (row >= rowCount() || id(row)) return made; // another file took the place of this one meanwhile
    // The key must be set before refresca: iguala then recognises the row as the stored one
    // instead of adding a second and dropping this.
    filas[std::size_t(row)].id = made;
    emit dataChanged(index(row, 0), index(row, columnCount() - 1));
    if (!made) return true;
    tecleadas += QByteArray::number(made) + ',';
    ponActual(row);
    // After ponActual, which sets nueva back to 0 when the key changes.
    nueva = made;
    refresca();
    return true;
}

// The position asked for is ignored: the other methods look for the row being typed only at the
// end. A second one is refused while the first has no key.
bool Registros::insertRows(int, int count, const QModelIndex &parent) {
    if (parent.isValid() || count != 1 || !puedeAnadir() || (!filas.empty() && !filas.back().id)) return false;
    beginInsertRows({}, rowCount(), rowCount());
    filas.push_back({0, std::vector<QVariant>(campos.size())});
    endInsertRows();
    return true;
}

bool Registros::removeRows(int row, int count, const QModelIndex &parent) {
    if (parent.isValid() || count != 1 || row < 0 || row >= rowCount() || !puedeBorrar(row)) return false;
    if (const qint64 gone = id(row)) return intenta<bool>([&] { return lista.borra(base, gone); }); // read anew by then
    beginRemoveRows({}, row, row);
    // Only the last row can have the key 0, so the row to remove is the back one.
    filas.pop_back();
    endRemoveRows();
    if (fila == row && ponActual(rowCount() - 1)) emit leida();
    return true;
}

QMimeData *Registros::mimeData(const QModelIndexList &indexes) const {
    if (indexes.isEmpty() || !id(indexes.constFirst().row())) return nullptr;
    auto *dragged = new QMimeData;
    // Name and key with a space between, such as "T_Plantas 12". A row without a key can't be
    // dragged.
    dragged->setData(Arrastrada, lista.nombre + QByteArray(" ") + QByteArray::number(id(indexes.constFirst().row())));
    return dragged;
}

} // namespace medicion
