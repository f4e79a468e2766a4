// From the drawing to plain walls, and back with what the rules made of them.
#include "muros.h"

#include "ajustes.h"
#include "caras_muro.h"
#include "contorno.h"
#include "geometria_caras.h"
#include "geometria_plana.h"

using namespace engine;

namespace {

const Filter &caras() {
    static const Filter filtro{.kinds = {Kind::Line}, .tags = {etiqueta::Muro}, .locked = false};
    return filtro;
}

bool mismosExtremos(const Line &linea, Point a, Point b) {
    return (MismoPunto(linea.start, a) && MismoPunto(linea.end, b)) ||
           (MismoPunto(linea.start, b) && MismoPunto(linea.end, a));
}

bool hayMocheta(const Document &documento, Point a, Point b) {
    static const Filter mochetas{.kinds = {Kind::Line}, .tags = {etiqueta::Mocheta}};
    return std::ranges::any_of(documento.at(a, cerca, mochetas),
                               [&](Id id) { return mismosExtremos(std::get<Line>(documento[id].shape), a, b); });
}

// The first face is the one that was drawn first.
std::optional<Muro> muroDe(const Document &documento, Id cara) {
    const EntityPtr una = documento.find(cara), otra = una ? EntidadEnlazada(documento, *una) : nullptr;
    if (!otra || una->kind() != Kind::Line || otra->kind() != Kind::Line || EntidadEnlazada(documento, *otra) != una)
        return {};
    const bool enOrden = una->id < otra->id;
    const Entity &primera = enOrden ? *una : *otra, &segunda = enOrden ? *otra : *una;
    const Line a = std::get<Line>(primera.shape), b = AjustaCaraACorte(a, std::get<Line>(segunda.shape));
    return Muro{.caras = {a, b},
                .ids = {primera.id, segunda.id},
                .cerrado = {hayMocheta(documento, a.start, b.start), hayMocheta(documento, a.end, b.end)}};
}

// The walls that a change at some points can reach: those there, and those that meet them, two steps far.
class Alrededores {
public:
    explicit Alrededores(const Document &d) : documento(d) {}

    void en(Point p) {
        const double masGrueso = std::max(*std::ranges::max_element(ajustes.GruesosParticion), ajustes.GruesoParticion);
        std::vector<Muro> tanda;
        for (const Id id : documento.in(Box(p, p).grown(masGrueso / 2 + cerca), Reach::Crossing, caras()))
            if (const auto muro = muroDe(documento, id)) tanda.push_back(*muro);
        for (int paso = 0; paso < 3; ++paso) {
            std::vector<Muro> siguientes;
            for (const Muro &muro : tanda)
                if (anade(muro); paso < 2) alrededor(muro, siguientes);
            tanda = std::move(siguientes);
        }
    }
    std::size_t anade(const Muro &muro) {
        const auto conocido = std::ranges::find(muros, muro.ids, &Muro::ids);
        if (conocido != muros.end() && muro.ids[0]) return conocido - muros.begin();
        muros.push_back(muro);
        return muros.size() - 1;
    }
    Muros muros;

private:
    void alrededor(const Muro &muro, std::vector<Muro> &hallados) {
        for (const Line &cara : muro.caras)
            for (const Point esquina : {cara.start, cara.end})
                for (const Id id : documento.at(esquina, cerca, caras()))
                    if (const auto otra = muroDe(documento, id); otra && otra->ids != muro.ids)
                        hallados.push_back(*otra);
    }
    const Document &documento;
};

void cambia(Document &documento, Id id, const Line &linea) {
    if (!(std::get<Line>(documento[id].shape) == linea)) documento.change(id, [&](Entity &e) { e.shape = linea; });
}

Id nueva(Document &documento, const Line &linea, Id modelo) {
    if (!modelo) return documento.add(linea);
    Entity cara = documento[modelo];
    cara.shape = linea;
    cara.editProperties([](Properties &p) { p.remove(etiqueta::Muro); });
    return documento.add(cara);
}

// Writes the walls that differ. Gives the first face of the first new one.
Id aplica(Document &documento, const Muros &antes, const Muros &despues) {
    Id hecha;
    for (std::size_t i = 0; i < despues.size(); ++i) {
        const Muro &muro = despues[i];
        if (i < antes.size() && muro == antes[i]) continue;
        if (muro.borrado) {
            for (const Id id : muro.ids)
                documento.remove(id);
        } else if (muro.ids[0]) {
            for (int k = 0; k < 2; ++k)
                cambia(documento, muro.ids[k], muro.caras[k]);
        } else {
            const Id primera = nueva(documento, muro.caras[0], muro.modelo);
            EnlazaCarasMuro(documento, primera, nueva(documento, muro.caras[1], muro.modelo));
            if (!hecha) hecha = primera;
        }
    }
    return hecha;
}

// The end of a wall that a jamb closes.
std::optional<Extremo> cierra(const Muros &muros, const Line &mocheta) {
    for (std::size_t i = 0; i < muros.size(); ++i) {
        const auto &[a, b] = muros[i].caras;
        if (mismosExtremos(mocheta, a.start, b.start)) return Extremo{i, 0};
        if (mismosExtremos(mocheta, a.end, b.end)) return Extremo{i, 1};
    }
    return {};
}

struct Entorno {
    Muros muros;
    std::size_t cual;
};
// A wall of the drawing with those around its ends.
std::optional<Entorno> entorno(const Document &documento, Id cara, std::initializer_list<int> extremos) {
    const auto muro = muroDe(documento, cara);
    if (!muro) return {};
    Alrededores alrededores(documento);
    const std::size_t cual = alrededores.anade(*muro);
    for (const int extremo : extremos)
        for (const Line &linea : muro->caras)
            alrededores.en(extremo ? linea.end : linea.start);
    return Entorno{alrededores.muros, cual};
}

} // namespace

