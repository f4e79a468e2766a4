// The registry as the program fills it, against the tables of its tools.
#include "registro.h"

#include "acciones.h"
#include "clases_elemento.h"
#include "comandos.h"
#include "programa.h"
#include "schedule/alturas.h"
#include "schedule/filas.h"

#include <gtest/gtest.h>

namespace {

// Collapses runs of blanks first, so that the split gives no empty words.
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
        // Tools with a number are registered under it; those with 0 are registered under their
        // name.
        const bool registered =
            tool.numero ? registry.ordenes.contains(tool.numero) : registry.acciones.contains(tool.nombre);
        EXPECT_TRUE(registered) << tool.nombre;
    }
    for (const auto &[number, command] : registry.ordenes)
        EXPECT_TRUE(BuscaAccion(number)) << number;
    // Two truth values that must differ: a procedure either has a tool or is in the list above. A
    // listed name that gets a tool of its own fails too and has to be taken off the list.
    for (const auto &[name, command] : registry.acciones)
        EXPECT_NE(BuscaAccion(name) != nullptr, withoutTool.contains(name)) << name.toStdString();
}

TEST(Carpinterias, EveryKindIsReadListedAndScheduled) {
    const std::map<QString, QString> examples{{"VARKO_PU_", "VARKO_PU_11_70_30_725_45"},
                                              {"VARKO_VE_", "VARKO_VE_12_1200_2_50_20_250"},
                                              {"VARKO_VC_", "VARKO_VC_11_1200_2_50_20_250_3000_C"},
                                              {"VARKO_AR_", "VARKO_AR_20_400_4_50_45"},
                                              {"VARKO_CU_", "VARKO_CU_REJA"}};
    // Collects the variant alternatives that are reached, by index. The plain opening is entered
    // by hand because the table has no row for it.
    std::set<std::size_t> listed{Carpinteria(Vano()).index()}; // needs no row
    for (const TipoCarpinteria &kind : TiposCarpinteria()) {
        // Stops here for a kind without an example, since at() below would throw.
        ASSERT_TRUE(examples.contains(kind.prefijo)) << "add one here: " << kind.nombre;
        const QString name = examples.at(kind.prefijo);
        listed.insert(LeeCarpinteria(name).index());
        EXPECT_NE(std::ranges::find(ClasesCarpinteria(), kind.clase, &ClaseElemento::clase), ClasesCarpinteria().end())
            << "can't be selected by its attributes: " << kind.nombre;
        // Names of this kind carry no measures and may be read as Propia, so the checks below
        // don't apply to it.
        if (kind.clase == Clase::CarpinteriasUsuario) continue;
        EXPECT_FALSE(std::holds_alternative<Propia>(LeeCarpinteria(name))) << "LeeCarpinteria: " << kind.nombre;
        // Reading a name and building it again must give the same text, or the block would no
        // longer be found under its name.
        EXPECT_EQ(NombreBloque(LeeCarpinteria(name)), name);
        EXPECT_GT(MetrosDe(SacaDatos(name, 0, false, {}).alto), 0) << "SacaDatos gives no height: " << kind.nombre;
    }
    // Compares distinct alternatives, not rows: two kinds whose examples are read as the same
    // alternative count once and leave the sum short.
    EXPECT_EQ(listed.size(), std::variant_size_v<Carpinteria>) << "a kind has no row in TiposCarpinteria";
}

} // namespace
