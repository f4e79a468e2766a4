// What the user has answered since a command began, so that an undo takes it back one by one. The command needs to know
// nothing of it: its question ends without a value and it begins anew, as after any other interruption. What still
// holds is answered for the user, up to the question that is open again.
#pragma once

#include "view/input.h"

namespace engine {

class Answers {
public:
    explicit Answers(ViewCore &view) : core(view) {}

    // For the command's own questions, not for those that a zoom asks meanwhile. True: this one is not to be asked. It
    // has its old answer again, or the command has to end.
    bool answerFor(Input &input);
    void note(const Input &input); // it was answered

    bool undo(); // the last one, unless it is in the drawing already
    bool redo(Input &input);
    // The command begins anew: up to the question of what was undone, or as far as the answers reach.
    void comeBack(bool toUndone) { returning = Return{0, toUndone, false}; }
    bool comesBack() const { return returning && returning->toUndone; }
    // The command went on past the open question: what it still asks has no answer, until it has ended and runs again.
    bool rewinding() const { return rewinds; }
    bool rewind(); // it has ended; true: it is to run again
    void forget(); // another command begins

private:
    struct Question {
        QString prompt{};
        std::optional<Point> from{};
        bool operator==(const Question &) const = default;
    };
    struct Given {
        Question question{};
        Point lastPoint{}; // the drawing's, before the answer
        Answer answer{};
        std::uint64_t version = 0; // of the drawing; when it has another one, the answer went into it
        LastInput how{};
    };
    struct Return {
        std::size_t next; // answer to give again
        bool toUndone, fromStart;
    };
    const Given *nextOldAnswer(); // to the question that is asked now, of those to give again
    void repeat(Input &input, const Given &before);

    ViewCore &core;
    Given asked{}; // the open question, still without an answer
    std::vector<Given> given, undone;
    std::optional<Return> returning{};
    bool rewinds = false, redone = false;
};

} // namespace engine
