/*
 * Reads the records of a BC3 file into a base, and the keys that may come with it. Lector goes
 * over the records in three passes, so that chapters and items are known before others refer to
 * them. It holds both in memory, in a Tabla each, and writes them at the end, while measurement
 * lines and parts of items are written as they are read. Importa confirms the change only if
 * something was read and nobody stopped it. ImportaEnFichero does all this in a file beside the
 * destination, which is replaced last.
 */
#include "lectura.h"
#include "claves_bc4.h"
#include "consultas.h"
#include "expresion.h"
#include "ficheros.h"
#include "registros_bc3.h"
#include "tablas.h"

#include <QFile>
#include <QRegularExpression>
#include <QScopeGuard>
#include <QSet>

namespace medicion::bc3 {
namespace {

// Makes an empty string a null one, which Qt tells apart.
QString oNada(const QString &text) {
    return text.isEmpty() ? QString() : text;
}
// An empty field of a record never wipes out what the base has.
void ponSiHay(QString &field, const QString &text) {
    if (!text.isEmpty()) field = text;
}

// The chapters and items of a price base by their code. What changes is written at the end.
template <class T>
class Tabla {
public:
    // The size of "cambiadas" stays what it is here. A row whose number lies below it was in the
    // base, one above it is new.
    Tabla(Base &into, Lado side, std::vector<T> there, qsizetype toCome)
        : base(into), lado(side), ultima(Dato<qint64>(into, side, sql::UltimaClave, T::Tabla)), filas(std::move(there)),
          cambiadas(filas.size()) {
        filas.reserve(filas.size() + std::size_t(toCome));
        porCodigo.reserve(qsizetype(filas.capacity()));
        for (const T &row : filas)
            anotaCodigo(row.Referencia, row);
    }
    // Names are compared without regard to case or outer blanks. The pointer holds only until
    // "nueva" makes the rows grow and move; the table of codes keeps numbers for that reason.
    T *busca(const QString &code) {
        const auto found = porCodigo.constFind(nombre(code));
        return found == porCodigo.cend() ? nullptr : &filas[*found];
    }
    // The key is given here, long before the row is written, so that lines and parts can name it
    // at once.
    T &nueva(T row) {
        clave(row) = ++ultima;
        filas.push_back(std::move(row));
        anotaCodigo(filas.back().Referencia, filas.back());
        return filas.back();
    }
    void anotaCodigo(const QString &code, const T &row) { // the first one of a name keeps it
        const QString name = nombre(code);
        if (!name.isEmpty() && !porCodigo.contains(name)) porCodigo.insert(name, numero(row));
    }
    bool estaba(const T &row) const { return numero(row) < cambiadas.size(); }
    // Only rows of the base need the mark, since new ones are written in any case.
    T &cambia(T &row) {
        if (estaba(row)) cambiadas[numero(row)] = true;
        return row;
    }

    int nuevas() const { return int(filas.size() - cambiadas.size()); }
    qint64 porEscribir() const { return std::ranges::count(cambiadas, true) + nuevas(); }
    bool escribe(const auto &prepares) { // called for each row; false stops
        Nuevas<T> make(base, lado);
        for (const T &row : filas) {
            const bool isNew = !estaba(row);
            if (!isNew && !cambiadas[numero(row)]) continue;
            T whole = row; // its long text goes when it is written
            if (!prepares(whole)) return false;
            if (isNew)
                make(whole);
            else
                Completa(base, lado, whole);
        }
        return true;
    }

private:
    static qint64 &clave(Capitulo &row) { return row.IdCapitulo; }
    static qint64 &clave(Partida &row) { return row.IdPartida; }
    static QString nombre(const QString &code) { return code.trimmed().toCaseFolded(); }
    // Works by address: the row must be the one in "filas", never a copy of it.
    std::size_t numero(const T &row) const { return std::size_t(&row - filas.data()); }

