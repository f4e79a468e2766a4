/*
 * Adjusts the changes of an undo or redo before they are carried out, so that they take back what
 * the step did and not what happened to the same object since. Each field is compared before and
 * after the step: where they are equal the step did not touch it, and the present value is put in.
 * The functions read the present content but alter only the change, replacing its shared records
 * by new copies. They must therefore run before the change is applied.
 */
#include "document/spared_by_undo.h"

namespace engine {
namespace {

// Fields that are the same before and after a step get their present value.
template <class Value, class... Fields>
void spare(Value &after, const Value &before, const Value &now, Fields... fields) {
    ((after.*fields == before.*fields ? void(after.*fields = now.*fields) : void()), ...);
}

template <class Record>
const Record *recordIn(const Content &content, RecordId<Record> id) {
    return std::get<Table<Record>>(content.tables).find(id);
}

} // namespace

// Only changes that replace a layer or dimension style are adjusted; adding and removing pass
// unaltered, as does a record that is no longer there.
Change withoutSpared(Change change, const Content &content, bool inOtherLayout) {
    if (auto *c = std::get_if<RecordChange<Layer>>(&change); c && c->before && c->after) {
        Layer after = *c->after;
        if (const Layer *now = recordIn<Layer>(content, after.id)) {
            // If a step turned a layer from red to blue and the layer was frozen later, undoing
            // goes from blue to red: the colour differs and is set back, while frozen is equal on
            // both sides and stays as it is now.
            spare(after, *c->before, *now, &Layer::name, &Layer::color, &Layer::linetype, &Layer::weight,
                  &Layer::frozen, &Layer::locked, &Layer::off, &Layer::properties);
            // These two are kept even where the step did change them.
            if (inOtherLayout) {
                after.frozen = now->frozen;
                after.locked = now->locked;
            }
        }
        c->after = std::make_shared<const Layer>(std::move(after));
    } else if (auto *style = std::get_if<RecordChange<DimensionStyle>>(&change);
               style && style->before && style->after) {
        const DimensionStyle *now = recordIn<DimensionStyle>(content, style->after->id);
        if (!now || style->before->scaleFactor == 0) return change;
        DimensionStyle after = *style->after;
        // If the change leads from factor 1 to 2 and a new unit has since made it 25.4, the result
        // is 2 * 25.4 / 1 = 50.8. A factor the step did not touch comes out as the present one.
        // The check for 0 above guards this division.
        after.scaleFactor *= now->scaleFactor / style->before->scaleFactor; // in the present unit
        spare(after, *style->before, *now, &DimensionStyle::linearUnit);
        style->after = std::make_shared<const DimensionStyle>(std::move(after));
    } else if (auto *values = std::get_if<ValueChange<Current>>(&change)) {
        values->after.edit([&](Current &after) {
            spare(after, *values->before, *content.current, &Current::layer, &Current::color, &Current::linetype,
                  &Current::weight, &Current::textStyle, &Current::textHeight, &Current::horizontal, &Current::vertical,
                  &Current::dimensionStyle);
            if (inOtherLayout) after.layer = content.current->layer;
        });
    }
    return change;
}

void spareViews(Change &change, const Content &content) {
    // Layouts note in a layer's properties whether they show it: a redo that brings the layer back needs the last
    // state.
    if (auto *removed = std::get_if<RecordChange<Layer>>(&change); removed && removed->before && !removed->after)
        if (const Layer *now = recordIn<Layer>(content, removed->before->id)) {
            // Only the properties are refreshed; the other fields stay as the step noted them.
            Layer before = *removed->before;
            before.properties = now->properties;
            removed->before = std::make_shared<const Layer>(std::move(before));
        }
    if (auto *removed = std::get_if<RecordChange<DimensionStyle>>(&change);
        removed && removed->before && !removed->after)
        if (const DimensionStyle *now = recordIn<DimensionStyle>(content, removed->before->id))
            removed->before = std::make_shared<const DimensionStyle>(*now);
    auto *c = std::get_if<EntityChange>(&change);
    const StoredEntity *present = c && c->before ? content.entities.find(c->before->id) : nullptr;
    if (!present || present->entity == c->before) return; // nothing happened since
    // Points into the entity held by the change, so that must not be replaced before the last use
    // of this.
    const Dimension *dimension = c->before->as<Dimension>();
    if (!dimension && !c->before->as<Viewport>()) return;
    // Where the entity is removed or becomes another kind, there are no matching fields to carry
    // over, and only the state before is brought up to date.
    if (c->after && c->after->kind() == c->before->kind()) {
        Entity after = *c->after;
        if (Viewport *viewport = after.as<Viewport>())
            spare(*viewport, *c->before->as<Viewport>(), *present->entity->as<Viewport>(), &Viewport::viewCentre,
                  &Viewport::scale, &Viewport::rotation, &Viewport::frozen);
        else
            after.as<Dimension>()->own.edit([&](DimensionDetails &own) {
                spare(own, *dimension->own, *present->entity->as<Dimension>()->own, &DimensionDetails::scaleFactor);
            });
        c->after = EntityPtr(std::move(after));
    }
    c->before = present->entity;
}

} // namespace engine
