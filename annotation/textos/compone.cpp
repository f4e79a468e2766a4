/*
 * Turns the settings of the text dialog into strings and into Text values with their positions.
 * The document is only read, for styles and measures; adding the results is up to the callers.
 * LeeCoordenadas also serves the dialog as a check of what was typed, and Lineas is run again and
 * again for a preview, so both have to stay free of side effects.
 */
#include "textos/compone.h"

#include "propiedades/textos_barra.h"
#include "render/fonts.h"
#include "unidades.h"

using namespace engine;

QString Numerado(const AjustesTexto &valores) {
    if (!valores.numero) return valores.texto;
    const qsizetype sitio = valores.texto.lastIndexOf("%%");
    const QString numero = QString::number(*valores.numero);
    // With number 7, "P-%%-A" gives "P-7-A" and "P" gives "7P". Of several marks only the last is
    // replaced: "%%/%%" gives "%%/7".
    return sitio < 0 ? numero + valores.texto : valores.texto.left(sitio) + numero + valores.texto.mid(sitio + 2);
}

namespace {

QString entreParentesis(const QString &x, const QString &y, const QString &z, bool conZ) {
    return '(' + x + ", " + y + (conZ ? ", " + z : QString()) + ')';
}

} // namespace

QString TextoCoordenadas(Point punto, int decimales, bool conZ) {
    return entreParentesis(FormatoFijo(punto.x, decimales), FormatoFijo(punto.y, decimales),
                           FormatoFijo(punto.z, decimales), conZ);
}

std::optional<CoordenadasTecleadas> LeeCoordenadas(const QString &tecleado, bool conZ) {
    QString limpio = tecleado;
    // Each sign becomes a space rather than vanishing, so the figures on its two sides are not run
    // together.
    for (const QChar signo : QString("/()"))
        limpio.replace(signo, ' ');
    const std::optional<Point> punto = LeePunto(limpio);
    if (!punto) return {};
    const QStringList partes = limpio.split(';');
    // The typed part stays if it reads as the same value once its comma is a point: "3,50; 2"
    // gives "(3.50, 2)". Otherwise the value that LeePunto found is written in its shortest form.
    const auto escrito = [&](qsizetype cual, double valor) { // with the decimals that were typed
        const QString parte = partes[cual].trimmed().replace(',', '.');
        return parte.toDouble() == valor ? parte : QString::number(valor, 'f', QLocale::FloatingPointShortest);
    };
    const QString z = partes.size() > 2 ? escrito(2, punto->z) : "0.0";
    return CoordenadasTecleadas{entreParentesis(escrito(0, punto->x), escrito(1, punto->y), z, conZ), *punto};
}

namespace {

// How much of a text's box lies on the left of its position, and how much above it.
double parteIzquierda(HAlign alineacion) {
    if (alineacion == HAlign::Left) return 0;
    return alineacion == HAlign::Right ? 1 : 0.5;
}
// Baseline counts like Bottom here: the whole height lies above the position.
double parteSuperior(VAlign alineacion) {
    if (alineacion == VAlign::Top) return 0;
    return alineacion == VAlign::Middle ? 0.5 : 1;
}

} // namespace

std::vector<Text> Lineas(const Document &documento, const QStringList &memo, bool ajusta, Point esquina, double ancho,
                         const AjustesTexto &valores) {
    // An empty first line means no text at all, even if later lines have some; value(0) also
    // covers an empty list.
    if (memo.value(0).isEmpty()) return {};
    const Text &formato = valores.formato;
    const double alto = AltoTexto(documento, formato);
    QStringList lineas = memo;
    if (ajusta) {
        // Multi-line texts have the width factor of their style.
        const TextStyle *estilo = documento.textStyles().find(formato.style);
        // The paragraph is measured with the factor of its style, but the lines get that of the
        // format, so the width is converted. For a width of 100, a style factor of 1 and a format
        // factor of 0.8, it wraps at 125, which the narrower letters bring back to 100.
        MultilineText parrafo{formato,
                              static_cast<float>(ancho * (estilo ? estilo->widthFactor : 1) / formato.widthFactor)};
        lineas.clear();
        for (const QString &linea : memo) {
            QString &texto = parrafo.text.string;
            texto += linea;
            // Lines gather until the text ends in a full stop. The last line is told by its
            // address, not its content, so a closing paragraph without a full stop is wrapped too.
            if (&linea != &memo.back() && !texto.endsWith('.')) continue;
            for (const QString &parte : fonts::lines(documento, parrafo))
                lineas += parte;
            texto.clear();
        }
    }
    const double paso = (ajusta ? alto : formato.height) * valores.interlineado;
    // The corner is the upper left one. Centred text in a width of 100 starts 50 to the right, and
    // with Middle it goes down by half of the text's height.
    const Point primera =
        esquina + Point{ancho * parteIzquierda(formato.horizontal), -alto * parteSuperior(formato.vertical)};
    std::vector<Text> textos;
    for (int i = 0; i < lineas.size(); ++i) {
        Text &texto = textos.emplace_back(formato);
        texto.string = lineas[i];
        texto.position = primera - Point{0, paso * i};
    }
    // Removed only after the positions are set, so that an empty line still leaves its gap.
    std::erase_if(textos, [](const Text &texto) { return texto.string.isEmpty(); });
    return textos;
}
