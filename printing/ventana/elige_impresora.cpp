// The choice of a printer.
#include "elige_impresora.h"

#include "dialogo.h"
#include "impresoras.h"
#include "ui_elige_impresora.h"

using namespace engine;

bool EligeImpresora(QWidget *encima, PrintSettings &papel, bool porPapel) {
    QDialog dialogo(encima);
    Ui::FImpresoras ui;
    ui.setupUi(&dialogo);
    PreparaDialogo(dialogo);

    const QStringList impresoras = QStringList{QString()} + Impresoras();
    std::vector<Papel> papeles;
    QSizeF elegida = papel.paperSize;
    const auto rellena = [&](int impresora) {
        papeles = Papeles(impresoras.value(impresora));
        const QSignalBlocker callada(ui.Papeles);
        ui.Papeles->clear();
        int fila = -1, a4 = 0;
        for (const Papel &p : papeles) {
            ui.Papeles->addItem(
                QString("%1   %2 × %3 mm").arg(p.nombre).arg(qRound(p.medida.width())).arg(qRound(p.medida.height())));
            const QSizeF resto = p.medida - elegida;
            if (std::abs(resto.width()) < 1 && std::abs(resto.height()) < 1) fila = ui.Papeles->count() - 1;
            if (p.nombre == "A4") a4 = ui.Papeles->count() - 1;
        }
        ui.Papeles->setCurrentRow(fila >= 0 ? fila : a4);
    };
    for (const QString &impresora : impresoras)
        ui.Impresoras->addItem(NombreImpresora(impresora));
    ui.Impresoras->setCurrentRow(std::max(0, int(impresoras.indexOf(papel.printer))));
    rellena(ui.Impresoras->currentRow());
    QObject::connect(ui.Impresoras, &QListWidget::currentRowChanged, &dialogo, rellena);
    QObject::connect(ui.Papeles, &QListWidget::currentRowChanged, &dialogo, [&](int fila) {
        if (fila >= 0) elegida = papeles[fila].medida;
    });
    (porPapel ? ui.Papeles : ui.Impresoras)->setFocus();
    if (dialogo.exec() != QDialog::Accepted) return false;

    papel.printer = impresoras.value(ui.Impresoras->currentRow());
    if (const int fila = ui.Papeles->currentRow(); fila >= 0) {
        papel.paper = papeles[fila].nombre;
        papel.paperSize = papeles[fila].medida;
    }
    return true;
}
