/*
 * Writes keys with their lines, and brings keys and items from the price base into the project.
 * Bringing takes two steps: PreguntaClave and PreguntaPartida only read and ask, and collect the
 * answers in a Reemplazo; TraeClave and TraePartida then write by it without asking, so they can
 * run inside a transaction. A key brings the items of its lines, and an item finds or makes its
 * chapter.
 */
#include "claves.h"

#include "consultas.h"
#include "traduccion.h"

namespace medicion {

namespace {

constexpr Lado proyecto = Lado::Proyecto, general = Lado::General;

QString texto(const char *kind, const QString &code, const QString &name) {
    return QStringLiteral("%1%2 %3(%4)\n%5")
        .arg(Traduce("La "), Traduce(kind), code, name, Traduce("ya está en el proyecto, ¿Reemplazar?"));
}

// The chapter of the project under which an item of the price base comes.
qint64 capituloPara(Base &base, qint64 generalChapter) {
    Capitulo chapter{.Texto = Traduce("Sin capítulo")};
    if (Consulta query(base, general, sql::CapituloDeProyecto, generalChapter); query.siguienteFila())
        chapter.Referencia = query.valor<QString>(0), chapter.Texto = query.valor<QString>(1);
    const qint64 there = Dato<qint64>(base, proyecto, sql::CapituloPorReferencia, chapter.Referencia);
    return there ? there : Escribe(base, proyecto, chapter);
}

std::optional<Partida> partidaDe(Base &base, Lado lado, const QString &code) {
    return Lee<Partida>(base, lado, Dato<qint64>(base, lado, sql::PartidaPorReferencia, code));
}

// Which items the price base may overwrite in the project, of those that both have. `all`: without a question.
QSet<QString> preguntaPartidas(Base &base, const QStringList &items, bool all, const Pregunta &pregunta) {
    QSet<QString> replaced;
    for (qsizetype i = 0; i < items.size(); ++i) {
        const auto there = partidaDe(base, proyecto, items[i]);
        if (!there || !partidaDe(base, general, items[i])) continue;
        const QString code = items[i].toUpper();
        if (replaced.contains(code)) continue;
        const bool more = i + 1 < items.size();
        const Respuesta answer =
            all ? Respuesta::Si : pregunta(texto("partida", there->Referencia, there->TextoResumido), more, more);
        if (answer == Respuesta::NoATodo) break;
        all |= answer == Respuesta::SiATodo;
        if (answer != Respuesta::No) replaced += code;
    }
    return replaced;
}

} // namespace

qint64 ClaveDe(Base &base, Lado lado, const QString &codigo) {
    return Dato<qint64>(base, lado, sql::ClavePorCodigo, codigo);
}

qint64 GuardaClave(Base &base, Lado lado, Clave clave, QChar letra) {
    clave.Codigo = clave.Codigo.trimmed();
    const bool unnamed = clave.Codigo.isEmpty();
    // The number is known only after the first write, so a key without a code is written twice:
    // number 8 with the letter C gets its code "C8" in the second one.
    clave.IdClave = Escribe(base, lado, clave);
    if (unnamed) {
        clave.Codigo = letra + QString::number(clave.IdClave);
        Escribe(base, lado, clave);
    }
    return clave.IdClave;
}

QString NuevaClavePara(Base &base, const Partida &partida) {
    Clave key{.Codigo = "#", .Texto = partida.TextoResumido};
    key.IdClave = Escribe(base, proyecto, key);
    key.Codigo = "# " + QString::number(key.IdClave);
    Escribe(base, proyecto, key);
    GuardaClaveDesc(base, proyecto, {.IdClave = key.IdClave, .Referencia = partida.Referencia});
    return key.Codigo;
}

qint64 GuardaClaveDesc(Base &base, Lado lado, const ClaveDesc &linea) {
    // The item goes first, with the default Reemplazo: one that the project has is left as it is.
    if (lado == proyecto && !linea.Referencia.isEmpty()) TraePartida(base, linea.Referencia);
    return Escribe(base, lado, linea);
}

bool SePuedeBorrarClave(Base &base, Lado lado, qint64 id) {
    return lado == general || !Dato<bool>(base, lado, sql::UsosDeClave, id);
}

std::optional<Reemplazo> PreguntaClave(Base &base, const QString &clave, const Pregunta &pregunta) {
    Reemplazo answers;
    const qint64 source = ClaveDe(base, general, clave);
    if (!source) return answers;
    bool all = false;
    if (const auto there = Lee<Clave>(base, proyecto, ClaveDe(base, proyecto, clave))) {
        const Respuesta answer = pregunta(texto("calidad", there->Codigo, there->Texto), true, false);
        if (answer == Respuesta::No || answer == Respuesta::NoATodo) return {};
        answers.clave = true;
        all = answer == Respuesta::SiATodo;
    }
    QStringList items;
    for (Consulta query(base, general, sql::ReferenciasDeClave, source); query.siguienteFila();)
        items += query.valor<QString>(0);
    answers.partidas = preguntaPartidas(base, items, all, pregunta);
    return answers;
}

Reemplazo PreguntaPartida(Base &base, const QString &referencia, const Pregunta &pregunta) {
    return {.partidas = preguntaPartidas(base, {referencia}, false, pregunta)};
}

bool TraeClave(Base &base, const QString &clave, const Reemplazo &reemplazo) {
    std::optional<Clave> key = Lee<Clave>(base, general, ClaveDe(base, general, clave));
    if (!key) return false;
    const qint64 source = key->IdClave;
    // From here on the row has its number in the project; with 0, Escribe adds a new one. A key
    // that is there and may not be replaced keeps its lines, and that still counts as success.
    key->IdClave = ClaveDe(base, proyecto, clave);
    if (key->IdClave && !reemplazo.clave) return true;
    key->IdClave = Escribe(base, proyecto, *key);
    // A replaced key would otherwise keep its old lines beside the new ones.
    Ejecuta(base, proyecto, sql::QuitaLineasClave, key->IdClave);

    for (Consulta query(base, general, sql::IdsDeLineasClave, source); query.siguienteFila();) {
        ClaveDesc line = *Lee<ClaveDesc>(base, general, query.valor<qint64>(0));
        line.IdClaveDesc = 0;
        line.IdClave = key->IdClave;
        for (QString *sign : {&line.OperadorUd, &line.OperadorLo, &line.OperadorLa, &line.OperadorAl, &line.OperadorAx})
            if (sign->isNull()) *sign = "*";
        TraePartida(base, line.Referencia, reemplazo);
        Escribe(base, proyecto, line);
    }
    return true;
}

qint64 TraePartida(Base &base, const QString &referencia, const Reemplazo &reemplazo) {
    const qint64 there = Dato<qint64>(base, proyecto, sql::PartidaPorReferencia, referencia);
    // The set holds capitals, hence toUpper. Without leave to replace, or when the price base
    // lacks the item, the number in the project is given back and nothing is written.
    if (there && !reemplazo.partidas.contains(referencia.toUpper())) return there;
    std::optional<Partida> item = partidaDe(base, general, referencia);
    if (!item) return there;
    item->IdPartida = there;
    item->IdCapitulo = capituloPara(base, item->IdCapitulo.value_or(0));
    item->Precio1 = item->Precio1.value_or(0);
    // The second price isn't taken from the price base: a new item starts without one, and a
    // replaced item loses the one it had.
    item->Precio2 = {};
    return Escribe(base, proyecto, *item);
}

} // namespace medicion
