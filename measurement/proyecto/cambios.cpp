/*
 * Runs a change to the database as a whole and turns a failure into a message for the user.
 * Callers learn of it by the false returned and by the error signal of the base.
 */
#include "cambios.h"

#include "recalculo.h"
#include "traduccion.h"

namespace medicion {

QString TextoDeError(const ErrorBase &error) {
    switch (error.causa) {
    case ErrorBase::Causa::SinEspacio:
        return Traduce("El disco está lleno. No se ha cambiado nada.");
    case ErrorBase::Causa::EnUso:
        return Traduce("Otro programa está usando la base de datos. No se ha cambiado nada.");
    case ErrorBase::Causa::Sustituida:
        return Traduce("Otro programa ha abierto otro proyecto u otra base de precios, que es lo que se ve ahora "
                       "también aquí. No se ha cambiado nada.");
    case ErrorBase::Causa::SinPermiso:
        return Traduce("No se puede escribir en la base de datos: ") + QString::fromUtf8(error.what());
    case ErrorBase::Causa::NoEsBase:
        return Traduce("El archivo no es una base de datos de mediciones, o está dañado");
    default:
        return QString::fromUtf8(error.what());
    }
}

// The sums are worked out before confirma, so that they are stored together with the change. On an
// error change is destroyed unconfirmed before the handler runs. Exceptions other than ErrorBase
// pass on to the caller.
bool EnTransaccion(Base &base, const std::function<void()> &accion) try {
    base.comprueba();
    Cambio change(base);
    accion();
    Recalcula(base);
    change.confirma();
    return true;
} catch (const ErrorBase &error) {
    emit base.error(TextoDeError(error));
    return false;
}

} // namespace medicion
