#include "texto_escrito.h"

#include "codigos_vkd.h"
#include "files/code_pages.h"
#include "files/exchange/portable.h"
#include "render/fonts.h"

#include <QRegularExpression>
#include <bit>

using namespace engine;

namespace vkd {
namespace {

constexpr int ansi = 1252;

// The older sign for a diameter has the number that "í" has today: beside a letter it would be read as one.
QByteArray letras(QString texto, bool antigua) {
    static const QRegularExpression diametro("%%c", QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression aparte("(?<!\\p{L})%%c(?!\\p{L})", QRegularExpression::CaseInsensitiveOption);
    if (antigua) texto.replace(aparte, "í").replace(diametro, "Ø");
    return files::toCodePage(texto, ansi);
}

std::uint32_t aspecto(const TextStyle &estilo) {
    return (estilo.look & TextStyle::Italic ? 1 : 0) | (estilo.look & TextStyle::Bold ? 1 << 8 : 0) |
           (estilo.look & TextStyle::Underline ? 1 << 16 : 0);
}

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

int fuenteDe(const Document &documento, const TextStyle &estilo, ClaseTexto clase) {
    if (clase == ClaseTexto::Atributo) return MapShxFontName(documento, estilo.font);
    return clase == ClaseTexto::Bloque ? 1 : 2;
}

// How far the point of a record lies above that of the text, in heights.
double arribaDe(VAlign vertical, bool antigua) {
    if (vertical == VAlign::Top) return antigua ? -1 : 0.8;
    if (vertical == VAlign::Middle) return antigua ? -0.35 : 0.7;
    return antigua ? 0.08 : 1.63;
}

} // namespace

// The older program shows letters of these sizes like ours. Read back, a text is lower and wider.
Texto EscribeTexto(const Document &documento, const Text &texto, ClaseTexto clase) {
    // A text that keeps its height on paper gets the one that it has at the scale of printing.
    const double porMm = files::unitsPerMm(documento, documento.space());
    const double alto = fonts::height(documento, texto, porMm);
    const TextStyle *estilo = documento.textStyles().find(texto.style);
    if (!(alto > 0) || !estilo) return {};

    const int fuente = fuenteDe(documento, *estilo, clase);
    const bool antigua = fuente > 0;
    const fonts::Corners caja = fonts::corners(documento, texto, porMm);
    const double largo = distance(caja[2], caja[3]);
    Texto r{.rotacion = static_cast<float>(texto.rotation),
            .alto = static_cast<float>(alto * (antigua ? 1 : 1.6)),
            .fuente = static_cast<float>(fuente),
            .largo = static_cast<float>(largo),
            .texto = letras(texto.string, clase == ClaseTexto::Dibujo).left(Texto::letras)};
    r.cuantas = static_cast<float>(r.texto.size());
    const double ancho = 0.6 * alto * (fuente == 1 ? 0.8 : 1);
    r.ancho = antigua ? std::bit_cast<std::uint32_t>(static_cast<float>(texto.widthFactor * ancho)) : aspecto(*estilo);

    double atras = 0;
    if (texto.horizontal == HAlign::Centre) atras = largo / 2;
    if (texto.horizontal == HAlign::Right) atras = largo;
    const Point aparte{-atras, alto * arribaDe(texto.vertical, antigua)};
    const Point punto = texto.position + Transform::rotate({}, texto.rotation)(aparte);
    r.x = static_cast<float>(punto.x);
    r.y = static_cast<float>(punto.y);
    return r;
}

} // namespace vkd
