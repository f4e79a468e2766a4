// A partition that is stretched away along a slanted wall leaves that one straight.
#pragma once

#include "document/document.h"

// `antes`: the faces as they were; those whose ends were moved by `paso` are looked at.
void DejaRectos(engine::Document &documento, const std::vector<engine::EntityPtr> &antes, engine::Point paso);
