// Printers and their papers. PDF is the one that is always there; its name in the settings is empty.
#pragma once

#include "document/document.h"

struct Papel {
    QString nombre;
    QSizeF medida; // mm, upright
};

QString NombreImpresora(const QString &impresora);
std::vector<Papel> Papeles(const QString &impresora);

// To the layout's printer. What went wrong, in the user's words; nothing when it is done or was stopped.
QString ImprimeEnPapel(const engine::Document &documento, engine::LayoutId presentacion,
                       const std::function<bool(double)> &progreso);
