// The drawing window.
#include "ventana_dibujo.h"

#include "ventana_principal.h"

#include <QCloseEvent>
#include <QTabBar>
#include <QVBoxLayout>

// Tells the window's controls what happens in the document.
struct TForm1::Vigia : engine::Observer {
    explicit Vigia(TForm1 &v) : ventana(v) {}
    void tablesChanged() override { emit ventana.tablasCambiadas(); }
    void settingsChanged() override { emit ventana.ajustesCambiados(); }
    void undone() override { emit ventana.deshecho(); }
    void replaced() override { emit ventana.tablasCambiadas(); }
    void added(const engine::Entity &entidad, engine::SpaceId) override {
        if (FIni->ejecutor.enMarcha()) FIni->registro.entidadAnadida(ventana, entidad.id);
    }
    TForm1 &ventana;
};

TForm1::TForm1(QWidget *parent)
    : QWidget(parent), MotorDibujo(new engine::DrawingView), TabPresentaciones(new QTabBar),
      vigia(std::make_unique<Vigia>(*this)) {
    setObjectName("Form1");
    MotorDibujo->setObjectName("MotorDibujo");
    TabPresentaciones->setObjectName("TabPresentaciones");
    TabPresentaciones->setShape(QTabBar::RoundedSouth);
    TabPresentaciones->setExpanding(false);
    TabPresentaciones->setDrawBase(false);
    TabPresentaciones->setFocusPolicy(Qt::NoFocus);

    auto *columna = new QVBoxLayout(this);
    columna->setContentsMargins({});
    columna->setSpacing(0);
    columna->addWidget(MotorDibujo, 1);
    columna->addWidget(TabPresentaciones);
    setFocusProxy(MotorDibujo);

    documento().observe(vigia.get());
    connect(MotorDibujo, &engine::DrawingView::gripsChanged, this, &TForm1::seleccionCambiada);
}

TForm1::~TForm1() {
    documento().forget(vigia.get());
}

bool TForm1::sigue() const {
    return FIni->ejecutor.sigue();
}

void TForm1::boton(int numero) {
    FIni->ejecutor.boton(numero);
}

void TForm1::closeEvent(QCloseEvent *evento) {
    evento->accept();
}
