// The box that asks for one line of text.
#pragma once

#include <QString>
#include <functional>
#include <optional>

// Nothing when the user cancels; else what stands in the line, empty texts too.
std::optional<QString> PideTexto(const QString &titulo, const QString &indicacion, const QString &valor = {});
// A number, read by one of the functions of tecleado.h. The box stays open until there is one; `pedido` says what it
// has to be.
std::optional<double> PideNumero(const QString &titulo, const QString &indicacion, const QString &valor,
                                 const QString &pedido,
                                 const std::function<std::optional<double>(const QString &)> &lee);
