#include "barra_medicion.h"

#include "avisos.h"
#include "cambios.h"
#include "exporta_libro.h"
#include "recalculo.h"
#include "registro.h"
#include "rejilla.h"
#include "trabajo.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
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
        toggleViewAction()->setVisible(false);    // in the menu of bars the one of its tools stands for both
        conSitio = FIni->restoreDockWidget(this); // where the user left it
        setWindowFlag(Qt::X11BypassWindowManagerHint, false); // comes back floating with it: no keys, no moving
        hide();
    }
    void muestra(bool visible) {
        if (visible && !widget() && !abre()) {
            // Not now: the bar is just being shown.
            QMetaObject::invokeMethod(FIni->barra("BarraMenuMedicion"), &QWidget::hide, Qt::QueuedConnection);
            return;
        }
        setVisible(visible);
    }

private:
    bool conSitio = false;

    bool abre() try {
        const Trabajo leyendo(Traduce("Leyendo archivos de mediciones ..."));
        Modulo &modulo = ModuloDatosMedicion();
        setWidget(new TFMedicion(modulo, this));
        if (!conSitio) { // not before: the bars would remember a place without a width
            FIni->addDockWidget(Qt::RightDockWidgetArea, this);
            FIni->resizeDocks({this}, {FIni->width() / 2}, Qt::Horizontal);
        }
        if (!modulo.base.dannados().isEmpty())
            dice(Traduce("Estos archivos de mediciones estaban dañados. Se ha recuperado lo que se podía leer; los "
                         "originales se han guardado con otro nombre:"),
                 modulo.base.dannados().join('\n'));
        return true;
    } catch (const ErrorBase &error) {
        dice(Traduce("No se pueden abrir los archivos de mediciones"), TextoDeError(error));
        return false;
    }
    void dice(const QString &que, const QString &detalle) { // the program may just be starting
        QMetaObject::invokeMethod(
            this, [=] { Avisa(que + "\n\n" + detalle); }, Qt::QueuedConnection);
    }
};

BarraMedicion *barraMedicion() {
    return static_cast<BarraMedicion *>(FIni->findChild<QDockWidget *>("BarraMedicion"));
}

// What is being typed in a cell or field is written, and the keys stay with its list.
void acabaDeEscribir(const QWidget &barra) {
    QWidget *campo = QApplication::focusWidget();
    if (campo && barra.isAncestorOf(campo) && !qobject_cast<Rejilla *>(campo)) campo->parentWidget()->setFocus();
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
    QObject::connect(recalcula, &QToolButton::clicked, barra, [barra] {
        acabaDeEscribir(*barra);
        Presupuesto_Completo(ModuloDatosMedicion().base);
    });
    FIni->ponControl("BcalculaPresupuesto", recalcula);
    barra->muestra(menu->toggleViewAction()->isChecked());
}

} // namespace

void RegistraBarraMedicion(Registro &registro) {
    registro.dibujoCreado += [](TForm1 &dibujo) {
        QObject::connect(dibujo.MotorDibujo, &engine::DrawingView::pointerMoved, [] { Rejilla::enUso = false; });
        if (!barraMedicion()) prepara();
    };
    registro.accion("AccAExcel", [](TForm1 &) {
        if (AbreMediciones()) ExportaLibro(ModuloDatosMedicion().base);
    });
}

bool MedicionesAbiertas() {
    return barraMedicion()->widget();
}

bool AbreMediciones() {
    FIni->barra("BarraMenuMedicion")->show();
    return MedicionesAbiertas();
}
