/*
 * Builds database files in our layout, fills them from other files, damaged ones too, and
 * exchanges them for the working file. CreaBase, CopiaBase and RescataBase all end in construye,
 * which fills a ".nuevo" file in one transaction and renames it over the destination only when it
 * is complete. Rows pass through copiaFilas, which takes the columns that both sides have. In
 * relevo the old working file waits as ".anterior" between Pon and either Confirma or Vuelve;
 * Recupera finishes an exchange that was interrupted there.
 */
#include "ficheros.h"

#include <QFile>
#include <QFileInfo>
#include <QScopeGuard>
#include <QStringList>
#include <filesystem>
#include <sqlite3.h>

namespace medicion {

namespace {

constexpr char tablas[] =
#include "esquema.sql"
    ;
// Both files are string literals that the compiler joins, so their order here is the order in
// which they run.
constexpr char vistas[] =
#include "totales.sql"
#include "vistas.sql"
    ;
// What each base has, whatever it was copied from. Doors and windows (P, V) are openings until the user says otherwise.
constexpr char contenido[] = R"sql(
DELETE FROM DatosGenerales WHERE rowid>(SELECT min(rowid) FROM DatosGenerales);
INSERT INTO DatosGenerales(Proyecto) SELECT NULL WHERE NOT EXISTS(SELECT 1 FROM DatosGenerales);
WITH RECURSIVE letras(n) AS (SELECT 64 UNION ALL SELECT n+1 FROM letras WHERE n<90)
  INSERT OR IGNORE INTO CalidadesIndices(Letra,Huecos) SELECT iif(n=64,'#',char(n)), char(n) IN ('P','V') FROM letras;
INSERT OR IGNORE INTO ClavesIndices(Letra) SELECT Letra FROM CalidadesIndices;
)sql";

// What an interrupted program left of its last change would spoil another file of that name.
void borraDiario(const QString &fichero) {
    for (const char *ending : {"-journal", "-wal", "-shm"})
        QFile::remove(fichero + QLatin1String(ending));
}

// Takes the place of what is there, in one step.
void renombra(const QString &from, const QString &to) {
    // Replaces a file that is already there, which QFile::rename would refuse to do.
    std::error_code error;
    std::filesystem::rename(from.toStdU16String(), to.toStdU16String(), error);
    if (error) throw ErrorBase(ErrorBase::Causa::SinPermiso, to + ": " + QString::fromStdString(error.message()));
}

QStringList lista(sqlite3 *db, const QString &sql) {
    return LeeTexto(db, sql.toUtf8().constData()).split(u'\n', Qt::SkipEmptyParts);
}

// The columns that hold data of their own: computed ones and those of views would run what the file says.
QStringList columnas(sqlite3 *db, const QString &table) {
    // Small letters let files match that write their columns differently. A table that does not
    // exist gives an empty list, which copiaFilas and copia take as the sign that it is missing.
    return lista(db, QStringLiteral("SELECT group_concat(lower(c.name),char(10)) FROM pragma_table_list('%1') t "
                                    "JOIN pragma_table_info('%1') c WHERE t.type='table'")
                         .arg(table));
}

struct Sentencia {
    Sentencia(sqlite3 *db, const QString &sql) {
        const QByteArray text = sql.toUtf8();
        // If this throws, the destructor does not run; nothing is lost, as SQLite leaves s null
        // when preparing fails.
        Comprueba(db, sqlite3_prepare_v2(db, text.constData(), int(text.size()), &s, nullptr));
    }
    ~Sentencia() { sqlite3_finalize(s); }
    Q_DISABLE_COPY(Sentencia)
    sqlite3_stmt *s = nullptr;
};

// With Todas any failure ends the copy. With LasLegibles rows that cannot be read, or that break a
// constraint, are left behind.
enum class Filas { Todas, LasLegibles };

// Writes each row that is read. Gives how the reading ended.
int pasaFilas(const Sentencia &read, sqlite3 *to, const Sentencia &write, Filas cuales) {
    int step;
    while ((step = sqlite3_step(read.s)) == SQLITE_ROW) {
        // Columns count from 0 and parameters from 1, so column i goes to ?i+1. The statements
        // that write depend on the order of those that read.
        for (int i = 0; i < sqlite3_column_count(read.s); ++i)
            Comprueba(to, sqlite3_bind_value(write.s, i + 1, sqlite3_column_value(read.s, i)));
        const int written = sqlite3_step(write.s);
        if (cuales == Filas::Todas || (written & 0xFF) != SQLITE_CONSTRAINT) Comprueba(to, written);
        // Without the reset SQLite refuses to bind the values of the next row.
        sqlite3_reset(write.s);
    }
    // Not checked here: copiaFilas may still want to read from the other end.
    return step;
}

void copiaFilas(sqlite3 *from, sqlite3 *to, const QString &table, Filas cuales) {
    const QStringList there = columnas(from, table);
    QStringList common, marks;
    for (const QString &column : columnas(to, table))
        if (there.contains(column)) common += column, marks += QStringLiteral("?");
    if (common.isEmpty()) return;
    const QString names = common.join(u',');
    // REPLACE gives a column that may not be Null its default.
    const Sentencia write(
        to, QStringLiteral("INSERT OR REPLACE INTO \"%1\"(%2) VALUES(%3)").arg(table, names, marks.join(u',')));
    for (const char *order : {"", " ORDER BY rowid DESC"}) { // what lies behind a damaged page is read from the end
        // NOT INDEXED reads the table itself, not a possibly damaged index. If rows 400 to 420 of
        // 1000 are unreadable, the first pass brings 1 to 399 and the second 1000 down to 421;
        // rows met twice merely replace themselves.
        const Sentencia read(from, QStringLiteral("SELECT %1 FROM \"%2\" NOT INDEXED").arg(names, table) +
                                       QLatin1String(order));
        const int step = pasaFilas(read, to, write, cuales);
        if (step == SQLITE_DONE) return;
        if (cuales == Filas::Todas) Comprueba(from, step);
    }
}

// Older projects have the sizes of openings in other places. Their walls go on deducting what they did …
constexpr char huecosDeAntes[] = R"sql(
SELECT IdObjeto, coalesce(c.Lo,o.Lo), coalesce(c.Al,o.Al) FROM Objetos o JOIN Calidades c USING(IdCalidad)
WHERE IdParamento IS NOT NULL AND (Hueco OR o.Lo IS NOT NULL OR o.Al IS NOT NULL)
)sql";
// For files whose objects have no sizes at all: the openings take those of their quality. In GLOB
// the underscore is an ordinary character, unlike in LIKE.
constexpr char huecosSinMedida[] = R"sql(
UPDATE Objetos SET (Lo,Al)=(SELECT Lo,Al FROM Calidades c WHERE c.IdCalidad=Objetos.IdCalidad)
WHERE IdParamento IS NOT NULL AND NombreBloque GLOB 'VARKO_*';
)sql";
// … and a reference gets the size that only its openings had, where that made their price: not by the piece.
constexpr char medidasDeAntes[] = R"sql(
SELECT IdCalidad, iif(LoPropia AND NOT EnMetros, NULL, Lo), iif(AlPropia AND NOT EnMetros, NULL, Al) FROM
  (SELECT c.IdCalidad, LoPropia, AlPropia, o.Lo, o.Al,
    (SELECT count(*)>0 AND min(lower(trim(Unidad)) GLOB 'm' OR lower(trim(Unidad)) GLOB 'm[l.0-9²³]*')
      FROM ClavesDesc d JOIN Partidas USING(IdPartida) WHERE d.IdClave=c.IdClave) AS EnMetros
  FROM Calidades c JOIN Objetos o ON IdObjeto=(SELECT min(IdObjeto) FROM Objetos s
    WHERE s.IdCalidad=c.IdCalidad AND (s.Lo IS NOT NULL OR s.Al IS NOT NULL))
  WHERE c.Calidad IS NOT NULL AND (c.Lo IS NULL OR c.Al IS NULL))
)sql";

