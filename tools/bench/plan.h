// A building's plan of as many flats as wanted, 46 entities each: wall lines, an outline, doors, texts, circles, a
// hatch.
#pragma once

#include "document/document.h"

std::unique_ptr<engine::Document> makePlan(int flats);
