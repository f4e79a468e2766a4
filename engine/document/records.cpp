// The tables: adding, changing, removing and purging records, and what uses them.
#include "document/inside.h"
#include "document/references.h"

namespace engine {

// ---- Table

template <TableRecord Record>
int Table<Record>::position(RecordId<Record> id) const {
    // The lookup by id is quick, but the place in the order is searched from the front. An unknown
    // id finds no record and gives -1.
    const Record *record = find(id);
    const auto found =
        std::find_if(records.begin(), records.end(), [&](const Pointer &p) { return p.get() == record; });
    return found == records.end() ? -1 : static_cast<int>(found - records.begin());
}

// The one way in which a table's content changes: it adds, replaces, moves, or, with a null
// record, removes. Both lookups hold bare pointers to records owned by the list, so they are
// updated together with it.
template <TableRecord Record>
void Table<Record>::place(RecordId<Record> id, Pointer record, int to) {
    const auto folded = [](const Record &r) { return r.name.toCaseFolded(); };
    if (const int at = position(id); at >= 0) {
        // The name is given up only if it still leads to this record; another record may have
        // taken it over in the meantime.
        if (const QString name = folded(*records[at]); byName.value(name) == records[at].get()) byName.remove(name);
        // Replacing in place spares the records behind it from being shifted out and back.
        if (record && at == to) {
            records[at] = record;
        } else {
            records.erase(records.begin() + at);
        }
        byId.remove(id.value);
    }
    if (!record) return;
    byId.insert(id.value, record.get());
    byName.insert(folded(*record), record.get());
    // Counted after the old entry is gone, so the number is the final place: moving from 1 to 3
    // among five records erases one, leaves four and inserts at 3. A record replaced in place is
    // found there already and not inserted twice.
    to = std::clamp(to, 0, count());
    if (to == count() || records[to] != record) records.insert(records.begin() + to, std::move(record));
}

// ---- What is used

struct Document::Inside::Usage {
    // Gives each kind of record a type of its own, since bare sets of numbers would all be the
    // same type and std::get could not tell them apart.
    template <class Record>
    struct Of {
        std::unordered_set<std::uint32_t> ids;
    };
    std::tuple<Of<Layer>, Of<Linetype>, Of<TextStyle>, Of<DimensionStyle>, Of<Block>, Of<HatchPattern>, Of<Image>>
        records;

