#include "unidades.h"

#include "ajustes.h"

#include <QComboBox>
#include <QLineEdit>
#include <QRegularExpression>
#include <cmath>
#include <numeric>

namespace {

QString textoDe(const QWidget *control) {
    if (const auto *edit = qobject_cast<const QLineEdit *>(control)) return edit->text();
    if (const auto *combo = qobject_cast<const QComboBox *>(control)) return combo->currentText();
    return {};
}

void escribe(QWidget *control, double value) {
    const bool feet = ajustes.UnidadesDibujo == PiesYPulgadas && control->property("longitud").toBool();
    const QVariant decimals = control->property("decimales");
    const QString text =
        feet ? TextoPiesPulgadas(value) : FormatoFijo(value, decimals.isValid() ? decimals.toInt() : Decimales);
    if (auto *edit = qobject_cast<QLineEdit *>(control))
        edit->setText(text);
    else if (auto *combo = qobject_cast<QComboBox *>(control))
        combo->setCurrentText(text);
}

} // namespace

double LeeNumero(const QString &text) {
    if (!text.contains(u'"') && !text.contains(u'\'')) return LeeNumeroDecimal(text);
    return LeePiesPulgadas(text) * FactoresUnidad[PiesYPulgadas] / FactoresUnidad[ajustes.UnidadesDibujo];
}

double LeeNumeroDecimal(const QString &text) {
    // With both signs in it, the comma parts: "1.234,56" is 1.56.
    static const QRegularExpression comma(R"(^\s*([-+]?)(\d*)[^,]*,(\d*))"), point(R"(^\s*([-+]?)(\d*)(?:\.(\d*))?)");
    const QRegularExpressionMatch parts = (text.contains(u',') ? comma : point).match(text);
    const double number = QString('0' + parts.captured(2) + '.' + parts.captured(3) + '0').toDouble();
    return parts.captured(1) == u"-" ? -number : number;
}

double LeePiesPulgadas(const QString &text) {
    static const QRegularExpression form(
        R"(^\s*(-?)\s*(?:([\d.,]+)\s*')?\s*(?:([\d.,]+)(?![\d/]))?(?:[\s-]*(\d+)/(\d+))?)");
    const QRegularExpressionMatch parts = form.match(text);
    double inches = 12 * LeeNumeroDecimal(parts.captured(2)) + LeeNumeroDecimal(parts.captured(3));
    if (const double denominator = parts.captured(5).toDouble(); denominator > 0)
        inches += parts.captured(4).toDouble() / denominator;
    return parts.captured(1).isEmpty() ? inches : -inches;
}

double LeeLongitud(const QString &text) {
    return LeeNumero(text) / ajustes.FactorUnidades();
}

QString FormateaNumero(double shown, int decimals) {
    return ajustes.UnidadesDibujo == PiesYPulgadas ? TextoPiesPulgadas(shown) : FormatoFijo(shown, decimals);
}

QString FormateaLongitud(double drawn, int decimals) {
    return FormateaNumero(drawn * ajustes.FactorUnidades(), decimals);
}

QString FormateaLongitudTecleada(const QString &text) {
    return FormateaNumero(std::abs(LeeNumero(text)));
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
    const QString text = QString::number(number, 'f', decimals);
    return text.startsWith(u'-') && text.toDouble() == 0 ? text.mid(1) : text;
}

void PonValorControl(QWidget *control, bool convert, double value) {
    escribe(control, convert ? value * ajustes.FactorUnidades() : value);
    control->setProperty("puesto", convert ? QVariantList{textoDe(control), value} : QVariantList());
}

double ValorControl(const QWidget *control) {
    return LeeNumero(textoDe(control));
}

double LongitudControl(const QWidget *control) {
    const QVariantList shown = control->property("puesto").toList(); // what stands there is rounded
    return shown.value(0) == textoDe(control) ? shown.value(1).toDouble() : LeeLongitud(textoDe(control));
}

void ReformateaNumero(QWidget *control, bool absolute) {
    const double value = ValorControl(control);
    escribe(control, absolute ? std::abs(value) : value);
}

double NormalizaAngulo(double degrees) {
    degrees = std::fmod(degrees, 180);
    if (degrees < 0) degrees += 180;
    return degrees >= 180 - 0.000005 ? 0 : degrees; // just under a half turn: the same direction as 0
}
