// All objects of a file, found by their handles.
#pragma once

#include "files/dwg/container.h"
#include "files/dwg/table_objects.h"

#include <atomic>
#include <map>

namespace engine::files::dwg {

struct ClassObject {
    enum Kind { EntityKind = 0x1F2, ObjectKind = 0x1F3 };
    int number = 500, proxyFlags = 0, kind = ObjectKind;
    QString application, cppName, name;
};

void fields(auto &f, ClassObject &o) {
    f.bs(o.number, o.proxyFlags);
    f.t(o.application, o.cppName, o.name);
    f.b(0);
    f.bs(o.kind);
    if (f.since(Version::R2004)) f.bl(0, 0, 0, 0, 0);
}

unsigned typeOfClass(const QString &name); // 0: unknown

class ObjectStore {
public:
    struct Entry { // of the file's map of objects
        Handle handle = 0;
        std::uint64_t offset = 0;
        unsigned type = 0; // for a class of the file, the number that this program knows it by
    };

    explicit ObjectStore(const Container &container);

    const std::vector<Entry> &entries() const { return all; } // by ascending handles
    const Entry *find(Handle handle) const;                   // null when there is none
    unsigned typeOf(Handle handle) const;                     // 0 when there is none
    FieldReader open(const Entry &entry) const;               // throws Damaged
    QString className(unsigned fileType) const;               // the file's own name for a kind of class
    int damages() const { return damaged; }

private:
    void readClasses();
    void readMap();
    void search();
    bool seemsObject(std::uint64_t offset) const;
    unsigned readType(BitReader &object) const; // behind the object's size
    unsigned knownType(unsigned fileType) const;

    const Container &container;
    std::vector<Entry> all;
    mutable std::atomic<std::size_t> latest = 0; // that was found: others look near it
    std::map<unsigned, ClassObject> classes;
    int damaged = 0;
};

} // namespace engine::files::dwg
