#include "view/answers.h"

#include "view/core.h"

namespace engine {

bool Answers::answerFor(Input &input) {
    asked = {{input.prompt, input.from}, core.document->settings().lastPoint};
    const auto same = [&](const Given &answer) { return answer.question == asked.question; };
    bool reopened = false;
    if (!returning) { // asked once more: what was answered since the first time is done with
        given.erase(std::ranges::find_if(given, same), given.end());
    } else {
        const auto old = std::find_if(given.begin() + static_cast<std::ptrdiff_t>(returning->next), given.end(), same);
        if (old != given.end()) {
            returning->next = static_cast<std::size_t>(old - given.begin()) + 1;
            repeat(input, *old);
            return true;
        }
        reopened = returning->toUndone && same(undone.back());
        if (returning->toUndone && !reopened) {
            if (!returning->fromStart) return rewinds = true;
            given.clear(); // the command goes another way now
            undone.clear();
        }
        returning.reset();
    }
    if (reopened)
        input.reopen(undone.back().answer);
    else if (input.answersItself())
        input.end = Input::End::Value;
    return false;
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
    return redone = true;
}

bool Answers::rewind() {
    rewinds = false;
    if (!returning || returning->fromStart) return returning.reset(), false;
    returning->next = 0;
    return returning->fromStart = true;
}

void Answers::forget() {
    given.clear();
    undone.clear();
    returning.reset();
    rewinds = redone = false;
}

} // namespace engine
