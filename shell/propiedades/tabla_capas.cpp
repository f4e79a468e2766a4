// Layers in a table.
#include "tabla_capas.h"

#include "acciones.h"
#include "capa_oculta.h"
#include "capas.h"
#include "colores.h"
#include "grosores.h"
#include "grupos_capas.h"
#include "textos_programa.h"
#include "tipos_linea.h"
#include "traduccion.h"

#include <algorithm>

using namespace engine;

TablaCapas::TablaCapas(const Document &d, QObject *parent) : QAbstractTableModel(parent), documento(d) {
    const LayerId enCurso = documento.current().layer;
    for (const Layer &capa : documento.layers())
        capas.push_back(capa);
    std::ranges::sort(capas, [](const Layer &a, const Layer &b) { return a.name.localeAwareCompare(b.name) < 0; });
    actual = static_cast<int>(std::ranges::find(capas, enCurso, &Layer::id) - capas.begin());
}

int TablaCapas::anade() {
    const int fila = static_cast<int>(capas.size());
    Layer nueva;
    const auto libre = [&] { return std::ranges::find(capas, nueva.name, &Layer::name) == capas.end(); };
    for (int n = 1; nueva.name.isEmpty() || !libre(); ++n)
        nueva.name = Traduce("Capa") + QString(" %1").arg(n);
    beginInsertRows({}, fila, fila);
    capas.push_back(nueva);
    endInsertRows();
    return fila;
}

bool TablaCapas::puedeBorrar(int fila) const {
    return fila >= 0 && fila != actual && capas[fila].name != u"0" &&
           (!capas[fila].id || capas[fila].id == documento.current().layer || !documento.used(capas[fila].id));
}

void TablaCapas::borra(int fila) {
    beginRemoveRows({}, fila, fila);
    capas.erase(capas.begin() + fila);
    if (actual > fila) --actual;
    endRemoveRows();
}

void TablaCapas::ponActual(int fila) {
    actual = fila;
    cambia(fila, [](Layer &capa) { capa.frozen = capa.locked = capa.off = false; });
    emit dataChanged(index(0, Nombre), index(rowCount() - 1, Nombre));
}

void TablaCapas::conmuta(int fila, Columna marca) {
    emit rechazada(fila == actual ? QString(textos::CapaActualSinMarcas) : QString());
    if (fila == actual) return;
    cambia(fila, [marca](Layer &capa) {
        if (marca == Visible)
            PonOculta(capa, !EstaOculta(capa));
        else
            capa.locked = !capa.locked;
    });
}

int TablaCapas::rowCount(const QModelIndex &parent) const {
    return parent.isValid() ? 0 : static_cast<int>(capas.size());
}

QVariant TablaCapas::data(const QModelIndex &celda, int papel) const {
    if (!celda.isValid()) return {}; // Ctrl+C while no cell is current
    static const QIcon hueco = [] {
        QPixmap nada(16, 16);
        nada.fill(Qt::transparent);
        return QIcon(nada);
    }();
    const Layer &capa = capas[celda.row()];
    if (papel == Qt::DecorationRole) switch (celda.column()) {
        case Nombre:
            return celda.row() == actual ? Icono("CapaActual") : hueco;
        case Visible:
            return Icono(EstaOculta(capa) ? "CapaCongelada" : "CapaVisible");
        case Bloqueada:
            return Icono(capa.locked ? "CapaBloqueada" : "CapaLibre");
        case Color:
            return MuestraColor(ColorEnPantalla(capa.color, documento.settings().palette));
        }
    if (papel == Qt::DisplayRole || papel == Qt::EditRole) switch (celda.column()) {
        case Nombre:
            return capa.name;
        case Color:
            return NombreColor(capa.color);
        case TipoLinea:
            for (const ::TipoLinea &tipo : TiposLinea(documento))
                if (tipo.codigo == capa.linetype) return tipo.nombre;
            break;
        case Grosor:
            return capa.weight < 0 ? Traduce("Predeterminado") : TextoGrosor(capa.weight);
        }
    return {};
}

bool TablaCapas::setData(const QModelIndex &celda, const QVariant &valor, int) {
    const QString nombre = valor.toString().trimmed();
    for (int fila = 0; fila < rowCount(); ++fila)
        if (fila != celda.row() && capas[fila].name.compare(nombre, Qt::CaseInsensitive) == 0) {
            emit rechazada(Traduce("Ya hay una capa con ese nombre: ") + capas[fila].name);
            return false;
        }
    if (!nombre.isEmpty()) cambia(celda.row(), [&](Layer &capa) { capa.name = nombre; });
    emit rechazada({});
    return !nombre.isEmpty();
}

QVariant TablaCapas::headerData(int seccion, Qt::Orientation orientacion, int papel) const {
    if (orientacion != Qt::Horizontal || papel != Qt::DisplayRole) return {};
    static const char *const titulos[] = {"Nombre", "Visible", "Bloqueada", "Color", "Tipo de línea", "Grosor"};
    return Traduce(QString::fromUtf8(titulos[seccion]));
}

Qt::ItemFlags TablaCapas::flags(const QModelIndex &celda) const {
    const bool editable = celda.column() == Nombre && capas[celda.row()].name != u"0";
    return QAbstractTableModel::flags(celda) | (editable ? Qt::ItemIsEditable : Qt::NoItemFlags);
}

void TablaCapas::aplica(Document &destino) const {
    Undo paso(destino);
    // Under names that nobody has, so that two layers can exchange theirs.
    for (const Layer &capa : capas)
        if (capa.id && capa.name != destino.layers()[capa.id].name)
            destino.change(capa.id, [](Layer &c) { c.name += u'\x01'; });
    std::vector<LayerId> quedan;
    for (Layer capa : capas) {
        if (capa.id) {
            destino.change(capa.id, [&](Layer &c) { c = capa; });
        } else {
            AnadeAGrupos(destino, capa);
            capa.id = destino.add(capa);
        }
        quedan.push_back(capa.id);
    }
    if (quedan[actual] != destino.current().layer) PonCapaActual(destino, quedan[actual]);
    std::vector<LayerId> sobran;
    for (const Layer &capa : destino.layers())
        if (!std::ranges::count(quedan, capa.id)) sobran.push_back(capa.id);
    for (const LayerId capa : sobran)
        destino.remove(capa);
    paso.commit();
}
