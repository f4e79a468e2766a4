// Nothing is lost when a change is interrupted or a file is no good, and files of others only give their data.
#include "ficheros.h"
#include "casa.h"
#include "listas.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <gmock/gmock.h>
#include <sqlite3.h>
#ifdef __linux__
#include <csignal>
#include <sys/wait.h>
#include <unistd.h>
#endif

using namespace medicion;

namespace {

struct Ficheros : testing::Test {
    // Must stay the first member: trabajo and otro are initialised through en(), which needs the
    // folder to exist. The folder and what is in it go away with the fixture.
    QTemporaryDir carpeta;
    QString en(const char *name) const { return carpeta.filePath(QLatin1String(name)); }
    const QString trabajo = en("Proyecto.mdb"), otro = en("otro.mdb");

    // A failed ASSERT_TRUE leaves only this function, not the test that called it. The file is
    // closed on return, so a Base can open it right after.
    void escribe(const QString &name, const QByteArray &bytes) {
        QFile file(name);
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(bytes);
    }
    // Writes to otro with plain SQL, past everything that Base does on opening. The connection
    // lasts for this statement only, so nothing holds the file when the test goes on to copy it.
    void ajeno(const char *sql) { EjecutaGuion(AbreConexion(otro, Modo::Crea).get(), sql); }
    // Opens the file for one question. The pointer gives Dato an object it can take by reference,
    // and the Base is closed again at the end of the statement.
    int plantas(const QString &name) {
        return Dato<int>(*std::make_unique<Base>(name), Lado::Proyecto, "SELECT count(*) FROM @Plantas");
    }
};

TEST_F(Ficheros, CopyHoldsTheWholeProject) {
    {
        Base base(trabajo);
        const Casa casa(base);
        CopiaBase(trabajo, otro); // while it is open
    }
    Base copy(otro);
    EXPECT_NEAR(Presupuesto(copy), 583.92, 1e-9);
    // An empty list means that the copy opened without any file having to be set aside.
    EXPECT_EQ(copy.dannados(), QStringList());
}

TEST_F(Ficheros, ProtectedFilesStayAndLinksLeadOn) {
    Base base(trabajo);
    const Casa casa(base);
    // An empty project without floors, so that the one floor counted below can only have come
    // through the link.
    CreaBase(otro);
    const QString enlace = en("enlace.mdb");
    ASSERT_TRUE(QFile::link(otro, enlace));
    CopiaBase(trabajo, enlace);
    EXPECT_TRUE(QFileInfo(enlace).isSymLink());
    EXPECT_EQ(plantas(otro), 1);
    // Root may write in spite of the permission bits, so the refusal below could not be seen.
    if (geteuid() == 0) return; // whom nothing is protected from
    // The folder stays writable, which on Unix is enough to replace a file in it. The protection
    // of the file itself has to be respected all the same.
    QFile::setPermissions(otro, QFile::ReadOwner);
    EXPECT_THROW(CreaBase(otro), ErrorBase);
}

TEST_F(Ficheros, WhatIsNoProjectIsRefusedAndReplacesNothing) {
    CreaBase(trabajo);
    // Databases that SQLite opens without complaint but that are no projects: tables are lacking,
    // or Partidas is a view, which would call a function as soon as somebody reads it.
    for (const char *sql : {"", "CREATE TABLE Partidas(x)",
                            "CREATE TABLE Edificios(Texto); CREATE TABLE Capitulos(Texto); "
                            "CREATE VIEW Partidas AS SELECT load_extension('evil') AS Texto"}) {
        // Each round starts with a new file, or the tables of the round before would still be in
        // it.
        QFile::remove(otro);
        ajeno(sql);
        EXPECT_THROW(CopiaBase(otro, trabajo), ErrorBase) << sql;
    }
    escribe(otro, "This is a letter, not a database. It is long enough to be taken for one by its size alone, though.");
    EXPECT_THROW(CopiaBase(otro, trabajo), ErrorBase);
    EXPECT_THROW(CopiaBase(en("missing.mdb"), trabajo), ErrorBase);
    // A copy onto itself is refused too, before the only file there is can suffer.
    EXPECT_THROW(CopiaBase(trabajo, trabajo), ErrorBase);
    // Checked once after all the refusals: the target still is a project, and no half-made .nuevo
    // stands beside it.
    EXPECT_TRUE(TieneEsquema(trabajo));
    EXPECT_FALSE(QFile::exists(trabajo + ".nuevo"));
}

TEST_F(Ficheros, ForeignFilesGiveTheirRowsAndRunNothing) {
    // The foreign file has a column we don't know, a computed one and a trigger. The trigger runs
    // already while the file is made: inserting the building deletes floor 4, and only floor 5,
    // added afterwards, is left.
    ajeno(
        "CREATE TABLE Edificios(IdEdificio INTEGER PRIMARY KEY, Texto, Unidades, Extra, TextoCorto AS (upper(Texto)));"
        "CREATE TABLE Plantas(IdPlanta INTEGER PRIMARY KEY, IdEdificio); CREATE TABLE Capitulos(Texto); CREATE TABLE "
        "Partidas(Texto);"
        "CREATE TRIGGER t AFTER INSERT ON Edificios BEGIN DELETE FROM Plantas; END;"
        "INSERT INTO Plantas VALUES(4, 7); INSERT INTO Edificios(IdEdificio, Texto) VALUES(7, 'Casa');"
        "INSERT INTO Plantas VALUES(5, 7);");
    CopiaBase(otro, trabajo);
    Base base(trabajo);
    const std::vector<Edificio> buildings = LeeTodo<Edificio>(base, Lado::Proyecto);
    ASSERT_EQ(buildings.size(), 1);
    EXPECT_EQ(buildings[0].Texto, "Casa");
    EXPECT_EQ(buildings[0].Unidades, 1); // Null there, which our column doesn't take
    // Computed there as CASA, but computed columns are not taken over as data.
    EXPECT_TRUE(buildings[0].TextoCorto.isNull());
    // Floor 5 is still there, so the trigger of the foreign file didn't fire while the building
    // was copied.
    EXPECT_EQ(plantas(trabajo), 1);
    EXPECT_TRUE(TieneEsquema(trabajo));
}

TEST_F(Ficheros, OpensAProjectThatWasStoredLongAgo) {
    QFile stored(TEST_DATA "/guardado.sql");
    ASSERT_TRUE(stored.open(QIODevice::ReadOnly));
    ajeno(stored.readAll().constData());
    CopiaBase(otro, trabajo);
    const Conexion db = AbreConexion(trabajo, Modo::Escribe);
    const auto read = [&](const QString &sql) { return LeeTexto(db.get(), sql.toUtf8().constData()); };
    // Both files hang on one connection, so that a single statement can compare them: the copy is
    // main and the source is stored.
    read("ATTACH '" + otro + "' AS stored");
    // Names that begin with sqlite belong to SQLite itself and are not compared.
    const QString tables =
        read("SELECT group_concat(name) FROM stored.sqlite_master WHERE type='table' AND name NOT LIKE 'sqlite%'");
    // Fifteen commas are sixteen tables. Without this check a file that wasn't read properly could
    // pass with an empty loop.
    EXPECT_EQ(tables.count(','), 15);
    for (const QString &table : tables.split(',')) {
        // The columns are those of the stored file. New ones in our schema do no harm, but one
        // that was dropped or renamed makes the comparison fail.
        const QString columns =
            read(QStringLiteral("SELECT group_concat(name) FROM pragma_table_info('%1', 'stored')").arg(table));
        // EXCEPT leaves the stored rows that have no equal in the copy, so 0 means that none was
        // lost or changed. It compares sets: rows added by the copy, or doubled, don't show.
        const auto lost =
            QStringLiteral("SELECT count(*) FROM (SELECT %1 FROM stored.%2 EXCEPT SELECT %1 FROM main.%2)");
        EXPECT_EQ(read(lost.arg(columns, table)), "0") << table.toStdString();
    }
}

TEST_F(Ficheros, SizesThatOnlyOpeningsHadGoToTheirReference) {
    {
        Base base(trabajo);
        const Casa casa(base);
        EnTransaccion(base, [&] { GuardaCalidad(base, {.Codigo = "V1", .Clave = "ENF"}); }); // an item in m2
        EnTransaccion(base, [&] { GuardaCalidad(base, {.Codigo = "PZA"}); });                // priced by the piece
        // Four openings in the north wall, 1.5 and 0.8 wide and 1.1 high, for each of the two
        // references. The references themselves have no sizes yet.
        for (const char *code : {"V1", "PZA"})
            for (const double width : {1.5, 0.8})
                EnTransaccion(base, [&] {
                    GuardaObjeto(base, {.IdParamento = casa.norte, .Calidad = code, .Lo = width, .Al = 1.1});
                });
        CopiaBase(trabajo, otro);
    }
    // Gives the file the columns of an older layout, in which an opening could have sizes of its
    // own. Only PZA gets a height in its reference, 2.
    ajeno("ALTER TABLE Calidades ADD COLUMN LoPropia INTEGER DEFAULT 1;"
          "ALTER TABLE Calidades ADD COLUMN AlPropia INTEGER DEFAULT 1;"
          "ALTER TABLE Calidades ADD COLUMN Hueco INTEGER DEFAULT 0;"
          "UPDATE Calidades SET Al=2 WHERE Calidad='PZA'"); // typed, for all of them
    CopiaBase(otro, trabajo);
    Base base(trabajo);
    const auto size = [&](const char *code) {
        const Calidad quality = Lee<Calidad>(base, Lado::Proyecto, CalidadDe(base, Lado::Proyecto, code)).value();
        return std::pair(quality.Lo, quality.Al);
    };
    // V1 had no sizes, and takes those of its first opening, 1.5 x 1.1.
    EXPECT_EQ(size("V1"), std::pair(Medida(1.5), Medida(1.1)));
    // PZA is counted by the piece: its width stays empty, and the height typed in the reference is
    // kept.
    EXPECT_EQ(size("PZA"), std::pair(Medida(), Medida(2)));
    QStringList drawn;
    // Leaves out the door of the house, which has no width of its own.
    for (const Objeto &object : LeeTodo<Objeto>(base, Lado::Proyecto))
        if (object.Lo) drawn += QStringLiteral("%1 %2 %3").arg(object.Calidad).arg(*object.Lo).arg(*object.Al);
    // Both widths survive in the openings. The height of the PZA ones is now the 2 of their
    // reference instead of their own 1.1.
    EXPECT_EQ(drawn, QStringList({"V1 1.5 1.1", "V1 0.8 1.1", "PZA 1.5 2", "PZA 0.8 2"}));
}

TEST_F(Ficheros, BrokenWorkingFileIsSetAside) {
    const QByteArray bytes = "no database at all, but perhaps somebody can still read it one day";
    escribe(trabajo, bytes);
    // Opening doesn't throw: the unreadable file is moved away, a usable project takes its place,
    // and dannados() tells where the old one went.
    const Base base(trabajo);
    ASSERT_EQ(base.dannados().size(), 1);
    QFile aside(base.dannados()[0]);
    ASSERT_TRUE(aside.open(QIODevice::ReadOnly));
    EXPECT_EQ(aside.readAll(), bytes);
}

TEST_F(Ficheros, OneDamagedPageCostsNoMoreThanItself) {
    {
        Base base(trabajo);
        // Long texts spread the 300 buildings over many pages, so that one lost page can take only
        // a part of them.
        EnTransaccion(base, [&] {
            for (int i = 0; i < 300; ++i)
                Escribe(base, Lado::Proyecto, Edificio{.Texto = QString(200, u'x')});
        });
    }
    QFile whole(trabajo);
    ASSERT_TRUE(whole.open(QIODevice::ReadOnly));
    const QByteArray bytes = whole.readAll();
    int tried = 0, most = 0;
    // Every fifth page of 4096 bytes is spoilt in turn, beginning with the first, each time in a
    // new copy of the whole file.
    for (qsizetype page = 0; page < bytes.size(); page += 5 * 4096, ++tried) {
        QFile::remove(otro);
        // Pages full of zeros and pages full of another byte take turns, since SQLite may notice
        // them in different ways.
        escribe(otro, QByteArray(bytes).replace(page, 4096, QByteArray(4096, tried % 2 ? '\0' : '\7')));
        Base base(otro);
        // Whatever was lost, the project must be fit for work again, so a building is added. With
        // it a complete file has 301.
        EXPECT_TRUE(EnTransaccion(base, [&] { GuardaEdificio(base, {}); })) << page / 4096;
        const std::size_t left = LeeTodo<Edificio>(base, Lado::Proyecto).size();
        // Either all the rows are there or the loss is reported. Rows that vanish without a word
        // are what must not happen.
        EXPECT_TRUE(left == 301 || !base.dannados().isEmpty()) << page / 4096;
        most += left > 250;
    }
    EXPECT_GE(most, tried * 3 / 4); // without its list of tables nothing is found
}

TEST_F(Ficheros, FileThatWasCutShortGivesWhatItStillHolds) {
    {
        Base base(trabajo);
        const Casa casa(base);
    }
    QFile cut(trabajo);
    // The last third is gone. The rows of the house lie before the cut, which is why the budget
    // below comes out complete.
    ASSERT_TRUE(cut.resize(cut.size() * 2 / 3));
    Base base(trabajo);
    EXPECT_EQ(base.dannados().size(), 1);
    EXPECT_NEAR(Presupuesto(base), 583.92, 1e-9);
}

TEST_F(Ficheros, AnotherProjectTakesThePlaceOfTheWorkingOne) {
    Base base(trabajo, en("GNueva.mdb"));
    const Casa casa(base);
    CreaBase(otro);
    base.sustituye(Lado::Proyecto, otro);
    // The open Base shows the new, empty project at once, without being opened again.
    EXPECT_EQ(Presupuesto(base), 0);
    // The former project is kept under this name only during the exchange.
    EXPECT_FALSE(QFile::exists(trabajo + ".anterior"));

    // Needed because the exchange has emptied the project. The refused file that follows must
    // leave this second house alone.
    const Casa again(base);
    escribe(otro, "broken");
    EXPECT_THROW(base.sustituye(Lado::Proyecto, otro), ErrorBase);
    EXPECT_NEAR(Presupuesto(base), 583.92, 1e-9);
}

TEST_F(Ficheros, NothingIsWrittenIntoAProjectThatAnotherProgramHasReplaced) {
    // Two Base objects on one file stand for two programs that run at the same time.
    Base base(trabajo), another(trabajo);
    const Casa casa(base);
    QStringList told;
    QObject::connect(&base, &Base::error, [&](const QString &text) { told += text; });
    Listas lists(base);
    // A second row below the floor of the house, which is to be written when its cell is filled.
    // By then the file belongs to another project.
    ASSERT_TRUE(lists.T_Plantas.insertRow(1));
    CreaBase(otro);
    another.sustituye(Lado::Proyecto, otro);
    EXPECT_FALSE(lists.T_Plantas.ponValor(1, "TextoCorto", "Pl.2")); // its building is gone, and so are the rows
    EXPECT_EQ(lists.T_Plantas.rowCount(), 0);
    // The user is told once, however many lists have to be read again.
    EXPECT_EQ(told.size(), 1);
    // Only the stale change was refused. The next one goes into the new project, where the other
    // program finds it.
    EXPECT_TRUE(EnTransaccion(base, [&] { GuardaEdificio(base, {}); }));
    EXPECT_EQ(LeeTodo<Edificio>(another, Lado::Proyecto).size(), 1u);
}

TEST_F(Ficheros, OfTwoProgramsEachSavesWhatItShowsAndReplacesNothingElse) {
    const QString general = en("GNueva.mdb"), saved = en("casa.mdb");
    Base base(trabajo, general), another(trabajo, general);
    const Casa casa(base);
    CreaBase(otro);
    another.sustituye(Lado::Proyecto, otro);
    // Work of the other program, which base has not seen yet and must not destroy.
    GuardaEdificio(another, {.Texto = "Suyo"});
    // Saves the house that base still shows, although another project already stands in the
    // working file.
    base.guarda(Lado::Proyecto, saved);
    EXPECT_NEAR(Presupuesto(*std::make_unique<Base>(saved)), 583.92, 1e-9);
    // Replacing would wipe out the building of the other program, so it is refused. In doing so
    // base reads the file again, which is why its budget is 0 below.
    EXPECT_THROW(base.sustituye(Lado::Proyecto, saved), ErrorBase);
    EXPECT_EQ(LeeTodo<Edificio>(another, Lado::Proyecto).size(), 1u);
    EXPECT_EQ(Presupuesto(base), 0); // it shows the other one now
}

TEST_F(Ficheros, FolderThatGoesAwayForAMomentCostsOneChange) {
    Base base(trabajo, en("GNueva.mdb"));
    const Casa casa(base);
    const QString away = carpeta.path() + "-away";
    // An empty building costs nothing, so the budget stays the same whether the change succeeds or
    // not.
    const auto change = [&] { return EnTransaccion(base, [&] { GuardaEdificio(base, {}); }); };
    ASSERT_TRUE(QDir().rename(carpeta.path(), away));
    EXPECT_FALSE(change());
    // The change is lost, but what was read before can still be shown.
    EXPECT_NEAR(Presupuesto(base), 583.92, 1e-9);
    ASSERT_TRUE(QDir().rename(away, carpeta.path()));
    EXPECT_TRUE(change());
    // Read through a second Base, to be sure that the change is on disk and not just in the memory
    // of the first.
    EXPECT_NEAR(Presupuesto(*std::make_unique<Base>(trabajo)), 583.92, 1e-9);

    QFile::remove(trabajo); // what stands there now can't be opened: the project can still be saved
    ASSERT_TRUE(QDir().mkdir(trabajo));
    EXPECT_FALSE(change());
    // Saving elsewhere must work from what base still holds, since a folder now has the name of
    // the working file.
    base.guarda(Lado::Proyecto, otro);
    EXPECT_NEAR(Presupuesto(*std::make_unique<Base>(otro)), 583.92, 1e-9);
}

TEST_F(Ficheros, InterruptedExchangeIsEndedAtTheNextStart) {
    {
        Base base(trabajo);
        const Casa casa(base);
    }
    // Only the former project is there, as between the two steps of an exchange. It has to get its
    // name back.
    ASSERT_TRUE(QFile::rename(trabajo, trabajo + ".anterior")); // and then the power went
    EXPECT_NEAR(Presupuesto(*std::make_unique<Base>(trabajo)), 583.92, 1e-9);

    // The copy must be made before CreaBase puts an empty project in place. With both files there
    // the new one counts, hence the budget of 0, and the former is cleared away.
    ASSERT_TRUE(QFile::copy(trabajo, trabajo + ".anterior")); // the new one stood already
    escribe(trabajo + ".leido.leyendo", "half of a price base");
    CreaBase(trabajo);
    EXPECT_EQ(Presupuesto(*std::make_unique<Base>(trabajo)), 0);
    EXPECT_FALSE(QFile::exists(trabajo + ".anterior"));
    EXPECT_FALSE(QFile::exists(trabajo + ".leido.leyendo"));
}

TEST_F(Ficheros, FullDiskTakesTheWholeChangeBack) {
    Base base(trabajo);
    const Casa casa(base);
    QStringList told;
    QObject::connect(&base, &Base::error, [&](const QString &text) { told += text; });
    // Allowing no more pages than the file has now makes SQLite report a full database, just as a
    // full disk would.
    const QString pages = LeeTexto(base.conexion(), "PRAGMA page_count");
    EjecutaGuion(base.conexion(), qPrintable("PRAGMA max_page_count=" + pages));
    EXPECT_FALSE(EnTransaccion(base, [&] {
        // Small enough that it may still fit. It must disappear together with the floors that
        // don't, about a million characters of text.
        GuardaEdificio(base, {.Unidades = 100});
        for (int i = 0; i < 1000; ++i)
            GuardaPlanta(base, {.IdEdificio = casa.edificio, .Texto = QString(1000, u'x')});
    }));
    EXPECT_EQ(told.size(), 1);
    EXPECT_NEAR(Presupuesto(base), 583.92, 1e-9);
    EXPECT_EQ(LeeTodo<Planta>(base, Lado::Proyecto).size(), 1);
    EXPECT_EQ(LeeTodo<Edificio>(base, Lado::Proyecto).size(), 1);
}

#ifdef __linux__
TEST_F(Ficheros, KilledInTheMiddleOfAChange) {
    const QString general = en("GNueva.mdb");
    { Base base(trabajo, general); }
    // No Base is open at this point: the one above only made the files. SQLite connections must
    // not be carried across a fork.
    const pid_t child = fork();
    if (!child) {
        Base base(trabajo, general);
        // With a tiny cache SQLite has to write changed pages before the commit, so the kill
        // leaves half a change on disk in both files.
        EjecutaGuion(base.conexion(),
                     "PRAGMA main.cache_size=5; PRAGMA general.cache_size=5"); // so that it writes early
        EnTransaccion(base, [&] {
            for (int i = 0; i < 500; ++i)
                for (const Lado lado : {Lado::Proyecto, Lado::General})
                    Escribe(base, lado, Edificio{.Texto = QString(500, u'x')});
            // SIGKILL can't be caught: no destructor runs and nothing is rolled back by the child
            // itself.
            raise(SIGKILL);
        });
        // Reached only if the signal failed. It leaves without running the rest of the tests a
        // second time, and the parent then sees a normal exit and fails.
        _exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    ASSERT_TRUE(WIFSIGNALED(status));
    Base base(trabajo, general);
    // SQLite undoes the half change from its journal, which is no damage, so nothing may be set
    // aside.
    EXPECT_EQ(base.dannados(), QStringList());
    for (const Lado lado : {Lado::Proyecto, Lado::General})
        EXPECT_EQ(LeeTodo<Edificio>(base, lado).size(), 0);
}
#endif

} // namespace
