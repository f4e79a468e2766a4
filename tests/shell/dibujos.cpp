#include "dibujos.h"

#include "grupos_capas.h"
#include "registro.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>

using namespace engine;

// Other programs know nothing of a sheet's layer group: they get its layers hidden in the windows of the sheet.
TEST(Dibujos, OthersShowOnASheetWhatItShows) {
    Document d;
    const LayerId work = d.add(Layer{.name = "OBRA", .frozen = true});
    CreaGrupo(d, "PLANTA");
    d.change(work, [](Layer &layer) { layer.frozen = false; });
    d.add(Viewport{{}, 10, 10}, d.layouts()[d.add(Layout{.name = "Planta"})].space);

    Registro registro;
    RegistraDibujos(registro);
    const QTemporaryDir folder;
    const auto hidden = [](const files::Loaded &read) {
        const Layout &sheet = read.document->layouts().at(1);
        return read.document->entities(sheet.space).front()->as<Viewport>()->frozen->size();
    };
    for (const QString name : {"plan.dxf", "plan.dwg"}) {
        const QString path = folder.filePath(name);
        ASSERT_TRUE(registro.formato(path)->escribe(d, path, {}));
        EXPECT_EQ(hidden(files::load(path)), 1u);
        EXPECT_EQ(hidden(registro.formato(path)->lee(path, {})), 0u) << "here the group hides it";
    }
}
