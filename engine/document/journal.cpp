// Undo, redo and roll-back.
//
// Every change is written into the open journal. Groups (class Undo) are marks in it: to roll one back, the changes
// from its mark on are reverted. When the outermost group is committed, the journal becomes a step and goes to `done`;
// an undo reverts the last step there and moves it to `undone`, a redo the other way. WithoutUndo lays the open journal
// aside and opens another one, whose changes are dropped when it closes.
#include "document/inside.h"
#include "document/spared_by_undo.h"

namespace engine {
namespace {

// Turns a change into its inverse, so doing this twice gives the first one again. Value changes
// have no place in an order, hence the test for `from`.
void swapSides(Change &change) {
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

// Leaves one change for each entity and for the current values, and none where all is as before.
void squash(std::vector<Change> &changes) {
    // Maps an entity to the index of its first change among those kept. That one keeps its
    // `before` and takes `after` and `to` from later ones: added, then edited twice, becomes one
    // addition with the final state.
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
        // Exactly one side present is a real addition or removal and stays. With neither side, the
        // entity was added and removed within the step, so nothing is left of it. With both, place
        // and content must match to drop it.
        if (!c || !c->before != !c->after) return false;
        return !c->before || (c->from == c->to && (c->before == c->after || *c->before == *c->after));
    });
}

} // namespace

void Document::Inside::apply(Change change) {
    // With undo off and no group open, nothing could ever revert the change, so it skips the
    // journal and leaves the version alone.
    if (quiet() && journal.groups.empty()) {
        carryOut(change);
        notify(change);
        return;
    }
    std::optional<Undo> whole; // outside a group a change is a step of its own, with what observers add to it
    if (journal.groups.empty()) whole.emplace(document);
    // Written down before it is carried out, and before observers hear of it: what they change in
    // response lands behind it in the same journal and is reverted first. If something throws, the
    // destructor of `whole` rolls all of it back.
    journal.changes.push_back(change);
    if (!quiet()) version = ++lastVersion;
    carryOut(change);
    notify(change);
    if (whole) whole->commit();
}

// A deleted layer or style can't stay current: the first one takes its place.
Current Document::Inside::withoutDeleted(Current current) {
    // An id stays as it is when its table is empty, as there is nothing to put in its place.
    const auto check = [&]<class Record>(RecordId<Record> &id) {
        if (const Table<Record> &all = table<Record>(); !all.find(id) && all.count() > 0) id = all.at(0).id;
    };
    check(current.layer);
    check(current.textStyle);
    check(current.dimensionStyle);
    return current;
}

void Document::Inside::carryOut(const Change &change) {
    usage.reset();
    const auto setEntity = [&](const EntityChange &c) {
        const Id id = (c.before ? c.before : c.after)->id;
        Space &where = space(c.space);
        // The finder hears of the entity and, inside a block definition, of the block too, since
        // the content of that block changes with it.
        finder.changed(id, c.space);
        if (where.definition) finder.changed(where.definition);
        const auto count = [&](const EntityPtr &entity, int by) {
            if (const Insert *insert = entity->as<Insert>())
                if ((where.inserted[insert->block] += by) == 0) where.inserted.erase(insert->block);
            where.dimensions += entity->kind() == Kind::Dimension ? by : 0;
        };
        // Counts are taken off for what is stored now, not for c.before, so `inserted` and
        // `dimensions` keep matching the space. The old place in the draw order is cleared only on
        // a removal or a move; otherwise the new entity overwrites it.
        if (const StoredEntity *present = content.entities.find(id)) {
            count(present->entity, -1);
            if (!c.after || present->order != c.to) where.order.place(present->order, nullptr);
        }
        if (c.after) {
            where.order.place(c.to, c.after);
            count(c.after, 1);
        }
        content.entities.set(id, {c.after, c.space, c.to});
    };
    const auto setRecord = [&]<class Record>(const RecordChange<Record> &c) {
        // A record such as a text style can change the boxes of many entities at once, so the
        // finder drops what it knows instead of being told of single ones.
        if (c.before && c.after && movesEntities(*c.before, *c.after)) finder.forget();
        table<Record>().place((c.before ? c.before : c.after)->id, c.after, c.to);
    };
    std::visit(
        [&](const auto &c) {
            using C = std::remove_cvref_t<decltype(c)>;
            if constexpr (std::same_as<C, EntityChange>)
                setEntity(c);
            else if constexpr (std::same_as<C, ValueChange<Current>>)
                content.current = withoutDeleted(*c.after);
            else if constexpr (std::same_as<C, ValueChange<Properties>>)
                content.properties = c.after;
            else
                setRecord(c);
        },
        change);
}

