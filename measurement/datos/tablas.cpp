/*
 * Converts typed or chosen values to the field types of the rows, one overload for each, so that
 * PonCampo can fill a column by its name.
 */
#include "tablas.h"

namespace medicion::tablas {

static Medida numero(const QVariant &value) {
    if (value.isNull()) return {};
    if (value.typeId() != QMetaType::QString) return value.toDouble();
    bool valid = false;
    // Comma and point both mark decimals: " 2,5 " gives 2.5, but "1.234,5" becomes "1.234.5" and
    // so Null.
    const double number = value.toString().trimmed().replace(u',', u'.').toDouble(&valid);
    return valid ? Medida(number) : Medida();
}

void pon(const QVariant &value, QString &field) {
    field = value.toString().isEmpty() ? QString() : value.toString();
}
void pon(const QVariant &value, Medida &field) {
    field = numero(value);
}
void pon(const QVariant &value, Enlace &field) {
    const Medida number = numero(value);
    // Keys are whole, so a fraction is rounded.
    field = number ? Enlace(std::llround(*number)) : Enlace();
}
void pon(const QVariant &value, double &field) {
    // These fields can't be Null; without a valid number they get 1.
    field = numero(value).value_or(1);
}
void pon(const QVariant &value, int &field) {
    field = int(std::lround(numero(value).value_or(1)));
}
void pon(const QVariant &value, bool &field) {
    field = value.toBool();
}
void pon(const QVariant &value, qint64 &field) {
    field = value.toLongLong();
}

} // namespace medicion::tablas
