#include "document/steps.h"

namespace engine {

Document beforeStep(const Document &document, const std::vector<StepObserver::Touched> &touched) {
    Document before(document);
    const WithoutUndo quiet(before);
    for (const auto &[was, is, space] : touched)
        if (!was)
            before.remove(is->id);
        else if (before.find(was->id))
            before.put(*was);
        else
            before.add(*was, space);
    return before;
}

} // namespace engine
