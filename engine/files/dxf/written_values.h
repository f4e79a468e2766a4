// The codes with which we write a record or an entity, but for its names and handles. Readers compare them with what a
// file says.
#pragma once

#include "document/tables.h"
#include "files/dxf/object.h"

namespace engine::files::dxf {

QByteArray encoded(const QString &text); // in code page 1252, without line ends

Object valuesOf(const TextStyle &style);
Object valuesOf(const DimensionStyle &style);
Object valuesOf(const Layout &layout, bool isModel);
Object valuesOf(const Viewport &viewport);
Object valuesOf(const Text &text);

} // namespace engine::files::dxf
