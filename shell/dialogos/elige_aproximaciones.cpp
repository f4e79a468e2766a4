// The dialog of the object snaps. It opens on top of a running command, which goes on with the new ones.
#include "ayudas_dibujo.h"

#include "acciones.h"
#include "ajustes.h"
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
    Ui::FAproximaciones ui;
    ui.setupUi(&dialogo);
    PreparaDialogo(dialogo);
    struct Fila {
        QCheckBox *casilla;
        const char *icono;
        std::uint32_t modo;
    };
    const Fila filas[] = {{ui.CBFinal, "AccFinal", engine::SnapEnd},
                          {ui.CbMedio, "AccMedio", engine::SnapMiddle},
                          {ui.CbCentro, "AccCentro", engine::SnapCentre},
                          {ui.CbInsercion, "AccInsercion", engine::SnapInsertion},
                          {ui.CbPerpendicular, "AccPerpendicular", engine::SnapPerpendicular},
                          {ui.CBCerca, "AccCercano", engine::SnapNearest},
                          {ui.CBPunto, "AccPto", engine::SnapPoint},
                          {ui.CbCuadrante, "AccCuadrante", engine::SnapQuadrant},
                          {ui.Cbtangente, "AccTangente", engine::SnapTangent},
                          {ui.CBInterseccion, "AccInterseccion", engine::SnapIntersection}};
    const auto marca = [&](std::uint32_t modo) {
        for (const Fila &fila : filas)
            fila.casilla->setChecked(modo & fila.modo);
    };
    for (const Fila &fila : filas)
        fila.casilla->setIcon(Icono(fila.icono));
    // The standing ones, also while another one is forced for the next point.
    std::optional<std::uint32_t> &guardada = dibujo.aproximacionGuardada;
    const std::uint32_t actual = guardada.value_or(dibujo.documento().settings().snaps);
    marca(actual);
    ui.CBInterseccion->setChecked(actual >= engine::SnapIntersection); // values beyond it are none of the others
    QObject::connect(ui.BotonActTodo, &QPushButton::clicked, &dialogo, [&] { marca(~0u); });
    QObject::connect(ui.BotonDesactTodo, &QPushButton::clicked, &dialogo, [&] { marca(0); });
    if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return;

    std::uint32_t modo = 0;
    for (const Fila &fila : filas)
        if (fila.casilla->isChecked()) modo |= fila.modo;
    ajustes.Aproximacion = static_cast<int>(modo);
    if (guardada)
        guardada = modo;
    else
        dibujo.documento().changeSettings([modo](engine::Settings &valores) { valores.snaps = modo; });
    dibujo.MotorDibujo->refreshInput();
}
