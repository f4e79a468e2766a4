// What faces and objects cost, and that every sum follows a change.
#include "casa.h"
#include "recalculo.h"

#include <gmock/gmock.h>

using namespace medicion;

namespace {

// Builds the sample house and reads the same cost through several views, which must agree except
// where rounding comes in. The helpers only query the project side of the base, so the order in
// which they are called does not matter.
double total(Base &base) {
    return Dato<double>(base, Lado::Proyecto, "SELECT TotalMedicion FROM @PartidasV");
}
double importe(Base &base) {
    return Dato<double>(base, Lado::Proyecto, "SELECT Ppto2 FROM @DatosGeneralesV");
}

QStringList lineas(Base &base) {
    QStringList lines;
    for (Consulta query(base, Lado::Proyecto,
                        "SELECT Texto, Ud, Lo, La, Al, Ax, Parcial FROM @Lineas ORDER BY IdLinea");
         query.siguienteFila();) {
        QStringList fields;
        for (int i = 0; i < 7; ++i)
            fields += query.valor<QString>(i);
        lines += fields.join(u'|');
    }
    return lines;
}

TEST(Presupuesto, WallWithADoor) {
    Base base;
    const Casa casa(base);
    // Six walls give 6 x 4.25 x 2.5 = 63.75 and their doors take off 6 x 1.2 x 2.1 = 15.12, which
    // leaves 48.63.
    EXPECT_EQ(lineas(base), QStringList({"Ed.1 Pl.1 Rec.1 Norte|6.0|4.25||2.5||63.75",
                                         "Ed.1 Pl.1 Rec.1 Norte P1|-6.0|1.2||2.1||-15.12"}));
    EXPECT_NEAR(total(base), 48.63, 1e-9);
    EXPECT_NEAR(importe(base), 583.56, 1e-9);
    // A single wall is 48.63 / 6 = 8.105, rounded to 8.11. At 12 a unit, six of them make 583.92
    // instead of 583.56.
    EXPECT_NEAR(Presupuesto(base), 583.92, 1e-9); // the tree rounds each wall
    EXPECT_NEAR(Dato<double>(base, Lado::Proyecto, "SELECT TotalCalidad FROM @CalidadesV WHERE Calidad='MUR'"), 583.56,
                1e-9);
    EXPECT_NEAR(Dato<double>(base, Lado::Proyecto, "SELECT ClaveMedicion FROM @ClavesV"), 48.63, 1e-9);
}

} // namespace
