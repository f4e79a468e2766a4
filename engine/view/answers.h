// What the user has answered since a command began, so that an undo takes it back one by one. The command needs to know
// nothing of it:
// 1. The last answer is taken out. The command's question ends without a value, and it begins anew in its loop.
// 2. What it asks again gets its old answer, without the user.
// 3. It comes to the question of the answer that was taken out: the user is asked.
// 4. If it asks something else instead, nothing is answered, so that it ends. A command that ended before step 3 runs
//    once more, from step 2 on.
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
    // Who answers a question.
    enum class Stage {
        Asks,      // the user
        Repeats,   // its old answer; the user from the first one without
        ComesBack, // its old answer, up to the question of what was undone
        MustEnd    // nobody
    };
    void beginAnew(Stage how);
    bool comesBack() const { return stage == Stage::ComesBack || mustEnd(); }
    bool mustEnd() const { return stage == Stage::MustEnd; }
    bool runsAgain(); // asked when the command has ended
    void forget();    // another command begins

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
    const Given *nextOldAnswer(); // to the question that is asked now, of those to give again
    void repeat(Input &input, const Given &before);

    ViewCore &core;
    Given asked{}; // the open question, still without an answer
    std::vector<Given> given, undone;
    Stage stage = Stage::Asks;
    std::size_t next = 0;  // answer to give again
    bool ranAgain = false; // since the undo; once is enough
    bool redone = false;   // the answer to be noted: those undone after it can still be redone
};

} // namespace engine
