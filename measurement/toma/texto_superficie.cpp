#include "texto_superficie.h"

#include "ajustes.h"
#include "numeros.h"
#include "unidades.h"

#include <QRegularExpression>

static constexpr std::array<QStringView, 6> unidades{u"m²", u"cm²", u"mm²", u"ft²", u"in²", u"ft²"};
// The last number before a whole unit word.
static const QRegularExpression
    forma(QStringLiteral("(-?\\d[\\d.,]*|-?[.,]\\d+)[^\\d.,]*(?<!\\p{L})(m²|cm²|mm²|ft²|in²)"));

QString TextoSuperficie(double dibujada) {
    constexpr int pie = 3;
    const double factor = ajustes.UnidadMostrada() == PiesYPulgadas ? ajustes.metrosPorUnidad() / FactoresUnidad[pie]
                                                                    : ajustes.FactorUnidades();
    return FormatoFijo(medicion::Redondeados(dibujada * factor * factor), 2) + ' ' +
           unidades[ajustes.UnidadMostrada()].toString();
}

std::optional<SuperficieLeida> LeeSuperficie(const QString &texto, const QString &unidad) {
    for (auto hallados = forma.globalMatch(texto); hallados.hasNext();) {
        const QRegularExpressionMatch hallado = hallados.next();
        const Leido numero = LeeNumeroDecimal(hallado.captured(1));
        if (numero && (unidad.isEmpty() || hallado.captured(2) == unidad))
            return SuperficieLeida{*numero, hallado.captured(2)};
    }
    return {};
}

QString ConSuperficie(const QString &texto, double dibujada) {
    const QRegularExpressionMatch hallado = forma.match(texto);
    if (!hallado.hasMatch()) return texto;
    const auto unidad = std::ranges::find(unidades, hallado.captured(2)) - unidades.begin();
    const double factor = ajustes.metrosPorUnidad() / FactoresUnidad[std::size_t(unidad)];
    const QString antes = hallado.captured(1);
    const auto coma = std::max(antes.lastIndexOf(u'.'), antes.lastIndexOf(u','));
    const int decimales = coma < 0 ? 0 : int(antes.size() - coma - 1);
    const double area = dibujada * factor * factor;
    QString nuevo = FormatoFijo(decimales == 2 ? medicion::Redondeados(area) : area, decimales);
    if (coma >= 0) nuevo.replace(u'.', antes[coma]);
    return QString(texto).replace(hallado.capturedStart(1), antes.size(), nuevo);
}
