// Placing a linear dimension, for the tools that begin with one.
#pragma once

#include "document/entity.h"

class TForm1;

// The user says where its line goes. It follows the drawing's H/V angle, also when that changes meanwhile.
engine::Id ColocaCotaLineal(TForm1 &dibujo, engine::Point desde, engine::Point hasta);
