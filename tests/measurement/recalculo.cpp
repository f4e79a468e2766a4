// Whatever the user does, the lines that are left are those that computing everything anew gives.
#include "recalculo.h"
#include "azar.h"

#include <gmock/gmock.h>

using namespace medicion;

namespace {

// Applies 400 chance changes to a house and, after each, compares the tables as the change left
// them with the tables after Presupuesto_Completo. The random source and the base live through the
// whole run, so later changes start from the results of earlier ones.
constexpr Lado proyecto = Lado::Proyecto;

QStringList todo(Base &base) {
    QStringList rows;
    // IdLinea is left out and rows are sorted by content, so lines that are only renumbered still
    // compare equal.
    for (const char *sql :
         {"SELECT IdPartida,IdParamento,IdObjeto,IdCalidad,Ud,Lo,La,Al,Ax FROM @Lineas ORDER BY 2,3,1,5,6,7,8,9",
          "SELECT 'f',IdParamento,Presup FROM @ParamentosV ORDER BY 2",
          "SELECT 'o',IdObjeto,Presup FROM @Objetos ORDER BY 2", "SELECT Ppto1 FROM @DatosGeneralesV"})
        for (Consulta query(base, proyecto, sql); query.siguienteFila();) {
            QStringList fields;
            for (int i = 0; i < query.columnas(); ++i)
                fields += query.valor<QString>(i);
            rows += fields.join(u'|');
        }
    return rows;
}

TEST(Recalculo, NothingGoesStale) {
    Base base;
    const Casa casa(base);
    EnTransaccion(base, [&] { GuardaClave(base, proyecto, {.Codigo = "OTRA"}); });
    azar::Azar azar;
    QStringList done;
    for (int i = 0; i < 400; ++i) {
        ASSERT_TRUE(EnTransaccion(base, [&] { done += azar::cambia(base, azar); }));
        // This has to be read before everything is computed anew, or both sides would be the same
        // computation.
        const QStringList follows = todo(base);
        Presupuesto_Completo(base);
        ASSERT_EQ(follows, todo(base)) << done.mid(std::max<qsizetype>(0, done.size() - 4)).join(", ").toStdString();
    }
}

} // namespace
