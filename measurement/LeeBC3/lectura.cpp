#include "lectura.h"
#include "ficheros.h"
#include "registros_bc3.h"
#include "tablas.h"

#include <QFile>
#include <QSet>
#include <QTemporaryDir>
#include <unordered_set>

namespace medicion::bc3 {
namespace {

QString oNada(const QString &text) {
    return text.isEmpty() ? QString() : text;
}
void ponSiHay(QString &field, const QString &text) {
    if (!text.isEmpty()) field = text;
}

// The rows of a table by their code. New ones are written at once, for their key; changed ones at the end.
template <class T>
class Tabla {
public:
    Tabla(Base &into, Lado side) : base(into), lado(side), filas(LeeTodo<T>(into, side)) {
        for (std::size_t n = 0; n < filas.size(); ++n)
            llama(filas[n].Referencia, n);
    }
    T *busca(const QString &code) {
        const auto found = porCodigo.constFind(code.trimmed().toCaseFolded());
        return found == porCodigo.cend() ? nullptr : &filas[*found];
    }
    T &nueva(T row) {
        clave(row) = Escribe(base, lado, row);
        filas.push_back(std::move(row));
        llama(filas.back().Referencia, filas.size() - 1);
        ++nuevas;
        return filas.back();
    }
    void llama(const QString &code, std::size_t n) { // the first one of a name keeps it
        const QString name = code.trimmed().toCaseFolded();
        if (!name.isEmpty() && !porCodigo.contains(name)) porCodigo.insert(name, n);
    }
    void llama(const QString &code, const T &row) { llama(code, std::size_t(&row - filas.data())); }
    T &cambia(T &row) {
        cambiadas.insert(std::size_t(&row - filas.data()));
        return row;
    }
    void guarda() {
        for (const std::size_t n : cambiadas)
            Escribe(base, lado, filas[n]);
    }
    const std::vector<T> &todas() const { return filas; }
    int nuevas = 0;

private:
    static qint64 &clave(Capitulo &row) { return row.IdCapitulo; }
    static qint64 &clave(Partida &row) { return row.IdPartida; }

    Base &base;
    Lado lado;
    std::vector<T> filas;
    QHash<QString, std::size_t> porCodigo;
    std::unordered_set<std::size_t> cambiadas;
};

class Lector {
public:
    Lector(Base &into, Lado side, ModoLectura how)
        : base(into), lado(side), modo(how), capitulos(into, side), partidas(into, side) {
        for (const PartidaDesc &line : LeeTodo<PartidaDesc>(base, lado))
            descompuestos[line.IdPartida.value_or(0)] << line.IdLinea;
        for (const PartidaMedi &line : LeeTodo<PartidaMedi>(base, lado)) {
            qint64 &last = ultimaLinea[line.IdPartida.value_or(0)];
            last = std::max(last, line.Indice.value_or(0));
        }
        for (auto line = ultimaLinea.cbegin(); line != ultimaLinea.cend(); ++line)
            medidas << line.key();
        for (const Capitulo &chapter : capitulos.todas())
            padres[chapter.IdCapitulo] = chapter.IdPadre;
    }

    Leido lee(const std::vector<Registro> &records, const Progreso &progress) {
        // What is named must be there before others name it, wherever it stands in the file.
        constexpr QStringView steps[] = {u"VC", u"DYT", u"MN"};
        for (int step = 0; step < 3 && !leido.detenido; ++step) {
            const auto mine = [&](const Registro &record) {
                return record.letra && steps[step].contains(QChar(record.letra));
            };
            const qint64 total = std::ranges::count_if(records, mine);
            qint64 done = 0, shown = -1;
            for (const Registro &record : records) {
                if (!mine(record)) continue;
                if (const qint64 percent = done++ * 100 / total; percent > shown) {
                    shown = percent;
                    leido.detenido = progress && !progress(step, int(percent));
                    if (leido.detenido) break;
                }
                lee(record);
            }
        }
        capitulos.guarda();
        partidas.guarda();
        leido.registros = int(records.size());
        leido.capitulos = capitulos.nuevas;
        leido.partidas = partidas.nuevas;
        return leido;
    }

private:
    void lee(const Registro &record) {
        switch (record.letra) {
        case u'V':
            leido.autor = record.campo(1), leido.version = record.campo(2), leido.programa = record.campo(3);
            break;
        case u'C':
            concepto(record);
            break;
        case u'D':
        case u'Y':
            contenido(record);
            break;
        case u'T':
            texto(record);
            break;
        default:
            medicion(record);
        }
    }

