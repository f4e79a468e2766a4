// Visible and hidden buttons of the bars. An action is shared with the menus, so a hidden button leaves its bar.
#include "botones_barras.h"

#include "acciones.h"
#include "ini.h"
#include "ventana_principal.h"

#include <QMenu>
#include <QToolBar>
#include <QToolButton>
#include <QWidgetAction>
#include <map>

namespace {

bool esControl(const QAction *accion) {
    return qobject_cast<const QWidgetAction *>(accion);
}

// All buttons of a bar, hidden ones too: remembered from before any was taken out.
const QList<QAction *> &todos(const QString &barra) {
    static std::map<QString, QList<QAction *>> completas;
    QList<QAction *> &acciones = completas[barra];
    if (acciones.isEmpty())
        for (QAction *accion : FIni->barra(barra)->actions())
            if (!accion->objectName().startsWith("Control:")) acciones += accion; // a place that is kept for one
    return acciones;
}

QString seccion(const QString &barra) {
    for (const Barra &fila : TablaBarras())
        if (barra == QLatin1String(fila.nombre)) return QString::fromLatin1(fila.seccion);
    return {};
}

} // namespace

QStringList BarrasConBotones() {
    return {"BarraEstandar",     "BarraForzarCursor", "BarraVista",       "BarraDibujo",    "BarraModificar",
            "BarraConstruccion", "BarraCotas",        "BarraPropiedades", "BarraConsultar", "BArraSegnales"};
}

std::vector<BotonBarra> CargaBotones(const QString &barra) {
    const QList<QAction *> puestas = FIni->barra(barra)->actions();
    std::vector<BotonBarra> botones;
    for (QAction *accion : todos(barra))
        botones.push_back({accion, esControl(accion) ? accion->isVisible() : puestas.contains(accion)});
    return botones;
}

void AplicaBotones(const QString &barra, const std::vector<BotonBarra> &botones) {
    QToolBar &donde = *FIni->barra(barra);
    QAction *siguiente = nullptr;
    for (auto boton = botones.rbegin(); boton != botones.rend(); ++boton) {
        QAction *accion = boton->accion;
        const bool puesta = donde.actions().contains(accion);
        if (esControl(accion)) {
            accion->setVisible(boton->visible);
        } else if (!boton->visible) {
            donde.removeAction(accion);
            continue;
        } else if (!puesta) {
            donde.insertAction(siguiente, accion);
            if (accion->menu())
                qobject_cast<QToolButton *>(donde.widgetForAction(accion))->setPopupMode(QToolButton::InstantPopup);
        }
        siguiente = accion;
    }
}

void LeeBotonesBarras(const FicheroIni &ini) {
    for (const QString &barra : BarrasConBotones()) {
        std::vector<BotonBarra> botones = CargaBotones(barra);
        for (std::size_t i = 0; i < botones.size(); ++i)
            botones[i].visible = ini.leeLogico(seccion(barra), QString("Boton%1").arg(i), true);
        AplicaBotones(barra, botones);
    }
}

void EscribeBotonesBarras(FicheroIni &ini) {
    for (const QString &barra : BarrasConBotones()) {
        int lugar = 0;
        for (const BotonBarra &boton : CargaBotones(barra))
            ini.escribe(seccion(barra), QString("Boton%1").arg(lugar++), boton.visible);
    }
}
