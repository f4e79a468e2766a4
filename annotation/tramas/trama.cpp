// TRAMA: fills rooms, closed figures and walls, or cuts them out of the hatches that are there. A double click edits
// the fill of any figure.
#include "comandos.h"
#include "deshacer.h"
#include "figuras.h"
#include "ordenes_anotacion.h"
#include "registro.h"
#include "seleccion.h"
#include "traduccion.h"
#include "tramas/contorno_elegido.h"
#include "tramas/dialogo_tramas.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <ranges>

using namespace engine;

namespace {

AjustesTrama ultimos; // as the user left them
double escala = 1;    // their scale: lines and patterns are as far apart in a drawing of any unit
Id editada;           // the figure that was double-clicked

std::vector<Entity> generaTrama(std::vector<Loop> lazos) {
    return {{.shape = Hatch{std::move(lazos), ultimos.relleno}}};
}

// The fill is shown in the room before the click.
std::vector<Entity> vistaPrevia(Contorno contorno) {
    if (contorno.trama && !ultimos.excluir) return {};
    return generaTrama(std::move(contorno.lazos));
}

std::optional<Contorno> pideParticiones(TForm1 &dibujo) {
    const auto partes = SeleccionaPartesMuro(dibujo); // with jambs: they close the corners beside them
    if (!partes) return {};
    Contorno contorno;
    for (const ParteMuro &parte : partes->partes)
        if (!parte.hueco) contorno.lazos.push_back(Lazo(parte.contorno));
    for (const Polyline &encuentro : partes->uniones)
        contorno.lazos.push_back(Lazo(encuentro));
    return contorno;
}

std::optional<Contorno> pideContorno(TForm1 &dibujo) {
    if (ultimos.modo == AjustesTrama::Puntos) return PidePuntos(dibujo);
    if (ultimos.modo == AjustesTrama::Particiones) return pideParticiones(dibujo);
    return PideRecinto(dibujo, vistaPrevia);
}

// A new hatch lies below all that is drawn, but above a scan or a larger floor, which would hide it.
void mandaAlFondo(Document &documento, Id trama) {
    const Box suya = documento.box(documento[trama]);
    const std::vector<Id> fondos =
        documento.all({.kinds = {Kind::Hatch, Kind::Image}, .except = {trama}, .unseen = true});
    documento.sendToBack(trama);
    for (const Id fondo : fondos | std::views::reverse)
        if (documento.box(documento[fondo]).contains(suya)) documento.sendToBack(fondo);
}

void rellena(TForm1 &dibujo) {
    std::optional<SoloRespuestas> sinDeshacer;
    if (ultimos.modo != AjustesTrama::Recinto) sinDeshacer.emplace();
    while (dibujo.sigue()) {
        const std::optional<Contorno> contorno = pideContorno(dibujo);
        if (!contorno) return;
        if (!(SuperficieTrama(contorno->lazos) > 0)) continue;
        Document &documento = dibujo.documento();
        Undo paso(documento);
        if (ultimos.excluir) {
            RecortaTramas(documento, contorno->lazos, contorno->trama);
            if (!documento.stepBegun())
                FIni->AnadeHistorial(Traduce("Excluir: ahí no hay ninguna otra trama que recortar"));
        } else if (!contorno->trama)
            mandaAlFondo(documento, documento.add(generaTrama(contorno->lazos).front().shape));
        paso.commit();
        if (ultimos.modo == AjustesTrama::Puntos && !ultimos.excluir) return;
    }
}

// False: the user wants new hatches like the one that he has clicked.
bool edita(TForm1 &dibujo, const Entity &entidad) {
    const Fill antes = **fillOf(entidad.shape);
    AjustesTrama valores = ultimos;
    valores.relleno = antes;
    TFTramas dialogo(dibujo, valores, true);
    if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return true;
    valores = dialogo.valores();
    if (!dialogo.modifica()) return ultimos = valores, false;
    valores.relleno.color = antes.color;
    valores.relleno.second = antes.second;
    if (valores.relleno == antes) return true;
    Undo paso(dibujo.documento());
    dibujo.documento().change(entidad.id, [&](Entity &e) { *fillOf(e.shape) = valores.relleno; });
    paso.commit();
    return true;
}

void abreTramas(TForm1 &dibujo) {
    ultimos.relleno.scale = escala * UnidadEscala(ultimos.relleno.kind);
    if (const EntityPtr entidad = dibujo.documento().find(std::exchange(editada, {}))) {
        if (edita(dibujo, *entidad)) return;
    } else {
        TFTramas dialogo(dibujo, ultimos);
        if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return;
        ultimos = dialogo.valores();
    }
    escala = ultimos.relleno.scale / UnidadEscala(ultimos.relleno.kind);
    rellena(dibujo);
}

} // namespace

void RegistraTramas(Registro &registro) {
    registro.orden(comando::Trama, abreTramas);
    registro.editor([](TForm1 &dibujo, Id id) {
        const Rare<Fill> *relleno = fillOf(dibujo.documento()[id].shape);
        if (!relleno || (*relleno)->kind == Fill::None) return false;
        editada = id;
        dibujo.boton(comando::Trama);
        return true;
    });
}
