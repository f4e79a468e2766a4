// The box that asks for the name of a file to be written.
#pragma once

#include <QString>

class QWidget;

// Empty when the user cancels. The name has this ending whatever was typed, and a file that is there may be replaced.
// `sustituyeFinal`: "Plano 1.50" has an ending that gives way, else it is kept as a name.
QString PideDestino(QWidget *encima, const QString &titulo, const QString &propuesto, const QString &filtro,
                    const QString &final, bool sustituyeFinal = true);
