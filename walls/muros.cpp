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
    static const Filter filter{.kinds = {Kind::Line}, .tags = {etiqueta::Muro}, .locked = false};
    return filter;
}

bool mismosExtremos(const Line &line, Point a, Point b) {
    return (MismoPunto(line.start, a) && MismoPunto(line.end, b)) ||
           (MismoPunto(line.start, b) && MismoPunto(line.end, a));
}

bool hayMocheta(const Document &document, Point a, Point b) {
    static const Filter jambs{.kinds = {Kind::Line}, .tags = {etiqueta::Mocheta}};
    return std::ranges::any_of(document.at(a, cerca, jambs),
                               [&](Id id) { return mismosExtremos(std::get<Line>(document[id].shape), a, b); });
}

// The first face is the one that was drawn first.
std::optional<Muro> muroDe(const Document &document, Id face) {
    const EntityPtr one = document.find(face), other = one ? EntidadEnlazada(document, *one) : nullptr;
    if (!other || one->kind() != Kind::Line || other->kind() != Kind::Line || EntidadEnlazada(document, *other) != one)
        return {};
    const bool inOrder = one->id < other->id;
    const Entity &first = inOrder ? *one : *other, &second = inOrder ? *other : *one;
    const Line a = std::get<Line>(first.shape), b = AjustaCaraACorte(a, std::get<Line>(second.shape));
    return Muro{.caras = {a, b},
                .ids = {first.id, second.id},
                .cerrado = {hayMocheta(document, a.start, b.start), hayMocheta(document, a.end, b.end)}};
}

// The walls that a change at some points can reach: those there, and those that meet them, two steps far.
class Alrededores {
public:
    explicit Alrededores(const Document &d) : document(d) {}

    void en(Point p) {
        const double thickest = std::max(*std::ranges::max_element(ajustes.GruesosParticion), ajustes.GruesoParticion);
        std::vector<Muro> ring;
        for (const Id id : document.in(Box(p, p).grown(thickest / 2 + cerca), Reach::Crossing, caras()))
            if (const auto muro = muroDe(document, id)) ring.push_back(*muro);
        for (int step = 0; step < 3; ++step) {
            std::vector<Muro> next;
            for (const Muro &muro : ring)
                if (anade(muro); step < 2) alrededor(muro, next);
            ring = std::move(next);
        }
    }
    std::size_t anade(const Muro &muro) {
        const auto known = std::ranges::find(muros, muro.ids, &Muro::ids);
        if (known != muros.end() && muro.ids[0]) return known - muros.begin();
        muros.push_back(muro);
        return muros.size() - 1;
    }
    Muros muros;

private:
    void alrededor(const Muro &muro, std::vector<Muro> &found) {
        for (const Line &face : muro.caras)
            for (const Point corner : {face.start, face.end})
                for (const Id id : document.at(corner, cerca, caras()))
                    if (const auto other = muroDe(document, id); other && other->ids != muro.ids)
                        found.push_back(*other);
    }
    const Document &document;
};

void cambia(Document &document, Id id, const Line &line) {
    if (!(std::get<Line>(document[id].shape) == line)) document.change(id, [&](Entity &e) { e.shape = line; });
}

Id nueva(Document &document, const Line &line, Id model) {
    if (!model) return document.add(line);
    Entity face = document[model];
    face.shape = line;
    face.editProperties([](Properties &p) { p.remove(etiqueta::Muro); });
    return document.add(face);
}

// Writes the walls that differ. Gives the first face of the first new one.
Id aplica(Document &document, const Muros &before, const Muros &after) {
    Id made;
    for (std::size_t i = 0; i < after.size(); ++i) {
        const Muro &muro = after[i];
        if (i < before.size() && muro == before[i]) continue;
        if (muro.borrado) {
            for (const Id id : muro.ids)
                document.remove(id);
        } else if (muro.ids[0]) {
            for (int k = 0; k < 2; ++k)
                cambia(document, muro.ids[k], muro.caras[k]);
        } else {
            const Id first = nueva(document, muro.caras[0], muro.modelo);
            EnlazaCarasMuro(document, first, nueva(document, muro.caras[1], muro.modelo));
            if (!made) made = first;
        }
    }
    return made;
}

// The end of a wall that a jamb closes.
std::optional<Extremo> cierra(const Muros &muros, const Line &jamb) {
    for (std::size_t i = 0; i < muros.size(); ++i) {
        const auto &[a, b] = muros[i].caras;
        if (mismosExtremos(jamb, a.start, b.start)) return Extremo{i, 0};
        if (mismosExtremos(jamb, a.end, b.end)) return Extremo{i, 1};
    }
    return {};
}