    Base &base;
    const Lado lado;
    qint64 ultima; // key that was given
    std::vector<T> filas;
    std::vector<bool> cambiadas; // of those that were there
    QHash<QString, std::size_t> porCodigo;
};

class Lector {
public:
    Lector(Base &into, Lado side, const Registros &from, const Tarifa &how, const Progreso &to)
        : base(into), lado(side), archivo(from), modo(how.modo), progreso(to),
          capitulos(into, side, LeeTodo<Capitulo>(into, side), 0),
          partidas(into, side, partidasQueHay(), std::ranges::count(from.lista, 'C', &Registro::letra)) {
        // The last index of each item that has lines. New lines count on from it.
        for (Consulta last(base, lado, sql::UltimasLineas); last.siguienteFila();)
            ultimaLinea.insert(last.valor<qint64>("IdPartida"), last.valor<qint64>("Indice"));
        // A copy from before the reading: "ultimaLinea" grows with each line, this one doesn't.
        medidas = ultimaLinea;
        for (const Capitulo &chapter : LeeTodo<Capitulo>(base, lado))
            padres[chapter.IdCapitulo] = chapter.IdPadre;
    }

    Leido lee() {
        // What is named must be there before others name it, wherever it stands in the file.
        constexpr QByteArrayView steps[] = {"VC", "DYT", "MN"};
        int last = 0;
        for (int step = 0; step < 3; ++step) {
            const auto mine = [&](const Registro &record) { return steps[step].contains(record.letra); };
            const auto all = std::ranges::count_if(archivo.lista, mine);
            // A pass without records reports no progress, and "last" stays at the latest one that
            // had some. The writing at the end goes on under that number.
            if (!all) continue;
            last = step;
            Avance progress(progreso, step, all);
            for (const Registro &record : archivo.lista) {
                if (!mine(record)) continue;
                leido.detenido = !progress.sigue();
                // Leaves without writing the rows; Importa then doesn't confirm the lines that
                // were written already.
                if (leido.detenido) return leido;
                procesa(record);
            }
        }
        // Has to wait for the measurements, as it fills in only items that still have no line.
        if (last == 2) midePorCapitulo();
        escribe(last);
        leido.nuevos = capitulos.nuevas() + partidas.nuevas();
        leido.noEstan.removeDuplicates();
        return leido;
    }

private:
    std::vector<Partida> partidasQueHay() { // their names; what stays empty is left as it is
        std::vector<Partida> items;
        for (Consulta item(base, lado, sql::NombresDePartidas); item.siguienteFila();)
            items.push_back(
                {.IdPartida = item.valor<qint64>("IdPartida"), .Referencia = item.valor<QString>("Referencia")});
        return items;
    }

    void escribe(int step) {
        Avance progress(progreso, step, capitulos.porEscribir() + partidas.porEscribir());
        const auto go = [&] { return !(leido.detenido |= !progress.sigue()); };
        if (!capitulos.escribe([&](Capitulo &) { return go(); })) return;
        partidas.escribe([&](Partida &item) {
            // Texts are decoded only now, one at a time, and go with the copy of the row.
            if (const auto text = textos.constFind(item.IdPartida); text != textos.cend())
                item.Texto = archivo.parrafos(*text) + ""; // an empty one, too, takes the place of the old one
            return go();
        });
    }

    void procesa(const Registro &record) {
        // A file with nothing but its heading counts as no records, and so nothing is confirmed.
        if (record.letra != 'V') ++leido.registros;
        switch (record.letra) {
        case 'V':
            leido.autor = archivo.texto(record.campo(1));
            leido.version = archivo.texto(record.campo(2));
            leido.programa = archivo.texto(record.campo(3));
            break;
        case 'C':
            readRecordC(record);
            break;
        case 'D':
        case 'Y':
            readRecordD(record);
            break;
        case 'T':
            readRecordT(record);
            break;
        default:
            readMeasurementLines(record);
        }
    }

    QString junto(QByteArrayView field) const { return archivo.texto(field).remove(u'\\').trimmed(); }

