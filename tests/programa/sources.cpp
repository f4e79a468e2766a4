// What can be forgotten in the program's own files without any compiler's word.
#include "acciones.h"
#include "comandos.h"
#include "traduccion.h"

#include <QDirIterator>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

// Of all folders above the engine.
QStringList sources(const QStringList &endings) {
    // Gathers the paths with the given endings from the subfolders of SOURCES, at any depth. Files
    // lying directly in SOURCES are not visited.
    QStringList paths;
    for (const QString &folder : QDir(SOURCES).entryList(QDir::Dirs | QDir::NoDotAndDotDot)) {
        if (QStringList{"engine", "tests", "tools"}.contains(folder) || folder.startsWith("build")) continue;
        QDirIterator files(SOURCES "/" + folder, endings, QDir::Files, QDirIterator::Subdirectories);
        while (files.hasNext())
            paths += files.next();
    }
    // Without this a wrong SOURCES would let the tests that loop over the paths pass with nothing
    // checked.
    EXPECT_FALSE(paths.empty());
    return paths;
}

// A file that can't be opened fails the test but still gives an empty text, so the caller runs on.
QString contentOf(const QString &path) {
    QFile file(path);
    EXPECT_TRUE(file.open(QIODevice::ReadOnly)) << qPrintable(path);
    return QString::fromUtf8(file.readAll());
}

// Of two headers with one name an #include finds either. Those of the engine are named with their folder.
TEST(Sources, NoTwoHeadersHaveTheSameName) {
    std::map<QString, QString> known;
    for (const QString &path : sources({"*.h"})) {
        // emplace leaves the first path in place when the name is already known and returns that
        // entry, so the message can name both files.
        const auto [other, first] = known.emplace(QFileInfo(path).fileName(), path);
        EXPECT_TRUE(first) << path.toStdString() << " and " << other->second.toStdString();
    }
}

TEST(Sources, EveryLinkIntoTheManualLeadsSomewhere) {
    const QString page = contentOf(MANUAL);
    QStringList places{"_Indice"}; // the button of the manual's viewer
    // Links within the page start with "#"; those to other places are not matched.
    static const QRegularExpression link("href=\"#([^\"]+)\"");
    for (const QRegularExpressionMatch &found : link.globalMatch(page))
        places += found.captured(1);
    // Guards the expression above: if the manual's markup changed and nothing matched, the loop
    // would have next to nothing to check.
    EXPECT_GT(places.size(), 100);
    for (const QString &place : places)
        EXPECT_TRUE(page.contains("<a name=\"" + place + "\">")) << qPrintable(place);
}

TEST(Sources, EveryButtonHasItsIconAndEveryCommandItsEnglishWord) {
    for (const Barra &bar : TablaBarras())
        for (const QString &tool : QString(bar.contenido).split(' '))
            EXPECT_TRUE(!BuscaAccion(tool) || !Icono(tool).isNull()) << qPrintable(tool);
    const QString words = contentOf(SOURCES "/data/English/varko.pgl");
    // Lines in the file are the keyword padded to 15 characters and "=", for example LINEA with
    // ten blanks. The newline in front ties the match to the start of a line, so that a longer
    // word with the same ending doesn't count. Rows before comando::Nuevo are left out.
    for (const Comando &command : TablaComandos().subspan(comando::Nuevo))
        EXPECT_TRUE(command.clave.isEmpty() || words.contains("\n" + command.clave.toString().leftJustified(15) + "="))
            << qPrintable(command.clave.toString());
}

// Captions and messages, as they stand in the windows' files, in the headers of texts and beside what translates them.
TEST(Sources, EveryTextHasItsEnglish) {
    const QTemporaryDir folder;
    QFile known(folder.filePath("a.txt"));
    ASSERT_TRUE(known.open(QIODevice::WriteOnly));
    QString english = contentOf(SOURCES "/data/English/Formularios.txt");
    // Replaces every translation by one marker. A word that is the same in both languages would
    // otherwise look like one that has no entry.
    known.write(english.replace(QRegularExpression("=.*"), "=known").toUtf8());
    known.close();
    // The language is loaded for the whole process, so the empty name at the end of the test has
    // to undo it for the tests that follow.
    ASSERT_TRUE(CargaIdioma(known.fileName()));
    // Texts without two lower-case letters in a row, such as "X:" or "DXF", need no entry.
    const auto expectKnown = [](const QString &text, const QString &where) {
        static const QRegularExpression word("[a-zñáéíóú]{2}");
        EXPECT_TRUE(!text.contains(word) || Traduce(text) == "known") << qPrintable(where) << ": " << qPrintable(text);
    };

    for (const Accion &tool : TablaAcciones())
        expectKnown(tool.texto, tool.nombre);
    for (const Menu &menu : TablaMenus())
        expectKnown(menu.texto, "menu");
    for (const Barra &bar : TablaBarras())
        expectKnown(bar.texto, bar.nombre);
    // Cut out before the search: string lists marked as not translated, lines that are nothing but
    // a comment, and the quotes between adjoining literals, so that "ab" "cd" is looked up as
    // abcd.
    const QRegularExpression notShown("<stringlist notr.*?</stringlist>|^ *//.*$|\"\\s+u?\"", // or between two halves
                                      QRegularExpression::MultilineOption);
    for (const QString &path : sources({"*.ui", "*.h", "*.cpp"})) {
        // Captions in window files are string elements, headers of texts hold u"" literals, and
        // elsewhere only literals passed directly to one of three functions are found. A text that
        // reaches them through a variable goes unseen here.
        const QRegularExpression text(path.endsWith(".ui")       ? "<string>([^<]+)<"
                                      : path.contains("/textos") ? "u\"([^\"]+)\""
                                                                 : "\\b(?:Traduce|mide|dice)\\(\\s*\"([^\"]+)\"");
        for (const auto &match : text.globalMatch(contentOf(path).remove(notShown)))
            expectKnown(match.captured(1).replace("&lt;", "<").replace("&gt;", ">"), path);
    }
    CargaIdioma({});
}

} // namespace
