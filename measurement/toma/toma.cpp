// How every measuring command begins and ends.
#include "toma.h"

#include "arbol.h"
#include "banda.h"
#include "calidades.h"
#include "cambios.h"
#include "caras_muro.h"
#include "longitud.h"
#include "traduccion.h"
#include "ventana_principal.h"

#include <QTabWidget>
#include <QToolBar>

namespace medicion {

bool ExigeMediciones() {
    const bool abiertas = FIni->barra("BarraMenuMedicion")->isVisible();
    if (!abiertas) FIni->AnadeHistorial(Traduce("Para medir, abra antes «Mediciones»"));
    return abiertas;
}

void MuestraRecintos() {
    if (auto *paginas = FIni->findChild<QTabWidget *>("PCMedicion")) paginas->setCurrentIndex(0);
}

Modulo *EmpiezaToma() {
    if (!ExigeMediciones()) return nullptr;
    if (EnPapel()) { // there a room would be the frame of a window
        FIni->AnadeHistorial(Traduce("Se mide en la pestaña «Modelo», o dentro de una ventana de la hoja"));
        return nullptr;
    }
    MuestraRecintos(); // a list is read when it is shown
    Modulo &modulo = ModuloDatosMedicion();
    Listas &listas = modulo.listas;
    if (!listas.T_Plantas.rowCount() &&
        !EnTransaccion(modulo.base, [&] { NoHayPlanta(modulo.base, listas.T_Edificios.actual()); }))
        return nullptr;
    return &modulo;
}

Tomado RecintoDestino(Modulo &modulo, bool nuevo, Recinto recinto) {
    Listas &listas = modulo.listas;
    Tomado tomado{.recinto = nuevo ? 0 : listas.T_Recintos.actual()};
    if (!tomado.recinto) {
        const qint64 planta = listas.T_Plantas.actual(); // none: it was deleted since the command began
        recinto.IdPlanta = planta ? planta : NoHayPlanta(modulo.base, listas.T_Edificios.actual());
        tomado.recinto = GuardaRecinto(modulo.base, recinto);
    }
    tomado.nombre = Lee<Recinto>(modulo.base, Lado::Proyecto, tomado.recinto).value_or(recinto).TextoCorto;
    return tomado;
}

qint64 AnadeParamento(Base &base, Tomado &tomado, Paramento paramento, const QString &textoReferencia) {
    const QString &referencia = paramento.Calidad;
    if (!referencia.isEmpty() && !CalidadDe(base, Lado::Proyecto, referencia))
        GuardaCalidad(base, {.Codigo = referencia, .Texto = textoReferencia});
    paramento.IdRecinto = tomado.recinto;
    const qint64 id = GuardaParamento(base, paramento);
    if (!tomado.paramento) tomado.paramento = id;
    return id;
}

static void muestra(Modulo &modulo, const Tomado &tomado) {
    Listas &listas = modulo.listas;
    listas.T_Recintos.irA(tomado.recinto);
    listas.T_Paramentos.irA(tomado.paramento);
    for (const auto &[panel, objetos] : {std::pair{"Panel3", &listas.T_ObjetosRe}, {"Panel4", &listas.T_ObjetosPa}})
        if (auto *banda = FIni->findChild<Banda *>(panel); banda && objetos->rowCount()) banda->abre(banda->widget(1));
}

bool EscribeToma(Modulo &modulo, const std::function<Tomado()> &accion) {
    Tomado tomado;
    if (!EnTransaccion(modulo.base, [&] { tomado = accion(); })) return false;
    muestra(modulo, tomado);
    return true;
}

void DibujaMarcas(engine::Document &documento, std::vector<engine::Shape> figuras) {
    engine::Undo paso(documento);
    for (engine::Shape &figura : figuras) {
        const engine::Id marca = documento.add(std::move(figura));
        documento.change(marca, [](engine::Entity &una) { una.extras.add(etiqueta::Recinto, 1); });
        documento.sendToBack(marca);
    }
    paso.commit();
}

} // namespace medicion
