// The budget: chapters with their items and measurement lines, and a summary with one row for each chapter.
#include "consultas.h"
#include "hojas.h"
#include "traduccion.h"

namespace medicion {

namespace {

constexpr Lado proyecto = Lado::Proyecto;
// In characters. Column 0, the splitting of texts and their row heights must all use it, or rows
// would be too low for their text.
constexpr double anchoTexto = 50;

// Amounts below a cent count as nothing; negative ones do count. With 0.009 instead of 0.01, a
// cent itself stays clear of binary rounding.
bool cuenta(const Consulta &fila) {
    return std::abs(fila.valor<double>("Ppto2")) > 0.009;
}

struct Partidas {
    Base &base;
    Hoja &hoja;
    bool referencias;
    int fila = 0;

    QString referencia(const QString &texto) const { return referencias ? " (" + texto + ") " : QString(" "); }

    // Writes a heading, the description, the measurement lines and a row with quantity, price and
    // amount. capitulo "02" and numero 7 give "02.007". The amount given back is rounded as in its
    // cell, so chapter sums agree.
    double escribePartida(const Consulta &partida, const QString &capitulo, int numero) { // its amount
        hoja.texto(++fila, 0,
                   capitulo + QString(".%1").arg(numero, 3, 10, QChar('0')) +
                       referencia(partida.valor<QString>("Referencia")) + partida.valor<QString>("Unidad") + ' ' +
                       partida.valor<QString>("TextoResumido"),
                   {.negrita = true});
        if (numero == 1) hoja.alto(fila, 2 * AltoDeFila);
        for (const QString &texto : EnFilas(partida.valor<QString>("Texto"), anchoTexto)) {
            hoja.texto(++fila, 0, texto, {.lado = LXW_ALIGN_JUSTIFY});
            hoja.alto(fila, AltoDeTexto(texto, anchoTexto) + AltoDeFila);
        }

        const int descripcion = fila;
        double medicion = 0;
        Consulta linea(base, proyecto, sql::T_PartidasMedi, partida.valor<qint64>("IdPartida"));
        // Reads one line ahead, because only the last line gets the border below it.
        for (bool hay = linea.siguienteFila(); hay;) {
            hoja.texto(++fila, 0, linea.valor<QString>("Texto"));
            const double producto = EscribeMedidas(hoja, fila, 1, linea.valor<Medida>("Ud"), linea);
            const Medida parcial = linea.valor<Medida>("Parcial");
            medicion += parcial.value_or(0);
            hay = linea.siguienteFila();
            if (parcial)
                EscribeProducto(hoja, fila, 6, 'B', 'F', producto, {.abajo = !hay});
            else // without units a line is a remark
                hoja.vacias(fila, 6, 6, {.abajo = !hay});
        }
        // The last measurement line already has its border in column 6, and a blank there would
        // wipe out its product. Without lines, columns 6 to 9 all get the border here, under the
        // description.
        hoja.vacias(fila, fila == descripcion ? 6 : 7, 9, {.abajo = true});

        // Without measurement lines this falls back to the last row of the description, whose
        // blank G adds 0. Otherwise, with descripcion and fila both 4, the range would be G6:G5
        // and take in the formula's own cell, G6.
        const int primera = std::min(descripcion + 1, fila);
        const double precio = partida.valor<double>("Precio2");
        medicion = Redondeados(medicion);
        hoja.formula(fila + 1, 6, QString("=SUM(G%1:G%2)").arg(primera + 1).arg(fila + 1), medicion);
        hoja.texto(++fila, 7, partida.valor<QString>("Unidad"), {.sangria = true});
        hoja.numero(fila, 8, precio, {.euros = true});
        // H holds the unit as text, which PRODUCT passes over, so this is quantity by price.
        EscribeProducto(hoja, fila, 9, 'G', 'I', medicion * precio, {.euros = true});
        return Redondeados(medicion * precio);
    }
};

void titulos(Hoja &hoja, std::initializer_list<const char *> textos, int centrado = -1) {
    int columna = 0;
    for (const char *texto : textos) {
        Aspecto aspecto{.negrita = true, .abajo = true};
        if (columna) aspecto.lado = columna == centrado ? LXW_ALIGN_CENTER : LXW_ALIGN_RIGHT;
        hoja.texto(0, columna++, Traduce(texto), aspecto);
    }
}

} // namespace

// Both queries are walked in step: partida is read one row ahead and waits until its chapter
// comes, so the two must give the chapters in the same order.
void EscribePresupuesto(Base &base, Hoja &hoja, Hoja &resumen, bool referencias) {
    titulos(hoja, {"Texto", "Uds.", "Long.", "Lat.", "Alt.", "Aux.", "Parcial", "", "Precio", "Importe"});
    titulos(resumen, {"Capítulo", "Importe", "%"}, 2);

    const QString deCapitulo = Traduce("Capítulo") + ' ', suma = Traduce("Total") + ' ';
    // Goes into formulas without quotes, so it must be the exact name of hoja's sheet and have no
    // spaces.
    const QString estaHoja = Traduce("Mediciones_y_Presupuesto");
    Partidas partidas{base, hoja, referencias};
    int &fila = partidas.fila;
    std::vector<double> importes;
    std::vector<lxw_row_t> saltos;
    Consulta partida(base, proyecto, sql::PartidasPorCapitulo);
    bool hay = partida.siguienteFila();
    for (Consulta capitulo(base, proyecto, sql::P_T_Capitulos); capitulo.siguienteFila();) {
        const auto esSuya = [&] {
            return hay && partida.valor<qint64>("IdCapitulo") == capitulo.valor<qint64>("IdCapitulo");
        };
        if (!cuenta(capitulo)) {
            // The items of a chapter left out must still be passed over; otherwise partida would
            // stay on them and the later chapters would get no items.
            while (esSuya())
                hay = partida.siguienteFila();
            continue;
        }
        // Only chapters that are shown count, so their numbers have no gaps and match their rows
        // in the summary.
        const int cabecera = ++fila, deResumen = int(importes.size()) + 1;
        if (deResumen > 1) saltos.push_back(cabecera);
        const QString numero = QString("%1").arg(deResumen, 2, 10, QChar('0'));
        const QString texto =
            numero + partidas.referencia(capitulo.valor<QString>("Referencia")) + capitulo.valor<QString>("Texto");
        hoja.texto(cabecera, 0, deCapitulo + texto, {.negrita = true, .relleno = true});
        hoja.vacias(cabecera, 1, 9, {.relleno = true});

        double importe = 0;
        int n = 0;
        for (; esSuya(); hay = partida.siguienteFila())
            if (cuenta(partida)) importe += partidas.escribePartida(partida, numero, ++n);
        importe = Redondeados(importe);

        ++fila;
        hoja.formula(fila, 0, QString("=CONCATENATE(\"%1\",A%2)").arg(suma).arg(cabecera + 1),
                     suma + deCapitulo + texto, {.negrita = true});
        // fila counts from 0, so as a row number it means the row above this one: with cabecera 1
        // and fila 9, J10 gets SUM(J2:J9).
        hoja.formula(fila, 9, QString("=SUM(J%1:J%2)").arg(cabecera + 1).arg(fila), importe,
                     {.negrita = true, .arriba = true, .euros = true});

        const QString celda = estaHoja + QString("!A%1").arg(cabecera + 1);
        // Takes the leading word off the chapter's heading: "Capítulo " has 9 characters, so what
        // is left begins with the number.
        resumen.formula(deResumen, 0, QString("=RIGHT(%1,LEN(%1)-%2)").arg(celda).arg(deCapitulo.size()), texto);
        resumen.formula(deResumen, 1, '=' + estaHoja + QString("!J%1").arg(fila + 1), importe, {.euros = true});
        if (deResumen == 1) resumen.alto(deResumen, 2 * AltoDeFila);
        importes.push_back(importe);
    }
    hoja.ancho(0, anchoTexto);
    for (int columna = 1; columna < 10; ++columna)
        hoja.ancho(columna, 0, {.euros = columna > 7});
    hoja.saltosDePagina(saltos);
    hoja.imprime(fila, 9);

    const int ultima = int(importes.size()) + 1;
    double total = 0;
    for (double importe : importes)
        total += importe;
    total = Redondeados(total);
    const Aspecto deTotal{.negrita = true, .arriba = true, .euros = true};
    resumen.texto(ultima, 0, Traduce("TOTAL PRESUPUESTO DE EJECUCION MATERIAL"),
                  {.negrita = true, .lado = LXW_ALIGN_RIGHT});
    if (importes.empty()) // a sum would contain itself
        resumen.numero(ultima, 1, 0, deTotal);
    else
        resumen.formula(ultima, 1, QString("=SUM(B2:B%1)").arg(ultima), total, deTotal);
    // With two chapters of 250 and 750, ultima is 3 and the first row gets =B2/B4*100, which is
    // 25. A total of 0 leaves the column empty, as nothing can be divided by it.
    for (int i = 1; i < ultima && total; ++i)
        resumen.formula(i, 2, QString("=B%1/B%2*100").arg(i + 1).arg(ultima + 1), importes[i - 1] / total * 100);
    resumen.ancho(0, 65);
    resumen.ancho(1, 0, {.euros = true});
    resumen.ancho(2, 0);
    resumen.imprime(ultima, 2);
}

} // namespace medicion
