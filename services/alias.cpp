/*
 * Keeps two tables of word pairs in memory and looks words up in them in either direction.
 * LeeAlias fills both from their files and has to run before the lookups find anything.
 * GuardaAlias replaces the user's table and writes it back into the lines it came from. The second
 * word of a pair is held in capitals, so typed words are capitalised before they are compared.
 */
#include "alias.h"

#include "carpetas.h"
#include "comandos.h"
#include "files/whole_file.h"
#include "textos.h"
#include "windows_1252.h"

#include <QFile>
#include <QHash>
#include <algorithm>

namespace {

using Par = TablaAlias::value_type;
TablaAlias alias, claves;

// The other word of the last pair that has this one; the word itself when none has.
QString busca(const TablaAlias &table, QString Par::*from, QString Par::*to, const QString &word) {
    // Searches from the back, so of two lines with the same word the later one in the file wins.
    const auto found = std::find_if(table.rbegin(), table.rend(), [&](const Par &p) { return p.*from == word; });
    return found == table.rend() ? word : (*found).*to;
}

// "LINEA          =LN": the keyword in the first 15 columns, "=" in the 16th, then the other word.
constexpr qsizetype columna = 15;
bool esEntrada(const QString &line) {
    // The size is tested first, so that the 16th character, index 15, exists.
    return line.size() > columna && line[columna] == u'=' && line[0] != u';';
}

QStringList lineas(const QString &path) {
    const engine::files::Contents file = engine::files::readWhole(path);
    // An unreadable file gives no lines and so an empty table. Carriage returns go, or they would
    // end up in the words.
    return file ? DeWindows1252(file.bytes).remove(u'\r').split(u'\n') : QStringList();
}

TablaAlias lee(const char *name) {
    TablaAlias table;
    for (const QString &line : lineas(RutaFichero(CarpetaDatos() + name)))
        if (esEntrada(line))
            table.emplace_back(line.left(columna).section(u' ', 0, 0), Mayusculas(line.mid(columna + 1)));
    return table;
}

} // namespace

void LeeAlias() {
    alias = lee(fichero::Alias);
    // Translated keywords count only beside that file.
    const bool hay = QFile::exists(RutaFichero(CarpetaDatos() + fichero::Alias));
    claves = hay ? lee(fichero::Claves) : TablaAlias();
}

const TablaAlias &ListaAliasPgp() {
    return alias;
}

bool GuardaAlias(const TablaAlias &changed) {
    alias = changed;
    for (auto &[keyword, word] : alias)
        word = Mayusculas(word);

    const QString path = RutaFichero(CarpetaDatos() + fichero::Alias);
    QStringList lines = lineas(path);
    auto entry = alias.begin();
    for (QString &line : lines)
        if (esEntrada(line) && entry != alias.end()) {
            // Pairs go to entry lines by position, not by keyword, so the table must keep the
            // order of the file. "LINEA" is padded with ten blanks to put "=" in its column.
            line = entry->first.leftJustified(columna) + '=' + entry->second;
            ++entry;
        }
    if (entry == alias.begin()) return alias.empty(); // no file, or none with entries: nothing to write to
    const QString old = path + ".~bak";
    // QFile::copy does not overwrite, so an older backup would make it fail. The file itself is
    // written only after the copy has succeeded.
    QFile::remove(old);
    return QFile::copy(path, old) && engine::files::writeWhole(path, AWindows1252(lines.join("\r\n")));
}

QString BuscaAlias(const QString &typed) {
    if (alias.empty() || typed.isEmpty()) return typed;
    const QString word = Mayusculas(typed);
    const auto own = std::ranges::find(alias, word, &Par::second);
    // The user's own alias goes before a translated keyword.
    return own == alias.end() ? TraduceComandoInverso(word) : own->first;
}

QString TraduceComando(const QString &keyword) {
    return busca(claves, &Par::first, &Par::second, keyword);
}

QString TraduceComandoInverso(const QString &typed) {
    // While there are no aliases the word comes back as typed, not in capitals.
    return alias.empty() ? typed : busca(claves, &Par::second, &Par::first, Mayusculas(typed));
}

QStringList CompruebaAliasRepetidos() {
    QStringList warnings;
    QHash<QString, QString> keywords; // by alias
    for (const auto &[keyword, word] : alias) {
        if (word.isEmpty()) continue;
        // The first keyword stays in the table: with A, B and C all on X, the warnings name A with
        // B and A with C.
        if (const QString other = keywords.value(word); !other.isEmpty())
            warnings += textos::AliasRepetidos + other + '=' + word + " - " + keyword + '=' + word;
        else
            keywords.insert(word, keyword);
        if (warnings.size() == 20) break; // a box holds no more
    }
    return warnings;
}
