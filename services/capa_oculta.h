// Whether a layer shows. What another program has switched off is like a frozen one, until the user shows it.
#pragma once

#include "document/document.h"

inline bool EstaOculta(const engine::Layer &layer) {
    return layer.frozen || layer.off;
}

inline void PonOculta(engine::Layer &layer, bool hidden) {
    if (EstaOculta(layer) == hidden) return;
    layer.frozen = hidden;
    layer.off = false;
}
