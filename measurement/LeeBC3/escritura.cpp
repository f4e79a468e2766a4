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
QString centimos(Medida value) {
    return value ? QString::number(*value, 'f', 2) : QString();
}
QString siHay(double value) {
    return value == 0 ? QString() : centimos(value);
}
QString coeficiente(double value) { // two decimals, and more only where they say something
    QString text = QString::number(value, 'f', 6);
    while (text.endsWith(u'0') && text.size() - text.indexOf(u'.') > 3)
        text.chop(1);
    return text;
}

// The lines of an item, and what they measure
std::pair<QString, double> lineas(Base &base, qint64 item) {
    std::pair<QString, double> all;
    for (Consulta line(base, proyecto, sql::T_PartidasMedi, item); line.sigue();) {
        all.first += u'\\' + corto(line.da<QString>("Texto")) + u'\\';
        const Medida Ud = line.da<Medida>("Ud"), Lo = line.da<Medida>("Lo"), La = line.da<Medida>("La"),
                     Al = line.da<Medida>("Al"), Ax = line.da<Medida>("Ax");
        if (!Ud && !Lo && !La && !Al && !Ax) { // a heading
            all.first += "\\\\\\\\";
            continue;
        }
        double units = Ud.value_or(0);
        if (units == 0) units = 1;
        if (Ax.value_or(0) != 0) units *= *Ax;
        double quantity = units;
        all.first += centimos(units) + u'\\';
        for (const Medida &size : {Lo, La, Al}) {
            all.first += siHay(size.value_or(0)) + u'\\';
            if (size.value_or(0) != 0) quantity *= *size;
        }
        all.second += std::copysign(std::floor(std::abs(quantity) * 100 + 0.501) / 100, quantity);
    }
    return all;
}

// Tells how far a step is.
struct Avance {
    Avance(const ProgresoEscritura &to, int which, std::size_t all) : dice(to), paso(which), total(all) { di(0); }
    void uno() {
        if (const int percent = int(++hechos * 100 / total); percent > dicho) di(percent);
    }

private:
    void di(int percent) {
        dicho = percent;
        if (dice) dice(paso, percent);
    }
    const ProgresoEscritura &dice;
    const int paso;
    const std::size_t total;
    std::size_t hechos = 0;
    int dicho = 0;
};

} // namespace

QByteArray Exporta(Base &base, const Exportacion &how, const ProgresoEscritura &progreso) {
    struct Hijos {
        QString capitulos, partidas;
        int cuantas = 0; // items
    };
    struct Lugar {
        qint64 capitulo = 0;
        int posicion = 0;
    };
    QHash<qint64, Capitulo> chapters;
    for (Capitulo &chapter : LeeTodo<Capitulo>(base, proyecto))
        chapters.insert(chapter.IdCapitulo, std::move(chapter));
    QHash<qint64, Hijos> contents; // by chapter; 0 is the project
    QHash<qint64, Lugar> places;   // of the items
    QHash<qint64, int> positions;  // of the chapters
    QList<qint64> order;

    const QString date = how.fecha.toString("ddMMyy");
    QByteArray file;
    const auto write = [&file](char letter, const QStringList &fields) { file += Escribe(letter, fields); };
    write('V', {"", "FIEBDC-3/2002\\" + date, "Varko", "\\", "ANSI"});
    write('K', {"\\2\\2\\2\\2\\2\\2\\2\\EUR\\", corto(how.costes).replace(u',', u'.') + "\\0\\0\\0\\16\\",
                "2\\2\\0\\-6\\3\\-6\\2\\2\\2\\-6\\2\\2\\EUR\\", ""});
    write('C', {"Proyecto##", "", corto(how.proyecto), "", date, ""});

    Avance step(progreso, 0, std::size_t(chapters.size()));
    for (Consulta row(base, proyecto, sql::P_T_Capitulos); row.sigue(); step.uno()) {
        const qint64 id = row.da<qint64>("IdCapitulo");
        const QString code = corto(row.da<QString>("Referencia"));
        const Medida budget = row.da<Medida>("Ppto1");
        write('C', {code + u'#', "", corto(row.da<QString>("Texto")),
                    budget ? QString::number(std::trunc(*budget), 'f', 0) : QString(), "", "0"});
        contents[chapters[id].IdPadre].capitulos += code + "#\\\\1\\";
        order << id;
        positions[id] = int(order.size());
    }
    for (Consulta row(base, proyecto, sql::PartidasPorCapitulo); row.sigue();) {
        const qint64 id = row.da<qint64>("IdCapitulo");
        Hijos &chapter = contents[id];
        chapter.partidas +=
            corto(row.da<QString>("Referencia")) + "\\\\" + centimos(row.da<double>("TotalMedicion")) + u'\\';
        places[row.da<qint64>("IdPartida")] = {id, ++chapter.cuantas};
    }

    std::vector<Partida> items = LeeTodo<Partida>(base, proyecto);
    std::ranges::stable_sort(items, {}, &Partida::Referencia);
    QHash<qint64, QString> codes, parts;
    const auto each = [&](int number, const auto &rows, const auto &writeOne) {
        Avance advance(progreso, number, std::size_t(rows.size()));
        for (const auto &row : rows)
            writeOne(row), advance.uno();
    };
    each(1, items, [&](const Partida &item) {
        codes[item.IdPartida] = corto(item.Referencia);
        write('C', {corto(item.Referencia), corto(item.Unidad),
                    item.TextoResumido.isEmpty() ? " " : corto(item.TextoResumido), centimos(item.Precio1), "", "0"});
    });
    write('D', {"Proyecto##", contents[0].capitulos});
    for (const auto &[number, part] : {std::pair{2, &Hijos::capitulos}, {3, &Hijos::partidas}})
        each(number, order, [&](qint64 id) {
            if (const QString &children = contents[id].*part; !children.isEmpty())
                write('D', {corto(chapters[id].Referencia) + u'#', children});
        });
    for (const PartidaDesc &line : LeeTodo<PartidaDesc>(base, proyecto))
        if (line.Coeficiente && codes.contains(line.IdDesc.value_or(0)))
            parts[line.IdPartida.value_or(0)] += codes[*line.IdDesc] + "\\\\" + coeficiente(*line.Coeficiente) + u'\\';
    each(4, items, [&](const Partida &item) {
        if (parts.contains(item.IdPartida)) write('D', {codes[item.IdPartida], parts[item.IdPartida]});
    });
    each(5, items, [&](const Partida &item) {
        if (!item.Texto.isEmpty() && item.Texto != " ") write('T', {codes[item.IdPartida], Limpio(item.Texto)});
    });

    QSet<qint64> measured;
    for (Consulta row(base, proyecto, sql::UltimasLineas); row.sigue();)
        measured << row.da<qint64>("IdPartida");
    each(6, items, [&](const Partida &item) {
        if (!measured.contains(item.IdPartida)) return;
        const auto [lines, total] = lineas(base, item.IdPartida);
        const Lugar place = places.value(item.IdPartida);
        const Capitulo chapter = chapters.value(place.capitulo);
        QStringList numbers;
        for (const int position : {positions.value(chapter.IdPadre), positions.value(place.capitulo), place.posicion})
            if (position) numbers << QString::number(position);
        numbers.resize(3);
        write(how.anade ? 'M' : 'N',
              {corto(chapter.Referencia) + u'\\' + codes[item.IdPartida], numbers.join(u'\\'), centimos(total), lines});
    });
    return file;
}

} // namespace medicion::bc3
