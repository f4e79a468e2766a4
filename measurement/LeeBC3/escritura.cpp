/*
 * Builds a BC3 file in memory, record by record, from the chapters and items of the project. Codes
 * are settled first, because the later records refer to chapters and items by them. The two
 * queries that follow write the chapters and also collect who contains whom and at which position;
 * the D records and the measurements are then made from what they collected.
 */
#include "escritura.h"
#include "consultas.h"
#include "registros_bc3.h"
#include "tablas.h"

#include <QSet>

namespace medicion::bc3 {
namespace {

constexpr Lado proyecto = Lado::Proyecto;

QString corto(const QString &text) { // only a long text keeps its line breaks
    return Limpio(QString(text).replace(u'\n', u' '));
}
// No value gives an empty field, not "0.00": the reader tells the two apart.
QString centimos(Medida value) {
    return value ? QString::number(*value, 'f', 2) : QString();
}
QString exacto(double value) {
    return QString::number(value, 'f', Decimales(value));
}

// The file has room for four factors. What they come to is the same there as here.
std::array<Medida, 4> factores(const std::array<Medida, 5> &line, double quantity) {
    const auto &[Ud, Lo, La, Al, Ax] = line;
    // The factor that is 0 may be Ax, which is left out here, so units of 0 keep the line at
    // nothing.
    if (quantity == 0) return {0, Lo, La, Al};
    if (!Ax) return {Ud, Lo, La, Al};
    // Units 2 and Ax 1.5 go together as 3. Units 0.5 and Ax 0.25 would be 0.125, which two
    // decimals can't hold, so Ax moves into the first free size instead. With no size free, the
    // quantity alone is written as units.
    const double units = Redondeados(*Ud) * Redondeados(*Ax);
    if (SameFloat(units * 100, std::round(units * 100))) return {units, Lo, La, Al};
    if (!Lo) return {Ud, Ax, La, Al};
    if (!La) return {Ud, Lo, Ax, Al};
    if (!Al) return {Ud, Lo, La, Ax};
    return {quantity, {}, {}, {}};
}

// The lines of an item, and what they measure
std::pair<QString, double> lineas(Base &base, qint64 item) {
    std::pair<QString, double> all;
    for (Consulta line(base, proyecto, sql::T_PartidasMedi, item); line.siguienteFila();) {
        all.first += u'\\' + corto(line.valor<QString>("Texto")) + u'\\';
        std::array<Medida, 5> values;
        std::ranges::transform(std::array{"Ud", "Lo", "La", "Al", "Ax"}, values.begin(),
                               [&](const char *name) { return line.valor<Medida>(name); });
        const double quantity = line.valor<double>("Parcial");
        // A line with no factors is a heading. From factores it would get units of 0 and come back
        // as a measured line.
        const bool heading = std::ranges::none_of(values, &Medida::has_value);
        for (const Medida &factor : heading ? std::array<Medida, 4>() : factores(values, quantity))
            all.first += (factor ? centimos(Redondeados(*factor)) : QString()) + u'\\';
        all.second += quantity;
    }
    return all;
}

// Others find chapters and items by their codes, so those without one get a free number.
template <class T>
QHash<qint64, QString> codigos(const std::vector<T> &rows) {
    QHash<qint64, QString> codes;
    QSet<QString> taken;
    for (const T &row : rows) {
        QString code = corto(row.Referencia).trimmed();
        while (code.endsWith(u'#')) // that would be a chapter's mark
            code.chop(1);
        taken << (codes[tablas::id(row)] = code);
    }
    // The number only rises, so one given here can't come twice and needn't be added to the taken
    // ones. Codes "", "1", "" become "2", "1", "3".
    int number = 0;
    for (const T &row : rows)
        for (QString &code = codes[tablas::id(row)]; code.isEmpty();)
            if (const QString next = QString::number(++number); !taken.contains(next)) code = next;
    return codes;
}

} // namespace

QByteArray Exporta(Base &base, const Exportacion &how, const Progreso &progreso) {
    struct Hijos {
        QString capitulos, partidas;
        int cuantas = 0; // items
    };
    const std::vector<Capitulo> chapters = LeeTodo<Capitulo>(base, proyecto);
    QHash<qint64, qint64> parents; // of the chapters
    for (const Capitulo &chapter : chapters)
        parents[chapter.IdCapitulo] = chapter.IdPadre;
    QHash<qint64, Hijos> contents;                // by chapter; 0 is the project
    QHash<qint64, std::pair<qint64, int>> places; // of the items: the chapter and the position in it
    QHash<qint64, int> positions;                 // of the chapters
    QList<qint64> order;

    std::vector<Partida> items = LeeTodo<Partida>(base, proyecto);
    std::ranges::stable_sort(items, {}, &Partida::Referencia);
    // Chapters and items are numbered apart, so both may have a "1"; the mark "#" behind a
    // chapter's code tells them apart. Sorting comes first, so free numbers follow the sorted
    // order.
    const QHash<qint64, QString> codes = codigos(items), chapterCodes = codigos(chapters);
    // The price with the most decimals sets the number for the whole file, but never fewer than
    // two.
    int decimals = 2;
    for (const Partida &item : items)
        decimals = std::max(decimals, Decimales(item.Precio1.value_or(0)));

    const QString date = how.fecha.toString("ddMMyy");
    QByteArray file;
    const auto write = [&file](char letter, const QStringList &fields) { file += Escribe(letter, fields); };
    write('V', {"", "FIEBDC-3/2002\\" + date, "Varko", "\\", "ANSI"});
    write('K', {QStringLiteral("\\2\\2\\2\\2\\%1\\%1\\2\\EUR\\").arg(decimals),
                corto(how.costes).replace(u',', u'.') + "\\0\\0\\0\\16\\",
                QStringLiteral("2\\2\\0\\-6\\3\\-6\\%1\\2\\%1\\-6\\2\\2\\EUR\\").arg(decimals), ""});
    // The reader knows the root by "##" and takes the name of the project from this record.
    write('C', {"Proyecto##", "", corto(how.proyecto), "", date, ""});

    Avance step(progreso, 0, qint64(chapters.size()));
    for (Consulta row(base, proyecto, sql::P_T_Capitulos); row.siguienteFila(); step.sigue()) {
        const qint64 id = row.valor<qint64>("IdCapitulo");
        const QString code = chapterCodes[id];
        const Medida budget = row.valor<Medida>("Ppto1");
        write('C', {code + u'#', "", corto(row.valor<QString>("Texto")),
                    budget ? QString::number(std::trunc(Redondeo(*budget)), 'f', 0) : QString(), "", "0"});
        // A chapter without a parent is collected under 0, for the D record of the project.
        contents[parents[id]].capitulos += code + "#\\\\1\\";
        order << id;
        positions[id] = int(order.size());
    }
    for (Consulta row(base, proyecto, sql::PartidasPorCapitulo); row.siguienteFila();) {
        const qint64 item = row.valor<qint64>("IdPartida"), id = row.valor<qint64>("IdCapitulo");
        contents[id].partidas += codes[item] + "\\\\" + centimos(row.valor<double>("TotalMedicion")) + u'\\';
        // Items are counted from 1 within their chapter, in the order of the query.
        places[item] = {id, ++contents[id].cuantas};
    }

    const auto each = [&](int number, const auto &rows, const auto &writeOne) {
        Avance advance(progreso, number, qint64(rows.size()));
        for (const auto &row : rows)
            writeOne(row), advance.sigue();
    };
    each(1, items, [&](const Partida &item) {
        write('C',
              {codes[item.IdPartida], corto(item.Unidad),
               item.TextoResumido.isEmpty() ? " " : corto(item.TextoResumido),
               item.Precio1 ? exacto(*item.Precio1) : QString(), "", item.Tipo.isEmpty() ? "0" : corto(item.Tipo)});
    });
    write('D', {"Proyecto##", contents[0].capitulos});
    // A chapter with both kinds of children gets two D records. The reader adds them up, since
    // only an item's D takes the place of an earlier one.
    for (const auto &[number, part] : {std::pair{2, &Hijos::capitulos}, {3, &Hijos::partidas}})
        each(number, order, [&](qint64 id) {
            if (const QString &children = contents[id].*part; !children.isEmpty())
                write('D', {chapterCodes[id] + u'#', children});
        });
    QHash<qint64, QString> parts; // by item
    // The factor stays empty and the coefficient stands as the quantity. Lines without a
    // coefficient, or whose part isn't among the items, are left out.
    for (const PartidaDesc &line : LeeTodo<PartidaDesc>(base, proyecto))
        if (const qint64 part = line.IdDesc.value_or(0); line.Coeficiente && codes.contains(part))
            parts[line.IdPartida.value_or(0)] += codes[part] + "\\\\" + exacto(*line.Coeficiente) + u'\\';
    each(4, items, [&](const Partida &item) {
        if (parts.contains(item.IdPartida)) write('D', {codes[item.IdPartida], parts[item.IdPartida]});
    });
    each(5, items, [&](const Partida &item) {
        if (!item.Texto.isEmpty() && item.Texto != " ") write('T', {codes[item.IdPartida], Limpio(item.Texto)});
    });

    // Only items that have lines get a measurement record.
    QSet<qint64> measured;
    for (Consulta row(base, proyecto, sql::UltimasLineas); row.siguienteFila();)
        measured << row.valor<qint64>("IdPartida");
    each(6, items, [&](const Partida &item) {
        if (!measured.contains(item.IdPartida)) return;
        const auto [lines, total] = lineas(base, item.IdPartida);
        const auto [chapter, place] = places.value(item.IdPartida);
        QStringList numbers;
        // Position of the parent chapter, of the chapter and of the item in it. Zeros are skipped
        // and the gap is filled at the end: item 4 of chapter 2, which has no parent, gives 2, 4
        // and an empty field. Chapters are counted through the whole file, not among their
        // siblings.
        for (const int position : {positions.value(parents.value(chapter)), positions.value(chapter), place})
            if (position) numbers << QString::number(position);
        numbers.resize(3);
        write(how.anade ? 'M' : 'N',
              {chapterCodes[chapter] + u'\\' + codes[item.IdPartida], numbers.join(u'\\'), centimos(total), lines});
    });
    return file;
}

} // namespace medicion::bc3
