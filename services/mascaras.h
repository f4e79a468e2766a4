// Figures in blocks that hide what lies below an insert, so that a door stands out of its wall.
#pragma once

#include "document/document.h"

// Makes the figures of a block hide what they are meant to: the outline of a pillar, the leaves of doors and wardrobes,
// and what is marked as such a zone in any other block. For blocks from files, where they are stored without that fill,
// as points or as hatches.
void PreparaMascaras(engine::Document &document, engine::BlockId block);
