#include "base.h"

#include "ficheros.h"

#include <QAbstractEventDispatcher>
#include <QFileInfo>
#include <QRegularExpression>
#include <QStorageInfo>
#include <QThread>
#include <cstring>
#include <sqlite3.h>

namespace medicion {

namespace {

constexpr char marcas[] =
#include "marcas.sql"
    ;
constexpr char totales[] =
#include "totales.sql"
    ;

const char *const esquemas[] = {"main", "general"};

// A file that is missing or of another layout is made anew before it is opened. Gives the name under which one that
// can't be read was set aside.
QString aseguraFichero(const QString &fichero, bool &convertida) {
    relevo::Recupera(fichero);
    if (!QFileInfo::exists(fichero)) return CreaBase(fichero), QString();
    if (EstaSana(fichero)) return {};
    convertida = true;
    const QString nuevo = fichero + QStringLiteral(".copia");
    QString apartado;
    try {
        CopiaBase(fichero, nuevo);
    } catch (const ErrorBase &error) {
        if (!error.dannada()) throw;
        for (int n = 1; apartado.isEmpty() || QFileInfo::exists(apartado); ++n)
            apartado = QStringLiteral("%1.%2.mal").arg(fichero).arg(n);
        RescataBase(fichero, nuevo);
    }
    relevo::Pon(fichero, nuevo);
    relevo::Confirma(fichero, apartado);
    return apartado;
}

bool estaEnRed(const QString &fichero) {
    static const QRegularExpression shared("nfs|cifs|smb|9p|afs|ceph|hgfs|vboxsf|fuse\\.");
    const QStorageInfo disk(QFileInfo(fichero).absolutePath());
    const QByteArray device = disk.device();
    return shared.match(QString::fromLatin1(disk.fileSystemType())).hasMatch() ||
           (device.startsWith("\\\\") && !device.startsWith("\\\\?\\"));
}

// With a log beside the file no change waits for the disk: a program that ends takes nothing with it, and a power cut
// only what Base::asienta did not reach. The log needs memory that all share who have the file open, which folders of a
// network don't give.
void eligeDiario(sqlite3 *db, const char *schema, const QString &fichero) {
    const QByteArray pragma = "PRAGMA " + QByteArray(schema) + '.';
    const QByteArray wanted = pragma + (estaEnRed(fichero) ? "journal_mode=TRUNCATE" : "journal_mode=WAL");
    if (LeeTexto(db, wanted.constData()) == QLatin1String("wal"))
        EjecutaGuion(db, (pragma + "synchronous=NORMAL").constData());
}

void copiaPaginas(sqlite3 *from, const char *schema, sqlite3 *to, const char *toSchema) {
    sqlite3_backup *pages = sqlite3_backup_init(to, toSchema, from, schema);
    if (!pages) Comprueba(to, sqlite3_errcode(to));
    const int copied = sqlite3_backup_step(pages, -1);
    sqlite3_backup_finish(pages);
    Comprueba(to, copied);
}

} // namespace

Base::Base(const QString &proyecto, const QString &general) : ficheros{proyecto, general} {
    for (const QString &name : ficheros)
        if (!name.isEmpty())
            if (const QString aside = aseguraFichero(name, deAntes); !aside.isEmpty()) apartados += aside;
    abre();
    reposo.setSingleShot(true);
    reposo.setInterval(1000);
    connect(&reposo, &QTimer::timeout, this, &Base::asienta);
    if (QThread::currentThread()->eventDispatcher())
        connect(this, &Base::cambiada, &reposo, qOverload<>(&QTimer::start));
}

Base::~Base() {
    cierra();
}

// What is open stays so until the new connection is complete: a folder may be away for a moment.
void Base::abre() {
    Conexion abierta = AbreConexion(fichero(Lado::Proyecto), Modo::Escribe);
    sqlite3 *const nueva = abierta.get();
    {
        sqlite3_stmt *attach = nullptr;
        Comprueba(nueva, sqlite3_prepare_v2(nueva, "ATTACH ?1 AS general", -1, &attach, nullptr));
        const QByteArray name = fichero(Lado::General).isEmpty() ? ":memory:" : fichero(Lado::General).toUtf8();
        sqlite3_bind_text(attach, 1, name.constData(), int(name.size()), SQLITE_STATIC);
        sqlite3_step(attach);
        Comprueba(nueva, sqlite3_finalize(attach));
    }
    for (const Lado lado : {Lado::Proyecto, Lado::General})
        if (fichero(lado).isEmpty())
            copiaPaginas(BaseEnMemoria().get(), "main", nueva, esquemas[int(lado)]);
        else
            eligeDiario(nueva, esquemas[int(lado)], fichero(lado));
    EjecutaGuion(nueva, "PRAGMA temp_store=MEMORY; PRAGMA main.cache_size=-16000; PRAGMA general.cache_size=-16000");
    EjecutaGuion(nueva, marcas);
    EjecutaGuion(nueva, QByteArray(totales).replace("CREATE VIEW", "CREATE TEMP VIEW").constData());
    cierra();
    db = std::move(abierta);
    sumadas = -1;
}

bool Base::trabajaCon(const QString &fichero) const {
    return std::ranges::any_of(ficheros, [&](const QString &ours) { return QFileInfo(ours) == QFileInfo(fichero); });
}

void Base::comprueba() {
    if (!sqlite3_get_autocommit(conexion())) return; // within another change
    for (const Lado lado : {Lado::Proyecto, Lado::General}) {
        int moved = 0;
        if (fichero(lado).isEmpty()) continue;
        sqlite3_file_control(db.get(), esquemas[int(lado)], SQLITE_FCNTL_HAS_MOVED, &moved);
        if (!moved) continue;
        if (!QFileInfo::exists(fichero(lado))) throw ErrorBase(ErrorBase::Causa::SinPermiso, fichero(lado));
        abre();
        emit sustituida(lado);
        emit cambiada();
        throw ErrorBase(ErrorBase::Causa::Sustituida, fichero(lado));
    }
}

void Base::sinDiario() {
    sqlite3_db_config(db.get(), SQLITE_DBCONFIG_DEFENSIVE, 0, nullptr); // it insists on a journal
    EjecutaGuion(db.get(), "PRAGMA main.journal_mode=OFF; PRAGMA main.synchronous=FULL; PRAGMA main.cache_size=-4000");
}

void Base::asienta() {
    if (!db) return;
    for (const char *schema : esquemas) // what another program holds open comes the next time
        sqlite3_wal_checkpoint_v2(db.get(), schema, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
}

void Base::cierra() {
    for (auto &side : preparadas) {
        for (const auto &same : std::as_const(side))
            for (const Preparada &one : same)
                sqlite3_finalize(one.sentencia);
        side.clear();
    }
    db.reset();
}

void Base::sustituye(Lado lado, const QString &nuevo) {
    const QString trabajo = fichero(lado);
    comprueba(); // what another program has put there was not this user's to replace
    asienta();
    cierra();
    try {
        relevo::Pon(trabajo, nuevo);
        abre();
    } catch (...) {
        relevo::Vuelve(trabajo);
        abre();
        emit cambiada();
        throw;
    }
    relevo::Confirma(trabajo);
    emit sustituida(lado);
    emit cambiada();
}

void Base::guarda(Lado lado, const QString &destino) {
    const Conexion copy = AbreConexion({}, Modo::Crea);
    copiaPaginas(conexion(), esquemas[int(lado)], copy.get(), "main");
    CopiaBase(copy.get(), destino);
}

// Many lists show what the same lines come to.
void Base::suma() {
    if (sumadas == sqlite3_total_changes(db.get())) return;
    EjecutaGuion(db.get(), "DELETE FROM temp.Sumas; INSERT INTO temp.Sumas SELECT * FROM main.Sumas");
    // What is done within a change may be undone.
    sumadas = sqlite3_get_autocommit(db.get()) ? sqlite3_total_changes(db.get()) : -1;
}

Base::Preparada &Base::prepara(Lado lado, const char *sql) {
    sqlite3 *const open = conexion();
    if (std::strchr(sql, '$')) suma();
    auto &same = preparadas[int(lado)][QByteArray(sql)];
    for (Preparada &one : same)
        if (!one.ocupada) return one.ocupada = true, one;
    const QByteArray text = QByteArray(sql).replace("@", QByteArray(esquemas[int(lado)]) + '.').replace("$", "temp.");
    sqlite3_stmt *statement = nullptr;
    Comprueba(open, sqlite3_prepare_v3(open, text.constData(), int(text.size()), SQLITE_PREPARE_PERSISTENT, &statement,
                                       nullptr));
    return same.emplace_back(statement);
}

Consulta::~Consulta() {
    sqlite3_reset(sentencia);
    preparada.ocupada = false;
}

void Consulta::empieza() {
    sqlite3_reset(sentencia);
    sqlite3_clear_bindings(sentencia);
}

bool Consulta::siguienteFila() {
    const int step = sqlite3_step(sentencia);
    Comprueba(base.conexion(), step);
    return step == SQLITE_ROW;
}

void Consulta::liga(int n, qint64 value) {
    Comprueba(base.conexion(), sqlite3_bind_int64(sentencia, n, value));
}
void Consulta::liga(int n, double value) {
    Comprueba(base.conexion(), sqlite3_bind_double(sentencia, n, value));
}
void Consulta::liga(int n, const QString &value) {
    if (value.isNull()) return;
    const QByteArray text = value.toUtf8();
    Comprueba(base.conexion(), sqlite3_bind_text(sentencia, n, text.constData(), int(text.size()), SQLITE_TRANSIENT));
}

int Consulta::columnas() const {
    return sqlite3_column_count(sentencia);
}
const char *Consulta::nombre(int column) const {
    return sqlite3_column_name(sentencia, column);
}
int Consulta::columna(const char *name) const {
    for (int column = 0; column < columnas(); ++column)
        if (std::strcmp(nombre(column), name) == 0) return column;
    throw ErrorBase(ErrorBase::Causa::Otra, QString::fromUtf8(name));
}

bool Consulta::nulo(int column) const {
    return sqlite3_column_type(sentencia, column) == SQLITE_NULL;
}
void Consulta::lee(int column, qint64 &value) const {
    value = sqlite3_column_int64(sentencia, column);
}
void Consulta::lee(int column, double &value) const {
    value = sqlite3_column_double(sentencia, column);
}
void Consulta::lee(int column, QString &value) const {
    const auto *text = reinterpret_cast<const char *>(sqlite3_column_text(sentencia, column));
    if (text) value = QString::fromUtf8(text, sqlite3_column_bytes(sentencia, column));
}
void Consulta::lee(int column, QVariant &value) const {
    const int type = sqlite3_column_type(sentencia, column);
    if (type == SQLITE_INTEGER)
        value = valor<qint64>(column);
    else if (type == SQLITE_FLOAT)
        value = valor<double>(column);
    else if (type != SQLITE_NULL)
        value = valor<QString>(column);
}

qint64 UltimoId(Base &base) {
    return sqlite3_last_insert_rowid(base.conexion());
}

Cambio::Cambio(Base &changed) : base(changed), abierto(sqlite3_get_autocommit(changed.conexion())) {
    if (abierto) EjecutaGuion(base.conexion(), "BEGIN IMMEDIATE");
}

Cambio::~Cambio() {
    // After some errors SQLite has rolled back by itself.
    if (abierto && !sqlite3_get_autocommit(base.conexion()))
        sqlite3_exec(base.conexion(), "ROLLBACK", nullptr, nullptr, nullptr);
}

void Cambio::confirma() {
    if (!abierto) return;
    EjecutaGuion(base.conexion(), "COMMIT");
    abierto = false;
    emit base.cambiada();
}

} // namespace medicion
