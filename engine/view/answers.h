// What the user has answered since a command began, so that an undo takes it back one by one. Who asks needs to know
// nothing of it: its question ends without a value, it begins anew as after any other interruption, and what still
// holds is answered for the user, up to the question that is open again.
#pragma once

#include "document/document.h"

#include <variant>

namespace engine {

struct Picked {
    Id id;
    Point at; // where it was picked
};
using Selected = std::vector<std::vector<Id>>; // after each pick
using Answer = std::variant<std::monostate, Point, double, Picked, Selected>;

class Answers {
public:
    struct Question {
        QString prompt{};
        std::optional<Point> from{};
        bool operator==(const Question &) const = default;
    };
    struct Given {
        Question question{};
        Answer answer{};
        std::uint64_t version = 0; // of the drawing; when it has another one, the answer went into it
        Point lastPoint{};         // before it
        bool typed = false;
        Qt::KeyboardModifiers modifiers{};
        Point raw{};
    };

    void add(Given answer);
    // A question comes up. While the command comes back its old answer is given again; else it makes room for a new
    // one.
    std::optional<Given> meet(const Question &question);
    bool pending(std::uint64_t version) const { return !given.empty() && given.back().version == version; }
    Given takeBack(); // the last one
    // The command begins anew: up to the question of what was taken back, or as far as the answers reach.
    void comeBack(bool toTaken) { returning = Return{0, toTaken, false}; }
    std::optional<Given> redo(const Question &question);                               // what was taken back there
    const Answer *reopened() const { return opened ? &taken.back().answer : nullptr; } // by the last question

    bool comesBack() const { return returning && returning->toTaken; }
    // The command went on past the open question: what it still asks has no answer, until it has ended and runs again.
    bool rewinding() const { return rewinds; }
    bool rewind(); // it has ended; true: it is to run again

private:
    struct Return {
        std::size_t next; // answer to give again
        bool toTaken, fromStart;
    };
    std::vector<Given> given, taken;
    std::optional<Return> returning{};
    bool rewinds = false, opened = false, redone = false;
};

} // namespace engine
