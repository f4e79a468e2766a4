// How long the measurement takes for what users do in it.
#include "arbol.h"
#include "calidades.h"
#include "cambios.h"
#include "claves.h"
#include "ficheros.h"
#include "lectura.h"
#include "listas.h"
#include "recalculo.h"
#include "tablas.h"
#include "times.h"

#include <QTemporaryDir>

using namespace medicion;

namespace {

// Floors of ten rooms, each with four walls, floor and ceiling and four openings; five items measure each face.
qint64 build(Base &base, int rooms) {
    // Ends as the last face saved, which measureBudget later changes again and again. It stays 0
    // if there are no rooms.
    qint64 face = 0;
    // One transaction for everything, so that the thousands of small writes do not each wait for
    // the disk.
    EnTransaccion(base, [&] {
        const qint64 chapter = Escribe(base, Lado::Proyecto, Capitulo{.Referencia = "01", .Texto = "Todo"});
        const qint64 key = GuardaClave(base, Lado::Proyecto, {.Codigo = "K"});
        // Codes E00 to E04 at prices 10 to 14, all under the one key. Only the first gets a
        // HuecosTotal of 0.5, the others an empty one.
        for (int i = 0; i < 5; ++i) {
            const QString code = QStringLiteral("E0%1").arg(i);
            Escribe(base, Lado::Proyecto,
                    Partida{.IdCapitulo = chapter, .Referencia = code, .Unidad = "m2", .Precio1 = 10 + i});
            GuardaClaveDesc(base, Lado::Proyecto,
                            {.IdClave = key, .Referencia = code, .HuecosTotal = i ? Medida() : Medida(0.5)});
        }
        // The quality names the key, and each face below names the quality. That chain is what
        // ties a face to the five items.
        GuardaCalidad(base, {.Codigo = "MUR", .Clave = "K"});
        GuardaCalidad(base, {.Codigo = "P1", .Lo = 0.9, .Al = 2.1});
        Ejecuta(base, Lado::Proyecto, "UPDATE @CalidadesIndices SET Huecos=1 WHERE Letra='P'");
        const qint64 building = GuardaEdificio(base, {.TextoCorto = "Ed.1"});
        qint64 floor = 0;
        for (int r = 0; r < rooms; ++r) {
            // Room 0 already makes a floor, so the id is set before any room uses it. With 25
            // rooms there are three floors, the last with five rooms.
            if (r % 10 == 0)
                floor = GuardaPlanta(base, {.IdEdificio = building, .TextoCorto = QStringLiteral("Pl.%1").arg(r / 10)});
            const qint64 room =
                GuardaRecinto(base, {.IdPlanta = floor, .Superficie = 12, .TextoCorto = QStringLiteral("R%1").arg(r)});
            // Lengths run from 3.0 to 3.5, and the first four faces get an opening of -1 units. So
            // 200 rooms give 1,200 faces and 800 openings.
            for (int f = 0; f < 6; ++f) {
                face = GuardaParamento(base,
                                       {.IdRecinto = room, .Lo = 3 + 0.1 * f, .TextoCorto = "Par.", .Calidad = "MUR"});
                if (f < 4) GuardaObjeto(base, {.IdParamento = face, .Unidades = -1, .Calidad = "P1"});
            }
        }
    });
    return face;
}

// As public bodies publish them: a long text for each item, and what two thirds of them are composed of.
QByteArray priceBase(int items) {
    const QByteArray text =
        QByteArray("Fábrica de ladrillo perforado tosco, recibido con mortero de cemento y arena de "
                   "río, i/p.p. de enjarjes, mermas, roturas, humedecido de las piezas, rejuntado, "
                   "limpieza y medios auxiliares.\r\n")
            .repeated(2);
    // Starting at 100000 keeps all codes equally long as long as n stays below 900,000: item 7 is
    // E100007.
    const auto code = [](int n) { return "E" + QByteArray::number(100000 + n); };
    QByteArray file = "~V|Organismo|FIEBDC-3/2012\\010125|Precios|\\|ANSI|\r\n";
    for (int n = 0; n < items; ++n) {
        // A chapter record stands before each hundred items. Which items belong to it is told only
        // by the ~D records further down.
        if (n % 100 == 0) file += "~C|C" + QByteArray::number(n / 100) + "#||Capítulo||010125|0|\r\n";
        file += "~C|" + code(n) + "|m2|Fábrica de ladrillo " + QByteArray::number(n) + "|" +
                QByteArray::number(n % 900 + 0.25) + "|010125|0|\r\n";
        file += "~T|" + code(n) + "|" + text + "|\r\n";
    }
    // Each chapter names a full hundred codes, so items has to be a multiple of 100. Otherwise the
    // last one would name items that have no record.
    for (int n = 0; n < items; n += 100) {
        file += "~D|C" + QByteArray::number(n / 100) + "#|";
        for (int i = n; i < n + 100; ++i)
            file += code(i) + "\\1\\1\\";
        file += "|\r\n";
    }
    // Parts are taken only from the first third, whose items have no parts themselves, so nothing
    // can contain itself. Of 60,000 items, number 20,001 takes 140,007 % 20,000 = 7 and the three
    // after it.
    for (int n = items / 3; n < items; ++n) {
        file += "~D|" + code(n) + "|";
        for (int i = 0; i < 4; ++i)
            file += code((n * 7 + i) % (items / 3)) + "\\1\\0.125\\";
        file += "|\r\n";
    }
    return file;
}

} // namespace

