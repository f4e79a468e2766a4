// Walls that go from where they stand, erased or moved elsewhere: those that stay are what they would be without them.
#pragma once

#include "document/document.h"

#include <map>

// `caras` are both faces of each, among others. The walls go where `adonde` says, or for good.
void SacaMuros(engine::Document &documento, const std::vector<engine::Id> &caras,
               const std::map<engine::Id, engine::Shape> &adonde = {});
