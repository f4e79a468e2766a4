// Extended properties as DXF and DWG hold them: values with codes from 1000 on, in a list for each application.
#pragma once

#include "document/entity.h"

namespace engine::files {

struct DataItem {
    int code = 1000; // 1000 to 1004 text, 1005 handle, 1010 to 1013 point, 1040 to 1042 real, 1070 and 1071 integer
    decltype(Property::value) value;
};
struct ApplicationData {
    QString application;
    std::vector<DataItem> items;
};

// Our properties are one application's. Those that others have left on an entity come as properties too, under '@' and
// the application's name, and go back to it.
std::vector<ApplicationData> dataOf(const Properties &properties);
void addProperties(const ApplicationData &data, std::vector<Property> &to);
// Whether another program has left it.
inline bool isOfOthers(const Property &p) {
    return p.tag->startsWith(u'@');
}

} // namespace engine::files
