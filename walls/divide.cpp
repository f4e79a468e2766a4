// DIVIDE: parts a stretch into equal spaces with walls between them, or with lines when Ctrl is held. They stand on the
// left of the way from the first point to the second, and join the walls that they reach.
#include "ajustes.h"
#include "comandos.h"
#include "geometria_plana.h"
#include "herramientas_muros.h"
#include "muros.h"
#include "opciones_trazado.h"
#include "registro.h"
#include "seleccion.h"
#include "textos_muros.h"
#include "traduccion.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "vista_previa.h"

#include <QLabel>
#include <QToolBar>

using namespace engine;

namespace {

Longitud largoParticiones; // 0: as long as a space is wide

// Shown while the command runs.
class BarraDistancias : public QToolBar {
public:
    explicit BarraDistancias(DrawingView &vista) : QToolBar(textos::Parametros) {
        setObjectName("BarraDistancias");
        for (const auto &[campo, etiqueta] :
             {std::pair{&veces, QString(textos::NumeroDivisiones)}, {&largo, Traduce("Long.")}}) {
            addWidget(new QLabel("  " + etiqueta + ' '));
            *campo = new QLineEdit;
            (*campo)->setFixedWidth(70);
            (*campo)->setAlignment(Qt::AlignRight);
            addWidget(*campo);
            connect(*campo, &QLineEdit::textChanged, this, [this, &vista] {
                if (const auto n = LeeEntero(veces->text()); n >= 1) numeroDivisiones = std::min(*n, 1'000'000);
                if (const Leido leido = LeeControl(largo)) largoParticiones = std::abs(*leido);
                vista.refreshInput();
            });
            connect(*campo, &QLineEdit::editingFinished, this, [this] { muestra(); }); // what holds
            connect(*campo, &QLineEdit::returnPressed, &vista, [&vista] { vista.setFocus(); });
        }
        veces->setObjectName("EditDist1");
        largo->setObjectName("Editdist2");
        largo->setProperty("longitud", true);
        muestra();
        FIni->addToolBar(this);
    }
    void muestra() {
        {
            const QSignalBlocker callado(largo); // what is shown is rounded
            PonValorControl(largo, true, largoParticiones);
        }
        veces->setText(QString::number(numeroDivisiones));
    }

private:
    QLineEdit *veces = nullptr, *largo = nullptr;
};

BarraDistancias *barra = nullptr;

struct Reparto {
    std::vector<Line> lineas; // the first face of each wall, or the line
    bool muros;
};
Reparto reparte(Point desde, Point hasta, bool muros) {
    const double total = distance(desde, hasta), grueso = ajustes.GruesoParticion;
    const double paso = (muros ? total + grueso : total) / numeroDivisiones;
    double largo = largoParticiones;
    if (largo == 0) largo = muros ? paso : std::max(paso - grueso, 0.0);
    const Point rumbo = Unidad(hasta - desde), arriba = Point{-rumbo.y, rumbo.x} * largo;
    Reparto reparto{{}, muros};
    for (int k = 1; k < numeroDivisiones && paso > 0 && total > cerca; ++k) {
        const Point pie = desde + rumbo * (muros ? k * paso - grueso : k * paso);
        reparto.lineas.push_back({pie, pie + arriba});
    }
    return reparto;
}
// The thickness lies towards the second point: on the right of a wall that goes up.
Trazo trazo(const Line &linea) {
    return {linea, ajustes.GruesoParticion, Lado::Derecha};
}

void divide(Document &documento, const Reparto &reparto) {
    Undo paso(documento, "Divide");
    for (const Line &linea : reparto.lineas)
        if (reparto.muros)
            EjecutaAccionEnMuro(documento, trazo(linea));
        else
            documento.add(linea);
    paso.commit();
}

void divideConParticiones(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const auto propia = std::make_unique<BarraDistancias>(vista);
    barra = propia.get();
    const auto fuera = qScopeGuard([] { barra = nullptr; });
    VistaPrevia previa(vista);
    while (dibujo.sigue()) {
        const auto desde = vista.askPoint({.prompt = textos::DelPunto});
        if (!desde) continue;
        const bool lineas = ConTecla(vista, Qt::ControlModifier);
        const auto muestra = [&](Point aqui) {
            constexpr std::size_t aLaVista = 100;
            const Reparto reparto = reparte(*desde, aqui, !lineas);
            const auto primeras = std::span(reparto.lineas).first(std::min(reparto.lineas.size(), aLaVista));
            std::vector<Entity> todas;
            std::vector<Trazo> trazos;
            for (const Line &linea : primeras)
                lineas ? todas.push_back({.shape = linea}) : trazos.push_back(trazo(linea));
            return lineas ? todas : previa.muestra(trazos);
        };
        const auto hasta = vista.askPoint({.prompt = textos::AlPunto, .from = desde, .preview = muestra});
        previa.limpia();
        if (hasta)
            divide(dibujo.documento(), reparte(*desde, *hasta, !lineas && !ConTecla(vista, Qt::ControlModifier)));
    }
}

// A count above one, with the marks' command too.
bool tomaDivisiones(TForm1 &dibujo, const QString &texto) {
    if (dibujo.MotorDibujo->asks() == Asks::Point && texto.contains(';')) return false;
    const std::optional<int> n = LeeEntero(texto);
    if (n >= 2) {
        numeroDivisiones = std::min(*n, 1'000'000);
        FIni->AnadeHistorial(textos::Divisiones + QString::number(numeroDivisiones));
        if (barra) barra->muestra();
    } else {
        FIni->AnadeHistorial(textos::NumeroDivisionesErroneo);
    }
    return true;
}

} // namespace

void RegistraDivide(Registro &registro) {
    registro.orden(comando::Divide, divideConParticiones);
    registro.opcion(comando::Divide, tomaDivisiones, textos::EscribaDivisiones);
}
