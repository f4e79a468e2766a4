// What every dialog of the program has in common.
#include "dialogo.h"

#include "traduccion.h"
#include "ventana_principal.h"

#include <QDialogButtonBox>
#include <QPushButton>
#include <QShortcut>

void PreparaDialogo(QDialog &dialogo) {
    TraduceFormulario(&dialogo);
    constexpr std::pair<QDialogButtonBox::StandardButton, const char *> nombres[] = {
        {QDialogButtonBox::Ok, "BAceptar"},
        {QDialogButtonBox::Cancel, "BCancelar"},
        {QDialogButtonBox::Apply, "BAplicar"},
        {QDialogButtonBox::Close, "BCerrar"}};
    for (const QDialogButtonBox *caja : dialogo.findChildren<QDialogButtonBox *>())
        for (const auto &[cual, nombre] : nombres)
            if (QPushButton *boton = caja->button(cual)) boton->setObjectName(nombre);
    auto *ayuda = new QShortcut(QKeySequence("F1"), &dialogo);
    QObject::connect(ayuda, &QShortcut::activated, FIni, &TFIni::Comandoayuda);
}
