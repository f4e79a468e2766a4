#include "barra_medicion.h"

#include "avisos.h"
#include "recalculo.h"
#include "registro.h"
#include "traduccion.h"
#include "ventana_medicion.h"
#include "ventana_principal.h"

#include <QDockWidget>
#include <QToolBar>
#include <QToolButton>

using namespace medicion;

namespace {

struct BarraMedicion : QDockWidget {
    BarraMedicion() : QDockWidget(Traduce("Mediciones"), FIni) {
        setObjectName("BarraMedicion");
        setAllowedAreas(Qt::LeftDockWidgetArea | Qt::RightDockWidgetArea);
        conSitio = FIni->restoreDockWidget(this); // where the user left it
        if (!conSitio) FIni->addDockWidget(Qt::RightDockWidgetArea, this);
        hide();
    }
    TFMedicion &ventana() {
        if (!widget()) abre();
        return *static_cast<TFMedicion *>(widget());
    }
    void muestra(bool visible) {
        if (visible) ventana();
        setVisible(visible);
    }

private:
    bool conSitio = false;

    void abre() {
        QGuiApplication::setOverrideCursor(Qt::WaitCursor);
        FIni->MuestraIndicacion(Traduce("Leyendo archivos de mediciones ..."));
        Modulo &modulo = ModuloDatosMedicion();
        setWidget(new TFMedicion(modulo, this));
        FIni->MuestraIndicacion({});
        QGuiApplication::restoreOverrideCursor();
        if (!conSitio) FIni->resizeDocks({this}, {FIni->width() / 2}, Qt::Horizontal);
        if (!modulo.base.dannados().isEmpty())
            Avisa(Traduce("Estos archivos de mediciones no se podían leer. Se han guardado con otro nombre:") + "\n\n" +
                  modulo.base.dannados().join('\n'));
    }
};

BarraMedicion *barraMedicion() {
    return static_cast<BarraMedicion *>(FIni->findChild<QDockWidget *>("BarraMedicion"));
}

// The window and the bar are shown and hidden together.
void prepara() {
    auto *barra = new BarraMedicion;
    QToolBar *menu = FIni->barra("BarraMenuMedicion");
    QObject::connect(menu->toggleViewAction(), &QAction::toggled, barra, &BarraMedicion::muestra);
    QObject::connect(barra->toggleViewAction(), &QAction::toggled, menu, [=](bool visible) {
        if (visible || barra->isHidden()) menu->setVisible(visible); // not when the whole program goes
    });

    auto *recalcula = new QToolButton;
    recalcula->setText("€");
    recalcula->setToolTip(Traduce("Recalcular Presupuesto"));
    recalcula->setFocusPolicy(Qt::NoFocus);
    QObject::connect(recalcula, &QToolButton::clicked, barra, [] { Presupuesto_Completo(ModuloDatosMedicion().base); });
    FIni->ponControl("BcalculaPresupuesto", recalcula);
    barra->muestra(menu->toggleViewAction()->isChecked());
}

} // namespace

void RegistraBarraMedicion(Registro &registro) {
    registro.ventanaCreada += [](TForm1 &) {
        if (!barraMedicion()) prepara();
    };
}

TFMedicion &AbreMediciones() {
    FIni->barra("BarraMenuMedicion")->show();
    barraMedicion()->show();
    return barraMedicion()->ventana();
}
