// The drawing window.
#include "ventana_dibujo.h"

#include "ajustes.h"
#include "presentaciones/barra_pestanas.h"
#include "textos_programa.h"
#include "traduccion.h"
#include "ventana_principal.h"

#include <QCloseEvent>
#include <QFileInfo>
#include <QToolButton>
#include <QVBoxLayout>

// Tells the window's controls what happens in the document.
struct TForm1::Vigia : engine::Observer {
    explicit Vigia(TForm1 &v) : dibujo(v) {}
    void added(const engine::Entity &, engine::SpaceId) override { dibujo.pronto.start(); }
    void changed(const engine::Entity &, const engine::Entity &, engine::SpaceId) override { dibujo.pronto.start(); }
    void removed(const engine::Entity &, engine::SpaceId) override { dibujo.pronto.start(); }
    void tablesChanged() override {
        dibujo.pronto.start();
        if (FIni->dibujoActivo() == &dibujo) dibujo.actualizaEnPapel();
        emit dibujo.tablasCambiadas();
    }
    void settingsChanged() override { emit dibujo.ajustesCambiados(); }
    void undone() override {
        tablesChanged(); // the window of a sheet in which the user worked may be gone
        emit dibujo.deshecho();
    }
    void replaced() override { tablesChanged(); }
    TForm1 &dibujo;
};

TForm1::TForm1(QWidget *parent)
    : QWidget(parent), MotorDibujo(new engine::DrawingView), TabPresentaciones(new TPestanas),
      vigia(std::make_unique<Vigia>(*this)) {
    setObjectName("Form1");
    MotorDibujo->setObjectName("MotorDibujo");
    TabPresentaciones->setObjectName("TabPresentaciones");

    auto *columna = new QVBoxLayout(this);
    columna->setContentsMargins({});
    columna->setSpacing(0);
    columna->addWidget(MotorDibujo, 1);
    auto *pie = new QHBoxLayout;
    pie->setSpacing(2);
    pie->addWidget(TabPresentaciones);
    auto *nueva = new QToolButton;
    nueva->setText("+");
    nueva->setToolTip(Traduce("Nueva Presentación"));
    nueva->setAutoRaise(true);
    connect(nueva, &QToolButton::clicked, this, [] { FIni->ejecutor.accion("Nueva1"); });
    pie->addWidget(nueva);
    pie->addStretch(1);
    columna->addLayout(pie);
    setFocusProxy(MotorDibujo);

    documento().observe(vigia.get());
    connect(MotorDibujo, &engine::DrawingView::gripsChanged, this, &TForm1::seleccionCambiada);
    connect(MotorDibujo, &engine::DrawingView::inputEnded, this, [this] {
        if (aproximacionGuardada && !FIni->ejecutor.encima())
            documento().changeSettings([modo = *std::exchange(aproximacionGuardada, std::nullopt)](
                                           engine::Settings &valores) { valores.snaps = modo; });
    });
    pronto.setSingleShot(true);
    connect(&pronto, &QTimer::timeout, this, [this] {
        sinCopia = true;
        setWindowModified(documento().modified()); // an asterisk in the caption while there is something to save
        emit cambiada();
    });
    FIni->registro.dibujoCreado(*this);
    aplicaAjustes();
}

TForm1::~TForm1() {
    documento().forget(vigia.get());
}

bool TForm1::sigue() const {
    return FIni->ejecutor.sigue();
}

void TForm1::actualizaEnPapel() const {
    PonEnPapel(documento().space() != documento().model());
}

void TForm1::boton(int numero) {
    FIni->ejecutor.boton(numero);
}

void TForm1::ponFichero(const QString &nombre) {
    documento().setFileName(nombre);
    setWindowTitle(nombre + "[*]");
}

bool TForm1::sinNombre() const {
    return fichero().startsWith(textos::SinNombre.original);
}

void TForm1::aplicaAjustes() {
    const auto color = [this](int indice) {
        return QColor::fromRgb(documento().settings().palette.at(indice & 0xFF) | 0xFF000000);
    };
    MotorDibujo->changeLook([&](engine::DrawingView::Look &look) {
        look.cross = ajustes.DimensionEjes;
        look.pickBox = ajustes.DimensionAproximacion;
        look.grip = ajustes.DimensionPinzamiento;
        look.snapMarker = 2 * ajustes.DimensionMarcadores; // the setting is half the width
        look.gripColor = color(ajustes.ColorPinzamiento);
        look.snapColor = color(ajustes.ColorMarcadores);
        look.wheelStep = ajustes.VelocidadZoom;
        look.hover = ajustes.VistaPreviaSeleccion;
        look.boxWithPoints = !ajustes.VistaAproximacionFunciones;
        look.gripPrompt = textos::AlPunto;
        // Without the shade a locked layer is drawn like the others.
        look.locked = ajustes.ActivarTransparencias == 0 ? color(ajustes.ColorTransparencia) : QColor();
    });
    if (documento().settings().pointSize <= 0) // else the user has given the points of this drawing a length
        documento().changeSettings([](engine::Settings &valores) { valores.pointSize = -ajustes.DimensionSenales; });
}

void TForm1::closeEvent(QCloseEvent *evento) {
    evento->setAccepted(FIni->saliendo() || FIni->registro.antesDeCerrar(*this));
}
