// A drawing: tables of records, entities in spaces, and a journal that can take every change back.
// Works without any window. Not for several threads at once; snapshots may be read anywhere.
#pragma once

#include "document/tables.h"

#include <QHash>
#include <concepts>
#include <functional>
#include <iterator>
#include <memory>
#include <span>
#include <stdexcept>
#include <unordered_set>

namespace engine {

// A change that the document refuses: a name that exists, a block that would hold itself, an unknown id.
struct Refused : std::runtime_error {
    using std::runtime_error::runtime_error;
};

class Document;
class DrawOrder;

template <class T>
concept TableRecord = std::same_as<T, Layer> || std::same_as<T, Linetype> || std::same_as<T, TextStyle> ||
    std::same_as<T, DimensionStyle> || std::same_as<T, Block> || std::same_as<T, HatchPattern> ||
    std::same_as<T, Image> || std::same_as<T, Layout>;
template <TableRecord Record>
class Table; // the records of one kind in their order; see below

// Which entities a search finds. A list that is empty does not restrict.
struct Filter {
    std::vector<Kind> kinds{};
    std::vector<LayerId> layers{};
    std::vector<QString> tags{};   // has one of these extended properties, or
    std::vector<QString> blocks{}; // is an insert of a block whose name begins so, in any case
    std::vector<Id> except{};
    bool locked = true;  // entities on locked layers too
    bool unseen = false; // and on frozen ones, and those that are off
};

enum class Reach { Crossing, Inside };
struct Bounds;

// Told what happens in a document. Every method may be left out.
class Observer {
public:
    virtual ~Observer() = default;
    virtual void added(const Entity &, SpaceId) {}
    virtual void changed(const Entity & /*before*/, const Entity & /*after*/, SpaceId) {}
    virtual void removed(const Entity &, SpaceId) {}
    // After an undo these tell the difference once everything is back. What an observer changes then is no step.
    virtual void tablesChanged() {}   // layers, styles, blocks, layouts, order or the current values
    virtual void settingsChanged() {} // what Settings holds
    virtual void hiddenChanged() {}   // an entity was hidden, or is shown again
    virtual void undone() {}          // after an undo or redo, once
    virtual void replaced() {}        // the whole content: new, loaded
};

class Document {
public:
    Document();
    Document(const Document &); // a deep copy of the content, without undo steps and observers
    Document &operator=(const Document &) = delete;
    ~Document();
    void clear(); // as new; a palette stays
    // Takes over the whole content, undo steps go; observers stay. For loaded drawings.
    void replace(Document &&content);

    // ---- Tables: layers(), linetypes() … in a fixed order, found by name
    template <TableRecord Record>
    const Table<Record> &table() const;
    const Table<Layer> &layers() const { return table<Layer>(); }          // "0" is always there and first
    const Table<Linetype> &linetypes() const { return table<Linetype>(); } // the document's own ones
    const Table<TextStyle> &textStyles() const { return table<TextStyle>(); }
    const Table<DimensionStyle> &dimensionStyles() const { return table<DimensionStyle>(); }
    const Table<Block> &blocks() const { return table<Block>(); }
    const Table<HatchPattern> &patterns() const { return table<HatchPattern>(); }
    const Table<Image> &images() const { return table<Image>(); }
    const Table<Layout> &layouts() const { return table<Layout>(); } // the model is always there and first

    template <TableRecord Record>
    RecordId<Record> add(Record record); // gives the id (and the space); throws Refused when the name is taken
    template <TableRecord Record, class Change>
    void change(RecordId<Record> id, Change edit) { // edit(Record &); throws Refused when the new name is taken
        Record record = table<Record>()[id];
        edit(record);
        replaceRecord(std::move(record));
    }
    // False when something uses it or it must stay. A block or layout takes its entities with it.
    template <TableRecord Record>
    bool remove(RecordId<Record> id);
    template <TableRecord Record>
    void moveRecord(RecordId<Record> id, int position); // layouts: their order in the tabs

