// What every dialog of the program has in common. Called after setupUi(), before it is shown.
#pragma once

#include <QDialog>

// Its words in the language of the interface, the buttons' names (BAceptar, BCancelar …), and F1 for help.
void PreparaDialogo(QDialog &dialogo);
