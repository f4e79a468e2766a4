#include "view/answers.h"

#include "view/core.h"

namespace engine {

bool Answers::answerFor(Input &input) {
    asked = {{input.prompt, input.from}, core.document->settings().lastPoint};
    if (!returning) {
        // Asked once more: what was answered since the first time is done with.
        const auto same = [&](const Given &answer) { return answer.question == asked.question; };
        given.erase(std::ranges::find_if(given, same), given.end());
    } else if (const Given *old = nextOldAnswer()) {
        repeat(input, *old);
        return true;
    } else if (returning->toUndone && undone.back().question == asked.question) {
        returning.reset();
        input.reopen(undone.back().answer);
        return false;
    } else if (returning->toUndone && !returning->fromStart) {
        rewinds = true;
        return true;
    } else {
        if (returning->toUndone) { // also from its start the command goes another way now
            given.clear();
            undone.clear();
        }
        returning.reset();
    }
    if (input.answersItself()) input.end = Input::End::Value;
    return false;
}

const Answers::Given *Answers::nextOldAnswer() {
    for (std::size_t i = returning->next; i < given.size(); ++i)
        if (given[i].question == asked.question) {
            returning->next = i + 1;
            return &given[i];
        }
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

bool Answers::rewind() {
    rewinds = false;
    if (!returning || returning->fromStart) {
        returning.reset();
        return false;
    }
    returning->next = 0;
    returning->fromStart = true;
    return true;
}

void Answers::forget() {
    given.clear();
    undone.clear();
    returning.reset();
    rewinds = redone = false;
}

} // namespace engine
