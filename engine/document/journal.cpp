// Undo, redo and roll-back: the journal of changes, and the groups that make steps of it.
#include "document/inside.h"

namespace engine {
namespace {

void turnRound(Change &change) {
    std::visit(
        [](auto &c) {
            std::swap(c.before, c.after);
            if constexpr (requires { c.from; }) std::swap(c.from, c.to);
        },
        change);
}

// Whether boxes of entities change with the record.
template <class Record>
bool movesEntities(const Record &before, const Record &after) {
    if constexpr (std::same_as<Record, TextStyle> || std::same_as<Record, DimensionStyle>) return !(before == after);
    if constexpr (std::same_as<Record, Block>) return before.base != after.base;
    if constexpr (std::same_as<Record, Image>) return before.width != after.width || before.height != after.height;
    return false;
}

// A field that is the same before and after a step.
template <class Value, class... Fields>
void keep(Value &next, const Value &last, const Value &now, Fields... fields) {
    ((next.*fields == last.*fields ? void(next.*fields = now.*fields) : void()), ...);
}

// One change for each entity and for the current values, and none for those that are as before.
void squash(std::vector<Change> &changes) {
    boost::unordered_flat_map<Id, std::size_t, std::hash<Id>> firsts;
    std::optional<std::size_t> current;
    std::size_t kept = 0;
    for (std::size_t i = 0; i < changes.size(); ++i) {
        if (auto *next = std::get_if<ValueChange<Current>>(&changes[i])) {
            if (current) {
                std::get<ValueChange<Current>>(changes[*current]).after = std::move(next->after);
                continue;
            }
            current = kept;
        }
        if (auto *next = std::get_if<EntityChange>(&changes[i])) {
            const auto [first, isNew] = firsts.try_emplace((next->before ? next->before : next->after)->id, kept);
            if (!isNew) {
                auto &whole = std::get<EntityChange>(changes[first->second]);
                whole.after = std::move(next->after);
                whole.to = next->to;
                continue;
            }
        }
        if (kept != i) changes[kept] = std::move(changes[i]);
        ++kept;
    }
    changes.resize(kept);
    std::erase_if(changes, [](const Change &change) {
        if (const auto *values = std::get_if<ValueChange<Current>>(&change)) return values->before == values->after;
        const auto *c = std::get_if<EntityChange>(&change);
        if (!c || !c->before != !c->after) return false;
        return !c->before || (c->from == c->to && (c->before == c->after || *c->before == *c->after));
    });
}

} // namespace

void Document::Inside::make(Change change) {
    if (quiet() && journal.groups.empty()) {
        set(change);
        tell(change);
        return;
    }
    std::optional<Undo> whole; // outside a group a change is a step of its own, with what observers add to it
    if (journal.groups.empty()) whole.emplace(document);
    journal.changes.push_back(change);
    if (!quiet()) version = ++lastVersion;
    set(change);
    tell(change);
    if (whole) whole->commit();
}

// What is gone counts as the first of its kind.
Current Document::Inside::existing(Current current) {
    const auto check = [&]<class Record>(RecordId<Record> &id) {
        if (const Table<Record> &all = table<Record>(); !all.find(id) && all.count() > 0) id = all.at(0).id;
    };
    check(current.layer);
    check(current.textStyle);
    check(current.dimensionStyle);
    return current;
}

void Document::Inside::set(const Change &change) {
    usage.reset();
    const auto setEntity = [&](const EntityChange &c) {
        const Id id = (c.before ? c.before : c.after)->id;
        Space &where = space(c.space);
        finder.changed(id, c.space);
        if (where.definition) finder.changed(where.definition);
        const auto count = [&](const EntityPtr &entity, int by) {
            if (const Insert *insert = entity->as<Insert>())
                if ((where.inserted[insert->block] += by) == 0) where.inserted.erase(insert->block);
            where.dimensions += entity->kind() == Kind::Dimension ? by : 0;
        };
        if (const Placed *present = content.entities.find(id)) {
            count(present->entity, -1);
            if (!c.after || present->order != c.to) where.order.place(present->order, nullptr);
        }
        if (c.after) {
            where.order.place(c.to, c.after);
            count(c.after, 1);
        }
        content.entities.put(id, {c.after, c.space, c.to});
    };
    const auto setRecord = [&]<class Record>(const RecordChange<Record> &c) {
        if (c.before && c.after && movesEntities(*c.before, *c.after)) finder.forget();
        table<Record>().place((c.before ? c.before : c.after)->id, c.after, c.to);
    };
    std::visit(
        [&](const auto &c) {
            using C = std::remove_cvref_t<decltype(c)>;
            if constexpr (std::same_as<C, EntityChange>)
                setEntity(c);
            else if constexpr (std::same_as<C, ValueChange<Current>>)
                content.current = existing(*c.after);
            else if constexpr (std::same_as<C, ValueChange<Properties>>)
                content.properties = c.after;
            else
                setRecord(c);
        },
        change);
}

void Document::Inside::tell(const Change &change) {
    if (observers.empty()) return;
    observe([&](Observer &observer) {
        const auto *c = std::get_if<EntityChange>(&change);
        if (!c || c->before == c->after)
            observer.tablesChanged();
        else if (!c->before)
            observer.added(*c->after, c->space);
        else if (!c->after)
            observer.removed(*c->before, c->space);
        else
            observer.changed(*c->before, *c->after, c->space);
    });
}

Change Document::Inside::ownPart(Change change, bool inOtherLayout) {
    if (auto *c = std::get_if<RecordChange<Layer>>(&change); c && c->before && c->after) {
        Layer next = *c->after;
        if (const Layer *now = table<Layer>().find(next.id)) {
            keep(next, *c->before, *now, &Layer::name, &Layer::color, &Layer::linetype, &Layer::weight, &Layer::frozen,
                 &Layer::locked, &Layer::off, &Layer::properties);
            if (inOtherLayout) {
                next.frozen = now->frozen;
                next.locked = now->locked;
            }
        }
        c->after = std::make_shared<const Layer>(std::move(next));
    } else if (auto *style = std::get_if<RecordChange<DimensionStyle>>(&change);
               style && style->before && style->after) {
        const DimensionStyle *now = table<DimensionStyle>().find(style->after->id);
        if (!now || style->before->scaleFactor == 0) return change;
        DimensionStyle next = *style->after;
        next.scaleFactor *= now->scaleFactor / style->before->scaleFactor; // in the present unit
        keep(next, *style->before, *now, &DimensionStyle::linearUnit);
        style->after = std::make_shared<const DimensionStyle>(std::move(next));
    } else if (auto *values = std::get_if<ValueChange<Current>>(&change)) {
        values->after.edit([&](Current &next) {
            keep(next, *values->before, *content.current, &Current::layer, &Current::color, &Current::linetype,
                 &Current::weight, &Current::textStyle, &Current::textHeight, &Current::horizontal, &Current::vertical,
                 &Current::dimensionStyle);
            if (inOtherLayout) next.layer = content.current->layer;
        });
    }
    return change;
}

void Document::Inside::keepView(Change &change) {
    if (auto *gone = std::get_if<RecordChange<Layer>>(&change); gone && gone->before && !gone->after)
        if (const Layer *now = table<Layer>().find(gone->before->id)) { // by its properties the layouts know it
            Layer kept = *gone->before;
            kept.properties = now->properties;
            gone->before = std::make_shared<const Layer>(std::move(kept));
        }
    if (auto *gone = std::get_if<RecordChange<DimensionStyle>>(&change); gone && gone->before && !gone->after)
        if (const DimensionStyle *now = table<DimensionStyle>().find(gone->before->id))
            gone->before = std::make_shared<const DimensionStyle>(*now);
    auto *c = std::get_if<EntityChange>(&change);
    if (!c || !c->before || (c->before->kind() != Kind::Viewport && c->before->kind() != Kind::Dimension)) return;
    const Placed *present = content.entities.find(c->before->id);
    if (!present || present->entity == c->before) return;
    if (c->after && c->after->kind() == Kind::Viewport) {
        Entity next = *c->after;
        keep(*next.as<Viewport>(), *c->before->as<Viewport>(), *present->entity->as<Viewport>(), &Viewport::viewCentre,
             &Viewport::scale, &Viewport::rotation, &Viewport::frozen);
        c->after = EntityPtr(std::move(next));
    } else if (c->after && c->after->kind() == Kind::Dimension) {
        Entity next = *c->after;
        next.as<Dimension>()->own.edit([&](DimensionDetails &own) {
            keep(own, *c->before->as<Dimension>()->own, *present->entity->as<Dimension>()->own,
                 &DimensionDetails::scaleFactor, &DimensionDetails::linearUnit, &DimensionDetails::precision);
        });
        c->after = EntityPtr(std::move(next));
    }
    c->before = present->entity;
}

void Document::Inside::turnBack(std::vector<Change> &changes, bool inOtherLayout) {
    std::reverse(changes.begin(), changes.end());
    for (Change &change : changes) {
        turnRound(change);
        keepView(change);
        set(ownPart(change, inOtherLayout));
    }
    content.current = existing(*content.current);
    WithoutUndo quiet(document);
    for (const Change &change : changes)
        tell(change);
}

void Document::Inside::revert(std::vector<Step> &from, std::vector<Step> &to) {
    Step step = std::move(from.back());
    from.pop_back();
    turnBack(step.changes, step.layout != content.layout);
    version = step.before;
    std::swap(step.before, step.after);
    to.push_back(std::move(step));
    restart(journal);
    WithoutUndo quiet(document);
    observe([](Observer &observer) { observer.undone(); });
}

Document::Inside::Journal &Document::Inside::journalOf(const Undo::State &group) {
    for (Journal &waiting : aside)
        for (const auto &open : waiting.groups)
            if (open.get() == &group) return waiting;
    return journal;
}

void Document::Inside::finishStep() {
    std::vector<Change> changes = std::exchange(journal.changes, {});
    if (quiet() || changes.empty()) return;
    squash(changes);
    if (changes.empty()) {
        version = journal.begun;
    } else {
        undone.clear();
        changes.shrink_to_fit();
        done.push_back({journal.name, std::move(changes), journal.begun, version, content.layout});
    }
    restart(journal);
}

void Document::Inside::restart(Journal &from) {
    from.changes.clear();
    from.begun = version;
    for (const auto &group : from.groups) {
        group->mark = 0;
        group->version = version;
    }
}

void Document::Inside::forgetSteps() {
    done.clear();
    undone.clear();
    restart(journal);
    for (Journal &waiting : aside)
        restart(waiting);
}

// ---- What callers see

Undo::Undo(Document &document, QString name) {
    Document::Inside &inside = *document.inside;
    Document::Inside::Journal &journal = inside.journal;
    if (journal.groups.empty()) {
        journal.begun = inside.version;
        journal.name.clear();
    }
    if (journal.name.isEmpty()) journal.name = std::move(name);
    state = std::make_shared<State>(&inside, journal.changes.size(), inside.version);
    journal.groups.push_back(state);
}

Undo::~Undo() {
    rollBack();
}

void Undo::commit() {
    if (!state->inside) return;
    Document::Inside &inside = *state->inside;
    Document::Inside::Journal &journal = inside.journalOf(*state);
    state->inside = nullptr;
    std::erase(journal.groups, state);
    if (journal.groups.empty() && &journal == &inside.journal) inside.finishStep();
}

void Undo::rollBack() {
    if (!state->inside) return;
    Document::Inside &inside = *state->inside;
    Document::Inside::Journal &journal = inside.journalOf(*state);
    const auto first = journal.changes.begin() + static_cast<std::ptrdiff_t>(state->mark);
    std::vector<Change> own(std::make_move_iterator(first), std::make_move_iterator(journal.changes.end()));
    journal.changes.erase(first, journal.changes.end());
    for (const auto &group : journal.groups)
        group->mark = std::min(group->mark, state->mark);
    if (!own.empty()) {
        inside.turnBack(own);
        inside.version = state->version;
    }
    commit();
}

WithoutUndo::WithoutUndo(Document &d) : document(d) {
    document.inside->aside.push_back(std::exchange(document.inside->journal, {}));
}

WithoutUndo::~WithoutUndo() {
    Document::Inside &inside = *document.inside;
    for (const auto &group : inside.journal.groups)
        group->inside = nullptr;
    inside.journal = std::move(inside.aside.back());
    inside.aside.pop_back();
    if (inside.journal.groups.empty()) inside.finishStep();
}

bool Document::stepBegun() const {
    return !inside->journal.changes.empty();
}
bool Document::canUndo() const {
    return !inside->quiet() && (!inside->done.empty() || !inside->journal.changes.empty());
}
bool Document::canRedo() const {
    return !inside->quiet() && !inside->undone.empty() && inside->journal.changes.empty();
}

bool Document::undo() {
    if (!canUndo()) return false;
    inside->finishStep();
    if (inside->done.empty()) return false;
    inside->revert(inside->done, inside->undone);
    return true;
}

bool Document::redo() {
    if (!canRedo()) return false;
    inside->revert(inside->undone, inside->done);
    return true;
}

QString Document::undoName() const {
    if (!inside->journal.changes.empty()) return inside->journal.name;
    return inside->done.empty() ? QString() : inside->done.back().name;
}
void Document::forgetUndo() {
    inside->forgetSteps();
}

bool Document::modified() const {
    return inside->version != inside->savedVersion;
}
std::uint64_t Document::version() const {
    return inside->journal.groups.empty() ? inside->version : inside->journal.begun;
}
void Document::setModified(bool modified) {
    inside->savedVersion = modified ? ~std::uint64_t{0} : inside->version;
}

} // namespace engine
