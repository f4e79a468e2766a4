// The user's own short forms for commands (varko.pgp), and the keywords of a translated interface (varko.pgl).
#pragma once

#include <QString>
#include <QStringList>
#include <utility>
#include <vector>

using TablaAlias = std::vector<std::pair<QString, QString>>; // keyword of the command table, and the user's word for it

void LeeAlias();                   // both files, once at start; missing ones are empty
const TablaAlias &ListaAliasPgp(); // in the order of the file
// The same keywords with other aliases; comments and order stay in the file.
bool GuardaAlias(const TablaAlias &changed);

// What a typed word stands for while no command runs; the word itself when it is neither alias nor translated keyword.
QString BuscaAlias(const QString &typed);
QString TraduceComando(const QString &keyword);      // as the history shows it
QString TraduceComandoInverso(const QString &typed); // the command's own keyword, in capitals
QStringList CompruebaAliasRepetidos();               // a warning for each pair of commands with the same alias
