// What stands free in a room: shafts, pieces of wall, pillars.
#pragma once

#include "document/document.h"

// Their outlines, to be cut out of the room; a pillar in a wall may reach beyond it.
std::vector<engine::Loop> IslasDeRecinto(const engine::Document &documento, const engine::Polyline &contorno);