    // Collects in a single walk every id that entities, current values and other records refer to.
    // Afterwards a question is just a lookup in a set.
    explicit Usage(const Content &content) {
        const auto mark = [&]<class Reference>(const Reference &r) { add(content, r); };
        content.entities.each([&](const Entity &entity) { references(entity, mark); });
        references(*content.current, mark);
        const auto ofTable = [&](const auto &table) {
            for (const auto &record : table)
                references(record, mark);
        };
        std::apply([&](const auto &...table) { (ofTable(table), ...); }, content.tables);
    }

private:
    template <class Record>
    void add(const Content &, RecordId<Record> id) {
        std::get<Of<Record>>(records).ids.insert(id.value);
    }
    // The fixed codes turn into id 0, which does no harm in the set because no record gets that
    // id.
    void add(const Content &content, LinetypeCode code) { add(content, ownLinetype(code)); }
    // References by text are turned into ids through the table, so both sorts end up in the same
    // set.
    template <class Record, class String>
    void add(const Content &content, const Name<Record, String> &name) {
        add(content, std::get<Table<Record>>(content.tables).id(name.text));
    }
};

template <class Record>
bool Document::Inside::used(RecordId<Record> id) const {
    if constexpr (std::same_as<Record, Layout>)
        return false; // nothing names one
    else {
        // The walk through the whole document is put off until somebody asks, and its result is
        // kept for the questions that follow.
        if (!usage) usage = std::make_shared<const Usage>(content);
        return std::get<Usage::Of<Record>>(usage->records).ids.contains(id.value);
    }
}

bool Document::used(LayerId id) const {
    return inside->used(id);
}
bool Document::used(BlockId id) const {
    return inside->used(id);
}

// ---- Changes

namespace {

// The first of these is always there, under its name.
template <class Record>
constexpr bool firstStays = std::same_as<Record, Layer> || std::same_as<Record, TextStyle> ||
                            std::same_as<Record, DimensionStyle> || std::same_as<Record, Layout>;

// A line type's code must be free: 999 and 998 say by layer and by block.
template <class Record>
bool idAllowed(std::uint32_t id) {
    // A reserved code comes back from ownLinetype as 0, differs from the id and is turned down.
    return id > 0 && id < 1u << 30 && (!std::same_as<Record, Linetype> || ownLinetype(linetypeOwn + id).value == id);
}

bool sameName(const QString &a, const QString &b) {
    return a.compare(b, Qt::CaseInsensitive) == 0;
}

} // namespace

template <TableRecord Record>
const Table<Record> &Document::table() const {
    return inside->table<Record>();
}

// Adds a record at the end of its table and returns its id. An empty name, or one that the table
// already has, is refused before anything changes.
template <TableRecord Record>
RecordId<Record> Document::add(Record record) {
    Table<Record> &table = inside->table<Record>();
    if (record.name.isEmpty()) throw Refused("a record without a name");
    if (table.find(record.name)) throw Refused("the name exists: " + record.name.toStdString());
    // The id a record brings is kept only while the document is quiet, and only if it is allowed
    // and free. Otherwise the next number is drawn, passing over those whose line type codes are
    // reserved.
    if (!inside->quiet() || !idAllowed<Record>(record.id.value) || table.find(record.id)) {
        do
            record.id = {++table.lastId};
        while (!idAllowed<Record>(table.lastId));
    }
    // Keeps later numbers clear of one brought along: with lastId at 12 and a record that keeps
    // 40, the next one gets 41.
    table.lastId = std::max(table.lastId, record.id.value);
    const RecordId<Record> id = record.id;
    // Records that own a space get a new one, whatever they brought, so that two never share their
    // entities. For a block the space also notes whose definition it is.
    if constexpr (requires { record.space; }) {
        record.space = {++inside->content.lastSpace};
        Space &space = inside->content.spaces[record.space.value];
        if constexpr (std::same_as<Record, Block>) space.definition = id;
    }
    inside->apply(RecordChange<Record>{{}, std::make_shared<const Record>(std::move(record)), 0, table.count()});
    return id;
}

// Swaps a record for a changed one with the same id and place. An unknown id has position -1, on
// which at() throws; an equal record makes no undo step.
template <TableRecord Record>
void Document::replaceRecord(Record record) {
    const Table<Record> &table = inside->table<Record>();
    const int position = table.position(record.id);
    const std::shared_ptr<const Record> before = table.records.at(position);
    if (*before == record) return;
    // A change of upper and lower case alone is no renaming: references are compared without
    // regard to case and still fit. It also passes the check below, where the table would find the
    // record itself.
    const bool renamed = !sameName(before->name, record.name);
    if (renamed && (record.name.isEmpty() || table.find(record.name) || (firstStays<Record> && position == 0)))
        throw Refused("the name can't be given: " + record.name.toStdString());
    // A record can't be pointed at another space this way, which would cut it off from its
    // entities.
    if constexpr (requires { record.space; }) record.space = before->space;
    const QString name = record.name;
    Undo step(*this);
    inside->apply(RecordChange<Record>{before, std::make_shared<const Record>(std::move(record)), position, position});
    if (renamed) inside->renameReferences<Record>(before->name, name);
    step.commit();
}

// Only blocks, images and hatch patterns are referred to by text; for the rest the ids stay valid
// and nothing is done. It relies on the caller's undo step to join the new name and the
// references.
template <class Record>
void Document::Inside::renameReferences(const QString &from, const QString &to) {
    if constexpr (std::same_as<Record, Block> || std::same_as<Record, Image> || std::same_as<Record, HatchPattern>) {
        const auto names = [&](const auto &owner) {
            bool found = false;
            references(owner, [&]<class Reference>(const Reference &r) {
                if constexpr (std::same_as<Reference, Name<Record, const QString>>) found |= sameName(r.text, from);
            });
            return found;
        };
        const auto rename = [&](auto &owner) {
            references(owner, [&]<class Reference>(Reference &&r) {
                if constexpr (std::same_as<std::remove_cvref_t<Reference>, Name<Record, QString>>)
                    if (sameName(r.text, from)) r.text = to;
            });
        };
        // The ids are gathered first and changed afterwards, so the entities are not altered while
        // being walked. The test reads them as const, so only those that name the record are
        // changed.
        std::vector<Id> entities;
        content.entities.each([&](const Entity &entity) {
            if (names(entity)) entities.push_back(entity.id);
        });
        for (const Id id : entities)
            document.change(id, rename);
        // A copy of the list, because each change puts a new record into the table being walked.
        const std::vector<std::shared_ptr<const DimensionStyle>> styles = table<DimensionStyle>().records;
        for (const auto &style : styles)
            if (names(*style)) document.change(style->id, rename);
    }
}

// Removes a record without asking whether it is used or must stay; callers check that and open the
// undo step. Entities in its space go first, so none is left in a space without an owner.
template <class Record>
void Document::Inside::erase(const Record &record) {
    if constexpr (requires { record.space; })
        for (const Id id : document.ids(record.space))
            document.remove(id);
    const int position = table<Record>().position(record.id);
    const std::shared_ptr<const Record> before = table<Record>().records[position];
    apply(RecordChange<Record>{before, {}, position, position});
}

template <TableRecord Record>
bool Document::remove(RecordId<Record> id) {
    const Table<Record> &table = inside->table<Record>();
    const int position = table.position(id);
    if (position < 0 || (firstStays<Record> && position == 0) || inside->used(id)) return false;
    Undo step(*this);
    inside->erase(table.at(position));
    step.commit();
    return true;
}

template <TableRecord Record>
void Document::moveRecord(RecordId<Record> id, int to) {
    const Table<Record> &table = inside->table<Record>();
    const int from = table.position(id), first = firstStays<Record> ? 1 : 0;
    // The upper bound never falls below the lower one, as std::clamp requires: a table with just
    // its fixed first record would otherwise give 1 and 0. Asking for place 0 among layers gives
    // 1.
    to = std::clamp(to, first, std::max(first, table.count() - 1));
    // Covers both an unknown id, at -1, and the first record where that has to stay.
    if (from < first || from == to) return;
    const std::shared_ptr<const Record> record = table.records[from];
    inside->apply(RecordChange<Record>{record, record, from, to});
}

template <TableRecord Record>
int Document::purge() {
    const Table<Record> &table = inside->table<Record>();
    const int before = table.count();
    Undo step(*this);
    for (bool found = true; found;) { // what a block held may be free now
        found = false;
        const std::vector<std::shared_ptr<const Record>> records = table.records;
        // Gathered before the first is erased, so that a whole round is judged by the same state.
        // If unused block A holds the only insert of B, the first round takes A, the second B, and
        // the third finds nothing and ends the loop.
        std::vector<std::shared_ptr<const Record>> unused;
        for (std::size_t i = firstStays<Record> ? 1 : 0; i < records.size(); ++i)
            if (!inside->used(records[i]->id)) unused.push_back(records[i]);
        for (const auto &record : unused)
            inside->erase(*record);
        found = !unused.empty();
    }
    step.commit();
    return before - table.count();
}

// The templates are defined in a source file, so each record type has to be instantiated here for
// other sources to link. A new kind of record needs its line below.
#define VARKO_TABLE(Record)                                                                                            \
    template class Table<Record>;                                                                                      \
    template const Table<Record> &Document::table<Record>() const;                                                     \
    template RecordId<Record> Document::add<Record>(Record);                                                           \
    template void Document::replaceRecord<Record>(Record);                                                             \
    template bool Document::remove<Record>(RecordId<Record>);                                                          \
    template void Document::moveRecord<Record>(RecordId<Record>, int)
#define VARKO_PURGED_TABLE(Record)                                                                                     \
    VARKO_TABLE(Record);                                                                                               \
    template int Document::purge<Record>()
VARKO_PURGED_TABLE(Layer);
VARKO_PURGED_TABLE(Linetype);
VARKO_PURGED_TABLE(TextStyle);
VARKO_PURGED_TABLE(DimensionStyle);
VARKO_PURGED_TABLE(Block);
VARKO_PURGED_TABLE(HatchPattern);
VARKO_PURGED_TABLE(Image);
// Layouts get no purge: as they never count as used, it would take all but the first.
VARKO_TABLE(Layout);

} // namespace engine
