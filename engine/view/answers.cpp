#include "view/answers.h"

#include <algorithm>

namespace engine {

void Answers::add(Given answer) {
    if (!std::exchange(redone, false)) taken.clear();
    given.push_back(std::move(answer));
}

std::optional<Answers::Given> Answers::meet(const Question &question) {
    opened = false;
    const auto same = [&](const Given &answer) { return answer.question == question; };
    if (!returning) {
        given.erase(std::ranges::find_if(given, same), given.end());
        return {};
    }
    const auto old = std::find_if(given.begin() + static_cast<std::ptrdiff_t>(returning->next), given.end(), same);
    if (old != given.end()) {
        returning->next = static_cast<std::size_t>(old - given.begin()) + 1;
        return *old;
    }
    opened = returning->toTaken && same(taken.back());
    if (returning->toTaken && !opened) {
        if (!returning->fromStart) {
            rewinds = true;
            return {};
        }
        given.clear(); // it goes another way now
        taken.clear();
    }
    returning.reset();
    return {};
}

Answers::Given Answers::takeBack() {
    taken.push_back(std::move(given.back()));
    given.pop_back();
    return taken.back();
}

std::optional<Answers::Given> Answers::redo(const Question &question) {
    if (taken.empty() || !(taken.back().question == question)) return {};
    const Given answer = std::move(taken.back());
    taken.pop_back();
    redone = true;
    return answer;
}

bool Answers::rewind() {
    rewinds = false;
    if (!returning || returning->fromStart) return returning.reset(), false;
    returning->next = 0;
    return returning->fromStart = true;
}

} // namespace engine
