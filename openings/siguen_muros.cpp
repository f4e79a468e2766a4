#include "siguen_muros.h"

#include "acortados.h"
#include "capas_aparte.h"
#include "en_su_lugar.h"
#include "muros_movidos.h"

Ajuste SiguenMuros(engine::Document &documento, const std::vector<engine::StepObserver::Touched> &hechos) {
    CapasAparte quietas(documento, hechos);
    const auto cambios = QuitaAcortados(documento, hechos);
    const auto movidos = JuntaMurosMovidos(documento, cambios);
    JuntaMurosLlegados(documento, cambios, movidos);
    LlegaAlNuevo(documento, cambios);
    quietas.abreHuecos(hechos);
    return AjustaMuros(documento, cambios);
}