    void concepto(const Registro &record) {
        const QString names = record.campo(1), code = QString(names).remove(u'\\').trimmed();
        const QString summary = record.campo(3).remove(u'\\').trimmed();
        if (code.isEmpty() || code.endsWith("##") || code.startsWith(u'%')) return;
        if (code.endsWith(u'#')) {
            if (modo != ModoLectura::Todo) return;
            const QString reference = code.chopped(1);
            if (Capitulo *found = capitulos.busca(reference))
                ponSiHay(capitulos.cambia(*found).Texto, summary);
            else
                padres[capitulos.nueva({.Referencia = reference, .Texto = oNada(summary)}).IdCapitulo] = 0;
            return;
        }
        Partida *item = partidas.busca(code);
        if (!item && modo == ModoLectura::SoloPrecios) return;
        const bool isNew = !item;
        Partida row = isNew ? Partida{.Referencia = code} : *item;
        if (isNew || modo == ModoLectura::Todo) {
            ponSiHay(row.Unidad, record.campo(2).remove(u'\\').trimmed());
            ponSiHay(row.TextoResumido, summary);
            ponSiHay(row.Tipo, record.campo(6));
        }
        if (isNew || modo != ModoLectura::SoloNuevos)
            if (const Medida price = Numero(record.campo(4).section(u'\\', 0, 0))) row.Precio1 = price;
        if (isNew)
            item = &partidas.nueva(std::move(row));
        else
            partidas.cambia(*item) = std::move(row);
        for (const QString &synonym : names.split(u'\\'))
            partidas.llama(synonym, *item);
    }

    static QString sinMarca(QString code) {
        code = code.trimmed();
        return code.endsWith(u'#') ? code.chopped(1) : code;
    }
    bool cuelga(qint64 chapter, qint64 from) const { // also from itself
        QSet<qint64> seen;
        for (; chapter && !seen.contains(chapter); chapter = padres.value(chapter)) {
            if (chapter == from) return true;
            seen << chapter;
        }
        return false;
    }

    void contenido(const Registro &record) {
        const QString code = record.campo(1).trimmed();
        if (modo != ModoLectura::Todo || code.endsWith("##") || code.startsWith(u'%')) return;
        const Capitulo *chapter = capitulos.busca(sinMarca(code));
        const Partida *item = chapter ? nullptr : partidas.busca(sinMarca(code));
        if (!chapter && !item) return;
        if (item && record.letra == u'D')
            for (const qint64 line : descompuestos.take(item->IdPartida))
                Borra<PartidaDesc>(base, lado, line);

        const QStringList children = record.campo(2).split(u'\\');
        for (qsizetype n = 0; n < children.size(); n += 3) {
            const QString name = sinMarca(children[n]);
            if (name.startsWith(u'%')) continue;
            if (Capitulo *child = capitulos.busca(name)) {
                // Chapters that contain each other would vanish from every list.
                if (!chapter || cuelga(chapter->IdCapitulo, child->IdCapitulo)) continue;
                capitulos.cambia(*child).IdPadre = padres[child->IdCapitulo] = chapter->IdCapitulo;
            } else if (Partida *part = partidas.busca(name)) {
                if (chapter) {
                    partidas.cambia(*part).IdCapitulo = chapter->IdCapitulo;
                    continue;
                }
                const Medida factor = Numero(children.value(n + 1)), quantity = Numero(children.value(n + 2));
                descompuestos[item->IdPartida]
                    << Escribe(base, lado,
                               PartidaDesc{.IdPartida = item->IdPartida,
                                           .IdDesc = part->IdPartida,
                                           .Coeficiente = factor && quantity ? Medida(*factor * *quantity) : quantity});
            }
        }
    }

