// The tree of the project: objects of each level and the faces of each room, under the name of their place.
#include "consultas.h"
#include "hojas.h"
#include "traduccion.h"

namespace medicion {

// Fills five cells from columna on. Empty sizes stay blank and are left out, as PRODUCT does in
// the sheet: 2 units, Lo 3.5 and Al 2.4 give 16.8. With nothing at all the product is 0, not 1.
double EscribeMedidas(Hoja &hoja, int fila, int columna, Medida unidades, const Consulta &medidas) {
    Medida product;
    for (Medida medida : {unidades, medidas.valor<Medida>("Lo"), medidas.valor<Medida>("La"),
                          medidas.valor<Medida>("Al"), medidas.valor<Medida>("Ax")}) {
        // Rounded before multiplying, so that the product is that of the numbers in the cells.
        if (medida) medida = Redondeados(*medida);
        if (medida) product = product.value_or(1) * *medida;
        hoja.numero(fila, columna++, medida);
    }
    return product.value_or(0);
}

void EscribeProducto(Hoja &hoja, int fila, int columna, char desde, char hasta, double producto,
                     const Aspecto &aspecto) {
    // Rows count from 0 here and from 1 in formulas: fila 4 with 'C' and 'G' gives PRODUCT(C5:G5).
    hoja.formula(fila, columna,
                 QString("=ROUND(PRODUCT(%1%3:%2%3),2)").arg(QChar(desde)).arg(QChar(hasta)).arg(fila + 1),
                 Redondeados(producto), aspecto);
}

namespace {

constexpr Lado proyecto = Lado::Proyecto;

// Keeps the place in the sheet during the walk. fila is the last row written, so each new row
// begins with ++fila, and row 0 is left to the column titles.
struct Recorrido {
    Base &base;
    Hoja &hoja;
    int fila = 0;

    void escribeSeccion(const QString &texto) {
        hoja.texto(++fila, 0, texto, {.negrita = true, .relleno = true});
        hoja.vacias(fila, 1, 7, {.relleno = true});
    }

    // Under a title of their own, when there is one. False: there are none.
    bool escribeObjetos(const char *sql, qint64 de, int veces, const QString &titulo = {}) {
        bool alguno = false;
        for (Consulta objeto(base, proyecto, sql, de); objeto.siguienteFila(); alguno = true) {
            if (!alguno && !titulo.isNull()) escribeSeccion(titulo);
            // Whole objects only. Rounding comes first because 100 * 0.29 is slightly less than 29
            // in binary and would be cut to 28.
            const double unidades = std::trunc(Redondeados(veces * objeto.valor<double>("Unidades")));
            hoja.texto(++fila, 0, objeto.valor<QString>("Texto"), {.sangria = titulo.isNull()});
            hoja.texto(fila, 1, objeto.valor<QString>("Calidad"));
            hoja.numero(fila, 2, unidades);
            EscribeProducto(hoja, fila, 7, 'C', 'G', unidades);
        }
        return alguno;
    }

    void paramentos(qint64 recinto, int veces, QString titulo) {
        for (Consulta cara(base, proyecto, sql::T_Paramentos, recinto); cara.siguienteFila();) {
            // The title goes before the first face only: the exchange leaves it null for the next
            // ones.
            if (!titulo.isNull()) escribeSeccion(std::exchange(titulo, {}));
            hoja.texto(++fila, 0, cara.valor<QString>("TextoCorto"));
            hoja.texto(fila, 1, cara.valor<QString>("Calidad"));
            const double producto = EscribeMedidas(hoja, fila, 2, veces * cara.valor<double>("Unidades"), cara);
            EscribeProducto(hoja, fila, 7, 'C', 'G', producto);
            escribeObjetos(sql::T_ObjetosPa, cara.valor<qint64>("IdParamento"), veces);
        }
    }
};

} // namespace

// The units of each level multiply those below: 2 buildings with 3 floors of 4 rooms make 24
// times. A place gets a title only when it has objects or, for a room, faces.
void EscribeMedicion(Base &base, Hoja &hoja) {
    int columna = 0;
    for (const char *titulo : {"Texto", "Ref.", "Uds.", "Long.", "Lat.", "Alt.", "Aux.", "Total"}) {
        hoja.texto(0, columna, Traduce(titulo),
                   {.negrita = true, .abajo = true, .lado = columna < 2 ? LXW_ALIGN_LEFT : LXW_ALIGN_RIGHT});
        ++columna;
    }
    Recorrido recorrido{base, hoja};
    for (Consulta edificio(base, proyecto, sql::T_Edificios); edificio.siguienteFila();) {
        // Titles are tested for null, not for empty, so a building without a name must still give
        // a string that isn't null.
        const QString a = edificio.valor<QString>("TextoCorto") + "";
        const int deEdificio = edificio.valor<int>("Unidades");
        recorrido.escribeObjetos(sql::T_ObjetosEd, edificio.valor<qint64>("IdEdificio"), deEdificio, a);
        for (Consulta planta(base, proyecto, sql::T_Plantas, edificio.valor<qint64>("IdEdificio"));
             planta.siguienteFila();) {
            const QString b = a + ' ' + planta.valor<QString>("TextoCorto");
            const int dePlanta = deEdificio * planta.valor<int>("Unidades");
            recorrido.escribeObjetos(sql::T_ObjetosPl, planta.valor<qint64>("IdPlanta"), dePlanta, b);
            for (Consulta recinto(base, proyecto, sql::T_Recintos, planta.valor<qint64>("IdPlanta"));
                 recinto.siguienteFila();) {
                const QString c = b + ' ' + recinto.valor<QString>("TextoCorto");
                const int veces = dePlanta * recinto.valor<int>("Unidades");
                // When the room's objects have already written the title, the faces go under it
                // without repeating it.
                const bool titulado =
                    recorrido.escribeObjetos(sql::T_ObjetosRe, recinto.valor<qint64>("IdRecinto"), veces, c);
                recorrido.paramentos(recinto.valor<qint64>("IdRecinto"), veces, titulado ? QString() : c);
            }
        }
    }
    // These widths come from the texts measured, so this waits until the last row is written.
    for (columna = 0; columna < 8; ++columna)
        hoja.ancho(columna, 0);
    hoja.imprime(recorrido.fila, 7);
}

} // namespace medicion
