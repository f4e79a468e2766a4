// Entities in their spaces, the current values and settings, and everything beside the content.
#include "document/editing.h"
#include "document/inside.h"

#include <ranges>

namespace engine {

// ---- The whole

Document::Document() : inside(std::make_unique<Inside>(*this)) {
    inside->fresh();
}

Document::Document(const Document &other) : inside(std::make_unique<Inside>(*this)) {
    inside->content = other.inside->content;
}

Document::~Document() {
    // The current journal joins those set aside, so that one loop reaches the groups of them all.
    // An Undo shares its state and may outlive the document; the null pointer keeps it from
    // reaching into an Inside that is gone.
    inside->aside.push_back(std::move(inside->journal));
    for (const Inside::Journal &journal : inside->aside)
        for (const auto &group : journal.groups)
            group->inside = nullptr;
}

void Document::Inside::fresh() {
    const WithoutUndo quiet(document);
    Current current;
    current.layer = document.add(Layer{.name = "0"});
    current.textStyle = document.add(TextStyle{.name = "STANDARD"});
    // Refers to the text style by its id, so that one has to be added first. The current values
    // come last of all, once each id they name exists.
    current.dimensionStyle = document.add(DimensionStyle{.name = "VDDIM_DEFAULT", .textStyle = current.textStyle});
    content.layout = document.add(Layout{.name = "Model"});
    document.setCurrent(current);
}

void Document::Inside::replaceContent(Content other) {
    other.windowHeight = content.windowHeight; // the window stays
    content = std::move(other);
    // What was derived from the old content, and the steps that lead back to it, must go before
    // observers hear of the change: they may query the document from within replaced().
    usage.reset();
    finder.forget();
    hidden.clear();
    forgetSteps();
    savedVersion = version;
    observe([](Observer &observer) { observer.replaced(); });
}

void Document::clear() {
    Document empty;
    // replace() takes over the settings along with everything else, so the palette has to be in
    // the empty document beforehand.
    empty.inside->content.settings.palette = settings().palette;
    replace(std::move(empty));
}

void Document::replace(Document &&other) {
    Document empty;
    inside->replaceContent(std::move(other.inside->content));
    // The source is left with the content of a new document, not a moved-from one, so that calls
    // such as model(), which need a first layout, still work on it.
    other.inside->replaceContent(std::move(empty.inside->content));
}

void Document::observe(Observer *observer) {
    inside->observers.push_back(observer);
}
void Document::forget(Observer *observer) {
    std::erase(inside->observers, observer);
}

// ---- Spaces

const Space &Document::Inside::spaceOrCurrent(SpaceId id) const {
    // Callers hand out references into the result, so an unknown space needs an empty one that
    // lives on. A null id stands for the space where new entities go.
    static const Space nothing;
    const auto found = content.spaces.find((id ? id : document.space()).value);
    return found == content.spaces.end() ? nothing : found->second;
}

SpaceId Document::model() const {
    return layouts().at(0).space;
}

LayoutId Document::activeLayout() const {
    // The stored id may name a layout that is no longer in the table; the first layout then takes
    // its place.
    return layouts().find(inside->content.layout) ? inside->content.layout : layouts().at(0).id;
}

void Document::activate(LayoutId layout) {
    if (layout == activeLayout() || !layouts().find(layout)) return;
    inside->content.layout = layout;
    // A viewport lies in the space of one layout, so the choice does not carry over to another.
    inside->content.viewport = {};
    inside->observe([](Observer &observer) { observer.tablesChanged(); });
}

Id Document::activeViewport() const {
    const EntityPtr viewport = find(inside->content.viewport);
    // Checked at each call, as the stored id may be out of date: a viewport that was removed, or
    // that lies in another layout's space, counts as none, and new entities go to the paper.
    const bool here = viewport && spaceOf(viewport->id) == layouts()[activeLayout()].space;
    return here ? viewport->id : Id{};
}

void Document::activateViewport(Id viewport) {
    if (viewport == activeViewport()) return;
    const EntityPtr entity = find(viewport);
    // An id that is unknown or not a viewport deactivates the current one, which is how to get
    // back to the paper.
    inside->content.viewport = entity && entity->kind() == Kind::Viewport ? viewport : Id{};
    inside->observe([](Observer &observer) { observer.tablesChanged(); });
}

SpaceId Document::space() const {
    return activeViewport() ? model() : layouts()[activeLayout()].space;
}
const View &Document::view(SpaceId space) const {
    return inside->spaceOrCurrent(space).view;
}
void Document::setView(SpaceId space, const View &view) {
    inside->space(space ? space : this->space()).view = view;
}
double Document::windowHeight() const {
    return inside->content.windowHeight;
}
void Document::setWindowHeight(double mm) {
    inside->content.windowHeight = mm;
}

// ---- Entities

Id Document::Inside::newId(Id wanted) {
    // An undo may bring back an erased entity: its number stays reserved.
    const bool free =
        !content.entities.find(wanted) && (wanted.value > content.lastId || (done.empty() && undone.empty()));
    // With lastId 10, a wanted 15 is taken. A wanted 7 is taken only if no entity has it and there
    // is no step to undo or redo; otherwise the entity gets 11. Outside WithoutUndo, or for
    // numbers from 2^52 up, the wish is ignored.
    if (!quiet() || !wanted || !free || wanted.value >> 52) wanted = {content.lastId + 1};
    // Taking a lower free number must not set the counter back: after 7 with lastId 10, the next
    // new number is still 11.
    content.lastId = std::max(content.lastId, wanted.value);
    return wanted;
}

// Follows the inserts from block to block with a stack instead of recursion. Each block is opened
// once, however many inserts lead to it, so the walk ends. A block counts as holding itself, which
// also rules out inserting it directly into its own definition.
bool Document::Inside::holds(BlockId outer, BlockId wanted) const {
    std::vector<BlockId> open{outer};
    std::unordered_set<BlockId> seen{outer};
    while (!open.empty()) {
        const BlockId block = open.back();
        open.pop_back();
        if (block == wanted) return true;
        const Block *record = document.blocks().find(block);
        if (!record) continue;
        for (const auto &[inner, count] : space(record->space).inserted)
            if (seen.insert(inner).second) open.push_back(inner);
    }
    return false;
}

// Replaces references that lead nowhere with the current ones, and throws where no substitute
// makes sense. It alters nothing but the given entity, so callers run it before they apply a
// change, and a refusal leaves the spaces as they were.
void Document::Inside::complete(Entity &entity, SpaceId where) const {
    const Current &current = document.current();
    if (!document.layers().find(entity.layer)) entity.layer = current.layer;
    const auto completeText = [&](auto &text) {
        const TextStyle *style = document.textStyles().find(text.style);
        // Repairs the reference and fetches the style in one go, since the height check below
        // needs a style.
        if (!style) style = &document.textStyles()[text.style = current.textStyle];
        // Zero in both places would leave the text without a height. A style with its own height,
        // say 2.5, leaves the text's 0 alone, and so does WithoutUndo, which keeps loaded values
        // as they are.
        if (!quiet() && text.height == 0 && style->height == 0) text.height = current.textHeight;
    };
    if (Text *text = entity.as<Text>()) completeText(*text);
    if (MultilineText *text = entity.as<MultilineText>()) completeText(text->text);
    if (ArcText *text = entity.as<ArcText>()) completeText(*text);
    if (Dimension *dimension = entity.as<Dimension>())
        if (!document.dimensionStyles().find(dimension->style)) dimension->style = current.dimensionStyle;
    if (const ImageReference *image = entity.as<ImageReference>())
        if (!document.images().find(image->image)) throw Refused("an image that is not in the drawing");
    if (const Insert *insert = entity.as<Insert>()) {
        if (!document.blocks().find(insert->block)) throw Refused("a block that is not in the drawing");
        // Only a space that belongs to a block definition can close a circle; elsewhere there is
        // nothing to search.
        const BlockId around = space(where).definition;
        if (around && holds(insert->block, around)) throw Refused("a block would hold itself");
    }
}

Id Document::add(Shape shape, SpaceId where) {
    Entity entity;
    entity.color = current().color;
    entity.linetype = current().linetype;
    entity.weight = current().weight;
    entity.shape = std::move(shape);
    return add(std::move(entity), where);
}

Id Document::add(Entity entity, SpaceId where) {
    const Id id = inside->newId(entity.id);
    inside->admit(std::move(entity), id, where);
    return id;
}

void Document::Inside::admit(Entity entity, Id id, SpaceId where) {
    // Has to be settled first: complete() looks up the space to see which definition surrounds an
    // insert.
    if (!where) where = document.space();
    complete(entity, where);
    entity.id = id;
    place(EntityPtr(std::move(entity)), where);
}

void Document::Inside::place(EntityPtr entity, SpaceId where) {
    const std::int32_t order = space(where).order.above();
    // An empty "before" makes this an addition. The key from above() puts the entity on top of its
    // space.
    apply(EntityChange{{}, std::move(entity), where, order, order});
}

Id Document::add(EntityPtr entity, SpaceId where) {
    if (!inside->quiet()) return add(*entity, where);
    // Completed before it is numbered, so a refused entity uses up no number.
    entity.edit([&](Entity &made) {
        inside->complete(made, where);
        made.id = inside->newId(made.id);
    });
    const Id id = entity->id;
    inside->place(std::move(entity), where);
    return id;
}

void Document::put(Entity entity) {
    const StoredEntity *found = inside->content.entities.find(entity.id);
    if (!found) return;
    // A copy, because apply() changes the table that the pointer leads into. It also keeps the old
    // entity alive for the comparison and the change record.
    const StoredEntity before = *found;
    inside->complete(entity, before.space);
    if (MultilineText *text = entity.as<MultilineText>())
        if (const auto *old = before.entity->as<MultilineText>(); old && old->looks == text->looks)
            editing::followText(*text, *old);
    // Compared only after completion, so that an edit which comes out the same in the end is no
    // change at all.
    if (*before.entity == entity) return;
    inside->apply(EntityChange{before.entity, EntityPtr(std::move(entity)), before.space, before.order, before.order});
}

bool Document::remove(Id id) {
    const StoredEntity *found = inside->content.entities.find(id);
    if (!found) return false;
    const StoredEntity before = *found;
    // An empty "after" makes this a removal; space and order key go along, so the change tells
    // where the entity was.
    inside->apply(EntityChange{before.entity, {}, before.space, before.order, before.order});
    return true;
}

EntityPtr Document::find(Id id) const {
    const StoredEntity *found = inside->content.entities.find(id);
    return found ? found->entity : nullptr;
}

const Entity &Document::operator[](Id id) const {
    const StoredEntity *found = inside->content.entities.find(id);
    if (!found) throw Refused("unknown entity " + id.text().toStdString());
    return *found->entity;
}

SpaceId Document::spaceOf(Id id) const {
    const StoredEntity *found = inside->content.entities.find(id);
    return found ? found->space : SpaceId{};
}

const std::vector<EntityPtr> &Document::entities(SpaceId space) const {
    return inside->spaceOrCurrent(space).order.entities();
}

const DrawOrder &Document::order(SpaceId space) const {
    return inside->spaceOrCurrent(space).order;
}

std::vector<Id> Document::ids(SpaceId space) const {
    std::vector<Id> ids;
    ids.reserve(entities(space).size());
    for (const EntityPtr &entity : entities(space))
        ids.push_back(entity->id);
    return ids;
}

Id Document::last(SpaceId space) const {
    // Goes by the highest number, not by draw order, so bringing an entity to the front makes no
    // difference. An empty space gives a null id.
    Id last;
    for (const EntityPtr &entity : entities(space))
        last = std::max(last, entity->id);
    return last;
}

void Document::bringToFront(Id id) {
    inside->reorder(id, &DrawOrder::above);
}
void Document::sendToBack(Id id) {
    inside->reorder(id, &DrawOrder::below);
}
void Document::Inside::reorder(Id id, std::int32_t (DrawOrder::*newOrder)()) {
    if (const StoredEntity *found = content.entities.find(id)) {
        const StoredEntity now = *found;
        // The same entity on both sides with two different keys: a change of order alone.
        apply(EntityChange{now.entity, now.entity, now.space, now.order, (space(now.space).order.*newOrder)()});
    }
}

// ---- Hidden entities

void Document::hide(Id id, bool hidden) {
    // Hiding what is hidden already, or showing what is visible, leaves the set as it was and
    // tells nobody.
    const bool changed = hidden ? inside->hidden.insert(id).second : inside->hidden.erase(id) > 0;
    if (changed) inside->observe([](Observer &observer) { observer.hiddenChanged(); });
}
bool Document::hidden(Id id) const {
    return inside->hidden.contains(id);
}

// ---- Current values, settings, properties

const Current &Document::current() const {
    return *inside->content.current;
}
void Document::setCurrent(const Current &current) {
    inside->setValue(&Content::current, current);
}

const Settings &Document::settings() const {
    return inside->content.settings;
}
void Document::setSettings(const Settings &settings) {
    const Settings &before = this->settings();
    // Size and mode of points decide how much room they take, so what the finder has stored no
    // longer fits. The comparison must precede the assignment below, since "before" refers to the
    // stored settings themselves.
    if (settings.pointSize != before.pointSize || settings.pointMode != before.pointMode) inside->finder.forget();
    inside->content.settings = settings;
    inside->observe([](Observer &observer) { observer.settingsChanged(); });
}

const Properties &Document::properties() const {
    return *inside->content.properties;
}
void Document::setProperties(Properties properties) {
    inside->setValue(&Content::properties, std::move(properties));
}

QString Document::fileName() const {
    return inside->content.fileName;
}
void Document::setFileName(const QString &name) {
    inside->content.fileName = name;
}

} // namespace engine
