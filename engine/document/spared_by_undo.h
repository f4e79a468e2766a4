// What an undo leaves alone. Tabs show and hide layers, viewports are zoomed, and dimensions get another unit without a
// step: taking back an earlier step must not take that back too.
#pragma once

#include "document/inside.h"

namespace engine {

// A change as it is to be carried out: fields of a layer or dimension style, and current values, that the step did not
// touch keep their present value. While another layout is open than at that step, so does which layers are seen.
Change withoutSpared(Change change, const Content &now, bool inOtherLayout);
// The same for what viewports show, and for the factors of dimensions over them. Observers are told the present values.
void spareViews(Change &change, const Content &now);

} // namespace engine
