// The box that asks for one line of text.
#pragma once

#include <QString>
#include <optional>

// Nothing when the user cancels; else what stands in the line, empty texts too.
std::optional<QString> PideTexto(const QString &titulo, const QString &indicacion, const QString &valor = {});
