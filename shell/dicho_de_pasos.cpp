#include "dicho_de_pasos.h"

#include "barra_comando.h"
#include "ventana_principal.h"

void DichoDePasos::empieza(std::uint64_t version) {
    std::erase_if(pasos, [](const Paso &paso) { return !paso.callado.isEmpty(); }); // no redo any more
    const int desde = FIni->historial().lineasDichas();
    ultimo = {version, desde, desde};
}

void DichoDePasos::acaba() {
    ultimo.hasta = FIni->historial().lineasDichas();
    if (ultimo.hasta > ultimo.desde) pasos.push_back(ultimo);
}

void DichoDePasos::sigue(std::uint64_t version) {
    TBarraComando &historial = FIni->historial();
    for (Paso &paso : pasos) {
        const bool deshecho = paso.antes >= version;
        if (deshecho && paso.callado.isEmpty())
            paso.callado = historial.quitaHistorial(paso.desde, paso.hasta);
        else if (!deshecho && !paso.callado.isEmpty())
            historial.devuelveHistorial(paso.desde, std::exchange(paso.callado, {}));
    }
}
