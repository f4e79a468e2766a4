// DESPLAZA: moves what is selected. With Ctrl at the first point a copy goes, and may be repeated.
#include "cara.h"
#include "caras_muro.h"
#include "geometria_plana.h"
#include "longitud.h"
#include "ocultos.h"
#include "ordenes.h"
#include "repeticion.h"
#include "seleccion.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

#include <set>

using namespace engine;

// A room that slides along the wall behind it leaves that whole: what lies between its partitions stays, if the wall
// runs on beyond both, and as far as the room goes.
static std::vector<Id> quedanDetras(const Document &documento, const std::vector<Id> &ids, Point paso) {
    const std::set<Id> elegidas(ids.begin(), ids.end());
    const double largo = length(paso);
    const auto esCara = [&](Id id) { return EsCaraMuro(documento[id]) && documento[id].as<Line>(); };
    Box donde;
    for (const Id id : ids)
        if (esCara(id)) donde.add(documento.box(documento[id]));
    if (std::ranges::all_of(documento.in(donde.grown(0.5_m), Reach::Crossing, CarasLibres),
                            [&](Id id) { return elegidas.contains(id); }))
        return {}; // a whole plan
    std::vector<Id> quedan;
    bool deTraves = false; // else the wall itself is moved
    for (const Id id : ids) {
        if (!esCara(id)) continue;
        const Cara cara = *CaraDe(documento[id].shape);
        if (std::abs(dot(RumboEn(cara, cara.start), paso)) < 0.9999 * largo) {
            deTraves = true;
            continue;
        }
        Box tramo = documento.box(documento[id]);
        for (const Id otra : ids)
            if (esCara(otra) && EnLinea(cara, *CaraDe(documento[otra].shape)))
                tramo.add(documento.box(documento[otra]));
        const Box alli(tramo.min + paso, tramo.max + paso);
        Box entero = tramo, zona = tramo;
        zona.add(alli);
        bool antes = false, despues = false;
        for (const Id otra : documento.in(zona.grown(0.5_m), Reach::Crossing, CarasLibres)) {
            if (elegidas.contains(otra) || !esCara(otra) || !EnLinea(cara, *CaraDe(documento[otra].shape))) continue;
            const Box suya = documento.box(documento[otra]);
            (dot(suya.centre() - tramo.centre(), paso) < 0 ? antes : despues) = true;
            entero.add(suya);
        }
        if (antes && despues && entero.grown(cerca).contains(alli)) quedan.push_back(id);
    }
    return deTraves ? quedan : std::vector<Id>();
}

void DesplazaSeleccion(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const std::vector<Id> ids = ConOcultos(vista.document(), SeleccionaEntidades(vista));
    if (ids.empty()) return;
    const auto base = PideBase(vista, ids);
    if (!base) return;
    if (!ConTecla(vista, Qt::ControlModifier)) {
        const auto hasta = tools::target(vista, ids, *base, textos::AlPunto);
        if (!hasta) return;
        std::vector<Id> van = ids;
        for (const Id queda : quedanDetras(vista.document(), ids, *hasta - *base))
            std::erase(van, queda);
        tools::move(vista, van, *base, *hasta);
        return;
    }
    const Originales originales = OriginalesDe(vista.document(), ids);
    if (const auto copias = tools::copy(vista, ids, *base, textos::AlPunto); !copias.empty())
        RecuerdaDesplazamiento(dibujo, {originales, copias, *base, dibujo.documento().settings().lastPoint});
}
