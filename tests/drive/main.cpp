// drive [-v] [--home DIR] SCRIPT…  plays scripts in the program, without a screen. Ends with 0 when everything expected
// was printed, with 1 when something else was, with 2 when a line could not be done.
#include "player.h"

#include "aplicacion.h"
#include "carpetas.h"
#include "programa.h"

#include <QDir>
#include <QDirIterator>
#include <QTemporaryDir>
#include <filesystem>

namespace {

// What the program ships, where it does not lie there yet. QFile::copy would wait for the disk at each file.
void lay(const QString &from, const QString &to) {
    for (QDirIterator files(from, QDir::Files, QDirIterator::Subdirectories); files.hasNext();) {
        const QString file = files.next(), target = to + file.mid(from.size());
        QDir().mkpath(QFileInfo(target).absolutePath());
        std::filesystem::copy_file(file.toStdU16String(), target.toStdU16String(),
                                   std::filesystem::copy_options::skip_existing);
    }
}

Run arguments(int argc, char **argv) {
    Run run;
    run.program = QFileInfo("/proc/self/exe").symLinkTarget();
    for (int i = 1; i < argc; ++i) {
        const QString word = QFile::decodeName(argv[i]);
        const auto value = [&] {
            if (++i >= argc) throw Impossible(word + " needs a value");
            return QFile::decodeName(argv[i]);
        };
        if (word == "-v")
            run.verbose = true;
        else if (word == "-k")
            run.lenient = true;
        else if (word == "--home")
            run.home = QDir(value()).absolutePath(), run.keepHome = true;
        else if (word == "--temporary")
            run.keepHome = false;
        else if (word == "--from")
            run.from = value().toInt();
        else if (word == "--start")
            run.start = value();
        else if (word == "--now")
            run.startNow = value();
        else if (word == "--clock")
            run.clock = value().toLongLong();
        else
            run.scripts += word;
    }
    if (run.scripts.isEmpty()) throw Impossible("drive [-v] [-k] [--home DIR] SCRIPT...");
    return run;
}

// "@start HOW" in the first line.
void readStart(Run &run) {
    QFile file(run.scripts.constFirst());
    if (run.from == 0 && file.open(QIODevice::ReadOnly))
        if (const QStringList first = words(QString::fromUtf8(file.readLine())); first.value(0) == "@start") {
            run.start = first.value(1, "new");
            run.from = 1;
        }
}

} // namespace

int main(int argc, char **argv) {
    // Another screen, a finer one for instance, can be given from outside.
    const QFileInfo screen(qEnvironmentVariable("VARKO_SCREEN", VARKO_SCREEN));
    qputenv("QT_QPA_PLATFORM", "offscreen:configfile=" + QFile::encodeName(screen.fileName()));
    qInstallMessageHandler([](QtMsgType, const QMessageLogContext &, const QString &message) {
        if (!message.startsWith("This plugin does not support") && !message.startsWith("QStandardPaths: XDG_RUNTIME"))
            std::fprintf(stderr, "%s\n", qPrintable(message));
    });
    qputenv("QT_NO_GLIB", "1"); // the plain dispatcher tells exactly when there is nothing left to do
    try {
        Run run = arguments(argc, argv);
        readStart(run);
        if (run.home.isEmpty()) {
            QTemporaryDir fresh;
            fresh.setAutoRemove(false);
            run.home = fresh.path();
        }
        const QString data = run.home + "/data/Varko6/", common = run.home + "/common/Varko6/";
        // Files that a script needs in the data folders lie in NAME.home beside NAME.txt.
        lay(QString(run.scripts.constFirst()).replace(".txt", ".home"), run.home);
        lay(VARKO_DATA, run.home + "/common/Varko6");
        FijaCarpetas({QFileInfo(run.program).absolutePath() + '/', data, common});

        const QString here = QDir::currentPath();
        QDir::setCurrent(screen.absolutePath()); // the name of a folder, read as Latin 1, would not find it
        int none = 1;
        const Aplicacion application(none, argv);
        QDir::setCurrent(here);
        Player player(run);
        player.watch();
        Varko({});
        return player.afterProgram();
    } catch (const std::exception &error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 2;
    }
}
