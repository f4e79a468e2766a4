// The box that asks for one line of text.
#include "pide_datos.h"

#include "dialogo.h"
#include "dialogos/campos.h"
#include "ui_pide_datos.h"
#include "ventana_principal.h"

namespace {

std::optional<QString> pide(const QString &titulo, const QString &indicacion, const QString &valor,
                            const std::function<bool(QLineEdit &)> &vale) {
    QDialog caja(FIni);
    const auto ui = PreparaDialogo<Ui::FPidedatos>(caja);
    caja.setWindowTitle(titulo);
    ui.Edit1->setMinimumWidth(std::max(ui.Edit1->minimumWidth(), // beside the title bar's buttons
                                       caja.fontMetrics().horizontalAdvance(titulo) + 100));
    ui.Label1->setText(indicacion);
    ui.Label1->setVisible(!indicacion.isEmpty());
    ui.Edit1->setText(valor);
    ui.Edit1->selectAll();
    QObject::connect(ui.botones, &QDialogButtonBox::accepted, &caja, [&] {
        if (vale(*ui.Edit1)) caja.accept();
    });
    if (FIni->ejecutor.espera(caja) != QDialog::Accepted) return {};
    return ui.Edit1->text();
}

} // namespace

std::optional<QString> PideTexto(const QString &titulo, const QString &indicacion, const QString &valor) {
    return pide(titulo, indicacion, valor, [](QLineEdit &) { return true; });
}

std::optional<double> PideNumero(const QString &titulo, const QString &indicacion, const QString &valor,
                                 const QString &pedido,
                                 const std::function<std::optional<double>(const QString &)> &lee) {
    const std::optional<QString> texto = pide(titulo, indicacion, valor, [&](QLineEdit &campo) {
        return Acepta(campo, lee(campo.text()).has_value(), pedido);
    });
    return texto ? lee(*texto) : std::nullopt;
}
