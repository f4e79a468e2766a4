/*
 * Pairs entities through handles in their properties and measures walls from such pairs. Linking
 * writes one property on each partner, so both directions have to be set. Looking up follows the
 * handle and checks what it finds, since the partner may have been deleted. Thickness, grouping
 * and the search for the jamb of an opening all build on that lookup.
 */
#include "caras_muro.h"

#include "geometria_plana.h"

#include <algorithm>
#include <unordered_set>

using namespace engine;

namespace {

// Sets one direction only; callers call it twice with the ids swapped.
void link(Document &document, Id id, const QString &tag, Id partner) {
    document.change(id, [&](Entity &e) {
        e.editProperties([&](Properties &p) { p.set({tag, Property::Handle, partner}); });
    });
}

// The tags that lead from this entity to another, in the order in which they count.
std::vector<QString> enlaces(const Entity &entity) {
    std::vector<QString> tags{etiqueta::Muro, etiqueta::Mocheta, etiqueta::MuroCurvo};
    // For a text the zone goes first, so it is what EntidadEnlazada returns even if the text has
    // other tags.
    if (entity.kind() == Kind::Text) tags.insert(tags.begin(), etiqueta::ZonaBorrado);
    return tags;
}

EntityPtr target(const Document &document, const Property &link) {
    const EntityPtr found = document.find(link.handle());
    const bool fits =
        found && (found->kind() == Kind::Line || found->kind() == Kind::Arc || found->kind() == Kind::Insert);
    // A handle that leads to another kind of entity is treated like one that leads nowhere.
    return fits ? found : nullptr;
}

} // namespace

void EnlazaCarasMuro(Document &document, Id a, Id b) {
    // The kind of the first face picks the tag for both, so the two must be of the same kind.
    const QString &tag = document[a].kind() == Kind::Line ? etiqueta::Muro : etiqueta::MuroCurvo;
    link(document, a, tag, b);
    link(document, b, tag, a);
}

void EnlazaMochetas(Document &document, Id a, Id b) {
    link(document, a, etiqueta::Mocheta, b);
    link(document, b, etiqueta::Mocheta, a);
}

std::array<Id, 2> AnadeCaras(Document &document, std::array<Entity, 2> caras) {
    std::array<Id, 2> ids;
    // The ids are cleared so that copied entities are added as new ones. Linking has to wait until
    // both are in the document and have ids.
    for (int k = 0; k < 2; ++k)
        caras[k].id = {}, ids[k] = document.add(caras[k]);
    EnlazaCarasMuro(document, ids[0], ids[1]);
    return ids;
}

bool EsCaraMuro(const Entity &entity) {
    return entity.properties().has(etiqueta::Muro) || entity.properties().has(etiqueta::MuroCurvo);
}

bool EsMocheta(const Entity &entity) {
    return entity.properties().has(etiqueta::Mocheta);
}

EntityPtr EntidadEnlazada(const Document &document, const Entity &entity) {
    for (const QString &tag : enlaces(entity))
        if (const Property *link = entity.properties().find(tag))
            if (EntityPtr partner = target(document, *link)) return partner;
    return nullptr;
}

EntityPtr MochetaDe(const Document &document, const Insert &opening) {
    // Candidates are the jambs within a millimetre of the insertion point; the loop then picks
    // among them by direction and depth.
    const std::vector<Id> found = document.at(opening.position, 0.001_m, {.tags = {etiqueta::Mocheta}});
    // Openings side by side, or in a corner, have jambs in one place: the other jamb of this one lies along it. Those
    // of two walls back to back do so both: its own wall is on the far side of what is drawn.
    const Transform place = insertTransform(opening, {});
    const Point along = place.direction({1, 0}), into = place.direction({0, -1});
    EntityPtr own;
    double deepest = 0;
    for (const Id id : found) {
        const EntityPtr jamb = document.find(id), other = EntidadEnlazada(document, *jamb);
        const Line *here = jamb->as<Line>(), *there = other ? other->as<Line>() : nullptr;
        if (!here || !there) continue;
        const Point way = there->start - opening.position;
        const double deep = dot(midpoint(here->start, here->end) - opening.position, into);
        // With `along` of length 1, the other jamb must lie within 60 degrees of it: 0.80 away
        // along the opening gives 0.80 > 0.40, while a neighbour's on the opposite side gives
        // -0.80. Of those that fit, the one whose middle lies furthest `into` the wall wins.
        if (dot(way, along) > 0.5 * length(way) && (!own || deep > deepest)) own = jamb, deepest = deep;
    }
    // If none fits, the first one found is used; null comes back only when there was no jamb at
    // all.
    return own || found.empty() ? own : document.find(found.front());
}

