// Prepares a dialog after setupUi(), before it is shown: translation, size, keys, help, check of its numbers.
#pragma once

#include <QDialog>

// Its words in the language of the interface, the buttons' names (BAceptar, BCancelar …), and F1 for help.
void PreparaDialogo(QDialog &dialogo);

// The same for a new dialog, with the controls of its form.
template <class Formulario>
Formulario PreparaDialogo(QDialog &dialogo) {
    Formulario ui;
    ui.setupUi(&dialogo);
    PreparaDialogo(dialogo);
    return ui;
}
