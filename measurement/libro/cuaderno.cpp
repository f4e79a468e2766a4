/*
 * Builds an .xlsx file with libxlsxwriter and gives back its bytes. Cuaderno owns the workbook and
 * keeps one format for each different Aspecto; Hoja writes the cells of one sheet with those
 * formats and remembers the widest text measured in each column. The order of calls matters: cells
 * first, then column widths, then page breaks, and the print setup last, since it reads the total
 * width and whether there are breaks. termina closes the workbook, so nothing can be written after
 * it.
 */
#include "cuaderno.h"

#include "traduccion.h"

#include <QFile>
#include <QFontMetricsF>
#include <QLocale>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <stdexcept>

namespace medicion {

namespace {

constexpr double pixelesDeCaracter = 7, margenDeCelda = 5;                               // of the workbook's usual font
constexpr double izquierda = 53.2, derecha = 28, arriba = 42, abajo = 28, anchoA4 = 595; // points

constexpr double altoMaximo = 409; // of a row, in points

void comprueba(lxw_error error) {
    if (error != LXW_NO_ERROR) throw std::runtime_error(lxw_strerror(error));
}

// Every system has this one, or one of the same widths. Columns are as wide as its figures, so it must be that of the
// whole workbook.
constexpr char tipo[] = "Arial";
constexpr double cuerpo = 10; // points

// Only for measuring. 13 pixels stand for the 10 points of cuerpo at 96 dots per inch (10 * 96 /
// 72 = 13.3), so both must change together.
QFont letra(bool negrita) {
    QFont font(tipo);
    font.setPixelSize(13);
    font.setBold(negrita);
    return font;
}

void ponLetra(lxw_format *format) {
    format_set_font_name(format, tipo);
    format_set_font_size(format, cuerpo);
}

// What a cell can hold: no control characters, and not more than the format allows
QByteArray celda(QString texto) {
    texto.remove('\r').removeIf([](QChar c) { return c < u' ' && c != u'\n' && c != u'\t'; });
    return texto.left(32767).toUtf8();
}

// "&" begins a code in headers. A doubled one before "G" would still be taken for a picture.
QByteArray cabecera(const QString &titulo, QString proyecto) {
    proyecto.replace("&", "&&").replace("&G", QStringLiteral("&\u2060G"));
    QString texto = ("&L" + titulo + '\n' + proyecto).left(LXW_HEADER_FOOTER_MAX - 1);
    // Counts from the last character that isn't "&". A single "&" at the end gives 2 and is cut
    // off, as it would begin a code; a whole pair gives 3 and stays.
    if (texto.size() - texto.lastIndexOf(QRegularExpression("[^&]")) == 2) texto.chop(1); // half a pair
    return texto.toUtf8();
}

} // namespace

Cuaderno::Cuaderno() {
    static const QTemporaryDir carpeta;
    fichero = QFile::encodeName(carpeta.filePath("libro.xlsx"));
    libro.reset(workbook_new(fichero.constData()));
    if (!carpeta.isValid() || !libro) throw std::runtime_error(carpeta.errorString().toStdString());
    ponLetra(STAILQ_FIRST(libro->formats)); // that of empty cells
}

// workbook_close frees the workbook even when it fails, so the pointer is released first;
// otherwise Suelta would free it again.
QByteArray Cuaderno::termina() {
    comprueba(workbook_close(libro.release()));
    QFile file(QFile::decodeName(fichero));
    if (!file.open(QIODevice::ReadOnly)) throw std::runtime_error(file.errorString().toStdString());
    const QByteArray bytes = file.readAll();
    file.remove();
    return bytes;
}

// The reference points into the map, so filling it in also stores the new format for the next call
// with an equal Aspecto. The workbook owns the formats; the map only points to them.
lxw_format *Cuaderno::formato(const Aspecto &aspecto) {
    lxw_format *&format = formatos[aspecto];
    if (format) return format;
    format = workbook_add_format(libro.get());
    ponLetra(format);
    format_set_num_format(format, aspecto.euros ? "#,##0.00#### €" : "#,##0.00");
    if (aspecto.negrita) format_set_bold(format);
    if (aspecto.relleno) format_set_bg_color(format, 0xA6CAF0);
    if (aspecto.arriba) format_set_top(format, LXW_BORDER_THIN);
    if (aspecto.abajo) format_set_bottom(format, LXW_BORDER_THIN);
    if (aspecto.sangria) format_set_indent(format, 1);
    if (aspecto.lado != LXW_ALIGN_NONE) format_set_align(format, uint8_t(aspecto.lado));
    if (aspecto.lado == LXW_ALIGN_JUSTIFY) format_set_align(format, LXW_ALIGN_VERTICAL_CENTER);
    return format;
}

Hoja::Hoja(Cuaderno &owner, const char *nombre, const QString &titulo, const QString &proyecto)
    : cuaderno(owner), hoja(workbook_add_worksheet(owner.libro.get(), Traduce(nombre).toUtf8().constData())) {
    if (!hoja) throw std::runtime_error(nombre);
    worksheet_set_margins(hoja, izquierda / 72, derecha / 72, arriba / 72, abajo / 72);
    lxw_header_footer_options borde{};
    borde.margin = 0.16; // inches; else the two lines of the heading would reach into the table
    comprueba(worksheet_set_header_opt(hoja, cabecera(titulo, proyecto).constData(), &borde));
    comprueba(worksheet_set_footer_opt(hoja, ("&L&F&R" + Traduce("Página &P de &N")).toUtf8().constData(), &borde));
    worksheet_set_paper(hoja, 9); // A4
    worksheet_gridlines(hoja, LXW_HIDE_ALL_GRIDLINES);
    worksheet_freeze_panes(hoja, 1, 0);
}

void Hoja::mide(int columna, const QString &texto, const Aspecto &aspecto) {
    const double ancho = QFontMetricsF(letra(aspecto.negrita)).horizontalAdvance(texto) + (aspecto.sangria ? 9 : 0);
    anchos[columna] = std::max(anchos[columna], ancho);
}

void Hoja::texto(int fila, int columna, const QString &texto, const Aspecto &aspecto) {
    comprueba(worksheet_write_string(hoja, fila, columna, celda(texto).constData(), cuaderno.formato(aspecto)));
    mide(columna, texto, aspecto);
}

void Hoja::numero(int fila, int columna, Medida valor, const Aspecto &aspecto) {
    // An empty value still gets a formatted cell, so that its borders and fill aren't interrupted.
    // Zero isn't empty and is written.
    if (!valor) return vacias(fila, columna, columna, aspecto);
    comprueba(worksheet_write_number(hoja, fila, columna, *valor, cuaderno.formato(aspecto)));
    // The text measured must look like the number in the cell: one too wide for its column would
    // show as ####.
    mide(columna, QLocale().toString(*valor, 'f', aspecto.euros ? Decimales(*valor) : 2) + (aspecto.euros ? " €" : ""),
         aspecto);
}

void Hoja::formula(int fila, int columna, const QString &formula, double resultado, const Aspecto &aspecto) {
    comprueba(worksheet_write_formula_num(hoja, fila, columna, formula.toUtf8().constData(), cuaderno.formato(aspecto),
                                          resultado));
    mide(columna, QLocale().toString(resultado, 'f', 2) + (aspecto.euros ? " €" : ""), aspecto);
}

// The result isn't measured, so a column with such formulas needs a fixed width or other texts as
// wide.
void Hoja::formula(int fila, int columna, const QString &formula, const QString &resultado, const Aspecto &aspecto) {
    comprueba(worksheet_write_formula_str(hoja, fila, columna, formula.toUtf8().constData(), cuaderno.formato(aspecto),
                                          celda(resultado).constData()));
}

void Hoja::vacias(int fila, int desde, int hasta, const Aspecto &aspecto) {
    for (int columna = desde; columna <= hasta; ++columna)
        comprueba(worksheet_write_blank(hoja, fila, columna, cuaderno.formato(aspecto)));
}

void Hoja::alto(int fila, double puntos) {
    comprueba(worksheet_set_row(hoja, fila, std::min(puntos, altoMaximo), nullptr));
}

// A widest text of 60 pixels gives (60 + 10) / 7 = 10 characters, which adds (70 + 5) * 0.75 =
// 56.25 points to anchoTotal. Each call adds, so a column must be set only once, and after its
// cells.
void Hoja::ancho(int columna, double caracteres, const Aspecto &aspecto) {
    if (!caracteres) caracteres = (anchos[columna] + 2 * margenDeCelda) / pixelesDeCaracter;
    caracteres = std::min(caracteres, 255.);
    anchoTotal += (caracteres * pixelesDeCaracter + margenDeCelda) * 0.75;
    comprueba(worksheet_set_column(hoja, columna, columna, caracteres, cuaderno.formato(aspecto)));
}

void Hoja::saltosDePagina(std::vector<lxw_row_t> filas) {
    if (filas.size() > 1023) filas.resize(1023); // the format's limit
    if (filas.empty()) return;
    conSaltos = true;
    filas.push_back(0); // ends the list
    comprueba(worksheet_set_h_pagebreaks(hoja, filas.data()));
}

void Hoja::imprime(int ultimaFila, int ultimaColumna) {
    comprueba(worksheet_print_area(hoja, 0, 0, ultimaFila, ultimaColumna));
    comprueba(worksheet_repeat_rows(hoja, 0, 0));
    // One page wide, whatever font there is. That would make breaks between chapters void: those sheets are measured.
    if (!conSaltos) return worksheet_fit_to_pages(hoja, 1, 0);
    // Some programs make columns a little wider.
    const double sitio = (anchoA4 - izquierda - derecha) * 0.93;
    // (595 - 53.2 - 28) * 0.93 leaves about 478 points; a total of 600 is printed at 79 %, cut
    // down rather than rounded so that it still fits.
    if (anchoTotal > sitio) worksheet_set_print_scale(hoja, uint16_t(100 * sitio / anchoTotal));
}

// Counts the wrapped lines and gives each a full row height: three lines make 45 points, and an
// empty text still takes 15.
double AltoDeTexto(const QString &texto, double caracteres) {
    const QFontMetricsF medidas(letra(false));
    const QRectF columna(0, 0, caracteres * pixelesDeCaracter - margenDeCelda, 1e6);
    const double alto = medidas.boundingRect(columna, Qt::TextWordWrap, texto).height();
    return AltoDeFila * std::max(1., std::round(alto / medidas.lineSpacing()));
}

QStringList EnFilas(QString texto, double caracteres) {
    // A spare row is reckoned in because the caller adds one to the height: 26 lines need 26 * 15
    // + 15 = 405 points and fit, 27 need 420 and don't.
    const auto cabe = [=](const QString &parte) { return AltoDeTexto(parte, caracteres) + AltoDeFila <= altoMaximo; };
    QStringList filas;
    while (!cabe(texto)) {
        // Bisection for the longest beginning that fits: demasiado is a length known not to fit,
        // largo one that does (a single character is taken to), and the loop stops when they are
        // neighbours.
        qsizetype largo = 1, demasiado = texto.size();
        while (demasiado - largo > 1) {
            const qsizetype medio = (largo + demasiado) / 2;
            (cabe(texto.left(medio)) ? largo : demasiado) = medio;
        }
        // Goes back to the last space so as not to split a word. Where there is none after the
        // first character it cuts inside the word; largo stays above 0, so the text gets shorter
        // each time.
        if (const qsizetype palabra = texto.lastIndexOf(QRegularExpression("\\s"), largo); palabra > 0) largo = palabra;
        filas += texto.left(largo);
        texto = texto.mid(largo).trimmed();
    }
    return filas << texto;
}

} // namespace medicion
