#include "capas_tapadas.h"

#include "caras_muro.h"
#include "geometria_plana.h"
#include "hueco_muro.h"
#include "tapados.h"

#include <QScopeGuard>

#include <map>

using namespace engine;

namespace {

struct TrazoEnCapa {
    Trazo trazo;
    LayerId capa;
};

std::vector<TrazoEnCapa> enSusCapas(const Document &documento, const Trazo &trazo) {
    const LayerId actual = documento.current().layer;
    const std::vector entero{TrazoEnCapa{trazo, actual}};
    const Muro nuevo = MuroSobre(trazo.linea, trazo.grueso, trazo.lado);
    if (nuevo.borrado || trazo.linea.radio) return entero;
    const Point rumbo = Direccion(nuevo);
    std::map<double, std::pair<double, LayerId>> otros; // from where to where, in their order
    double suyo = 0, ajeno = 0;
    for (const Id id : MurosTapados(documento, nuevo, trazo.aparte)) {
        const Muro muro = *MuroDe(documento, id);
        const LayerId capa = documento[id].layer;
        (capa == actual ? suyo : ajeno) += Largo(muro.caras[0]);
        if (capa == actual) continue;
        std::array<double, 2> fines;
        for (const int k : {0, 1})
            fines[k] =
                dot(midpoint(ExtremoDe(muro.caras[0], k), ExtremoDe(muro.caras[1], k)) - trazo.linea.start, rumbo);
        otros[std::min(fines[0], fines[1])] = {std::max(fines[0], fines[1]), capa};
    }
    if (ajeno >= suyo) return entero;
    std::vector<TrazoEnCapa> partes = entero;
    for (const auto &[desde, resto] : otros) {
        const auto &[hasta, capa] = resto;
        if (desde < cerca || hasta > Largo(trazo.linea) - cerca) continue; // it ends at another wall, too
        TrazoEnCapa suya = partes.back(), sigue = suya;
        partes.back().trazo.linea.end = suya.trazo.linea.start = trazo.linea.start + rumbo * desde;
        suya.trazo.linea.end = sigue.trazo.linea.start = trazo.linea.start + rumbo * hasta;
        partes.back().trazo.recoge.reset(), suya.trazo.recoge.reset();
        suya.trazo.suelto = sigue.trazo.suelto = false;
        suya.capa = capa;
        partes.insert(partes.end(), {suya, sigue});
    }
    return partes;
}

// Both faces of what fills the gap of a door for another state of the plan. It follows that gap by itself.
std::vector<Id> enHuecos(const Document &documento, const Trazo &trazo) {
    const Muro nuevo = MuroSobre(trazo.linea, trazo.grueso, trazo.lado);
    std::vector<Id> caras;
    if (nuevo.borrado) return caras;
    for (const Id mocheta : documento.in(CajaDe(nuevo).grown(cerca), Reach::Crossing, MochetasLibres))
        if (const auto hueco = EntreMochetas(documento, mocheta))
            for (const Cara &cara : hueco->caras)
                for (const Id id : documento.at(cara.start, cerca, CarasLibres))
                    if (const Line *una = documento[id].as<Line>();
                        una && MismosExtremos(*una, {cara.start, cara.end}) && !std::ranges::count(caras, id))
                        caras.push_back(id);
    return caras;
}

} // namespace

Id DibujaEnSusCapas(Document &documento, const Trazo &trazo) {
    const std::vector<Id> rellenos = enHuecos(documento, trazo);
    const auto esconde = [&](bool si) {
        for (const Id id : rellenos)
            documento.hide(id, si);
    };
    esconde(true);
    const auto vuelven = qScopeGuard([&] { esconde(false); });
    const std::vector<TrazoEnCapa> partes = enSusCapas(documento, trazo);
    if (partes.size() == 1) return EjecutaAccionEnMuro(documento, trazo);
    Undo paso(documento, "Muro");
    Id muro{};
    const LayerId actual = documento.current().layer;
    for (const auto &[parte, capa] : partes) {
        documento.changeCurrent([&](Current &suyos) { suyos.layer = capa; });
        muro = EjecutaAccionEnMuro(documento, parte);
    }
    documento.changeCurrent([&](Current &suyos) { suyos.layer = actual; });
    paso.commit();
    return muro;
}
