// The command ESCALERA: the profile of a stair, upwards or downwards from a point.
#include "ordenes_elementos.h"

#include "comandos.h"
#include "dialogo.h"
#include "dialogos/campos.h"
#include "escalera.h"
#include "registro.h"
#include "traduccion.h"
#include "ui_dibuja_escalera.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QPushButton>

using namespace engine;

namespace {

// As the user left it.
DatosEscalera datos;
Longitud altura;

double metrosPorUnidad() { // on a sheet the user reads and types millimetres
    return EnPapel() ? 0.001 : MetrosPorUnidad();
}

class Escaleras {
public:
    Escaleras() : dialogo(FIni) {
        // Connected before PreparaLongitudes, which rewrites the fields: they no longer count as changed then.
        alCambiar(ui.EdAltura, [this] {
            if (const int peldanos = PeldanosPara(largo(ui.EdAltura) * metrosPorUnidad())) {
                ui.Ednpelda->setValue(peldanos);
                repartePeldanos();
            }
        });
        alCambiar(ui.EdTabica, [this] {
            if (!ui.Ednpelda->value() || !largo(ui.EdTabica)) return;
            PonValorControl(ui.EdAltura, true, ui.Ednpelda->value() * largo(ui.EdTabica));
            PonValorControl(ui.EdHuella, true, comoda() - 2 * largo(ui.EdTabica));
        });
        alCambiar(ui.EdHuella, [this] {
            if (largo(ui.EdHuella)) ui.coef2t->setText(FormateaLongitud(2 * largo(ui.EdTabica) + largo(ui.EdHuella)));
        });
        PreparaLongitudes(dialogo);
        muestra();
        ui.coef2t->setText(FormateaLongitud(comoda()));
        QObject::connect(ui.Ednpelda, &QSpinBox::valueChanged, &dialogo, [this] { repartePeldanos(); });
        QObject::connect(ui.Limpia, &QPushButton::clicked, &dialogo, [this] {
            datos = {};
            altura = {};
            muestra();
        });
        AceptaSi(dialogo,
                 [this] { return Acepta(*ui.Ednpelda, ui.Ednpelda->value() > 0, Traduce("Un número mayor que 0")); });
        ui.EdAltura->setFocus();
    }

    bool pide() {
        if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return false;
        altura = largo(ui.EdAltura);
        datos = lee();
        return true;
    }

private:
    DatosEscalera lee() const {
        return {.peldanos = ui.Ednpelda->value(),
                .tabica = largo(ui.EdTabica),
                .huella = largo(ui.EdHuella),
                .tramos = 1 + static_cast<int>(ui.Tramos->buttons().indexOf(ui.Tramos->checkedButton())),
                .angulo = ui.CBAngulo->currentText().toInt(),
                .primero = ui.EdNpelda1->value(),
                .segundo = ui.EdNpelda2->value(),
                .ancho = largo(ui.EdAncho),
                .meseta = largo(ui.EdLonmeseta)};
    }
    static double largo(const QLineEdit *campo) { return std::abs(ValorControl(campo)); }
    static double comoda() { return 0.64 / metrosPorUnidad(); } // two risers and a tread

    void alCambiar(QLineEdit *campo, std::function<void()> calcula) {
        QObject::connect(campo, &QLineEdit::editingFinished, &dialogo, [campo, calcula = std::move(calcula)] {
            if (campo->isModified()) calcula();
        });
    }

    void repartePeldanos() {
        const int peldanos = ui.Ednpelda->value();
        const double alta = largo(ui.EdAltura);
        if (!peldanos || !alta) return;
        PonValorControl(ui.EdTabica, true, alta / peldanos);
        PonValorControl(ui.EdHuella, true, comoda() - 2 * alta / peldanos);
    }

    void muestra() {
        PonValorControl(ui.EdAltura, true, altura);
        ui.Ednpelda->setValue(datos.peldanos);
        PonValorControl(ui.EdTabica, true, datos.tabica);
        PonValorControl(ui.EdHuella, true, datos.huella);
        ui.Tramos->buttons()[datos.tramos - 1]->setChecked(true);
        ui.CBAngulo->setCurrentText(QString::number(datos.angulo));
        ui.EdNpelda1->setValue(datos.primero);
        ui.EdNpelda2->setValue(datos.segundo);
        PonValorControl(ui.EdAncho, true, datos.ancho);
        PonValorControl(ui.EdLonmeseta, true, datos.meseta);
    }

    QDialog dialogo;
    Ui::FEscaleras ui = PreparaDialogo<Ui::FEscaleras>(dialogo);
};

void abreEscaleras(TForm1 &dibujo) {
    if (!Escaleras().pide()) return;
    DatosEscalera escalera = datos;
    if (escalera.ancho <= 0) escalera.ancho = 1;
    if (escalera.meseta <= 0) escalera.meseta = 1 / metrosPorUnidad();
    DrawingView &vista = *dibujo.MotorDibujo;
    while (const auto desde = vista.askPoint({.prompt = Traduce("Indicar punto de arranque")})) {
        const auto perfil = [&](Point hacia) { return Escalera(escalera, *desde, hacia); };
        const auto hacia = vista.askPoint(
            {.prompt = Traduce("Indicar dirección de tramo"), .from = *desde, .preview = perfil, .straight = false});
        if (!hacia) continue;
        Undo paso(dibujo.documento());
        for (const Line &linea : perfil(*hacia))
            dibujo.documento().add(linea);
        paso.commit();
    }
}

} // namespace

void RegistraEscaleras(Registro &registro) {
    registro.orden(comando::Escalera, abreEscaleras);
}
