// Extended data: values with codes from 1000 on, in a list for each application.
#pragma once

#include "files/dwg/groups.h"

namespace engine::files::dwg {

std::vector<dxf::Group> groupsOf(const FieldReader &object, const RecordNames &records);
std::vector<ExtendedData> extendedOf(const std::vector<dxf::Group> &groups);

} // namespace engine::files::dwg
