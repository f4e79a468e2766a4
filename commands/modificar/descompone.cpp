// DESCOMP: takes what is selected to pieces. Walls and jambs become plain lines and arcs, texts stay as they are, and
// fills and erase zones go.
#include "caras_muro.h"
#include "carpinteria.h"
#include "ordenes.h"
#include "segnales.h"
#include "seleccion.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "view/tools.h"

using namespace engine;

namespace {

bool quitaMarcaMuro(Document &documento, Id id) {
    bool quitada = false;
    documento.change(id, [&](Entity &entidad) {
        entidad.editProperties([&](Properties &propiedades) {
            for (const QString &marca : {etiqueta::Muro, etiqueta::Mocheta, etiqueta::MuroCurvo})
                quitada = propiedades.remove(marca) || quitada;
        });
    });
    return quitada;
}

// The outline that hides the wall below a door, a wardrobe or a pillar stays without its fill.
void quitaRelleno(Document &documento, const std::vector<Id> &piezas) {
    for (const Id pieza : piezas)
        if (const Rare<Fill> *relleno = fillOf(documento[pieza].shape); relleno && (*relleno)->mask)
            documento.change(pieza, [](Entity &entidad) { fillOf(entidad.shape)->clear(); });
}

void descompone(Document &documento, Id id) {
    const Entity entidad = documento[id];
    const Clase clase = ClaseDe(documento, entidad);
    const Insert *insercion = entidad.as<Insert>();
    const TipoCarpinteria *tipo = insercion ? TipoDe(documento.blocks()[insercion->block].name) : nullptr;
    if (clase == Clase::Textos && entidad.kind() == Kind::Insert) { // the zone of a text
        documento.remove(id);
    } else if (clase != Clase::Textos && !quitaMarcaMuro(documento, id)) {
        const std::vector<Id> piezas = editing::explode(documento, id);
        if (clase == Clase::Pilares || (tipo && tipo->hojas)) quitaRelleno(documento, piezas);
    }
}

} // namespace

void DescomponeSeleccion(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    while (dibujo.sigue()) {
        std::vector<Id> ids = SeleccionaEntidades(*dibujo.MotorDibujo);
        if (ids.empty()) return;
        QuitaVentanas(documento, ids);
        const auto antes = documento.version();
        Undo paso(documento);
        for (const Id id : ids)
            descompone(documento, id);
        LimpiaEnlaces(documento, ids);
        ActualizaSegnales(documento);
        paso.commit();
        if (documento.version() == antes) FIni->AnadeHistorial(Traduce("Lo seleccionado ya no tiene partes"));
        if (!dibujo.elementosActivos.todos()) AplicaElementosActivos(documento, dibujo.elementosActivos);
    }
}
