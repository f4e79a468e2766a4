/*
 * Keeps the waiting mark as a property on the entity itself, where a filter by tag finds it, and
 * the text of that property tells what kind of waiting it is. Both forms of PonEspera end in one
 * write, which leaves an entity alone that has that text already. AvisaDeEspera reads what the
 * step has changed so far, so it belongs after those writes.
 */
#include "espera.h"

#include "document/steps.h"
#include "ventana_principal.h"

using namespace engine;

// A blank for the whole, since an empty text takes the mark off.
static const QString espera = "ESPERA", entera = " ", fuera = "APARTE";

bool Espera(const Entity &entidad) {
    return entidad.properties().has(espera);
}

QString ParteEnEspera(const Entity &entidad) {
    const Property *suya = entidad.properties().find(espera);
    return suya ? suya->text() : QString();
}

bool EsperaAparte(const Entity &entidad) {
    return ParteEnEspera(entidad) == fuera;
}

void PonEspera(Document &documento, Id id, const QString &parte) {
    if (ParteEnEspera(documento[id]) == parte) return;
    documento.change(id, [&](Entity &entidad) {
        entidad.editProperties([&](Properties &p) {
            p.removeAll(espera);
            if (!parte.isEmpty()) p.add(espera, parte);
        });
    });
}

void PonEspera(Document &documento, Id id, bool esperando, bool aparte) {
    if (documento.layers()[documento[id].layer].locked) return;
    PonEspera(documento, id, !esperando ? QString() : aparte ? fuera : entera);
}

Filter QueEsperan(std::vector<Kind> clases) {
    return {.kinds = std::move(clases), .tags = {espera}, .unseen = true};
}

void AvisaDeEspera(const Document &documento, const AvisoEspera &aviso, int quedan, int bien) {
    const auto esperaba = [&](const StepObserver::Touched &cambio) {
        const EntityPtr &antes = cambio.before;
        // What was set aside does not count as right again when its mark goes.
        return antes && std::ranges::count(aviso.clases, antes->kind()) && Espera(*antes) && !EsperaAparte(*antes);
    };
    const int vuelven = int(std::ranges::count_if(StepObserver::soFar(documento), [&](const auto &cambio) {
        return esperaba(cambio) && cambio.after && !Espera(*cambio.after);
    }));
    if (vuelven) {
        const std::vector<Id> todas = documento.all(QueEsperan(aviso.clases), documento.model());
        quedan =
            std::max(quedan, int(std::ranges::count_if(todas, [&](Id id) { return !EsperaAparte(documento[id]); })));
    }
    // Both may count the same ones, hence the larger and not the sum: 3 and 2 give 3.
    if (const int todas = std::max(bien, vuelven)) FIni->AnadeHistorial(aviso.bien.arg(todas));
    if (quedan) FIni->AnadeHistorial(aviso.quedan.arg(quedan));
}