    void texto(const Registro &record) {
        const QString code = record.campo(1).trimmed();
        if (code.isEmpty() || code.endsWith(u'#') || code.startsWith(u'%')) return;
        if (Partida *item = partidas.busca(code)) {
            if (modo == ModoLectura::Todo) partidas.cambia(*item).Texto = oNada(record.campo(2));
        } else if (modo != ModoLectura::SoloPrecios && code.size() <= 10)
            partidas.nueva({.Referencia = code, .Texto = oNada(record.campo(2))});
    }

    void medicion(const Registro &record) {
        const QString names = record.campo(1), parent = names.section(u'\\', 0, -2).trimmed();
        const Partida *item = partidas.busca(names.section(u'\\', -1));
        if (!item || parent.endsWith("##") || parent.startsWith(u'%')) return;
        if (record.letra == u'M') {
            // An item of several chapters has a record in each.
            const QString place = names.toCaseFolded() + u'|' + record.campo(2);
            if (medidas.contains(item->IdPartida) || lugares.contains(place)) {
                ++leido.yaMedidas;
                return;
            }
            lugares << place;
        }

        std::vector<PartidaMedi> lines;
        bool measured = false;
        const QStringList parts = record.campo(4).split(u'\\');
        for (qsizetype n = 0; n + 6 < parts.size(); n += 6) {
            PartidaMedi line{.IdPartida = item->IdPartida,
                             .Texto = oNada(parts[n + 1]),
                             .UdCal = Numero(parts[n + 2]),
                             .Lo = Numero(parts[n + 3]),
                             .La = Numero(parts[n + 4]),
                             .Al = Numero(parts[n + 5])};
            const bool sizes = line.Lo || line.La || line.Al;
            if (sizes && !line.UdCal) line.UdCal = 1; // or it would measure nothing
            measured |= line.UdCal.has_value();
            if (line.UdCal || !line.Texto.isEmpty()) lines.push_back(std::move(line)); // the others are subtotals
        }
        if (const Medida total = Numero(record.campo(3)); !measured && total.value_or(0) != 0) {
            if (lines.empty()) lines.push_back({.IdPartida = item->IdPartida});
            lines.front().UdCal = 1;
            lines.front().Ax = total;
        }
        for (PartidaMedi &line : lines) {
            line.Indice = ++ultimaLinea[item->IdPartida];
            Escribe(base, lado, line);
            ++leido.lineas;
        }
    }

    Base &base;
    Lado lado;
    ModoLectura modo;
    Tabla<Capitulo> capitulos;
    Tabla<Partida> partidas;
    QHash<qint64, qint64> padres; // of the chapters
    QHash<qint64, QList<qint64>> descompuestos;
    QHash<qint64, qint64> ultimaLinea;
    QSet<qint64> medidas; // items that had lines before
    QSet<QString> lugares;
    Leido leido;
};

} // namespace

Leido Importa(Base &base, Lado lado, const QByteArray &bytes, ModoLectura modo, const Progreso &progreso) {
    const std::vector<Registro> records = Lee(bytes);
    if (records.empty()) return {};
    Cambio change(base);
    const Leido read = Lector(base, lado, modo).lee(records, progreso);
    change.confirma();
    return read;
}

Leido ImportaEnFichero(const QString &origen, const QString &destino, const QByteArray &bytes, ModoLectura modo,
                       const Progreso &progreso) {
    const QTemporaryDir folder;
    const QString copy = folder.filePath("copia.mdb");
    if (origen.isEmpty()) {
        CreaBase(copy);
        modo = ModoLectura::Todo;
    } else
        CopiaBase(origen, copy);
    const Leido read = Importa(*std::make_unique<Base>(copy), Lado::Proyecto, bytes, modo, progreso);
    if (read.registros) CopiaBase(copy, destino);
    return read;
}

} // namespace medicion::bc3
