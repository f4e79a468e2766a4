#include "piezas.h"

#include "muros.h"

#include <unordered_set>

using namespace engine;

// Beside another wall that ends at it only one face may come as far as the opening: that is a piece of its own.
static bool acabaEn(const Muro &muro, const Entity &mocheta) {
    return AcabaEn(muro, {PrimerExtremoCara(mocheta), SegundoExtremoCara(mocheta)});
}

Muros Siguientes(const Document &documento, const Muro &muro, Tras tras) {
    Muros todos;
    const auto anade = [&](Id id, const Entity *mocheta = nullptr) {
        const auto cara = EsCaraMuro(documento[id]) ? CaraDe(documento[id].shape) : std::nullopt;
        if (!cara || std::ranges::count(muro.ids, id) ||
            (!cara->radio && SeCruzan(Direccion(muro), RumboEn(*cara, {}))))
            return;
        if (const auto otro = MuroDe(documento, id); otro && (!mocheta || acabaEn(*otro, *mocheta)))
            todos.push_back(*otro);
    };
    for (const Cara &cara : muro.caras)
        for (const Point punta : {cara.start, cara.end})
            for (const Id id : documento.at(punta, cerca, LineasDeMuro)) {
                const bool soloHuecos = tras == Tras::Huecos;
                if (soloHuecos && (!EsMocheta(documento[id]) || !acabaEn(muro, documento[id]))) continue;
                anade(id);
                const EntityPtr otra = EntidadEnlazada(documento, documento[id]);
                if (!otra || !ExtremoEnPunto(punta, documento[id])) continue;
                for (const Point alli : ExtremosCara(*otra))
                    for (const Id suya : documento.at(alli, cerca, LineasDeMuro))
                        anade(suya, soloHuecos ? otra.get() : nullptr);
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
