// The dialog of the command aliases.
#include "ayudas_dibujo.h"

#include "alias.h"
#include "avisos.h"
#include "comandos.h"
#include "dialogo.h"
#include "textos.h"
#include "traduccion.h"
#include "ui_edita_alias.h"
#include "ventana_principal.h"

#include <QHeaderView>

static bool esPalabraDeOtro(const QString &alias, const QString &clave) {
    const QString palabra = TraduceComandoInverso(alias);
    return !palabra.isEmpty() && palabra != clave &&
           std::ranges::any_of(TablaComandos(), [&](const Comando &comando) { return comando.clave == palabra; });
}

void EditaAlias(TForm1 &) {
    QDialog dialogo(FIni);
    const auto ui = PreparaDialogo<Ui::FAlias>(dialogo);
    TablaAlias tabla = ListaAliasPgp();
    ui.LEalias->setColumnCount(2);
    ui.LEalias->setHorizontalHeaderLabels({Traduce("Comando"), Traduce("Alias")});
    ui.LEalias->setRowCount(static_cast<int>(tabla.size()));
    ui.LEalias->verticalHeader()->hide();
    ui.LEalias->horizontalHeader()->setSectionResizeMode(0, QHeaderView::Stretch);
    ui.LEalias->setColumnWidth(1, 110);
    for (int fila = 0; fila < ui.LEalias->rowCount(); ++fila) {
        const auto &[clave, alias] = tabla[fila];
        auto *fija = new QTableWidgetItem(TraduceComando(clave)); // as the user types it
        fija->setFlags(Qt::ItemIsEnabled | Qt::ItemIsSelectable);
        ui.LEalias->setItem(fila, 0, fija);
        ui.LEalias->setItem(fila, 1, new QTableWidgetItem(alias));
    }
    if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return;

    QStringList ocupados;
    for (int fila = 0; fila < ui.LEalias->rowCount(); ++fila) {
        auto &[clave, alias] = tabla[fila];
        const QString nuevo = ui.LEalias->item(fila, 1)->text().trimmed();
        if (esPalabraDeOtro(nuevo, clave) && nuevo != alias)
            ocupados += nuevo;
        else
            alias = nuevo;
    }
    if (!ocupados.isEmpty())
        Avisa(Traduce("Ya es la palabra de otra orden y no puede ser un alias:") + ' ' + ocupados.join(", "));
    if (!GuardaAlias(tabla)) Avisa(Traduce("No se han podido guardar los alias en el archivo de alias."));
    if (const QStringList repetidos = CompruebaAliasRepetidos(); !repetidos.isEmpty()) Avisa(repetidos.join('\n'));
}
