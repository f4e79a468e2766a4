// The dialogs "Borrado de Capas" and "Copia de Capas".
#include "ordenes_anotacion.h"

#include "capas/capas_enteras.h"
#include "dialogo.h"
#include "registro.h"
#include "ui_borra_capas.h"
#include "ui_copia_capas.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QPushButton>

using namespace engine;

namespace {

std::vector<LayerId> elegidas(const Document &documento, const QListWidget &lista) {
    std::vector<LayerId> capas;
    for (const QListWidgetItem *fila : lista.selectedItems())
        capas.push_back(documento.layers().id(fila->text()));
    return capas;
}

void abreBorraCapas(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    QDialog dialogo(FIni);
    const auto ui = PreparaDialogo<Ui::FBorracapa>(dialogo);
    for (const Layer &capa : documento.layers())
        if (capa.id != documento.current().layer && capa.id != documento.layers().at(0).id)
            ui.ListBox1->addItem(capa.name);
    QPushButton *aceptar = ui.botones->button(QDialogButtonBox::Ok);
    const auto activaAceptar = [&] { aceptar->setEnabled(!ui.ListBox1->selectedItems().isEmpty()); };
    QObject::connect(ui.ListBox1, &QListWidget::itemSelectionChanged, &dialogo, activaAceptar);
    activaAceptar();
    if (FIni->ejecutor.espera(dialogo) == QDialog::Accepted) BorraCapas(documento, elegidas(documento, *ui.ListBox1));
}

void abreCopiaCapas(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    QDialog dialogo(FIni);
    const auto ui = PreparaDialogo<Ui::FCopiacapa>(dialogo);
    for (const Layer &capa : documento.layers()) {
        ui.ListBox1->addItem(capa.name);
        ui.ComboCapaDestino->addItem(capa.name);
    }
    ui.ComboCapaDestino->model()->sort(0);
    ui.ComboCapaDestino->setCurrentIndex(-1);
    QPushButton *aceptar = ui.botones->button(QDialogButtonBox::Ok);
    const auto activaAceptar = [&] { aceptar->setEnabled(!ui.ComboCapaDestino->currentText().trimmed().isEmpty()); };
    QObject::connect(ui.ComboCapaDestino, &QComboBox::editTextChanged, &dialogo, activaAceptar);
    activaAceptar();
    if (FIni->ejecutor.espera(dialogo) == QDialog::Accepted)
        CopiaCapas(documento, elegidas(documento, *ui.ListBox1), ui.ComboCapaDestino->currentText().trimmed());
}

} // namespace

void RegistraCapasEnteras(Registro &registro) {
    registro.accion("TBItem114", abreBorraCapas);
    registro.accion("TBItem115", abreCopiaCapas);
}
