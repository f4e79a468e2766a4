// What a Document is made of; shared by the source files that implement it.
// Every change goes through apply().
#pragma once

#include "document/by_id.h"
#include "document/document.h"
#include "document/draw_order.h"
#include "document/finder.h"

#include <map>
#include <tuple>
#include <unordered_map>

namespace engine {

struct EntityChange { // nothing before: added; nothing after: removed
    EntityPtr before, after;
    SpaceId space;
    std::int32_t from = 0, to = 0; // draw order
};
template <class Record>
struct RecordChange {
    std::shared_ptr<const Record> before, after;
    int from = 0, to = 0;
};
template <class Value>
struct ValueChange {
    Rare<Value> before, after;
};
using Change = std::variant<EntityChange, RecordChange<Layer>, RecordChange<Linetype>, RecordChange<TextStyle>,
                            RecordChange<DimensionStyle>, RecordChange<Block>, RecordChange<HatchPattern>,
                            RecordChange<Image>, RecordChange<Layout>, ValueChange<Current>, ValueChange<Properties>>;

struct Step {
    std::vector<Change> changes;
    std::uint64_t before = 0, after = 0; // versions of the content
    LayoutId layout{};                   // that was shown
};

struct Space {
    DrawOrder order;
    View view{};
    std::map<BlockId, int> inserted{}; // blocks that stand here, and how often
    int dimensions = 0;                // they show blocks too, as arrows
    BlockId definition{};              // whose content this is; none: a layout's
};

// All that a copy of a document takes along.
struct Content {
    std::tuple<Table<Layer>, Table<Linetype>, Table<TextStyle>, Table<DimensionStyle>, Table<Block>,
               Table<HatchPattern>, Table<Image>, Table<Layout>>
        tables;
    ById entities;
    std::unordered_map<std::uint32_t, Space> spaces;
    Rare<Current> current;
    Rare<Properties> properties;
    Settings settings;
    double windowHeight = 250;
    QString fileName;
    LayoutId layout; // the active one
    Id viewport;
    std::uint64_t lastId = 0;
    std::uint32_t lastSpace = 0;
};

struct Undo::State {
    Document::Inside *inside; // null when the group is over
    std::size_t mark;         // where its changes begin in the journal
    std::uint64_t version;    // of the content at its begin
    bool keptInCopies = false;
};

struct Document::Inside {
    explicit Inside(Document &d) : document(d), finder(d, content) {}
    Document &document;
    Content content;
    mutable Finder finder;

    // ---- Changes (journal.cpp)
    void apply(Change change); // in the journal, carries it out and tells observers
    void carryOut(const Change &change);
    void notify(const Change &change);
    Current withoutDeleted(Current current);
    template <class Value>
    void setValue(Rare<Value> Content::*member, Value value) {
        if (*(content.*member) != value) apply(ValueChange<Value>{content.*member, Rare<Value>(std::move(value))});
    }
    void revert(std::vector<Change> &changes, bool inOtherLayout = false); // leaves there what does them again
    void moveLastStep(std::vector<Step> &from, std::vector<Step> &to);     // reverted

    struct Journal {
        std::vector<Change> changes;
        std::vector<std::shared_ptr<Undo::State>> groups; // open ones
        std::uint64_t begun = 0;                          // version of the content before the changes
    };
    Journal &journalOf(const Undo::State &group);
    void finishStep();             // open groups go on as empty ones
    void dropChanges(Journal &of); // the same, without a step
    void forgetSteps();
    Journal journal;
    std::vector<Journal> aside; // one for each WithoutUndo at work
    bool quiet() const { return !aside.empty(); }
    std::vector<Step> done, undone;
    std::uint64_t version = 0, lastVersion = 0, savedVersion = 0;

    // ---- Entities and records
    template <class Record>
    Table<Record> &table() {
        return std::get<Table<Record>>(content.tables);
    }
    void fresh(); // the records that are always there
    void replaceContent(Content other);
    Space &space(SpaceId id) { return content.spaces.at(id.value); } // throws when there is none
    const Space &space(SpaceId id) const { return content.spaces.at(id.value); }
    const Space &spaceOrCurrent(SpaceId id) const; // without an id the one where new entities go
    Id newId(Id wanted);
    void admit(Entity entity, Id id, SpaceId where);
    void place(EntityPtr entity, SpaceId where); // on top of the others
    // Links among the entities name them by their present ids, and lead to the new ones afterwards. Other links are
    // dropped, except while a file is read, which may name what comes later.
    std::vector<Id> addLinked(std::vector<Entity> entities, SpaceId where, bool dropOthers = true);
    class Importer;
    BlockId define(Block block, std::vector<Entity> entities, bool dropOthers);
    void reorder(Id id, std::int32_t (DrawOrder::*newOrder)());
    template <class Record>
    void erase(const Record &record); // with its entities
    template <class Record>
    bool used(RecordId<Record> id) const;
    template <class Record>
    void renameReferences(const QString &from, const QString &to); // of others that name the record by text
    struct Usage;
    mutable std::shared_ptr<const Usage> usage;         // until the next change
    void complete(Entity &entity, SpaceId where) const; // what it lacks; throws Refused for what can't be
    bool holds(BlockId outer, BlockId wanted) const;    // also itself, and through other blocks

    // ---- Beside the content
    std::vector<Observer *> observers;
    template <class Call>
    void observe(Call call) {
        const std::vector<Observer *> now = observers; // one may leave meanwhile
        for (Observer *observer : now)
            if (std::find(observers.begin(), observers.end(), observer) != observers.end()) call(*observer);
    }
    std::unordered_set<Id> hidden;
};

} // namespace engine
