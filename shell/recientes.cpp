// The list of recent drawings.
#include "recientes.h"

#include "acciones.h"
#include "carpetas.h"
#include "dibujos.h"
#include "ini.h"
#include "traduccion.h"
#include "ventana_principal.h"

#include <QDir>
#include <QMenu>
#include <QStandardPaths>

namespace {

constexpr int maximo = 6;
QStringList lista, propios; // those that this program has opened or saved

} // namespace

void AnadeReciente(const QString &ruta) {
    for (QStringList *una : {&lista, &propios}) {
        una->removeIf([&](const QString &otra) { return MismoFichero(ruta, otra); });
        una->prepend(QDir::toNativeSeparators(ruta));
        una->resize(std::min<qsizetype>(una->size(), maximo));
    }
}

QString CarpetaReciente() {
    // The program's own folder, with the backup copies, is no place to look for others.
    const auto ultimo =
        std::ranges::find_if_not(lista, [](const QString &ruta) { return ruta.startsWith(CarpetaDatos()); });
    const QString carpeta = ultimo != lista.end() ? QFileInfo(*ultimo).absolutePath()
                                                  : QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
    return QFileInfo(carpeta).isDir() ? carpeta : QDir::homePath();
}

void LeeRecientes(const FicheroIni &ini) {
    lista.clear();
    for (const auto &[clave, ruta] : ini.pares(u"MRUList"))
        if (!ruta.isEmpty() && lista.size() < maximo) lista += ruta;
}

// Another program may have written its own ones meanwhile: they come after ours.
void EscribeRecientes(FicheroIni &ini) {
    lista = propios;
    for (const auto &[clave, ruta] : ini.pares(u"MRUList"))
        if (!lista.contains(ruta) && lista.size() < maximo) lista += ruta;
    ini.borraSeccion(u"MRUList");
    for (qsizetype i = 0; i < lista.size(); ++i)
        ini.escribe(u"MRUList", QString("MRU%1").arg(i + 1), lista[i]);
}

void PreparaRecientes(QMenu &menu) {
    QObject::connect(&menu, &QMenu::aboutToShow, &menu, [&menu] {
        menu.clear();
        for (const QString &ruta : lista)
            menu.addAction(EnMenu(ruta), &menu, [ruta] { FIni->ejecutor.ejecuta([ruta] { AbreReciente(ruta); }); })
                ->setObjectName(QString("MRU%1").arg(menu.actions().size()));
        if (menu.isEmpty()) menu.addAction(Traduce("Ninguno"))->setEnabled(false);
    });
}
