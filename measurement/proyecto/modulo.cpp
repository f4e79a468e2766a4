/*
 * Keeps a single measurement for the whole program: the first request builds it, aboutToQuit
 * destroys it while the application object still exists, and a base that had to be converted is
 * recalculated in full on opening.
 */
#include "modulo.h"

#include "ajustes.h"
#include "arbol.h"
#include "carpetas.h"
#include "recalculo.h"

#include <QCoreApplication>

namespace medicion {

namespace {
std::unique_ptr<Modulo> modulo;
}

Modulo::Modulo() : base(CarpetaDatos() + "Proyecto.mdb", CarpetaDatos() + "GNueva.mdb") {
    AlturaPlantaDefecto = ajustes.AlturaGeneral.enMetros();
    if (base.convertida()) Presupuesto_Completo(base);
}

Modulo &ModuloDatosMedicion() {
    if (!modulo) {
        modulo = std::make_unique<Modulo>();
        QObject::connect(QCoreApplication::instance(), &QCoreApplication::aboutToQuit, &modulo->base,
                         [] { modulo.reset(); });
    }
    return *modulo;
}

} // namespace medicion
