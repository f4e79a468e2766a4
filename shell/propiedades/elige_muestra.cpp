// A list of pictures with names to choose one from.
#include "elige_muestra.h"

#include "dialogo.h"
#include "ui_elige_muestra.h"
#include "ventana_principal.h"

// Rows are added in the order of `muestras`, so the row returned is an index into that vector.
// Accepting with no current row, as with an empty list, counts as a cancel.
std::optional<int> EligeMuestra(QWidget *encima, const QString &titulo, const std::vector<Muestra> &muestras,
                                int inicial) {
    QDialog dialogo(encima->window());
    const auto ui = PreparaDialogo<Ui::FMuestras>(dialogo);
    dialogo.setWindowTitle(titulo);
    ui.Muestras->setIconSize(tallaMuestra);
    for (const auto &[imagen, nombre] : muestras)
        new QListWidgetItem(imagen, nombre, ui.Muestras);
    ui.Muestras->setCurrentRow(inicial);
    if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted || ui.Muestras->currentRow() < 0) return {};
    return ui.Muestras->currentRow();
}
