// CRUCE: opens a wall where others run through it.
#include "caras_muro.h"
#include "comandos.h"
#include "cruces.h"
#include "geometry/curves.h"
#include "herramientas_muros.h"
#include "muros.h"
#include "registro.h"
#include "seleccion.h"
#include "textos_muros.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

// The wall comes first. What it crosses is within the box around it.
struct Cruzados {
    Muros antes, despues;
};
std::optional<Cruzados> planea(const Document &documento, Id cara) {
    const auto muro = MuroDe(documento, cara);
    if (!muro) return {};
    Cruzados plan{{*muro}, {}};
    static const Filter caras{.kinds = {Kind::Line, Kind::Arc}, .tags = {etiqueta::Muro, etiqueta::MuroCurvo}};
    Box caja;
    for (const Cara &una : muro->caras)
        caja.add(curves::box(FormaDe(una)));
    Filter libres = caras;
    libres.locked = false;
    for (const Id id : documento.in(caja, Reach::Crossing, libres)) {
        const auto otro = MuroDe(documento, id);
        const auto ya = [&](const Muro &m) { return m.ids == otro->ids; };
        if (otro && std::ranges::none_of(plan.antes, ya)) plan.antes.push_back(*otro);
    }
    plan.despues = Cruza(plan.antes, 0);
    return plan;
}

void limpiaCruce(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    Filter caras = SelectionPrompt::unlocked();
    caras.tags = {etiqueta::Muro, etiqueta::MuroCurvo};
    while (dibujo.sigue()) {
        const auto elegida = PideEntidad(*dibujo.MotorDibujo, textos::PrimeraParticion, caras);
        const auto plan = elegida ? planea(documento, elegida->id) : std::nullopt;
        if (!plan || plan->antes == plan->despues) continue;
        Undo paso(documento, "Cruce");
        AplicaMuros(documento, plan->antes, plan->despues);
        paso.commit();
    }
}

} // namespace

void RegistraCruce(Registro &registro) {
    registro.orden(comando::Cruce, limpiaCruce);
}
