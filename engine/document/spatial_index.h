// Boxes of many entities, found by place. The tree is made when somebody first looks.
#pragma once

#include "document/entity.h"

namespace engine {

class SpatialIndex {
public:
    SpatialIndex();
    SpatialIndex(SpatialIndex &&) noexcept;
    SpatialIndex &operator=(SpatialIndex &&) noexcept;
    ~SpatialIndex();

    void set(Id id, const Box &box); // instead of the old one; an empty box takes it out
    Box box(Id id) const;
    std::vector<Id> meeting(const Box &box) const;
    std::size_t size() const;

private:
    struct Inside;
    std::unique_ptr<Inside> inside;
};

} // namespace engine
