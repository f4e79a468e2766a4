// Cells of a workbook: each takes one finished format. Rows and columns count from 0.
#pragma once

#include "numeros.h"

#include <QByteArray>
#include <QStringList>
#include <compare>
#include <map>
#include <memory>
#include <vector>
#include <xlsxwriter.h>

namespace medicion {

struct Aspecto {
    bool negrita = false, relleno = false, arriba = false, abajo = false; // lines above and below
    bool euros = false, sangria = false;
    int lado = LXW_ALIGN_NONE;
    auto operator<=>(const Aspecto &) const = default;
};

class Cuaderno {
public:
    Cuaderno();
    QByteArray termina(); // the whole file; throws std::runtime_error when it can't be made
    lxw_format *formato(const Aspecto &aspecto);

private:
    friend class Hoja;
    struct Suelta {
        void operator()(lxw_workbook *book) const { lxw_workbook_free(book); }
    };
    QByteArray fichero;
    std::unique_ptr<lxw_workbook, Suelta> libro;
    std::map<Aspecto, lxw_format *> formatos;
};

class Hoja {
public:
    Hoja(Cuaderno &owner, const char *nombre, const QString &titulo, const QString &proyecto);

    void texto(int fila, int columna, const QString &texto, const Aspecto &aspecto = {});
    void numero(int fila, int columna, Medida valor, const Aspecto &aspecto = {});
    // With its result, for programs that show the file without calculating
    void formula(int fila, int columna, const QString &formula, double resultado, const Aspecto &aspecto = {});
    void formula(int fila, int columna, const QString &formula, const QString &resultado, const Aspecto &aspecto = {});
    void vacias(int fila, int desde, int hasta, const Aspecto &aspecto);

    void alto(int fila, double puntos);
    void ancho(int columna, double caracteres, const Aspecto &aspecto = {}); // 0: as wide as what it holds
    void saltosDePagina(std::vector<lxw_row_t> filas);
    // This area, with the first row on each page and all columns beside each other. The last thing to be said.
    void imprime(int ultimaFila, int ultimaColumna);
    void activa() { worksheet_activate(hoja); }

private:
    void mide(int columna, const QString &texto, const Aspecto &aspecto);

    Cuaderno &cuaderno;
    lxw_worksheet *hoja;
    std::map<int, double> anchos; // of the widest text of each column, in pixels
    bool conSaltos = false;
    double anchoTotal = 0; // points
};

constexpr double AltoDeFila = 15;                            // points
double AltoDeTexto(const QString &texto, double caracteres); // wrapped in a column of that width
// No row is higher than 409 points: what a text has more goes into the next ones.
QStringList EnFilas(QString texto, double caracteres);

} // namespace medicion
