#include "cambios.h"

#include "recalculo.h"
#include "textos_medicion.h"

namespace medicion {

QString TextoDeError(const ErrorBase &error) {
    switch (error.causa) {
    case ErrorBase::Causa::SinEspacio:
        return textos::DiscoLleno;
    case ErrorBase::Causa::EnUso:
        return textos::BaseEnUso;
    case ErrorBase::Causa::Sustituida:
        return textos::BaseSustituida;
    case ErrorBase::Causa::SinPermiso:
        return textos::BaseSinPermiso + QString::fromUtf8(error.what());
    case ErrorBase::Causa::NoEsBase:
        return textos::NoEsBaseDeDatos;
    default:
        return QString::fromUtf8(error.what());
    }
}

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
