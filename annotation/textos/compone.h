// The wording of numbered and coordinate texts, and the lines of paragraphs.
#pragma once

#include "textos/ajustes_texto.h"

QString Numerado(const AjustesTexto &valores); // the number in the place of the last %%, or before the text

QString TextoCoordenadas(engine::Point punto, int decimales, bool conZ);
struct CoordenadasTecleadas {
    QString texto;
    engine::Point punto;
};
// "3,5; 2", also in brackets and with a third one. Nothing: they are no coordinates.
std::optional<CoordenadasTecleadas> LeeCoordenadas(const QString &tecleado, bool conZ);

// One text for each line, down from the corner of a rectangle. With `ajusta` the lines run on up to a full stop, and
// each such paragraph is wrapped to the width.
std::vector<engine::Text> Lineas(const engine::Document &documento, const QStringList &memo, bool ajusta,
                                 engine::Point esquina, double ancho, const AjustesTexto &valores);
