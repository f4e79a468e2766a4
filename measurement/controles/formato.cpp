#include "formato.h"

#include "ajustes.h"
#include "tecleado.h"

#include <QLocale>

namespace medicion {

namespace {

// Written as in Spanish, but with a point from 1.000 on, where that locale begins at 10.000.
const QLocale &espanol() {
    static const QLocale locale(QLocale::German, QLocale::Germany);
    return locale;
}

int decimales(Formato formato, double valor) {
    if (formato == Formato::Precio) return Decimales(valor);
    return formato == Formato::Entero && valor == std::floor(valor) ? 0 : 2;
}

Leido numeroDe(const QString &texto, Formato formato) {
    if (formato == Formato::Longitud)
        if (const Leido pulgadas = LeePiesPulgadas(texto)) return *pulgadas * FactoresUnidad[PiesYPulgadas];
    const bool dinero = formato == Formato::Precio || formato == Formato::Presupuesto;
    const Leido numero = LeeNumeroDecimal(dinero ? SinUnidad(texto, "€") : texto);
    const bool entero = numero && LeeEntero(texto) == *numero;
    return formato != Formato::Entero || entero ? numero : Leido();
}

} // namespace

QString TextoDe(const QVariant &valor, Formato formato) {
    if (valor.isNull() || !EsNumero(formato)) return valor.toString();
    const double numero = formato == Formato::Precio ? valor.toDouble() : Redondeados(valor.toDouble());
    const QString texto = espanol().toString(numero, 'f', decimales(formato, numero));
    if (formato == Formato::Porcentaje) return texto + " %";
    return formato == Formato::Precio || formato == Formato::Presupuesto ? texto + " €" : texto;
}

QString TextoParaEditar(const QVariant &valor, Formato formato) {
    if (valor.isNull() || !EsNumero(formato)) return valor.toString();
    return QString::number(valor.toDouble(), 'g', 12).replace('.', ',');
}

QVariant ValorDe(const QString &tecleado, Formato formato, const QVariant &antes) {
    const QString texto = tecleado.trimmed();
    if (texto.isEmpty()) return {};
    if (formato == Formato::Codigo) return texto.toUpper();
    if (!EsNumero(formato)) return texto;
    const Leido numero = numeroDe(texto, formato);
    return numero ? *numero : antes;
}

} // namespace medicion
