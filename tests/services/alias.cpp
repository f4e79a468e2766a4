// The user's aliases and the keywords of a translated interface.
#include "alias.h"
#include "carpetas.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

// Puts the three folders into one temporary place. The alias tables are held by the program, so
// after the folders are restored they must be read again, or later tests would see the words of
// this one.
class Alias : public testing::Test {
protected:
    void SetUp() override {
        before = CarpetasEnUso();
        FijaCarpetas({folder.path() + '/', folder.path() + '/', folder.path() + '/'});
    }
    void TearDown() override {
        FijaCarpetas(before);
        LeeAlias();
    }
    void write(const char *name, const QByteArray &text) {
        QFile file(folder.filePath(name));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(text);
    }
    QByteArray read(const char *name) {
        QFile file(folder.filePath(name));
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray("(none)");
    }
    QTemporaryDir folder;
    Carpetas before;
};

// The literal is split after \xD1, the one-byte Ñ, because the A that follows would be taken as
// another hex digit.
const char *const aliases = "; mine\r\nLINEA          =ln\r\n\r\nMURO           =W\r\nSE\xD1"
                            "AL          =\r\n";

} // namespace

TEST_F(Alias, WordsLeadToCommands) {
    write("Varko.pgp", aliases);
    write("varko.pgl", "LINEA          =Line\r\n");
    LeeAlias();
    // Case is ignored and an unknown word comes back as typed. The empty word stays empty even
    // though SEÑAL has an empty alias that it could match.
    const std::pair<const char *, const char *> cases[] = {
        {"Ln", "LINEA"}, {"w", "MURO"}, {"line", "LINEA"}, {"ARCO", "ARCO"}, {"", ""}};
    for (const auto &[typed, keyword] : cases)
        EXPECT_EQ(BuscaAlias(typed), keyword);
    EXPECT_EQ(TraduceComando("LINEA"), "LINE");
    // A command without an English word keeps its own.
    EXPECT_EQ(TraduceComando("MURO"), "MURO");

    write("Varko.pgp", "; only this\r\n");
    // Both files are read again here; the English words are still on the disk, yet they lead
    // nowhere while the alias file has no entries.
    LeeAlias();
    EXPECT_EQ(BuscaAlias("line"), "line") << "without aliases no word is another one";
    EXPECT_EQ(TraduceComandoInverso("line"), "line");
    EXPECT_EQ(TraduceComando("LINEA"), "LINE") << "which the history shows all the same";
}

TEST_F(Alias, SavingKeepsCommentsAndOrder) {
    write("Varko.pgp", aliases);
    LeeAlias();
    TablaAlias table = ListaAliasPgp();
    // Comments and blank lines are not in the table, so saving has to take them from the file.
    ASSERT_EQ(table.size(), 3u);
    EXPECT_EQ(table[2].first, "SEÑAL");
    table[0].second = "xx";
    table[2].second = "xx";
    // Writes the aliases in capitals, leaves the other lines byte for byte, and keeps the former
    // file under the name ending in .~bak.
    ASSERT_TRUE(GuardaAlias(table));
    EXPECT_EQ(read("Varko.pgp"), "; mine\r\nLINEA          =XX\r\n\r\nMURO           =W\r\nSE\xD1"
                                 "AL          =XX\r\n");
    EXPECT_EQ(read("Varko.pgp.~bak"), aliases);
    // Works on what was just saved, with no reading in between.
    EXPECT_EQ(CompruebaAliasRepetidos(), QStringList("Hay dos alias iguales: LINEA=XX - SEÑAL=XX"));
    // Three equal but empty aliases are no repetition.
    table[0].second = table[1].second = table[2].second = "";
    GuardaAlias(table);
    EXPECT_EQ(CompruebaAliasRepetidos(), QStringList()) << "commands without an alias";
}