// The columns of the file tell its age. Without Objetos.Lo the sizes come from the qualities; with
// it but without LoPropia there is nothing to convert; with both, the two statements below bring
// them over. The rows must have been copied before, since these only update.
void traeMedidas(sqlite3 *from, sqlite3 *to, Filas cuales) {
    if (!columnas(from, "Objetos").contains("lo")) return EjecutaGuion(to, huecosSinMedida);
    if (!columnas(from, "Calidades").contains("lopropia")) return;
    pasaFilas({from, huecosDeAntes}, to, {to, "UPDATE Objetos SET Lo=?2, Al=?3 WHERE IdObjeto=?1"}, cuales);
    pasaFilas({from, medidasDeAntes}, to,
              {to, "UPDATE Calidades SET Lo=coalesce(Lo,?2), Al=coalesce(Al,?3) WHERE IdCalidad=?1"}, cuales);
}

void traeDatos(sqlite3 *from, sqlite3 *to, Filas cuales) {
    constexpr char tables[] =
        "SELECT group_concat(name,char(10)) FROM sqlite_schema WHERE type='table' AND name NOT LIKE 'sqlite%'";
    // The list comes from the new base, so tables that only the other file has are not copied.
    for (const QString &table : lista(to, tables))
        copiaFilas(from, to, table, cuales);
    traeMedidas(from, to, cuales);
}

