#include "consulta/busqueda_texto.h"

namespace {

// Capitals without accents; other letters than a to z and their accented vowels stay.
QString llana(QString texto) {
    static constexpr QStringView acentuadas = u"ÁáÉéÍíÓóÚú", llanas = u"AAEEIIOOUU";
    for (QChar &letra : texto) {
        const qsizetype cual = acentuadas.indexOf(letra);
        if (cual >= 0)
            letra = llanas[cual];
        else if (letra >= u'a' && letra <= u'z')
            letra = letra.toUpper();
    }
    return texto;
}

} // namespace

BusquedaTexto::BusquedaTexto(const QString &buscado) : vacia(buscado.isEmpty()) {
    // Every second part stood in quotes.
    const QStringList partes = llana(buscado).split(u'"');
    for (qsizetype i = 0; i < partes.size(); ++i)
        palabras += i % 2 ? QStringList(partes[i]) : partes[i].split(u' ');
    palabras.removeAll(QString());
}

bool BusquedaTexto::coincideTextoSinAcentos(const QString &texto) const {
    const QString llano = llana(texto);
    return !vacia && !demasiadasPalabras() &&
           std::ranges::all_of(palabras, [&](const QString &palabra) { return llano.contains(palabra); });
}