void Document::Inside::notify(const Change &change) {
    if (observers.empty()) return;
    observe([&](Observer &observer) {
        const auto *c = std::get_if<EntityChange>(&change);
        // Equal pointers on both sides mean that the entity itself is the same, as when just its
        // draw order differs; that is told as a change of the tables.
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

// Works from the newest change back and leaves the list inverted and in reverse: 1, 2, 3 becomes
// 3', 2', 1'. Calling it again on that list therefore does 1, 2, 3 anew.
void Document::Inside::revert(std::vector<Change> &changes, bool inOtherLayout) {
    std::reverse(changes.begin(), changes.end());
    for (Change &change : changes) {
        swapSides(change);
        spareViews(change, content);
        carryOut(withoutSpared(change, content, inOtherLayout));
    }
    // Current values may have come back before a record they name was taken away, so they are
    // checked once more at the end.
    content.current = withoutDeleted(*content.current);
    // Observers are told after all changes are carried out, so they see the final content. What
    // they change in response must not enter the journal, or an undo would itself make a step.
    WithoutUndo quiet(document);
    for (const Change &change : changes)
        notify(change);
}

void Document::Inside::moveLastStep(std::vector<Step> &from, std::vector<Step> &to) {
    Step step = std::move(from.back());
    from.pop_back();
    revert(step.changes, step.layout != content.layout);
    // A step from version 3 to 7 sets 3 when undone and is stored as 7 to 3, so a redo sets 7
    // again. lastVersion never goes back, so a new change after the undo gets a number not used
    // before.
    version = step.before;
    std::swap(step.before, step.after);
    to.push_back(std::move(step));
    dropChanges(journal);
    WithoutUndo quiet(document);
    observe([](Observer &observer) { observer.undone(); });
}

// A group opened before a WithoutUndo has its changes in a journal that waits aside; its mark
// counts in that one, not in the open one.
Document::Inside::Journal &Document::Inside::journalOf(const Undo::State &group) {
    for (Journal &waiting : aside)
        for (const auto &open : waiting.groups)
            if (open.get() == &group) return waiting;
    return journal;
}

void Document::Inside::finishStep() {
    std::vector<Change> changes = std::exchange(journal.changes, {});
    // With undo off the changes have been taken out of the journal above and end here, without a
    // step.
    if (quiet() || changes.empty()) return;
    squash(changes);
    if (changes.empty()) {
        // The changes cancelled each other out, so the content counts as the version it began
        // with, and `undone` stays usable.
        version = journal.begun;
    } else {
        // The steps in `undone` start from content that this new step has replaced.
        undone.clear();
        changes.shrink_to_fit();
        done.push_back({std::move(changes), journal.begun, version, content.layout});
    }
    dropChanges(journal);
}

void Document::Inside::dropChanges(Journal &of) {
    of.changes.clear();
    of.begun = version;
    // Marks are positions in the list just emptied, so they go to 0; a later rollback of such a
    // group then goes back to this point and this version.
    for (const auto &group : of.groups) {
        group->mark = 0;
        group->version = version;
    }
}

void Document::Inside::forgetSteps() {
    done.clear();
    undone.clear();
    dropChanges(journal);
    for (Journal &waiting : aside)
        dropChanges(waiting);
}

// ---- What callers see

Undo::Undo(Document &document) {
    Document::Inside &inside = *document.inside;
    Document::Inside::Journal &journal = inside.journal;
    // Just the outermost group sets where the step begins; inner ones share that step.
    if (journal.groups.empty()) journal.begun = inside.version;
    state = std::make_shared<State>(&inside, journal.changes.size(), inside.version);
    journal.groups.push_back(state);
}

// A group that wasn't committed, for example because of an exception, is undone here. After
// commit() `inside` is null and nothing happens.
Undo::~Undo() {
    rollBack();
}

void Undo::commit() {
    if (!state->inside) return;
    Document::Inside &inside = *state->inside;
    Document::Inside::Journal &journal = inside.journalOf(*state);
    state->inside = nullptr;
    std::erase(journal.groups, state);
    // A group may end while its journal waits aside. Its step isn't finished then, but by the
    // destructor of WithoutUndo when the journal is back.
    if (journal.groups.empty() && &journal == &inside.journal) inside.finishStep();
}

void Undo::keepInCopies() {
    state->keptInCopies = true;
}

void Undo::rollBack() {
    if (!state->inside) return;
    Document::Inside &inside = *state->inside;
    Document::Inside::Journal &journal = inside.journalOf(*state);
    const auto first = journal.changes.begin() + static_cast<std::ptrdiff_t>(state->mark);
    std::vector<Change> own(std::make_move_iterator(first), std::make_move_iterator(journal.changes.end()));
    journal.changes.erase(first, journal.changes.end());
    // Groups opened later may have marks behind the new end: with marks 2 and 5, rolling back the
    // first cuts the list to 2 entries, and the second mark becomes 2.
    for (const auto &group : journal.groups)
        group->mark = std::min(group->mark, state->mark);
    if (!own.empty()) {
        inside.revert(own);
        // Comes after revert(), which doesn't set the version itself.
        inside.version = state->version;
    }
    commit();
}

WithoutUndo::WithoutUndo(Document &d) : document(d) {
    document.inside->aside.push_back(std::exchange(document.inside->journal, {}));
}

WithoutUndo::~WithoutUndo() {
    Document::Inside &inside = *document.inside;
    // Groups still open here lose their journal. Without `inside`, their later commit or rollback
    // does nothing, and their changes stay.
    for (const auto &group : inside.journal.groups)
        group->inside = nullptr;
    inside.journal = std::move(inside.aside.back());
    inside.aside.pop_back();
    if (inside.journal.groups.empty()) inside.finishStep();
}

bool Document::stepBegun() const {
    return !inside->journal.changes.empty();
}
Document Document::withoutBegunStep() const {
    Document copy(*this);
    const auto &[changes, groups, version] = inside->journal;
    // Finds the outermost group that copies are to leave out. Everything from its mark on is
    // reverted in the copy, also what groups inside it did; changes before the mark stay. The list
    // is copied because revert() rewrites it.
    const auto tried = std::ranges::find(groups, false, [](const auto &group) { return group->keptInCopies; });
    if (tried != groups.end()) {
        std::vector<Change> begun(changes.begin() + static_cast<std::ptrdiff_t>((*tried)->mark), changes.end());
        copy.inside->revert(begun);
    }
    return copy;
}
bool Document::canUndo() const {
    return !inside->quiet() && (!inside->done.empty() || !inside->journal.changes.empty());
}
bool Document::canRedo() const {
    // A redo fits just the content that the undo left, so begun changes rule it out.
    return !inside->quiet() && !inside->undone.empty() && inside->journal.changes.empty();
}

bool Document::undo() {
    if (!canUndo()) return false;
    inside->finishStep();
    // The begun changes may have cancelled out and left no step, so `done` can still be empty
    // although canUndo() said yes.
    if (inside->done.empty()) return false;
    inside->moveLastStep(inside->done, inside->undone);
    return true;
}

bool Document::redo() {
    if (!canRedo()) return false;
    inside->moveLastStep(inside->undone, inside->done);
    return true;
}

void Document::changeInSteps(Kind kind, const std::function<void(Entity &, SpaceId)> &edit) {
    const auto changeStates = [&](std::vector<Change> &changes) {
        for (Change &change : changes)
            if (auto *c = std::get_if<EntityChange>(&change))
                for (EntityPtr *state : {&c->before, &c->after})
                    if (*state && (*state)->kind() == kind)
                        state->edit([&](Entity &entity) { edit(entity, c->space); });
    };
    // With undo on, the caller's own edits are in the journal and get reverted before older steps
    // are reached. With undo off they aren't, so the states kept in steps and waiting journals
    // must be edited alike.
    if (!inside->quiet()) return;
    for (std::vector<Step> *steps : {&inside->done, &inside->undone})
        for (Step &step : *steps)
            changeStates(step.changes);
    for (Inside::Journal &waiting : inside->aside)
        changeStates(waiting.changes);
}

void Document::forgetUndo() {
    inside->forgetSteps();
}

bool Document::modified() const {
    return inside->version != inside->savedVersion;
}
std::uint64_t Document::version() const {
    // While a group is open this is the version before its step, as that step may still be rolled
    // back.
    return inside->journal.groups.empty() ? inside->version : inside->journal.begun;
}
void Document::setModified(bool modified) {
    // The largest number is one that counting up from 0 doesn't reach in practice, so modified()
    // stays true until a save.
    inside->savedVersion = modified ? ~std::uint64_t{0} : version(); // a save leaves the begun step out
}

} // namespace engine
