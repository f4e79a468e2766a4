#include "texto_superficie.h"

#include "ajustes.h"
#include "numeros.h"
#include "unidades.h"

#include <QRegularExpression>

QString TextoSuperficie(double dibujada) {
    static const std::array<QStringView, 6> unidades{u"m²", u"cm²", u"mm²", u"ft²", u"in²", u"ft²"};
    constexpr int pie = 3;
    const double factor = ajustes.UnidadMostrada() == PiesYPulgadas ? ajustes.metrosPorUnidad() / FactoresUnidad[pie]
                                                                    : ajustes.FactorUnidades();
    return FormatoFijo(medicion::Redondeados(dibujada * factor * factor), 2) + ' ' +
           unidades[ajustes.UnidadMostrada()].toString();
}

std::optional<SuperficieLeida> LeeSuperficie(const QString &texto, const QString &unidad) {
    // The last number before a whole unit word.
    static const QRegularExpression forma(
        QStringLiteral("(-?\\d[\\d.,]*|-?[.,]\\d+)[^\\d.,]*(?<!\\p{L})(m²|cm²|mm²|ft²|in²)"));
    for (auto hallados = forma.globalMatch(texto); hallados.hasNext();) {
        const QRegularExpressionMatch hallado = hallados.next();
        const Leido numero = LeeNumeroDecimal(hallado.captured(1));
        if (numero && (unidad.isEmpty() || hallado.captured(2) == unidad))
            return SuperficieLeida{*numero, hallado.captured(2)};
    }
    return {};
}
