/*
 * Keeps answers together with their questions, so that a command run again can get them without
 * the user. A question first passes answerFor(), which fills asked; once it is answered, note()
 * completes asked and moves it to given. undo() moves the last one to undone; redo() puts it into
 * the input again, and note() brings it back to given.
 */
#include "view/answers.h"

#include "view/core.h"

namespace engine {

bool Answers::answerFor(Input &input) {
    asked = {{input.prompt, input.from}, core.document->settings().lastPoint};
    if (stage == Stage::Asks) {
        // Asked once more: what was answered since the first time is done with.
        const auto same = [&](const Given &answer) { return answer.question == asked.question; };
        given.erase(std::ranges::find_if(given, same), given.end());
    } else if (const Given *old = nextOldAnswer()) {
        repeat(input, *old);
        return true;
    } else if (stage == Stage::ComesBack && undone.back().question == asked.question) {
        stage = Stage::Asks;
        input.reopen(undone.back().answer);
        return false;
    } else if (stage == Stage::ComesBack && !ranAgain) {
        stage = Stage::MustEnd;
        return true;
    } else {
        if (stage == Stage::ComesBack) { // also from its start the command goes another way now
            given.clear();
            undone.clear();
        }
        stage = Stage::Asks;
    }
    if (input.answersItself()) input.end = Input::End::Value;
    return false;
}

const Answers::Given *Answers::nextOldAnswer() {
    // next also moves past answers to other questions, so what was skipped is not offered again in
    // this run.
    while (next < given.size())
        if (const Given &old = given[next++]; old.question == asked.question) return &old;
    return nullptr;
}

void Answers::repeat(Input &input, const Given &before) {
    input.answer = before.answer;
    input.end = Input::End::Value;
    input.byTyping = before.how.typed;
    core.last = before.how;
    if (const auto *point = std::get_if<Point>(&before.answer)) core.rememberPoint(*point);
}

void Answers::note(const Input &input) {
    // A redone answer leaves the rest of undone for further redos; a new one clears it.
    if (!std::exchange(redone, false)) undone.clear();
    asked.answer = input.answer;
    asked.version = core.document->version();
    asked.how = core.last;
    given.push_back(std::move(asked));
}

bool Answers::undo() {
    if (given.empty() || given.back().version != core.document->version()) return false;
    core.rememberPoint(given.back().lastPoint);
    undone.push_back(std::move(given.back()));
    given.pop_back();
    return true;
}

bool Answers::redo(Input &input) {
    if (undone.empty() || !(undone.back().question == asked.question)) return false;
    repeat(input, undone.back());
    undone.pop_back();
    redone = true;
    return true;
}

void Answers::beginAnew(Stage how) {
    if (!mustEnd()) stage = how; // one that has to end may still refuse an answer
    next = 0;
    ranAgain = false;
}

bool Answers::runsAgain() {
    // The first call in a stage other than Asks gives true; a second one without beginAnew()
    // between gives false and puts the stage back to Asks.
    ranAgain = stage != Stage::Asks && !ranAgain;
    next = 0;
    // In MustEnd the second run could ask nothing, so it goes back to looking for the undone
    // question.
    if (mustEnd()) stage = Stage::ComesBack;
    if (!ranAgain) stage = Stage::Asks;
    return ranAgain;
}

void Answers::forget() {
    given.clear();
    undone.clear();
    stage = Stage::Asks;
    redone = false;
}

} // namespace engine