// Tables first: rows go in faster before indexes and triggers are there.
void monta(sqlite3 *db, sqlite3 *origen, Filas cuales = Filas::Todas) {
    EjecutaGuion(db, tablas);
    if (origen) traeDatos(origen, db, cuales);
    EjecutaGuion(db, vistas);
    // Comes after the copied rows: INSERT OR IGNORE then adds only missing letters and keeps the
    // texts and openings that the user has set.
    EjecutaGuion(db, contenido);
}

void construye(const QString &pedido, sqlite3 *origen, Filas cuales = Filas::Todas) {
    // Lies beside the destination, so that the rename stays on one disk and happens in one step.
    const QString destino = FicheroReal(pedido), nuevo = destino + QStringLiteral(".nuevo");
    QFile::remove(nuevo);
    borraDiario(nuevo);
    const auto remove = qScopeGuard([&] { QFile::remove(nuevo); });
    {
        // The block closes the connection before the rename; an open file could not be moved
        // everywhere.
        const Conexion to = AbreConexion(nuevo, Modo::Crea);
        // No journal on disk is needed, since a file that fails is thrown away. The mode has to be
        // set before BEGIN, as it cannot change within a transaction.
        EjecutaGuion(to.get(), "PRAGMA journal_mode=MEMORY; BEGIN");
        monta(to.get(), origen, cuales);
        EjecutaGuion(to.get(), "COMMIT");
    }
    Reemplaza(destino, nuevo);
}

void copia(const QString &origen, const QString &destino, Filas cuales) {
    const Conexion from = AbreConexion(origen, Modo::SoloLee);
    // Nothing that the other file defines as a view or trigger is run while it is read.
    sqlite3_db_config(from.get(), SQLITE_DBCONFIG_ENABLE_VIEW, 0, nullptr);
    sqlite3_db_config(from.get(), SQLITE_DBCONFIG_ENABLE_TRIGGER, 0, nullptr);
    if (cuales == Filas::LasLegibles) { // also of a file that was cut short, which SQLite refuses otherwise
        // DEFENSIVE has to go first, for it makes writable_schema=ON do nothing. The file itself
        // is open for reading only.
        sqlite3_db_config(from.get(), SQLITE_DBCONFIG_DEFENSIVE, 0, nullptr);
        EjecutaGuion(from.get(), "PRAGMA writable_schema=ON");
    }
    for (const char *needed : {"Edificios", "Capitulos", "Partidas"}) // an empty file is a valid database, too
        if (columnas(from.get(), QLatin1String(needed)).isEmpty()) throw ErrorBase(ErrorBase::Causa::NoEsBase, origen);
    construye(destino, from.get(), cuales);
}

// What was to become the working file, from a program that was killed. One that runs holds it.
void borraAbandonado(const QString &nuevo) {
    if (!QFile::exists(nuevo)) return;
    try {
        // construye holds its transaction while it fills the file, so asking for the write lock
        // fails with EnUso if another program is still at work. Any other failure means that the
        // file can go.
        EjecutaGuion(AbreConexion(nuevo, Modo::Escribe).get(), "BEGIN IMMEDIATE");
    } catch (const ErrorBase &error) {
        if (error.causa == ErrorBase::Causa::EnUso) return;
    }
    QFile::remove(nuevo);
}

QString anterior(const QString &trabajo) {
    return trabajo + QStringLiteral(".anterior");
}