    void readRecordC(const Registro &record) {
        QByteArrayView names = record.campo(1);
        const QString code = junto(names), summary = junto(record.campo(3));
        if (code.isEmpty()) return;
        if (code.endsWith("##")) {
            // The root is only remembered. It becomes a chapter when an item needs one.
            raiz = {.Referencia = code.chopped(2), .Texto = oNada(summary)};
            return;
        }
        if (code.endsWith(u'#')) {
            if (modo == ModoLectura::SoloPrecios) return;
            const QString reference = code.chopped(1);
            if (Capitulo *found = capitulos.busca(reference)) {
                // A known chapter gets a new name only when all is read.
                if (modo == ModoLectura::Todo) ponSiHay(capitulos.cambia(*found).Texto, summary);
            } else
                capitulos.nueva({.Referencia = reference, .Texto = oNada(summary)});
            return;
        }
        Partida *item = partidas.busca(code);
        if (!item) {
            if (modo == ModoLectura::SoloPrecios) return;
            item = &partidas.nueva({.Referencia = code});
        }
        if (seCambia(partidas, *item)) {
            ponSiHay(item->Unidad, junto(record.campo(2)));
            ponSiHay(item->TextoResumido, summary);
            ponSiHay(item->Tipo, archivo.texto(record.campo(6)));
        }
        if (!partidas.estaba(*item) || modo != ModoLectura::SoloNuevos) {
            QByteArrayView prices = record.campo(4);
            // Of several prices the first counts. Without one the old price stays.
            if (const Medida price = Numero(Corta(prices, '\\'))) item->Precio1 = price;
            partidas.cambia(*item);
        }
        if (names.contains('\\'))
            while (!names.isEmpty())
                partidas.anotaCodigo(archivo.texto(Corta(names, '\\')), *item);
    }

    // Some programs name chapters without their mark. An item may be called like a chapter.
    std::pair<Capitulo *, Partida *> deNombre(const QString &code) {
        // At most one of the two is set. With the mark only a chapter will do; without it an item
        // goes before a chapter of the same name.
        const QString name = code.trimmed();
        if (name.endsWith(u'#')) return {capitulos.busca(name.chopped(1)), nullptr};
        Partida *item = partidas.busca(name);
        return {item ? nullptr : capitulos.busca(name), item};
    }
    // A small budget may have no chapters: its items come into one that is called like the budget.
    qint64 capituloRaiz() {
        // The key is kept in "raiz", so the chapter is made once, even when the file names no root
        // and the code is empty.
        if (!raiz.IdCapitulo) {
            const Capitulo *there = capitulos.busca(raiz.Referencia);
            raiz.IdCapitulo = (there ? *there : capitulos.nueva(raiz)).IdCapitulo;
        }
        return raiz.IdCapitulo;
    }
    // What was there keeps its place unless all is read.
    bool seCambia(const auto &tabla, const auto &fila) const {
        return modo == ModoLectura::Todo || !tabla.estaba(fila);
    }
    bool cuelga(qint64 chapter, qint64 from) const { // also from itself
        // Climbs from parent to parent. The base may already hold a ring of chapters, and without
        // the set of those seen the climb would never end.
        QSet<qint64> seen;
        for (; chapter && !seen.contains(chapter); chapter = padres.value(chapter)) {
            if (chapter == from) return true;
            seen << chapter;
        }
        return false;
    }