struct Entorno {
    Muros muros;
    std::size_t cual;
};
// A wall of the drawing with those around its ends.
std::optional<Entorno> entorno(const Document &document, Id cara, std::initializer_list<int> ends) {
    const auto muro = muroDe(document, cara);
    if (!muro) return {};
    Alrededores near(document);
    const std::size_t which = near.anade(*muro);
    for (const int end : ends)
        for (const Line &face : muro->caras)
            near.en(end ? face.end : face.start);
    return Entorno{near.muros, which};
}

} // namespace

std::optional<Muro> MuroEnPunto(const Document &document, Point p) {
    Alrededores near(document);
    near.en(p);
    for (Muro muro : near.muros) {
        if (!ContieneMuro(muro, p)) continue;
        const auto far = [&](const Line &face) { return DistanciaPuntoRecta(face.start, face.end, p); };
        if (far(muro.caras[1]) < far(muro.caras[0])) {
            std::swap(muro.caras[0], muro.caras[1]);
            std::swap(muro.ids[0], muro.ids[1]);
        }
        return muro;
    }
    return {};
}

std::optional<int> ExtremoEnPunto(Point p, const Entity &face) {
    if (face.kind() != Kind::Line && face.kind() != Kind::Arc) return {};
    if (MismoPunto(p, PrimerExtremoCara(face))) return 0;
    if (MismoPunto(p, SegundoExtremoCara(face))) return 1;
    return {};
}

PlanMuro PlaneaMuro(const Document &document, const Trazo &trazo) {
    Alrededores near(document);
    const auto &[start, end] = trazo.linea;
    near.en(start);
    near.en(end);
    Muros after = near.muros;
    const std::size_t which = after.size();
    after.push_back(MuroSobre(trazo.linea, trazo.grueso, trazo.lado));
    after = Une(Une(after, {which, 0}, start), {which, 1}, end);
    return {near.muros, after};
}

Id EjecutaAccionEnMuro(Document &document, const Trazo &trazo) {
    Undo step(document, "Muro");
    const PlanMuro plan = PlaneaMuro(document, trazo);
    const Id made = aplica(document, plan.antes, plan.despues);
    step.commit();
    return made;
}

void RehaceExtremosMuro(Document &document, Id cara) {
    const auto around = entorno(document, cara, {0, 1});
    if (!around) return;
    Muros after = around->muros;
    after[around->cual].borrado = true;
    after = Suelta(Suelta(after, {around->cual, 0}), {around->cual, 1});
    Undo step(document);
    aplica(document, around->muros, after);
    step.commit();
}

void LimpiaUniones(Document &document, Id cara, int extremo) {
    const auto around = entorno(document, cara, {extremo});
    if (!around) return;
    Undo step(document);
    aplica(document, around->muros, Suelta(around->muros, {around->cual, extremo}));
    step.commit();
}

void RehaceUniones(Document &document, Id cara, int extremo) {
    const auto around = entorno(document, cara, {extremo});
    if (!around) return;
    const auto &[one, other] = around->muros[around->cual].caras;
    const Point first = extremo ? one.end : one.start, second = extremo ? other.end : other.start;
    const bool there = std::ranges::any_of(around->muros, [&](const Muro &muro) {
        return muro.ids != around->muros[around->cual].ids && ContieneMuro(muro, first);
    });
    Undo step(document);
    aplica(document, around->muros, Une(around->muros, {around->cual, extremo}, there ? first : second));
    step.commit();
}

void UneTrasBorrar(Document &document, Id mocheta, Id abertura) {
    Undo step(document);
    document.remove(abertura);
    const EntityPtr jamb = document.find(mocheta), other = jamb ? EntidadEnlazada(document, *jamb) : nullptr;
    if (other && jamb->kind() == Kind::Line && other->kind() == Kind::Line) {
        const Line here = std::get<Line>(jamb->shape), there = std::get<Line>(other->shape);
        Alrededores near(document);
        near.en(midpoint(here.start, here.end));
        near.en(midpoint(there.start, there.end));
        const auto one = cierra(near.muros, here), two = cierra(near.muros, there);
        if (one && two && one->muro != two->muro) aplica(document, near.muros, Funde(near.muros, *one, *two));
    }
    if (other) document.remove(other->id);
    document.remove(mocheta);
    step.commit();
}
