// The dialog of the grid: its limits, also picked in the drawing, and its spacing.
#include "ayudas_dibujo.h"

#include "campos.h"
#include "dialogo.h"
#include "seleccion.h"
#include "traduccion.h"
#include "ui_edita_rejilla.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using engine::Point;

void EditaRejilla(TForm1 &dibujo) {
    QDialog dialogo(FIni);
    const auto ui = PreparaDialogo<Ui::FRejilla>(dialogo);
    PreparaLongitudes(dialogo, true);
    const auto pon = [](QLineEdit *x, QLineEdit *y, Point valor) {
        PonValorControl(x, true, valor.x);
        PonValorControl(y, true, valor.y);
    };
    const auto lee = [](const QLineEdit *x, const QLineEdit *y) { return Point{ValorControl(x), ValorControl(y)}; };
    const engine::Settings &antes = dibujo.documento().settings();
    pon(ui.EditRejX1, ui.EditRejY1, antes.gridLimits.empty() ? Point{} : antes.gridLimits.min);
    pon(ui.EditRejX2, ui.EditRejY2, antes.gridLimits.empty() ? Point{} : antes.gridLimits.max);
    pon(ui.EditRejEspX, ui.EditRejEspY, {antes.gridX, antes.gridY});

    QObject::connect(ui.BPuntoBase, &QPushButton::clicked, &dialogo, [&] {
        const EligeEnDibujo elige(dialogo);
        if (const auto esquinas = PideEsquinas(*dibujo.MotorDibujo, engine::Band::Rectangle)) {
            pon(ui.EditRejX1, ui.EditRejY1, esquinas->first);
            pon(ui.EditRejX2, ui.EditRejY2, esquinas->second);
        }
    });
    const auto separa = [](QLineEdit *campo) {
        return Acepta(*campo, ValorControl(campo) > 0, Traduce("Una distancia mayor que 0"));
    };
    AceptaSi(dialogo, [&] { return separa(ui.EditRejEspX) && separa(ui.EditRejEspY); });
    if (FIni->ejecutor.espera(dialogo, false) != QDialog::Accepted) return;

    dibujo.documento().changeSettings([&](engine::Settings &valores) {
        const Point desde = lee(ui.EditRejX1, ui.EditRejY1), hasta = lee(ui.EditRejX2, ui.EditRejY2);
        const Point cada = lee(ui.EditRejEspX, ui.EditRejEspY);
        valores.gridX = cada.x;
        valores.gridY = cada.y;
        valores.gridBase = desde;
        valores.gridShown = true;
        valores.gridLimits = desde == hasta ? engine::Box() : engine::Box(desde, hasta);
    });
}
