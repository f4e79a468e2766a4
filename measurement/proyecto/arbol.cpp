/*
 * Completes rows before they are written to the project. A measure of exactly 0 asks for a
 * default, while null stays null. Defaults come from the level above: a room takes the height of
 * its floor, a face the area and height of its room, and a floor the last height in
 * AlturaPlantaDefecto. So the parent must be stored before what hangs on it.
 */
#include "arbol.h"

#include "ajustes.h"
#include "calidades.h"
#include "consultas.h"
#include "traduccion.h"

namespace medicion {

// The settings give only the first value; GuardaPlanta replaces it while the program runs.
double AlturaPlantaDefecto = Ajustes().AlturaGeneral.enMetros();

qint64 GuardaEdificio(Base &base, Edificio edificio) {
    return Escribe(base, Lado::Proyecto, edificio);
}

qint64 GuardaPlanta(Base &base, Planta planta) {
    const std::optional<Planta> before = Lee<Planta>(base, Lado::Proyecto, planta.IdPlanta);
    // A new floor has 0 here, so typing 3.00 for it differs from the old height and makes 3.00 the
    // next default. A stored null height leaves the default alone.
    const Medida old = before ? before->Al : Medida(0);
    if (planta.Al == 0.0) planta.Al = old.value_or(0) != 0 ? old : AlturaPlantaDefecto;
    if (old && planta.Al && *planta.Al != *old) AlturaPlantaDefecto = *planta.Al;
    return Escribe(base, Lado::Proyecto, planta);
}

qint64 GuardaRecinto(Base &base, Recinto recinto) {
    if (recinto.Al == 0.0)
        recinto.Al = Lee<Planta>(base, Lado::Proyecto, recinto.IdPlanta.value_or(0)).value_or(Planta()).Al;
    // Comes after the floor's height was taken over, so that an inherited 0 ends as null too.
    if (recinto.Al && *recinto.Al <= 0) recinto.Al = {};
    if (recinto.Superficie) recinto.Superficie = std::max(*recinto.Superficie, 0.0);
    return Escribe(base, Lado::Proyecto, recinto);
}

qint64 GuardaParamento(Base &base, Paramento paramento) {
    if (paramento.TextoCorto.isNull()) paramento.TextoCorto = " ";
    // Both at 0 means that neither was given. The one that doesn't apply becomes null, and the
    // other, still 0, is filled from the room below: a "Suelo" in a room of 12.50 gets that area
    // and no height.
    if (paramento.Ax == 0.0 && paramento.Al == 0.0) { // a floor or ceiling has an area, a wall a height
        const bool flat = paramento.TextoCorto.compare(u"SUELO", Qt::CaseInsensitive) == 0 ||
                          paramento.TextoCorto.compare(u"TECHO", Qt::CaseInsensitive) == 0;
        (flat ? paramento.Al : paramento.Ax) = {};
    }
    const Recinto room = Lee<Recinto>(base, Lado::Proyecto, paramento.IdRecinto.value_or(0)).value_or(Recinto());
    if (paramento.Ax == 0.0) paramento.Ax = room.Superficie;
    if (paramento.Al == 0.0) paramento.Al = room.Al;
    // Must come before the row is written, since it compares the row with the stored one and sets
    // its IdCalidad.
    PonCalidad(base, paramento);
    return Escribe(base, Lado::Proyecto, paramento);
}

qint64 GuardaObjeto(Base &base, Objeto objeto) {
    PonCalidad(base, objeto);
    return Escribe(base, Lado::Proyecto, objeto);
}

qint64 NoHayPlanta(Base &base, qint64 edificio) {
    // A result of 0 means that there is none, here and for the floor.
    if (!edificio) edificio = Dato<qint64>(base, Lado::Proyecto, sql::PrimerEdificio);
    if (!edificio) {
        const DatosGenerales project = Lee<DatosGenerales>(base, Lado::Proyecto, 1).value_or(DatosGenerales());
        edificio = GuardaEdificio(base, {.TextoCorto = Traduce("Ed.1"), .Texto = project.Proyecto});
    }
    if (const qint64 floor = Dato<qint64>(base, Lado::Proyecto, sql::PrimeraPlanta, edificio)) return floor;
    return GuardaPlanta(base, {.IdEdificio = edificio, .Al = AlturaPlantaDefecto, .TextoCorto = Traduce("Pl.1")});
}

QStringList CaptaRecintos(Base &base, Lado lado) {
    QStringList names;
    for (Consulta query(base, lado, sql::NombresDeRecintos); query.siguienteFila();)
        names += query.valor<QString>(0);
    return names;
}

double Presupuesto(Base &base) {
    return Dato<double>(base, Lado::Proyecto, sql::Presupuesto);
}

} // namespace medicion
