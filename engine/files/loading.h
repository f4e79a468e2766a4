// What the readers of all formats share: a new drawing that fills up, and notes of what did not fit.
#pragma once

#include "files/files.h"

namespace engine::files {

class Loading {
public:
    using Problem = Loaded::Problem;

    explicit Loading(const Progress &progress);
    Document &document() { return *result.document; }

    // A record that the new drawing has already (layer "0", a standard style, the model) takes the given values.
    // The first layout is the model, whatever its name.
    template <class Record>
    RecordId<Record> add(Record record);
    // In draw order. An entity keeps its id, unless another one has it.
    void add(Entity entity, SpaceId space);

    void note(Problem problem, const QString &detail = {}, int count = 1); // counted together by problem and detail
    void progress(double done);                                            // throws Stopped when the user wants no more
    struct Stopped {};

    Loaded finish(); // the drawing as just opened: nothing to undo, unmodified
    Loaded stopped();

private:
    Loaded result;
    Progress told;
    std::unique_ptr<WithoutUndo> quiet;
    bool modelGiven = false;
};

} // namespace engine::files