    // A block is built whole, then published: redefining an existing name shows in every insert.
    BlockId defineBlock(const QString &name, Point base, std::vector<Entity> entities, Properties properties = {});
    BlockId copyBlock(BlockId block, const QString &name);
    // The model of another drawing as a block; an existing name is redefined.
    BlockId importAsBlock(const Document &drawing, const QString &name);
    Document exportBlock(BlockId block) const; // its entities become the model, its base point the origin
    // The entities alone; `values` may say another unit.
    Document exportEntities(std::span<const Id> ids, const Settings &values, const Transform &by = {}) const;
    LayoutId copyLayout(LayoutId layout, const QString &name); // links within the copy lead to the copies

    // ---- Spaces
    SpaceId model() const;
    LayoutId activeLayout() const;
    void activate(LayoutId layout);
    Id activeViewport() const; // of the active layout; none: on the paper
    void activateViewport(Id viewport);
    SpaceId space() const; // where new entities go: the active layout's, or the model while a viewport is active
    const View &view(SpaceId space) const;
    void setView(SpaceId space, const View &view); // not undoable, no change
    double windowHeight() const;                   // mm on the screen, in which those heights are seen; not saved
    void setWindowHeight(double mm);

    // ---- Entities
    // Without a layer, style and so on they get the current ones. Throws Refused for what can't be.
    Id add(Shape shape, SpaceId where = {});   // with the current colour, line type and weight too
    Id add(Entity entity, SpaceId where = {}); // its handle is kept within WithoutUndo where it is free; else a new one
    Id add(EntityPtr entity, SpaceId where);   // the same for files, whose entities any thread may have made
    template <class Change>
    void change(Id id, Change edit) { // edit(Entity &)
        if (const EntityPtr before = find(id)) {
            Entity entity = *before;
            edit(entity);
            put(std::move(entity));
        }
    }
    void put(Entity entity); // replaces the one with that id; nothing happens when there is none
    bool remove(Id id);
    EntityPtr find(Id id) const;           // null when unknown or removed
    const Entity &operator[](Id id) const; // throws Refused
    SpaceId spaceOf(Id id) const;
    const std::vector<EntityPtr> &entities(SpaceId space) const; // in draw order; good until the next change
    const DrawOrder &order(SpaceId space) const;                 // the same with keys that tell what changed
    std::vector<Id> ids(SpaceId space) const;                    // the same, to change while walking
    Id last(SpaceId space) const;                                // the newest one

    // Copies in the given order; links among them lead to the copies, links that lead out are dropped.
    std::vector<Id> copy(std::span<const Id> ids, const Transform &by = {}, SpaceId to = {});
    // Copies that the caller has made and changed. Each has the id of its original, new entities have none.
    std::vector<Id> addCopies(std::vector<Entity> copies, SpaceId to = {});
    // Copies from another document, with the records that they need.
    std::vector<Id> insertFrom(const Document &from, std::span<const Id> ids, const Transform &by = {},
                               SpaceId to = {});
    void bringToFront(Id id);
    void sendToBack(Id id);

    void hide(Id id, bool hidden = true); // not drawn, not found, not selected; in no snapshot, undo step or file
    bool hidden(Id id) const;

    // ---- Finding
    // unitsPerMm: a paper millimetre in drawing units, for texts and marks of fixed size; with 0 they count as points.

    // First those hit on their outline or in their text box, the nearest first and the topmost of equals; then those
    // hit in a filled area, topmost first.
    std::vector<Id> at(Point point, double aperture, const Filter &filter = {}, double unitsPerMm = 0,
                       SpaceId in = {}) const;
    std::vector<Id> in(const Box &box, Reach reach, const Filter &filter = {}, double unitsPerMm = 0,
                       SpaceId in = {}) const;
    std::vector<Id> all(const Filter &filter = {}, SpaceId in = {}) const; // in draw order
    Box box(const Entity &entity, double unitsPerMm = 0) const;
    Bounds bounds(const Entity &entity) const; // with how far it sticks out of its box
    // Of what is shown, as it is turned by that angle.
    Box extents(SpaceId space, double unitsPerMm = 0, double rotation = 0) const;

    // ---- What new entities get, settings, properties of the drawing
    const Current &current() const;
    void setCurrent(const Current &current);
    template <class Change>
    void changeCurrent(Change edit) {
        Current copy = current();
        edit(copy);
        setCurrent(copy);
    }
    const Settings &settings() const;
    void setSettings(const Settings &settings);
    template <class Change>
    void changeSettings(Change edit) {
        Settings copy = settings();
        edit(copy);
        setSettings(copy);
    }
    const Properties &properties() const;
    void setProperties(Properties properties);

