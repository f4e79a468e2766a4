/*
 * Holds the fixed height of a text in two places, its own field and a property of a letter and a
 * number, and carries it from one to the other. The field says what is in force; the property
 * outlasts switching off, with its letter changed from A to D. Changes to either place go through
 * one helper, which sets both together. Saving copies the field into the property, and reading
 * copies it back.
 */
#include "alturas_fijas.h"

#include "caras_muro.h"
#include "zonas_texto.h"

using namespace engine;

namespace {

// "A-250" is in force, "D-250" is switched off.
std::optional<int> stored(const Entity &entity, QChar letter) {
    const Property *kept = entity.properties().find(etiqueta::AlturaFija);
    if (!kept || !kept->text().startsWith(letter)) return {};
    bool number = false;
    // "A-250" gives -250; a letter with no number behind it counts as no height.
    const int height = kept->text().mid(1).toInt(&number);
    return number ? std::optional(height) : std::nullopt;
}

void store(Entity &entity, QChar letter, int height) {
    entity.editProperties([&](Properties &p) {
        // Taking off the old ones first leaves at most one property, and a height of 0 leaves
        // none.
        p.removeAll(etiqueta::AlturaFija);
        if (height) p.add(etiqueta::AlturaFija, letter + QString::number(height));
    });
}

template <class Change>
void eachText(Document &document, bool onlyShown, Change change) {
    // The ids are collected first, so that no text is changed while the spaces are being walked.
    std::vector<Id> texts;
    for (const Layout &layout : document.layouts())
        for (const EntityPtr &entity : document.entities(layout.space))
            if (entity->kind() == Kind::Text && !(onlyShown && document.layers()[entity->layer].frozen))
                texts.push_back(entity->id);
    for (const Id id : texts) {
        const Entity &entity = document[id];
        change(id, entity, entity.as<Text>()->fixedHeight);
    }
}

// `kept` goes into the property and `inForce` into the field. They differ while a height is
// switched off, with -250 and 0, and after a new height has been assigned.
void setHeight(Document &document, Id id, QChar letter, int kept, int inForce) {
    document.change(id, [&](Entity &e) {
        store(e, letter, kept);
        e.as<Text>()->fixedHeight = inForce;
    });
}

} // namespace

void GuardaAlturasFijas(Document &document) {
    eachText(document, false, [&](Id id, const Entity &entity, int height) {
        // A text with height 0 but an old "A" property is included, so that the stale property
        // goes. One marked "D" is left alone.
        if (height || stored(entity, 'A')) setHeight(document, id, 'A', height, height);
    });
}

void RecuperaAlturasFijas(Document &document) {
    eachText(document, false, [&](Id id, const Entity &entity, int height) {
        if (const auto kept = stored(entity, 'A'); kept && *kept != height) setHeight(document, id, 'A', *kept, *kept);
    });
}

void AsignaAlturaFija(Document &document, std::span<const Id> ids, double mm) {
    Undo step(document);
    for (const Id id : ids)
        if (const EntityPtr entity = document.find(id); entity && entity->kind() == Kind::Text) {
            ActualizaZonaBorradoTexto(document, id, false);
            // Stored negative, in hundredths of a millimetre: 2.5 becomes -250. The small addition
            // keeps a product like 28.999999999999996, from 0.29, from being cut to 28. The
            // property is only cleared here; GuardaAlturasFijas writes it from the field.
            setHeight(document, id, 'A', 0, -static_cast<int>(mm * 100 + 1e-6));
        }
    step.commit();
}

void DesactivaAlturasFijas(Document &document) {
    Undo step(document);
    eachText(document, true, [&](Id id, const Entity &, int height) {
        // Texts with height 0 are skipped: a second run would otherwise wipe the heights kept
        // under "D".
        if (height) setHeight(document, id, 'D', height, 0);
    });
    step.commit();
}

void ActivaAlturasFijas(Document &document) {
    Undo step(document);
    eachText(document, true, [&](Id id, const Entity &entity, int) {
        if (const auto kept = stored(entity, 'D')) setHeight(document, id, 'A', *kept, *kept);
    });
    step.commit();
}
