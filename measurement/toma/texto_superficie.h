// Areas as texts of the drawing: "12.35 m²".
#pragma once

#include <QString>
#include <optional>

QString TextoSuperficie(double dibujada); // of an area in drawing units, in the unit that lengths are shown in

struct SuperficieLeida {
    double numero;
    QString unidad;
};
// None: the text holds no area, or not in that unit. An empty one stands for any.
std::optional<SuperficieLeida> LeeSuperficie(const QString &texto, const QString &unidad = {});
