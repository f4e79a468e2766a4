// The choice of a printer.
#include "elige_impresora.h"

#include "dialogo.h"
#include "impresoras.h"
#include "ui_elige_impresora.h"

#include <QPrinterInfo>

using namespace engine;

bool EligeImpresora(QWidget *encima, PrintSettings &papel, bool porPapel) {
    QDialog dialogo(encima);
    const auto ui = PreparaDialogo<Ui::FImpresoras>(dialogo);

    // The PDF entry comes first, and the rows of the list match the indexes here.
    const QStringList impresoras = QStringList{QString()} + QPrinterInfo::availablePrinterNames();
    std::vector<Papel> papeles;
    // The size is remembered, not the row, so that the same paper is found again when another
    // printer lists it elsewhere or under another name.
    QSizeF elegida = papel.paperSize;
    const auto rellena = [&](int impresora) {
        papeles = Papeles(impresoras.value(impresora));
        // Clearing and refilling would otherwise report row changes and overwrite elegida before
        // it has been looked up.
        const QSignalBlocker callada(ui.Papeles);
        ui.Papeles->clear();
        const auto cual = [&](const std::vector<Papel> &en) {
            return std::ranges::find_if(en, [&](const Papel &p) {
                // Under 1 mm of difference each way is the same paper: 209.9 × 297.4 matches 210 ×
                // 297.
                const QSizeF resto = p.medida - elegida;
                return std::abs(resto.width()) < 1 && std::abs(resto.height()) < 1;
            });
        };
        // A size of its own stays; one that is only too large for this printer gives way.
        const std::vector<Papel> usuales = Papeles({});
        // An A0 on a printer that lacks it is among the usual sizes, so it is not added and A4 is
        // chosen below. A 500 × 700 is in neither list and gets a row.
        if (cual(papeles) == papeles.end() && cual(usuales) == usuales.end()) papeles.push_back({papel.paper, elegida});
        for (const Papel &p : papeles)
            ui.Papeles->addItem(
                QString("%1   %2 × %3 mm").arg(p.nombre).arg(qRound(p.medida.width())).arg(qRound(p.medida.height())));
        auto fila = cual(papeles);
        if (fila == papeles.end()) fila = std::ranges::find(papeles, QString("A4"), &Papel::nombre);
        ui.Papeles->setCurrentRow(fila == papeles.end() ? 0 : int(fila - papeles.begin()));
    };
    for (const QString &impresora : impresoras)
        ui.Impresoras->addItem(NombreImpresora(impresora));
    // A printer that is not in the list gives -1, and so the first row, PDF.
    ui.Impresoras->setCurrentRow(std::max(0, int(impresoras.indexOf(papel.printer))));
    rellena(ui.Impresoras->currentRow());
    QObject::connect(ui.Impresoras, &QListWidget::currentRowChanged, &dialogo, rellena);
    QObject::connect(ui.Papeles, &QListWidget::currentRowChanged, &dialogo, [&](int fila) {
        if (fila >= 0) elegida = papeles[fila].medida;
    });
    (porPapel ? ui.Papeles : ui.Impresoras)->setFocus();
    if (dialogo.exec() != QDialog::Accepted) return false;

    papel.printer = impresoras.value(ui.Impresoras->currentRow());
    // With no paper listed the row is -1, and the paper stays as it was. Nothing is written to
    // papel before the user accepts.
    if (const int fila = ui.Papeles->currentRow(); fila >= 0) {
        papel.paper = papeles[fila].nombre;
        papel.paperSize = papeles[fila].medida;
    }
    return true;
}
