#include "acciones.h"

#include "comandos.h"

#include <gtest/gtest.h>

// Whoever adds a command or a tool meets these when a name is wrong: the window is made from the tables alone.
TEST(Acciones, everyKeywordHasATool) {
    const auto commands = TablaComandos();
    for (std::size_t number = 1; number < commands.size(); ++number) {
        const QStringView keyword = commands[number].clave;
        EXPECT_TRUE(keyword.isEmpty() || BuscaAccion(static_cast<int>(number))) << keyword.toString().toStdString();
    }
}

TEST(Acciones, menusAndBarsNameWhatThereIs) {
    const auto check = [](const char *owner, const char *content) {
        for (const QString &name : QString::fromLatin1(content).split(' ', Qt::SkipEmptyParts)) {
            const bool menu = std::ranges::any_of(
                TablaMenus(), [&](const Menu &m) { return m.nombre && name == '>' + QString::fromLatin1(m.nombre); });
            EXPECT_TRUE(name == "|" || name.startsWith("Control:") || menu || BuscaAccion(name))
                << owner << ": " << name.toStdString();
        }
    };
    for (const Menu &menu : TablaMenus())
        if (menu.nombre) check(menu.nombre, menu.contenido);
    for (const Barra &bar : TablaBarras())
        check(bar.nombre, bar.contenido);
}