    void readRecordD(const Registro &record) {
        const QString code = archivo.texto(record.campo(1)).trimmed();
        if (modo == ModoLectura::SoloPrecios) return;
        auto [chapter, item] = deNombre(code);
        // Some files name the root without its mark. An item of that name goes first.
        const bool isRoot =
            code.endsWith("##") || (!item && !code.isEmpty() && !code.compare(raiz.Referencia, Qt::CaseInsensitive));
        if (isRoot) chapter = nullptr; // it may have one, for its own items
        if (!isRoot && !chapter && !item) return noEsta(code);
        if (item && !seCambia(partidas, *item)) return;
        if (item && record.letra == 'D') {
            // A second D for the same item replaces the first one, whose parts are in the base by
            // now. For a new item's first D there is nothing to remove.
            if (partidas.estaba(*item) || descompuestas.contains(item->IdPartida))
                Ejecuta(base, lado, sql::QuitaDescompuesto, item->IdPartida);
            descompuestas << item->IdPartida;
        }

        // The key is taken now because a percentage below may add an item and move the rows:
        // "item" may not be used after that. 0 stands for a chapter or the root.
        const qint64 composed = item ? item->IdPartida : 0;
        // Newer files may say for each part what its percentages are taken of, in a field of their own.
        const bool longer = record.campo(2).trimmed().isEmpty();
        for (QByteArrayView children = record.campo(longer ? 3 : 2); !children.isEmpty();) {
            const QString name = archivo.texto(Corta(children, '\\')).trimmed();
            auto [child, part] = deNombre(name);
            if (!part && composed && name.startsWith(u'%')) // percentages need no record of their own
                part = &partidas.nueva({.Referencia = name, .Unidad = "%"});
            // Name, factor and quantity follow each other in the field, so the order of these cuts
            // matters. A factor of 2 and a quantity of 3.5 make 7; without a factor the quantity
            // counts alone.
            const Medida factor = Numero(Corta(children, '\\')), times = Numero(Corta(children, '\\'));
            const Medida quantity = factor && times ? Medida(*factor * *times) : times;
            // The longer form has a fourth piece for each part. Left there, it would be read as
            // the next name.
            if (longer) Corta(children, '\\');
            if (child) {
                // Chapters that contain each other would vanish from every list.
                if (!chapter || !seCambia(capitulos, *child) || cuelga(chapter->IdCapitulo, child->IdCapitulo))
                    continue;
                // Both must change together, since "cuelga" looks only at "padres".
                capitulos.cambia(*child).IdPadre = padres[child->IdCapitulo] = chapter->IdCapitulo;
            } else if (part && composed)
                nuevoDescompuesto({.IdPartida = composed, .IdDesc = part->IdPartida, .Coeficiente = quantity});
            else if (part && seCambia(partidas, *part)) {
                coloca(*part, chapter);
                // Added up, as an item may be listed in several chapters.
                if (!name.startsWith(u'%')) cantidades[part->IdPartida] += quantity.value_or(0);
            } else if (!part && !composed)
                noEsta(name);
        }
    }

    // In a chapter, or else directly below the root. Of several chapters the last one has it.
    void coloca(Partida &item, const Capitulo *chapter) {
        if (!chapter && item.Referencia.startsWith(u'%')) return;
        // Still empty or 0 if the root has no chapter yet; "capituloRaiz" makes one only in the
        // last line, where it is really needed.
        const qint64 place = chapter ? chapter->IdCapitulo : raiz.IdCapitulo;
        if (item.IdCapitulo && item.IdCapitulo != place) leido.enVarios[item.Referencia] << *item.IdCapitulo << place;
        // The root never takes an item out of a chapter that the file has given it.
        if (chapter || !item.IdCapitulo) partidas.cambia(item).IdCapitulo = chapter ? place : capituloRaiz();
    }

    // A budget may tell the quantity of an item in its chapter alone. In a price base, without any measurements, what
    // stands there means nothing.
    void midePorCapitulo() {
        // "ultimaLinea" knows the lines from before and those just read, so no item is measured
        // twice.
        for (const auto &[item, quantity] : cantidades.asKeyValueRange())
            if (quantity != 0 && !ultimaLinea.contains(item))
                nuevaLinea({.IdPartida = item, .Indice = 1, .UdCal = 1, .Ax = quantity});
    }

    void noEsta(const QString &code) { // what is only named can't be read
        if (!code.isEmpty() && !code.startsWith(u'%')) leido.noEstan << code;
    }

    void readRecordT(const Registro &record) {
        const QString code = archivo.texto(record.campo(1)).trimmed();
        if (code.isEmpty() || code.endsWith(u'#')) return;
        Partida *item = partidas.busca(code);
        if (!item) {
            // An unknown code of up to 10 characters becomes an item with nothing but this text.
            if (modo == ModoLectura::SoloPrecios || code.size() > 10) return;
            item = &partidas.nueva({.Referencia = code});
        } else if (!seCambia(partidas, *item))
            return;
        // A later text of the same item takes the place of this one. It is a view into the
        // records, which have to outlive the reading.
        textos.insert(partidas.cambia(*item).IdPartida, record.campo(2));
    }

