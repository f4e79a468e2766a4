// The registry as the program fills it, against the tables of its tools.
#include "registro.h"

#include "acciones.h"
#include "comandos.h"
#include "programa.h"

#include <QDirIterator>
#include <gtest/gtest.h>

namespace {

QStringList words(const char *text) {
    return QString(text).simplified().split(' ');
}

// Started elsewhere: by the menu of the tabs below the drawing, and by the right button.
const QStringList withoutTool =
    words("Nueva1 CopiarPres Renombrar1 Borrar1 Nventana1 Cventana1 Sventana1 Aproximaciones");

TEST(Registro, EveryToolHasItsProcedureAndEveryProcedureItsTool) {
    Registro registry;
    RegistraSubsistemas(registry);
    for (const Accion &tool : TablaAcciones()) {
        const bool registered =
            tool.numero ? registry.ordenes.contains(tool.numero) : registry.acciones.contains(tool.nombre);
        EXPECT_TRUE(registered) << tool.nombre;
    }
    for (const auto &[number, command] : registry.ordenes)
        EXPECT_TRUE(BuscaAccion(number)) << number;
    for (const auto &[name, command] : registry.acciones)
        EXPECT_NE(BuscaAccion(name) != nullptr, withoutTool.contains(name)) << name.toStdString();
}

// Of two headers with one name an #include finds either. Those of the engine are named with their folder.
TEST(Folders, NoTwoHaveAHeaderOfTheSameName) {
    std::map<QString, QString> known;
    for (const QString &folder : QDir(SOURCES).entryList(QDir::Dirs | QDir::NoDotAndDotDot)) {
        if (QStringList{"engine", "tests", "tools"}.contains(folder) || folder.startsWith("build")) continue;
        for (QDirIterator headers(SOURCES "/" + folder, {"*.h"}, QDir::Files, QDirIterator::Subdirectories);
             headers.hasNext();) {
            const QString path = headers.next();
            const auto [other, first] = known.emplace(headers.fileName(), path);
            EXPECT_TRUE(first) << path.toStdString() << " and " << other->second.toStdString();
        }
    }
    EXPECT_FALSE(known.empty());
}

} // namespace
