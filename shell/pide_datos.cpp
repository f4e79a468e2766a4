// The box that asks for one line of text.
#include "pide_datos.h"

#include "dialogo.h"
#include "ui_pide_datos.h"
#include "ventana_principal.h"

std::optional<QString> PideTexto(const QString &titulo, const QString &indicacion, const QString &valor) {
    QDialog caja(FIni);
    Ui::FPidedatos ui;
    ui.setupUi(&caja);
    PreparaDialogo(caja);
    caja.setWindowTitle(titulo);
    caja.setMinimumWidth(caja.fontMetrics().horizontalAdvance(titulo) + 120); // beside the title bar's buttons
    ui.Label1->setText(indicacion);
    ui.Label1->setVisible(!indicacion.isEmpty());
    ui.Edit1->setText(valor);
    ui.Edit1->selectAll();
    if (FIni->ejecutor.espera(caja) != QDialog::Accepted) return {};
    return ui.Edit1->text();
}
