// How wide the columns of a Rejilla are.
#include "rejilla.h"

using namespace medicion;

bool Rejilla::cede(int columna) const {
    const QByteArrayView campo = lista->columna(columna).campo;
    return campo == "Ubicacion" || campo == "TextoResumido" || campo == "Elemento" ||
           (campo == "Texto" && lista->columna(columna).formato == Formato::Texto);
}

// As wide as a full value, or as the title.
int Rejilla::ancho(int columna) const {
    const Columna &esta = lista->columna(columna);
    const auto con = [this](const QString &muestra) { return fontMetrics().horizontalAdvance(muestra) + 10; };
    const QByteArrayView campo = esta.campo;
    const int titulo = con(esta.titulo);
    const auto numero = [&](const char *lleno) { return std::max({con(lleno), titulo, anchoValores(columna)}); };
    switch (esta.formato) {
    case Formato::Texto:
        if (campo == "Unidad") return std::max(con("m2"), titulo);
        return std::min(std::max({con("Paramento0"), titulo, anchoValores(columna, con("Dormitorio principal"))}),
                        con("Dormitorio principal"));
    case Formato::Codigo:
        return std::max(con(campo == "Referencia" ? "E11CTB020" : "IV-TIPO0"), titulo);
    case Formato::Memo:
    case Formato::Casilla:
        return std::max(con("···"), titulo);
    case Formato::Eleccion:
        return std::max(con("Contínua"), titulo) + 20; // and a picture
    case Formato::Porcentaje:
        return con("100,00 %");
    case Formato::Entero:
        return numero("999");
    case Formato::Numero:
    case Formato::Longitud:
        return numero(esta.editable ? "99,99" : "9.999,99");
    case Formato::Precio:
        return numero("9.999,99 €");
    case Formato::Presupuesto:
        return numero("99.999,99 €");
    }
    return titulo;
}

// Of what the column shows, up to a limit. Of numbers only the largest and the smallest are looked at: there may be
// thousands of rows.
int Rejilla::anchoValores(int columna, int limite) const {
    const Columna &esta = lista->columna(columna);
    int mayor = 0;
    const auto mira = [&](const QVariant &valor) {
        mayor = std::max(mayor, fontMetrics().horizontalAdvance(TextoDe(valor, esta.formato)) + 10);
    };
    if (!EsNumero(esta.formato)) {
        for (int fila = 0; fila < lista->rowCount() && mayor < limite; ++fila)
            mira(lista->valor(fila, esta.campo));
        return mayor;
    }
    double menos = 0, mas = 0;
    for (int fila = 0; fila < lista->rowCount(); ++fila) {
        const QVariant valor = lista->valor(fila, esta.campo);
        if (valor.isNull()) continue;
        menos = std::min(menos, valor.toDouble());
        mas = std::max(mas, valor.toDouble());
        if (!mayor) mira(valor);
    }
    if (mayor) mira(menos), mira(mas);
    return mayor;
}

int Rejilla::anchoPropio() const {
    int todo = 0;
    for (int columna = 0; lista && columna < lista->columnCount(); ++columna)
        if (!isColumnHidden(columna))
            todo += !cede(columna) ? ancho(columna)
                    : QByteArrayView(lista->columna(columna).campo) == "Ubicacion"
                        ? fontMetrics().horizontalAdvance("Ed.1 Pl.1 Salón Norte")
                        : fontMetrics().horizontalAdvance(lista->columna(columna).titulo) + 10;
    return todo;
}

// As what it shows now
int Rejilla::anchoJusto(int columna) const {
    const Columna &esta = lista->columna(columna);
    if (esta.formato == Formato::Eleccion) return ancho(columna);
    const int titulo = fontMetrics().horizontalAdvance(esta.titulo) + 10, normal = ancho(columna);
    if (esta.formato == Formato::Memo) return std::min(titulo, normal);
    return std::min(std::max(titulo, anchoValores(columna, normal)), normal);
}

// The descriptions take what is left. Where nothing is, all columns draw in, so that each can be seen.
void Rejilla::reparteColumnas() {
    if (!lista) return;
    const bool justo = anchoPropio() > viewport()->width();
    int libre = viewport()->width();
    std::vector<int> ceden;
    for (int columna = 0; columna < lista->columnCount(); ++columna) {
        if (isColumnHidden(columna)) continue;
        if (cede(columna)) {
            ceden.push_back(columna);
            continue;
        }
        const int propio = justo ? anchoJusto(columna) : ancho(columna);
        setColumnWidth(columna, propio);
        libre -= propio;
    }
    for (const int columna : ceden)
        setColumnWidth(columna, std::max(libre / int(ceden.size()), justo ? 16 : 40));
}