    // Newer files name behind it what it measures in a building model.
    QString comentario(QByteArrayView field) const {
        // "Wall#1aB2$cD3eF" becomes "Wall". "Door #12" stays, since the sign needs at least six
        // characters behind it.
        static const QRegularExpression elements("(#[\\w$-]{6,})+$");
        return archivo.texto(field).remove(elements);
    }

    // Some programs write 0 for a size that a line doesn't have: without it the lines come to the total of the record.
    static void quitaCeros(std::vector<PartidaMedi> &lines, double total) {
        // How far the lines are from the total of the record. Units 2 and sizes 3, 0, 0 with a
        // total of 6 miss it by 6, and without the zeros by nothing.
        const auto error = [total](const std::vector<PartidaMedi> &some) {
            double sum = 0;
            for (const PartidaMedi &line : some)
                sum += Parcial(line.UdCal, line.Lo, line.La, line.Al, line.Ax).value_or(0);
            return std::abs(sum - total);
        };
        std::vector<PartidaMedi> without = lines;
        for (PartidaMedi &line : without)
            for (Medida *size : {&line.Lo, &line.La, &line.Al})
                if (*size == 0.0) *size = {};
        // It is done for all lines or for none, and when both come equally near, the zeros stay.
        if (error(without) < error(lines)) lines = std::move(without);
    }

    void readMeasurementLines(const Registro &record) {
        const QByteArrayView names = record.campo(1);
        // The field is "chapter\item". Without a separator the whole of it is the item and the
        // chapter is empty.
        const qsizetype last = names.lastIndexOf('\\');
        const QByteArrayView parent = names.first(std::max<qsizetype>(last, 0)).trimmed();
        const QString code = archivo.texto(names.sliced(last + 1)).trimmed();
        const auto [chapter, item] = deNombre(code);
        if (modo == ModoLectura::SoloPrecios || chapter || code.endsWith(u'#')) return;
        if (!item) return noEsta(code);
        if (!partidas.estaba(*item) && !item->IdCapitulo) { // else no list would show it
            // The chapter of the record comes first, the root only when it isn't known.
            const Capitulo *its = capitulos.busca(archivo.texto(parent).remove(u'#'));
            item->IdCapitulo = its ? its->IdCapitulo : capituloRaiz();
        }
        if (record.letra == 'M') {
            // An item of several chapters has a record in each.
            const QByteArray place = names.toByteArray().toLower() + '|' + record.campo(2).toByteArray();
            // An M never adds to an item that had lines before the reading. Asking "medidas", not
            // "ultimaLinea", lets the records of its other chapters through. An N is added in any
            // case.
            if (medidas.contains(item->IdPartida) || lugares.contains(place)) return void(++leido.yaMedidas);
            lugares << place;
        }

        std::vector<PartidaMedi> lines;
        bool measured = false;
        // A whole line has six separators; a shorter rest is dropped.
        for (QByteArrayView rest = record.campo(4); std::ranges::count(rest, '\\') >= 6;) {
            const QByteArrayView type = Corta(rest, '\\').trimmed();
            PartidaMedi line{.IdPartida = item->IdPartida, .Texto = oNada(comentario(Corta(rest, '\\')))};
            for (const auto size : {&PartidaMedi::UdCal, &PartidaMedi::Lo, &PartidaMedi::La, &PartidaMedi::Al})
                line.*size = Numero(Corta(rest, '\\'));
            // Its figures would be counted a second time. Its text, if any, stays as a heading.
            if (type == "1" || type == "2") // a subtotal
                line.UdCal = line.Lo = line.La = line.Al = {};
            // The text is the formula and the four figures are its "a" to "d": "a*b" with 2 and 3
            // gives 6 units. The sizes are cleared, or they would multiply the result again. If
            // the text is no formula, the line is taken as it stands.
            if (type == "3")
                if (const Medida value = Calcula(line.Texto, {line.UdCal.value_or(0), line.Lo.value_or(0),
                                                              line.La.value_or(0), line.Al.value_or(0)})) {
                    line.UdCal = value;
                    line.Lo = line.La = line.Al = {};
                }
            const bool sizes = line.Lo || line.La || line.Al;
            if (sizes && !line.UdCal) line.UdCal = 1; // or it would measure nothing
            measured |= line.UdCal.has_value();
            if (line.UdCal || !line.Texto.isEmpty()) lines.push_back(std::move(line)); // the others are subtotals
        }
        const Medida total = Numero(record.campo(3));
        // Without a total there is nothing to compare with.
        if (measured && total) quitaCeros(lines, *total);
        // The record has only a total, perhaps with headings. The first line takes it, as 1 unit
        // times Ax, so that the item still measures what the file says.
        if (!measured && total.value_or(0) != 0) {
            if (lines.empty()) lines.push_back({.IdPartida = item->IdPartida});
            lines.front().UdCal = 1;
            lines.front().Ax = total;
        }
        for (PartidaMedi &line : lines) {
            // Starts at 1 for an item without lines.
            line.Indice = ++ultimaLinea[item->IdPartida];
            nuevaLinea(line);
        }
    }