std::vector<Id> AgrupaEnlazados(const Document &document, std::span<const Id> ids) {
    std::vector<Id> grouped;
    std::unordered_set<Id> there;
    for (const Id id : ids) {
        const EntityPtr entity = document.find(id);
        if (!entity || there.contains(id)) continue;
        const EntityPtr partner = EntidadEnlazada(document, *entity);
        // For linked a and b, the input {a, b} gives {b, a}: a brings b along, and b is then
        // skipped. Ids that no longer exist drop out.
        if (partner && there.insert(partner->id).second) grouped.push_back(partner->id);
        there.insert(id);
        grouped.push_back(id);
    }
    return grouped;
}

void SueltaEnlazada(Entity &entity) {
    entity.editProperties([](Properties &p) {
        // The link from a text to its zone is not among these and stays.
        for (const QString &tag : {etiqueta::Muro, etiqueta::MuroCurvo, etiqueta::Mocheta})
            p.removeAll(tag);
    });
}

void LimpiaEnlaces(Document &document, std::span<const Id> ids) {
    for (const Id id : ids) {
        const EntityPtr entity = document.find(id);
        if (!entity) continue;
        // Each tag is judged by itself, so a live link stays when a dead one beside it goes.
        for (const QString &tag : enlaces(*entity))
            if (const Property *link = entity->properties().find(tag); link && !target(document, *link))
                document.change(id, [&](Entity &e) { e.editProperties([&](Properties &p) { p.remove(tag); }); });
    }
}

double GruesoMuro(const Line &face, const Line &other) {
    // A face may have shrunk to a point, which gives no line to measure from. Then only the
    // distance from that point to the other face counts, and with two points the distance between
    // them.
    const bool sinUna = MismoPunto(face.start, face.end), sinOtra = MismoPunto(other.start, other.end);
    if (sinUna && sinOtra) return distance(face.start, other.start);
    // In a tapering wall both distances differ. The larger one counts, so that both faces tell the same thickness.
    return std::max(sinOtra ? 0 : DistanciaPuntoRecta(other.start, other.end, face.start),
                    sinUna ? 0 : DistanciaPuntoRecta(face.start, face.end, other.start));
}

double GruesoMuro(const Entity &face, const Entity &other) {
    // Relies on both arcs having the same centre: radii of 3.00 and 2.70 make a wall of 0.30.
    if (const auto *a = face.as<Arc>(), *b = other.as<Arc>(); a && b) return std::abs(a->radius - b->radius);
    const auto *a = face.as<Line>(), *b = other.as<Line>();
    return a && b ? GruesoMuro(*a, *b) : 0;
}

double GruesoMuro(const Document &document, const Entity &face) {
    const EntityPtr other = EntidadEnlazada(document, face);
    return other && !EsEscalonMuro(face, *other) ? GruesoMuro(face, *other) : 0;
}

bool EsEscalonMuro(const Entity &face, const Entity &other) {
    const auto *a = face.as<Line>(), *b = other.as<Line>();
    if (!a || !b) return false;
    // After the swap `a` should be the face with a length and `b` the point; any other combination
    // is no step. This also keeps `size` from being 0.
    if (MismoPunto(a->start, a->end)) std::swap(a, b);
    if (MismoPunto(a->start, a->end) || !MismoPunto(b->start, b->end)) return false;
    const double size = length(a->end - a->start), foot = dot(b->start - a->start, a->end - a->start) / size;
    // Take a face from 0 to 1 on the x axis, in metres. A point at (1.2, 0.1) lies past its end: a
    // step. One at (0.9, 0.1) is 0.1 off the line but 0.41 from the middle, and 0.1 < 0.12: a
    // step. One at (0.5, 0.1) is none, as 0.1 is not below 0.03.
    return foot < -0.0001_m || foot > size + 0.0001_m ||
           DistanciaPuntoRecta(a->start, a->end, b->start) < 0.3 * distance(midpoint(a->start, a->end), b->start);
}

Point PrimerExtremoCara(const Entity &face) {
    if (const auto *arc = face.as<Arc>()) return polar(arc->centre, arc->start, arc->radius);
    // Anything but a line or an arc makes std::get throw here.
    return std::get<Line>(face.shape).start;
}

Point SegundoExtremoCara(const Entity &face) {
    // An arc's end is worked out from its end angle, so it is as exact as centre, radius and angle
    // allow.
    if (const auto *arc = face.as<Arc>()) return polar(arc->centre, arc->end, arc->radius);
    return std::get<Line>(face.shape).end;
}