    QString fileName() const;
    void setFileName(const QString &name);
    bool modified() const; // since the last setModified(false); an undo back to there counts as unmodified
    void setModified(bool modified);
    std::uint64_t version() const; // of the content as the last finished step left it; an undo brings the old one back

    // ---- Purging what nothing uses. Counts all layouts and definitions, styles of styles, and the current values.
    bool used(LayerId) const;
    bool used(BlockId) const;
    template <TableRecord Record>
    int purge(); // how many went

    // ---- Undo. Steps are made with class Undo.
    bool stepBegun() const;            // a group is open that has changed something
    Document withoutBegunStep() const; // a copy as it was before that, but for what is kept in copies
    bool canUndo() const;
    bool canRedo() const;
    bool undo(); // closes open groups as a step first
    bool redo();
    void forgetUndo();
    // Within WithoutUndo: earlier states of entities and erased ones, as undo steps hold them. For what an undo is not
    // to take back, such as another unit.
    void changeInSteps(Kind kind, const std::function<void(Entity &, SpaceId)> &edit);

    void observe(Observer *observer);
    void forget(Observer *observer);

private:
    template <TableRecord Record>
    void replaceRecord(Record record);
    friend class Undo;
    friend class WithoutUndo;
    struct Inside;
    std::unique_ptr<Inside> inside;
};

// One user action, one step. Without a commit it is rolled back, and leaves no redo step.
// An inner group joins the outer one; rolled back, it takes back only its own changes. An empty group leaves nothing.
class Undo {
public:
    explicit Undo(Document &document);
    ~Undo();
    Undo(const Undo &) = delete;
    Undo &operator=(const Undo &) = delete;
    void commit();       // later changes need a new group
    void keepInCopies(); // it will be committed in any case
    void rollBack();

private:
    friend class Document;
    struct State;
    std::shared_ptr<State> state; // survives an undo of the user's, a replaced and a destroyed document
};

// Changes inside leave no undo step and no mark "modified": what a load and the program's set-up after it do.
class WithoutUndo {
public:
    explicit WithoutUndo(Document &document);
    ~WithoutUndo();
    WithoutUndo(const WithoutUndo &) = delete;
    WithoutUndo &operator=(const WithoutUndo &) = delete;

private:
    Document &document;
};

template <TableRecord Record>
class Table {
public:
    using Pointer = std::shared_ptr<const Record>;
    int count() const { return static_cast<int>(records.size()); }
    const Record &at(int position) const { return *records.at(position); }
    const Record *find(QStringView name) const { return byName.value(name.toString().toCaseFolded()); }
    const Record *find(RecordId<Record> id) const { return byId.value(id.value); }
    const Record &operator[](RecordId<Record> id) const {
        if (const Record *record = find(id)) return *record;
        throw Refused("unknown record");
    }
    RecordId<Record> id(QStringView name) const {
        const Record *record = find(name);
        return record ? record->id : RecordId<Record>{};
    }
    int position(RecordId<Record> id) const; // -1: not there
    // Records in their order: for (const Layer &layer : document.layers()). The table may change while it is walked;
    // a record that was changed or removed is gone then, so copy its values before.
    class Iterator {
    public:
        using iterator_category = std::input_iterator_tag;
        using value_type = Record;
        using difference_type = std::ptrdiff_t;
        using pointer = const Record *;
        using reference = const Record &;
        Iterator(const Table *t, int position) : table(t), at(position) {}
        reference operator*() const { return table->at(at); }
        pointer operator->() const { return &**this; }
        Iterator &operator++() {
            ++at;
            return *this;
        }
        Iterator operator++(int) {
            Iterator old = *this;
            ++at;
            return old;
        }
        bool operator==(const Iterator &other) const {
            return at == other.at || std::min(at, other.at) >= table->count();
        }

    private:
        const Table *table;
        int at;
    };
    Iterator begin() const { return {this, 0}; }
    Iterator end() const { return {this, count()}; }

private:
    friend class Document;
    // In the place of what has that id; no record: takes it out.
    void place(RecordId<Record> id, Pointer record, int position);
    std::vector<Pointer> records;
    QHash<std::uint32_t, const Record *> byId;
    QHash<QString, const Record *> byName; // folded
    std::uint32_t lastId = 0;
};

} // namespace engine