    // The first two have to stay ahead of the tables: "partidasQueHay" reads with them while
    // "partidas" is being built.
    Base &base;
    const Lado lado;
    const Registros &archivo;
    const ModoLectura modo;
    const Progreso &progreso;
    Capitulo raiz; // becomes one when items hang on it
    Tabla<Capitulo> capitulos;
    Tabla<Partida> partidas;
    Nuevas<PartidaDesc> nuevoDescompuesto{base, lado};
    Nuevas<PartidaMedi> nuevaLinea{base, lado};
    QHash<qint64, QByteArrayView> textos;       // of the items
    QHash<qint64, qint64> padres;               // of the chapters
    QSet<qint64> descompuestas;                 // "Y" adds to what "D" has
    QMap<qint64, double> cantidades;            // of the items, where chapters list them
    // "medidas" is filled once and only asked afterwards.
    QHash<qint64, qint64> ultimaLinea, medidas; // by item; the second: before
    QSet<QByteArray> lugares;
    Leido leido;
};

} // namespace

Leido Importa(Base &base, Lado lado, const Tarifa &from, const Progreso &progreso) {
    const Registros records = Lee(from.bc3);
    if (records.lista.empty()) return {};
    Cambio change(base);
    Leido read = Lector(base, lado, records, from, progreso).lee();
    // Keys bring no prices, so that mode leaves them out.
    if (!read.detenido && !from.bc4.isEmpty() && from.modo != ModoLectura::SoloPrecios) {
        // Without a progress function there is nobody to stop it.
        read.detenido = progreso && !progreso(3, 0);
        if (!read.detenido) LeeClaves(base, lado, from.bc4, from.modo);
    }
    if (read.registros && !read.detenido) change.confirma();
    return read;
}

Leido ImportaEnFichero(const QString &origen, const QString &pedido, Tarifa from, const Progreso &progreso) {
    const QString destino = FicheroReal(pedido), nuevo = destino + ".leyendo";
    // Runs on each way out, also after an exception, so no half-read file stays behind.
    const auto remove = qScopeGuard([&] { QFile::remove(nuevo); });
    if (origen.isEmpty()) {
        CreaBase(nuevo);
        // The base is new, so there is nothing to spare.
        from.modo = ModoLectura::Todo;
    } else
        CopiaBase(origen, nuevo);
    // The base lives only inside this call: it is closed before its file takes the place of the
    // destination.
    Leido read = [&] {
        Base base(nuevo);
        base.sinDiario();
        return Importa(base, Lado::Proyecto, from, progreso);
    }();
    // With no new chapter or item the count goes to 0. The destination then stays as it is, and
    // the caller sees that nothing was read.
    if (origen.isEmpty() && !read.nuevos) read.registros = 0; // no price base takes the place of one
    if (read.registros && !read.detenido) Reemplaza(destino, nuevo);
    return read;
}

} // namespace medicion::bc3
