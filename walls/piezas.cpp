#include "piezas.h"

#include "muros.h"

#include <unordered_set>

using namespace engine;

Muros Siguientes(const Document &documento, const Muro &muro, Tras tras) {
    Muros todos;
    const auto anade = [&](Id id) {
        const auto cara = EsCaraMuro(documento[id]) ? CaraDe(documento[id].shape) : std::nullopt;
        if (!cara || std::ranges::count(muro.ids, id) ||
            (!cara->radio && SeCruzan(Direccion(muro), RumboEn(*cara, {}))))
            return;
        if (const auto otro = MuroDe(documento, id)) todos.push_back(*otro);
    };
    for (const Cara &cara : muro.caras)
        for (const Point punta : {cara.start, cara.end})
            for (const Id id : documento.at(punta, cerca, LineasDeMuro)) {
                if (tras == Tras::Huecos && !EsMocheta(documento[id])) continue;
                anade(id);
                const EntityPtr otra = EntidadEnlazada(documento, documento[id]);
                if (!otra || !ExtremoEnPunto(punta, documento[id])) continue;
                for (const Point alli : ExtremosCara(*otra))
                    for (const Id suya : documento.at(alli, cerca, LineasDeMuro))
                        anade(suya);
            }
    return todos;
}

void RecorrePiezas(const Document &documento, const Muro &muro, Tras tras,
                   const std::function<bool(const Muro &)> &esPieza) {
    std::unordered_set<Id> vistas{muro.ids[0]};
    for (Muros cola = Siguientes(documento, muro, tras); !cola.empty();) {
        const Muro otro = cola.back();
        cola.pop_back();
        if (vistas.contains(otro.ids[0]) || !esPieza(otro)) continue;
        vistas.insert(otro.ids[0]);
        std::ranges::copy(Siguientes(documento, otro, tras), std::back_inserter(cola));
    }
}

std::vector<Id> PiezasDelMuro(const Document &documento, Id cara) {
    std::vector<Id> piezas;
    const Cara linea = *CaraDe(documento[cara].shape);
    if (const auto muro = MuroDe(documento, cara))
        RecorrePiezas(documento, *muro, Tras::Huecos, [&](const Muro &otro) {
            const auto suya = std::ranges::find_if(otro.caras, [&](const Cara &una) { return EnLinea(linea, una); });
            if (suya == otro.caras.end()) return false;
            piezas.push_back(otro.ids[std::size_t(suya - otro.caras.begin())]);
            return true;
        });
    return piezas;
}
