// What the readers of all formats share: a new drawing that fills up, and messages about what did not fit.
#pragma once

#include "files/files.h"

namespace engine::files {

// What did not fit, for the user. Equal messages are counted together.
class Messages {
public:
    void add(Loaded::Problem problem, const QString &detail = {}, int count = 1);
    const std::vector<Loaded::Message> &all() const { return list; }

private:
    std::vector<Loaded::Message> list;
};

class Loading {
public:
    using Problem = Loaded::Problem;

    // Lets `read` fill a new drawing. What it could read stays when it comes upon something impossible.
    static Loaded run(const Progress &progress, const std::function<void(Loading &)> &read);
    Document &document() { return *drawing; }

    // A record that the new drawing has already (layer "0", a standard style, the model) takes the given values.
    // The first layout is the model, whatever its name.
    template <class Record>
    RecordId<Record> add(Record record);
    // In draw order. An entity keeps its id, unless another one has it.
    void add(EntityPtr entity, SpaceId space);

    void note(Problem problem, const QString &detail = {}, int count = 1) { messages.add(problem, detail, count); }
    void progress(double done); // throws when the user wants no more

private:
    struct Stopped {};
    explicit Loading(const Progress &progress);
    std::unique_ptr<Document> drawing = std::make_unique<Document>();
    std::unique_ptr<WithoutUndo> quiet;
    Messages messages;
    Progress onProgress;
    bool modelGiven = false;
};

} // namespace engine::files
