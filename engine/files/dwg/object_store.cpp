/*
 * Finds the objects of a drawing by handle. The constructor reads the classes first, because they
 * turn the type numbers of a file into known types, then the map of handles and offsets; if the
 * map is damaged or empty, it searches the objects themselves. The result is one list, ascending
 * by handle and without duplicates, on which find() relies. Damage is counted rather than passed
 * on, and what was read before it stays.
 */
#include "files/dwg/object_store.h"

#include "files/dwg/check_sums.h"

namespace engine::files::dwg {

ObjectStore::ObjectStore(const Container &from) : container(from) {
    const auto guarded = [&](auto read) {
        try {
            (this->*read)();
        } catch (const Damaged &) {
            ++damaged;
        }
    };
    guarded(&ObjectStore::readClasses);
    // Damage among the classes alone must not start the slow search, so only what readMap() adds
    // is compared.
    const int before = damaged;
    guarded(&ObjectStore::readMap);
    if (damaged > before || all.empty()) search();
    const auto ascends = [](const Entry &a, const Entry &b) { return a.handle < b.handle; };
    // This finds the first neighbours that do not ascend, equal handles included: 5, 7, 7, 9
    // counts as disordered.
    const auto disordered = std::adjacent_find(all.begin(), all.end(), std::not_fn(ascends));
    if (disordered == all.end()) return; // as it should be
    // The sort must be stable, since the first entry of each handle survives: one that search()
    // put in front wins over that of the map.
    std::stable_sort(all.begin(), all.end(), ascends);
    all.erase(std::unique(all.begin(), all.end(), std::not_fn(ascends)), all.end());
}

void ObjectStore::readClasses() {
    FieldReader f(container.version, container.codePage);
    // A wrong sum is only counted; the classes are read all the same.
    damaged += !f.openSection(container.classes, container.maintenance);
    if (f.since(Version::R2004)) {
        f.bs(0);
        f.rc(0, 0);
        f.b(0);
    }
    // Less than a byte at the end is no further class.
    while (f.data.left() >= 8) {
        ClassObject one;
        fields(f, one);
        classes[static_cast<unsigned>(one.number)] = one;
    }
}

// Pages of differences; both sums begin anew in each.
void ObjectStore::readMap() {
    BitReader in(container.map);
    std::uint64_t used = 0;
    for (;;) {
        const std::size_t begin = in.position() / 8;
        const std::size_t size = in.highFirst();
        // The size counts its own two bytes but not the sum behind them. A page at 0 with size 6
        // has its pairs in bytes 2 to 5 and its sum in 6 and 7, and the next page begins at 8.
        if (size <= 2) return;
        BitReader sum(container.map, (begin + size) * 8);
        damaged +=
            sum.highFirst() != crc16(container.map.sliced(static_cast<qsizetype>(begin), static_cast<qsizetype>(size)));
        Handle handle = 0;
        std::int64_t offset = 0;
        while (in.position() < (begin + size) * 8) {
            // Handles only grow within a page, but offsets may go back: after 100, a difference of
            // -40 gives 60.
            handle += in.umc();
            offset += in.mc();
            // An object that cannot be read costs only its own entry, as both differences are
            // already added for the next one.
            try {
                BitReader object(container.objects);
                object.seek(static_cast<std::uint64_t>(offset) * 8);
                used += object.ms();
                all.push_back({handle, static_cast<std::uint64_t>(offset), readType(object)});
            } catch (const Damaged &) {
                ++damaged;
            }
            // Objects that lie upon each other: a file made to keep us busy.
            if (used > 2 * std::uint64_t(container.objects.size())) throw Damaged("objects without end");
        }
        in.seek((begin + size + 2) * 8);
    }
}

// Whether an object could begin there, at little cost: its size fits, and its own handle follows.
bool ObjectStore::seemsObject(std::uint64_t offset) const {
    const auto size = static_cast<std::uint64_t>(container.objects.size());
    // Asking for size < 32 first keeps size - 32 from wrapping around, and the limit on offset
    // does the same for the subtraction below.
    if (size < 32 || offset > size - 32) return false;
    BitReader in(container.objects, offset * 8);
    const std::uint64_t length = in.ms();
    if (length < 4 || length > size - offset - 4) return false;
    if (container.version >= Version::R2010) {
        if (in.rc() & 0x80) in.rc(); // the size of the handles takes one or two bytes
        in.ot();
    } else {
        in.bs();
        if (container.version >= Version::R2000 && in.rl() > length * 8) return false;
    }
    // The high half of this byte is the code, the low half the number of bytes that follow: 0x02
    // passes, 0x42 does not, nor does an empty handle.
    const unsigned handle = in.rc(); // its code is 0
    return handle > 0 && handle <= 8;
}

// Where the map is damaged: objects lie one after the other, and each says how long it is.
void ObjectStore::search() {
    std::vector<Entry> found;
    const auto size = static_cast<std::uint64_t>(container.objects.size());
    // Candidates that fail add to this sum too, which bounds the work on data full of false
    // beginnings.
    std::uint64_t summed = 0;
    for (std::uint64_t offset = 0; offset < size && summed < 20 * size; ++offset) {
        if (!seemsObject(offset)) continue;
        try {
            const FieldReader f(container.version, container.codePage, container.objects, offset);
            summed += f.wholeSize;
            if (!f.soundSum || f.own == 0) continue;
            found.push_back({f.own, offset, knownType(f.type)});
            // The loop adds the last byte: an object of 50 bytes at 100 gives 149, and the search
            // goes on at 150.
            offset += f.wholeSize - 1;
        } catch (const Damaged &) {
        }
    }
    all.insert(all.begin(), found.begin(), found.end()); // before what the map says of the same
}

// The reader must stand just behind the object's size, where ms() leaves it. From R2010 on, the
// size of the handles comes before the type.
unsigned ObjectStore::readType(BitReader &object) const {
    if (container.version < Version::R2010) return knownType(static_cast<std::uint16_t>(object.bs()));
    object.umc();
    return knownType(object.ot());
}

// Files number their classes themselves, so the name decides. Names are compared in capitals, and
// 0 means that none fits.
unsigned typeOfClass(const QString &name) {
    static const std::map<QString, unsigned> types = {{"LWPOLYLINE", LightPolylineType},
                                                      {"HATCH", HatchType},
                                                      {"LAYOUT", LayoutType},
                                                      {"ACDBPLACEHOLDER", PlaceholderType},
                                                      {"IMAGE", ImageType},
                                                      {"WIPEOUT", WipeoutType},
                                                      {"IMAGEDEF", ImageDefinitionType},
                                                      {"IMAGEDEF_REACTOR", ImageReactorType},
                                                      {"ACDBDICTIONARYWDFLT", DictionaryWithDefaultType},
                                                      {"SORTENTSTABLE", SortOrderType},
                                                      {"PLOTSETTINGS", PlotSettingsType},
                                                      {"ACAD_TABLE", DrawnTableType}};
    const auto found = types.find(name.toUpper());
    return found == types.end() ? 0 : found->second;
}

unsigned ObjectStore::knownType(unsigned fileType) const {
    if (fileType < FirstClass) return fileType;
    const auto found = classes.find(fileType);
    // Without its class nothing tells whether this is an entity, so it counts as a plain object.
    if (found == classes.end()) return UnknownObject;
    if (const unsigned type = typeOfClass(found->second.name)) return type;
    return found->second.kind == ClassObject::EntityKind ? UnknownEntity : UnknownObject;
}

const ObjectStore::Entry *ObjectStore::find(Handle handle) const {
    // This is only a hint, and each guess is checked against the handle, so a stale value from
    // another thread costs time but gives no wrong entry. After place 7, it tries 8, then 7, then
    // the whole list.
    const std::size_t before = latest.load(std::memory_order_relaxed);
    for (const std::size_t near : {before + 1, before}) // mostly the next one is asked for, or the same again
        if (near < all.size() && all[near].handle == handle) {
            latest.store(near, std::memory_order_relaxed);
            return &all[near];
        }
    const auto found =
        std::lower_bound(all.begin(), all.end(), handle, [](const Entry &p, Handle h) { return p.handle < h; });
    if (found == all.end() || found->handle != handle) return nullptr;
    latest.store(static_cast<std::size_t>(found - all.begin()), std::memory_order_relaxed);
    return &*found;
}

// A handle that is not in the list gives 0.
unsigned ObjectStore::typeOf(Handle handle) const {
    const Entry *entry = find(handle);
    return entry ? entry->type : 0;
}

// Each call gives a new reader that has already passed the common beginning and stands at the
// object's own fields.
FieldReader ObjectStore::open(const Entry &entry) const {
    return {container.version, container.codePage, container.objects, entry.offset};
}

// Expects the number as it stands in the file, not the result of knownType().
QString ObjectStore::className(unsigned fileType) const {
    const auto found = classes.find(fileType);
    return found == classes.end() ? QString() : found->second.name;
}

} // namespace engine::files::dwg
