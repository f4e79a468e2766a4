#include "busqueda_texto.h"

#include <algorithm>

namespace {

// Capitals without accents; other letters than a to z and their accented vowels stay.
QString llana(QString text) {
    static constexpr QStringView accented = u"ÁáÉéÍíÓóÚú", plain = u"AAEEIIOOUU";
    for (QChar &c : text) {
        const qsizetype at = accented.indexOf(c);
        if (at >= 0)
            c = plain[at];
        else if (c >= u'a' && c <= u'z')
            c = c.toUpper();
    }
    return text;
}

} // namespace

BusquedaTexto::BusquedaTexto(const QString &wanted) : vacia(wanted.isEmpty()) {
    // Every second part stood in quotes.
    const QStringList parts = llana(wanted).split(u'"');
    for (qsizetype i = 0; i < parts.size(); ++i)
        palabras += i % 2 ? QStringList(parts[i]) : parts[i].split(u' ');
    palabras.removeAll(QString());
}

bool BusquedaTexto::coincideTextoSinAcentos(const QString &text) const {
    const QString plain = llana(text);
    return !vacia && !demasiadasPalabras() &&
           std::ranges::all_of(palabras, [&](const QString &word) { return plain.contains(word); });
}
