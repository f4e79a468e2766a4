#include "files/dwg/table_codes.h"

#include "files/exchange/codes.h"

namespace engine::files::dwg {

int hundredthsOf(int weight) {
    weight &= 31;
    if (weight < int(std::size(lineWeights))) return lineWeights[weight];
    return weight < 29 ? -3 : 28 - weight;
}

int weightNumber(int hundredths) {
    if (hundredths < 0) return 28 - std::max(hundredths, -3);
    const auto *found = std::find(std::begin(lineWeights), std::end(lineWeights), hundredths);
    return found == std::end(lineWeights) ? 31 : static_cast<int>(found - std::begin(lineWeights));
}

void codes(ToGroups &g, const LinetypeObject &o) {
    g.text(2, o.name);
    g.text(3, o.description);
    g.to.add(73, static_cast<int>(o.dashes.size()));
    g.to.add(40, o.length);
    for (const LinetypeObject::Dash &dash : o.dashes) {
        g.to.add(49, dash.length);
        g.to.add(74, dash.flags);
        if ((dash.flags & 6) == 0) continue;
        g.to.add(75, dash.shape);
        g.handle(340, dash.style);
        g.to.add(46, dash.scale);
        g.to.addAngle(50, dash.rotation);
        g.to.add(44, dash.x);
        g.to.add(45, dash.y);
        if (dash.flags & 2) g.text(9, o.textAt(dash.shape));
    }
}

void codes(FromGroups &g, LinetypeObject &o) {
    g.text(2, o.name);
    g.text(3, o.description);
    for (const dxf::Group &group : g.from) {
        const double x = group.number;
        if (group.code == 49) {
            o.dashes.emplace_back().length = x;
            o.length += std::abs(x);
        }
        if (o.dashes.empty()) continue;
        LinetypeObject::Dash &dash = o.dashes.back();
        switch (group.code) {
        case 74:
            dash.flags = static_cast<int>(x);
            break;
        case 75:
            dash.shape = static_cast<int>(x);
            break;
        case 340:
            dash.style = group.handle();
            break;
        case 46:
            dash.scale = x;
            break;
        case 50:
            dash.rotation = x * (pi / 180);
            break;
        case 44:
            dash.x = x;
            break;
        case 45:
            dash.y = x;
            break;
        case 9:
            dash.shape = o.addText(QString::fromUtf8(group.text));
            break;
        }
    }
}

void codes(ToGroups &g, const SortOrder &o) {
    g.handle(330, o.block);
    for (const SortOrder::Item &item : o.items) {
        g.handle(331, item.entity);
        g.handle(5, item.key);
    }
}

void codes(FromGroups &g, SortOrder &o) {
    g.part("AcDbSortentsTable");
    g.handle(330, o.block);
    for (const dxf::Group &group : g.from) {
        if (group.code == 331) o.items.push_back({0, group.handle()});
        if (group.code == 5 && !o.items.empty()) o.items.back().key = group.handle();
    }
}

void codes(ToGroups &g, const DictionaryObject &o) {
    for (const DictionaryObject::Item &item : o.items) {
        g.text(3, item.name);
        g.handle(350, item.object);
    }
}

void codes(FromGroups &g, DictionaryObject &o) {
    for (const dxf::Group &group : g.from) {
        if (group.code == 3) o.items.push_back({FromGroups::decoded(group.text)});
        if (group.code == 350 && !o.items.empty()) o.items.back().object = group.handle();
    }
    g.handle(340, o.usual);
}

void codes(FromGroups &g, MultilineStyle &o) {
    g.text(2, o.name);
    for (const dxf::Group &group : g.from)
        if (group.code == 49) o.lines.push_back({group.number, {}});
}

} // namespace engine::files::dwg