std::optional<Muro> MuroEnPunto(const Document &documento, Point p) {
    Alrededores alrededores(documento);
    alrededores.en(p);
    for (Muro muro : alrededores.muros) {
        if (!ContieneMuro(muro, p)) continue;
        const auto lejos = [&](const Line &cara) { return DistanciaPuntoRecta(cara.start, cara.end, p); };
        if (lejos(muro.caras[1]) < lejos(muro.caras[0])) {
            std::swap(muro.caras[0], muro.caras[1]);
            std::swap(muro.ids[0], muro.ids[1]);
        }
        return muro;
    }
    return {};
}

std::optional<int> ExtremoEnPunto(Point p, const Entity &cara) {
    if (cara.kind() != Kind::Line && cara.kind() != Kind::Arc) return {};
    if (MismoPunto(p, PrimerExtremoCara(cara))) return 0;
    if (MismoPunto(p, SegundoExtremoCara(cara))) return 1;
    return {};
}

PlanMuro PlaneaMuro(const Document &documento, const Trazo &trazo) {
    Alrededores alrededores(documento);
    const auto &[inicio, fin] = trazo.linea;
    alrededores.en(inicio);
    alrededores.en(fin);
    Muros despues = alrededores.muros;
    const std::size_t cual = despues.size();
    despues.push_back(MuroSobre(trazo.linea, trazo.grueso, trazo.lado));
    despues = Une(Une(despues, {cual, 0}, inicio), {cual, 1}, fin);
    return {alrededores.muros, despues};
}

Id EjecutaAccionEnMuro(Document &documento, const Trazo &trazo) {
    Undo paso(documento, "Muro");
    const PlanMuro plan = PlaneaMuro(documento, trazo);
    const Id hecha = aplica(documento, plan.antes, plan.despues);
    paso.commit();
    return hecha;
}

void RehaceExtremosMuro(Document &documento, Id cara) {
    const auto alrededor = entorno(documento, cara, {0, 1});
    if (!alrededor) return;
    Muros despues = alrededor->muros;
    despues[alrededor->cual].borrado = true;
    despues = Suelta(Suelta(despues, {alrededor->cual, 0}), {alrededor->cual, 1});
    Undo paso(documento);
    aplica(documento, alrededor->muros, despues);
    paso.commit();
}

void LimpiaUniones(Document &documento, Id cara, int extremo) {
    const auto alrededor = entorno(documento, cara, {extremo});
    if (!alrededor) return;
    Undo paso(documento);
    aplica(documento, alrededor->muros, Suelta(alrededor->muros, {alrededor->cual, extremo}));
    paso.commit();
}

void RehaceUniones(Document &documento, Id cara, int extremo) {
    const auto alrededor = entorno(documento, cara, {extremo});
    if (!alrededor) return;
    const auto &[una, otra] = alrededor->muros[alrededor->cual].caras;
    const Point primera = extremo ? una.end : una.start, segunda = extremo ? otra.end : otra.start;
    const bool alli = std::ranges::any_of(alrededor->muros, [&](const Muro &muro) {
        return muro.ids != alrededor->muros[alrededor->cual].ids && ContieneMuro(muro, primera);
    });
    Undo paso(documento);
    aplica(documento, alrededor->muros, Une(alrededor->muros, {alrededor->cual, extremo}, alli ? primera : segunda));
    paso.commit();
}

void UneTrasBorrar(Document &documento, Id mocheta, Id abertura) {
    Undo paso(documento);
    documento.remove(abertura);
    const EntityPtr una = documento.find(mocheta), otra = una ? EntidadEnlazada(documento, *una) : nullptr;
    if (otra && una->kind() == Kind::Line && otra->kind() == Kind::Line) {
        const Line aqui = std::get<Line>(una->shape), alli = std::get<Line>(otra->shape);
        Alrededores alrededores(documento);
        alrededores.en(midpoint(aqui.start, aqui.end));
        alrededores.en(midpoint(alli.start, alli.end));
        const auto primero = cierra(alrededores.muros, aqui), segundo = cierra(alrededores.muros, alli);
        if (primero && segundo && primero->muro != segundo->muro)
            aplica(documento, alrededores.muros, Funde(alrededores.muros, *primero, *segundo));
    }
    if (otra) documento.remove(otra->id);
    documento.remove(mocheta);
    paso.commit();
}