// Sorted by type and name, so the order of creation does not matter. The text does: one space more
// makes another layout.
QString esquemaDe(sqlite3 *db) {
    return LeeTexto(
        db, "SELECT group_concat(sql,';') FROM (SELECT sql FROM sqlite_schema WHERE sql IS NOT NULL AND name NOT "
            "LIKE 'sqlite%' ORDER BY type, name)");
}

} // namespace

void CreaBase(const QString &fichero) {
    construye(fichero, nullptr);
}

void CopiaBase(const QString &origen, const QString &destino) {
    // The destination would replace the very file that is being read.
    if (QFileInfo(origen) == QFileInfo(destino)) throw ErrorBase(ErrorBase::Causa::EnUso, destino);
    copia(origen, destino, Filas::Todas);
}

void CopiaBase(sqlite3 *origen, const QString &destino) {
    construye(destino, origen);
}

void RescataBase(const QString &origen, const QString &destino) {
    try {
        copia(origen, destino, Filas::LasLegibles);
    } catch (const ErrorBase &error) {
        // Lack of space, of permission or a lock says nothing about the data, so these go to the
        // caller. Only a damaged file is replaced by an empty base.
        if (!error.dannada()) throw;
        CreaBase(destino);
    }
}

QString FicheroReal(const QString &fichero) {
    const QFileInfo info(fichero);
    if (!info.exists()) return fichero;
    if (!info.isWritable()) throw ErrorBase(ErrorBase::Causa::SinPermiso, fichero); // a rename would ask nobody
    // Follows links, so that the rename replaces the file they point to and not the link.
    return info.canonicalFilePath();
}

void Reemplaza(const QString &destino, const QString &nuevo) {
    borraDiario(destino);
    renombra(nuevo, destino);
}

Conexion BaseEnMemoria() {
    Conexion base = AbreConexion({}, Modo::Crea);
    monta(base.get(), nullptr);
    return base;
}

bool TieneEsquema(const QString &fichero) try {
    // Made once and kept. If making it throws, the answer is false and the next call tries again.
    static const QString ours = esquemaDe(BaseEnMemoria().get());
    // Escribe does not create a missing file, so that gives false. It also lets SQLite roll back a
    // change that was left unfinished, which needs writing.
    return esquemaDe(AbreConexion(fichero, Modo::Escribe).get()) == ours;
} catch (const ErrorBase &) {
    return false;
}

bool EstaSana(const QString &fichero) try {
    return TieneEsquema(fichero) &&
           LeeTexto(AbreConexion(fichero, Modo::Escribe).get(), "PRAGMA quick_check(1)") == u"ok";
} catch (const ErrorBase &) {
    return false;
}

namespace relevo {

void Pon(const QString &trabajo, const QString &nuevo) {
    // The base has to be closed by now. Until the second rename no file bears the working name;
    // Recupera puts the old one back if the program ends in between.
    renombra(trabajo, anterior(trabajo));
    borraDiario(trabajo);
    try {
        renombra(nuevo, trabajo);
    } catch (...) {
        Vuelve(trabajo);
        throw;
    }
}

// Ends the exchange: the old file is deleted or, with a name given, kept under it. Afterwards
// Vuelve finds nothing to go back to.
void Confirma(const QString &trabajo, const QString &apartado) {
    if (apartado.isEmpty())
        QFile::remove(anterior(trabajo));
    else
        renombra(anterior(trabajo), apartado);
}

void Vuelve(const QString &trabajo) {
    if (!QFile::exists(anterior(trabajo))) return;
    // What is left here belongs to the file that is being given up; SQLite would apply it to the
    // old one.
    borraDiario(trabajo);
    renombra(anterior(trabajo), trabajo);
}

// Meant to run before the working file is opened. First leftovers of unfinished copies go, each
// also with the ".nuevo" that construye appends.
void Recupera(const QString &trabajo) {
    for (const char *unfinished : {".leido", ".leido.leyendo", ".abierto", ".vacio", ".copia"})
        for (const char *ending : {"", ".nuevo"})
            borraAbandonado(trabajo + QLatin1String(unfinished) + QLatin1String(ending));
    if (!QFile::exists(anterior(trabajo))) return;
    // If a file of our layout bears the working name, the exchange had got far enough and is
    // confirmed. If it is missing or of another layout, the old one returns.
    if (TieneEsquema(trabajo))
        Confirma(trabajo);
    else
        Vuelve(trabajo);
}

} // namespace relevo

} // namespace medicion
