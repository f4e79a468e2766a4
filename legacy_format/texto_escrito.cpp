#include "texto_escrito.h"

#include "codigos_vkd.h"
#include "files/code_pages.h"
#include "render/fonts.h"

#include <QRegularExpression>
#include <bit>

using namespace engine;

namespace vkd {
namespace {

constexpr int ansi = 1252;

// `signoAntiguo`: the sign for a diameter has the number that "í" has today.
QByteArray letras(QStringView texto, bool signoAntiguo) {
    static const QRegularExpression signos("%%([a-z])", QRegularExpression::CaseInsensitiveOption);
    const auto letra = [&](qsizetype i) { return i >= 0 && i < texto.size() && texto[i].isLetter(); };
    QByteArray bytes;
    qsizetype desde = 0;
    const auto copia = [&](qsizetype hasta) { bytes += files::toCodePage(texto.sliced(desde, hasta - desde), ansi); };
    for (auto i = signos.globalMatch(texto.toString()); i.hasNext();) {
        const QRegularExpressionMatch signo = i.next();
        copia(signo.capturedStart());
        desde = signo.capturedEnd();
        switch (signo.captured(1)[0].toLower().unicode()) {
        case 'c': // beside a letter it would be read as one
            bytes += signoAntiguo && !letra(signo.capturedStart() - 1) && !letra(desde) ? '\xED' : '\xD8';
            break;
        case 'd':
            bytes += '\xB0';
            break;
        case 'p':
            bytes += '\xB1';
            break;
        }
    }
    copia(texto.size());
    return bytes.first(std::min<qsizetype>(bytes.size(), Texto::letras));
}

// Made by the reader for a font number of an older drawing.
bool deDibujoAntiguo(const TextStyle &estilo) {
    static const QRegularExpression nombre("^Varko\\d+$");
    return nombre.match(estilo.name).hasMatch();
}

int fuenteDe(const Document &documento, const TextStyle &estilo, bool conAncho) {
    for (int i = 1; i <= int(fuentesAntiguas.size()) && deDibujoAntiguo(estilo); ++i)
        if (estilo.font == fuentesAntiguas[i - 1] && estilo.look == (i == fuenteCursiva ? TextStyle::Italic : 0))
            return i;
    const int fuente = MapShxFontName(documento, estilo.font);
    // Below 0 it keeps bold and italic letters, and no width of its own.
    return fuente < 0 && conAncho ? -fuente + int(fuentesAntiguas.size()) : fuente;
}

std::uint32_t aspecto(const TextStyle &estilo) {
    return (estilo.look & TextStyle::Italic ? 1 : 0) | (estilo.look & TextStyle::Bold ? 1 << 8 : 0) |
           (estilo.look & TextStyle::Underline ? 1 << 16 : 0);
}

} // namespace

int MapShxFontName(const Document &documento, const QString &fuente) {
    static const std::pair<const char *, int> conocidas[] = {{"txt", 1},     {"simples", 2}, {"simplex", 2},
                                                             {"complex", 3}, {"ita(lic", 5}, {"italic", 5}};
    if (fuente.size() > 3 && fuente[fuente.size() - 4] == '.') {
        const QString nombre = fuente.chopped(4).toLower();
        const auto suya = std::ranges::find(conocidas, nombre, [](const auto &c) { return QString(c.first); });
        return suya == std::end(conocidas) ? 1 : suya->second;
    }
    int sitio = 0;
    for (const TextStyle &estilo : documento.textStyles()) {
        ++sitio;
        if (estilo.font == fuente) return -sitio;
    }
    return 1;
}

// The reader gives it back as it is.
Texto EscribeTexto(const Document &documento, const Text &texto, bool enBloque) {
    // What keeps its height on paper has that of the scale in which it is printed.
    const PrintSettings &papel = documento.layouts()[documento.activeLayout()].print;
    const double porMm = papel.paperMm > 0 ? papel.drawingUnits / papel.paperMm : 0;
    const double alto = fonts::height(documento, texto, porMm);
    const TextStyle *estilo = documento.textStyles().find(texto.style);
    if (!(alto > 0) || !estilo) return {};

    const int fuente = fuenteDe(documento, *estilo, enBloque || texto.widthFactor != 1);
    const bool antigua = fuente > 0;
    const fonts::Corners caja = fonts::corners(documento, texto, porMm);
    const double largo = distance(caja[2], caja[3]);
    Texto r{.rotacion = static_cast<float>(texto.rotation),
            .alto = static_cast<float>(antigua ? alto / 0.67 : alto),
            .fuente = static_cast<float>(fuente),
            .largo = static_cast<float>(largo),
            .texto = letras(texto.string, antigua && !enBloque)};
    r.cuantas = static_cast<float>(r.texto.size());
    r.ancho = antigua ? std::bit_cast<std::uint32_t>(
                            static_cast<float>(texto.widthFactor * r.alto / AnchoFuenteAntigua(fuente, enBloque)))
                      : aspecto(*estilo);

    // Its point lies at the left, a little above the base line, or above the letters.
    Text enLinea = texto;
    enLinea.vertical = VAlign::Baseline;
    const Point hacia{-std::sin(texto.rotation), std::cos(texto.rotation)};
    const double linea = dot(caja[0] - fonts::corners(documento, enLinea, porMm)[0], hacia);
    const double atras = texto.horizontal == HAlign::Right ? largo : texto.horizontal == HAlign::Centre ? largo / 2 : 0;
    const Point punto = texto.position + Transform::rotate({}, texto.rotation)(
                                             Point{-atras, linea + 0.12 * r.alto + (antigua ? 0 : alto)});
    r.x = static_cast<float>(punto.x);
    r.y = static_cast<float>(punto.y);
    return r;
}

} // namespace vkd
