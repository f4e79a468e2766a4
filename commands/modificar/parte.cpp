// PARTE: takes out what lies between two points of a line or curve; of a wall on both faces.
#include "parte.h"
#include "cara.h"
#include "caras_muro.h"
#include "corte_muro.h"
#include "ordenes.h"
#include "seleccion.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

using namespace engine;

static void quitaPropiedades(Document &documento, Id pieza) {
    documento.change(pieza, [](Entity &e) { e.editProperties([](Properties &p) { p.items.clear(); }); });
}

void EnlazaRestos(Document &documento, std::vector<Id> unas, std::vector<Id> otras) {
    const auto noQueda = [&](Id pieza) { return !documento.find(pieza); };
    std::erase_if(unas, noQueda);
    std::erase_if(otras, noQueda);
    if (unas.size() == 1 && otras.size() == 1) return; // as they were
    for (const Id una : unas) {
        const auto enfrente = [&](Id otra) {
            return TramoEnfrentado({una, *CaraDe(documento[una].shape), *CaraDe(documento[otra].shape)}).largo();
        };
        const auto otra = std::ranges::max_element(otras, {}, enfrente);
        if (otra == otras.end() || enfrente(*otra) < cerca) {
            quitaPropiedades(documento, una);
            continue;
        }
        (EsMocheta(documento[una]) ? EnlazaMochetas : EnlazaCarasMuro)(documento, una, *otra);
        otras.erase(otra);
    }
    for (const Id sola : otras)
        quitaPropiedades(documento, sola);
}

void ParteEntidad(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    while (dibujo.sigue()) {
        auto elegida = PideEntidad(vista, textos::SeleccioneEntidad, {.kinds = tools::curveKinds, .locked = false});
        if (!elegida) continue;
        const auto desde = vista.askPoint({.prompt = textos::IndiquePrimerPunto});
        if (!desde || !documento.find(elegida->id)) continue;
        EntityPtr pareja = EntidadEnlazada(documento, documento[elegida->id]);
        if (pareja && pareja->id < elegida->id) // the face that was drawn first comes first in both pieces, too
            pareja = documento.find(std::exchange(elegida->id, pareja->id));
        Undo paso(documento);
        const auto partida = tools::breakAt(vista, *elegida, *desde, textos::IndiqueSegundoPunto);
        if (!partida.done) continue;
        if (pareja) {
            const auto otra = editing::breakAt(documento, pareja->id, *desde, documento.settings().lastPoint);
            EnlazaRestos(documento, {elegida->id, partida.rest}, {pareja->id, otra.rest});
        } else if (partida.rest) {
            quitaPropiedades(documento, partida.rest);
        }
        paso.commit();
    }
}
