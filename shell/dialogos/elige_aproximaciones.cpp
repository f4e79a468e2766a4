// The dialog of the object snaps. It opens on top of a running command, which goes on with the new ones.
#include "ayudas_dibujo.h"

#include "acciones.h"
#include "ajustes.h"
#include "aproximacion.h"
#include "dialogo.h"
#include "registro.h"
#include "ui_elige_aproximaciones.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QScopeGuard>

void EditaAproximaciones(TForm1 &dibujo) {
    const QString tema = std::exchange(FIni->ejecutor.tema, "Aproximación");
    const auto vuelve = qScopeGuard([&] { FIni->ejecutor.tema = tema; });
    QDialog dialogo(FIni);
    const auto ui = PreparaDialogo<Ui::FAproximaciones>(dialogo);
    std::vector<std::pair<QCheckBox *, std::uint32_t>> casillas;
    for (const Aproximacion &una : TablaAproximaciones()) {
        casillas.emplace_back(dialogo.findChild<QCheckBox *>(una.casilla), una.modo);
        casillas.back().first->setIcon(Icono(BuscaAccion(una.numero)->nombre));
    }
    const auto marca = [&](std::uint32_t modo) {
        for (const auto &[casilla, suyo] : casillas)
            casilla->setChecked(modo & suyo);
    };
    // The standing ones, also while another one is forced for the next point.
    std::optional<std::uint32_t> &guardada = dibujo.aproximacionGuardada;
    const std::uint32_t actual = guardada.value_or(dibujo.documento().settings().snaps);
    marca(actual);
    ui.CBInterseccion->setChecked(actual >= engine::SnapIntersection); // values beyond it are none of the others
    QObject::connect(ui.BotonActTodo, &QPushButton::clicked, &dialogo, [&] { marca(~0u); });
    QObject::connect(ui.BotonDesactTodo, &QPushButton::clicked, &dialogo, [&] { marca(0); });
    if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return;

    std::uint32_t modo = 0;
    for (const auto &[casilla, suyo] : casillas)
        if (casilla->isChecked()) modo |= suyo;
    ajustes.Aproximacion = static_cast<int>(modo);
    if (guardada)
        guardada = modo;
    else
        dibujo.documento().changeSettings([modo](engine::Settings &valores) { valores.snaps = modo; });
    dibujo.MotorDibujo->refreshInput();
}