void measurePriceBase(int items) {
    const QTemporaryDir folder;
    const QByteArray file = priceBase(items);
    std::printf("Price base of %d items, %lld MB\n", items, file.size() / 1000000);
    const QString base = folder.filePath("precios.mdb");
    measure(
        "import into a new file", 3,
        [&](int) {
            // Each of the three runs must find no file, or the later ones would measure an import
            // over existing data. The last run leaves its file for the measurement below.
            QFile::remove(base);
            bc3::ImportaEnFichero({}, base, {file});
        },
        2000);
    measure("again into the same", 1, [&](int) { bc3::ImportaEnFichero(base, base, {file}); });
    std::printf("\n");
}

void measureBudget(int rooms) {
    const QTemporaryDir folder;
    // Declared after the folder and so destroyed before it: the base is gone by the time its files
    // are removed.
    Base base(folder.filePath("Proyecto.mdb"), folder.filePath("GNueva.mdb"));
    qint64 face = 0;
    std::printf("Budget of %d rooms\n", rooms);
    measure("make them", 1, [&](int) { face = build(base, rooms); });
    // Ten times the rooms may take twenty times as long, 1000 ms against 50.
    measure(
        "compute everything anew", 5, [&](int) { Presupuesto_Completo(base); }, rooms > 200 ? 1000 : 50);
    // The length differs from run to run, 4, 5, 6 and so on, and from the 3.5 that build gave this
    // face, so each save is a real change. The face must exist, since the result of the read is
    // used unchecked.
    const auto widen = [&](int i) {
        Paramento changed = *Lee<Paramento>(base, Lado::Proyecto, face);
        changed.Lo = 4 + i;
        GuardaParamento(base, changed);
    };
    // Each run has a transaction of its own, so its end is part of the time.
    measure(
        "change one face", 20, [&](int i) { EnTransaccion(base, [&] { widen(i); }); }, 5);
    // Here one transaction surrounds all runs, which leaves the commit out of the time. That is
    // why each run calls Recalcula itself.
    EnTransaccion(base, [&] {
        measure("the same without waiting for the disk", 20, [&](int i) {
            widen(i);
            Recalcula(base);
        });
    });
    // Lives outside the timed lambda, because the pages below go on using these lists.
    std::unique_ptr<Listas> lists;
    measure("read all lists", 1, [&](int) { lists = std::make_unique<Listas>(base); });
    // Counts on from page to page, so no edit writes the name that is already there: the first
    // page gets 1 to 5, the second 6 to 10.
    int text = 0;
    const char *const pages[] = {"tree", "qualities", "budget"};
    for (int page = 0; page < 3; ++page) {
        lists->enPagina(page);
        measure(qPrintable(QStringLiteral("change a name and see the page \"%1\"").arg(pages[page])), 5,
                [&](int) { lists->T_Edificios.ponValor(0, "TextoCorto", QString::number(++text)); });
    }
    std::printf("\n");
}
