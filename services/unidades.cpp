#include "unidades.h"

#include "ajustes.h"
#include "document/number_look.h"

#include <QComboBox>
#include <QLineEdit>
#include <cmath>
#include <numeric>

namespace {

QString textoDe(const QWidget *control) {
    if (const auto *edit = qobject_cast<const QLineEdit *>(control)) return edit->text();
    if (const auto *combo = qobject_cast<const QComboBox *>(control)) return combo->currentText();
    return {};
}

QString textoPara(const QWidget *control, double value) {
    const bool feet = ajustes.UnidadMostrada() == PiesYPulgadas && control->property("longitud").toBool();
    const QVariant decimals = control->property("decimales");
    if (feet) return TextoPiesPulgadas(value);
    const QString text = FormatoFijo(value, decimals.isValid() ? decimals.toInt() : Decimales);
    const bool nothing = std::abs(value) < 1e-6;
    return nothing || text.toDouble() != 0 ? text : FormatoFijo(value, 6); // little is not nothing
}

} // namespace

QString FormateaNumero(double shown, int decimals) {
    return ajustes.UnidadMostrada() == PiesYPulgadas ? TextoPiesPulgadas(shown) : FormatoFijo(shown, decimals);
}

QString FormateaLongitud(double drawn, int decimals) {
    return FormateaNumero(drawn * ajustes.FactorUnidades(), decimals);
}

QString TextoPiesPulgadas(double inches) {
    if (inches == 0) return "0";
    // Cut to 1/256, with room for what a length in metres loses on its way.
    const auto parts = static_cast<long long>((std::abs(inches) + 1e-6) * 256);
    const long long whole = parts / 256, fraction = parts % 256, common = std::gcd(fraction, 256);
    QString text = QString("%1%2' %3").arg(inches < 0 && parts ? "-" : "").arg(whole / 12).arg(whole % 12);
    if (fraction) text += QString("-%1/%2").arg(fraction / common).arg(256 / common);
    return text + '"';
}

QString FormatoFijo(double number, int decimals) {
    const QString text = engine::fixedDecimals(number, decimals);
    return text.startsWith(u'-') && text.toDouble() == 0 ? text.mid(1) : text;
}

void PonValorControl(QWidget *control, bool convert, double value) {
    PonTextoControl(control, textoPara(control, convert ? value * ajustes.FactorUnidades() : value), value);
}

void PonTextoControl(QWidget *control, const QString &text, double value) {
    if (auto *edit = qobject_cast<QLineEdit *>(control))
        edit->setText(text);
    else if (auto *combo = qobject_cast<QComboBox *>(control))
        combo->setCurrentText(text);
    control->setProperty("puesto", QVariantList{text, value});
}

Leido LeeControl(const QWidget *control) {
    const QString text = textoDe(control);
    if (const QVariantList put = control->property("puesto").toList(); !put.isEmpty() && put[0] == text)
        return put[1].toDouble();
    if (control->property("longitud").toBool()) return LeeLongitud(text);
    const Leido value = control->property("unidad") == "°" ? LeeAngulo(text) : LeeNumeroDecimal(text);
    const QVariant decimals = control->property("decimales");
    const bool whole = decimals.isValid() && decimals.toInt() == 0;
    return value && whole ? std::trunc(*value) : value;
}

double ValorControl(const QWidget *control) {
    return LeeControl(control).value_or(control->property("puesto").toList().value(1).toDouble());
}

void ReformateaNumero(QWidget *control, bool absolute) {
    if (const Leido value = LeeControl(control))
        PonValorControl(control, control->property("longitud").toBool(), absolute ? std::abs(*value) : *value);
}

double NormalizaAngulo(double degrees) {
    degrees = std::fmod(degrees, 180);
    if (degrees < 0) degrees += 180;
    return degrees >= 180 - 0.000005 ? 0 : degrees; // just under a half turn: the same direction as 0
}
