// An observer that has a say in each step: what it changes then still belongs to it.
#pragma once

#include "document/document.h"

namespace engine {

class StepObserver : public Observer {
public:
    struct Touched {
        EntityPtr before, after; // null: it was not there, or is there no more
        SpaceId space;
    };
    virtual void finishing(const std::vector<Touched> &) = 0;
    // Then, with what all of them have changed: what only tells about the rest follows now.
    virtual void settled(const std::vector<Touched> &) {}

    // What the step that is about to end has changed until now: more than what `finishing` told, once others answered.
    static std::vector<Touched> soFar(const Document &document);
    // What a finished step changed that could be undone now: 0 is the newest. Nothing: there is none so far back.
    static std::optional<std::vector<Touched>> finished(const Document &document, std::size_t ago);
};

Document beforeStep(const Document &document, const std::vector<StepObserver::Touched> &touched);

} // namespace engine
