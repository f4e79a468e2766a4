/*
 * Carries properties into extended data and back. A tag that begins with @ names another
 * application, whose items pass through with code and value; other properties go under our own
 * name as a tag followed by its value. Long texts are split between braces on the way out and
 * joined on the way in, so dataOf() and addProperties() must agree on that form.
 */
#include "files/exchange/extended_data.h"

namespace engine::files {
namespace {

const QString ours = QStringLiteral("VARKO");

// A text may have 255 bytes; one that does not fit the code page takes seven for a character.
void addText(std::vector<DataItem> &items, const QString &text) {
    // With seven bytes for a character, 35 of them take 245 and stay below 255. 600 Latin
    // characters become pieces of 250, 250 and 100.
    const bool latin = std::all_of(text.begin(), text.end(), [](QChar c) { return c.unicode() < 256; });
    const qsizetype most = latin ? 250 : 35;
    if (text.size() <= most) {
        items.push_back({1000, text});
        return;
    }
    items.push_back({1002, QString(u'{')});
    for (qsizetype from = 0; from < text.size(); from += most)
        items.push_back({1000, text.mid(from, most)});
    items.push_back({1002, QString(u'}')});
}

} // namespace

std::vector<ApplicationData> dataOf(const Properties &properties) {
    std::vector<ApplicationData> data;
    // Finds the list of an application or appends one. The reference holds until the next call,
    // since a new entry can move the others.
    const auto part = [&](const QString &application) -> std::vector<DataItem> & {
        for (ApplicationData &known : data)
            if (known.application == application) return known.items;
        return data.emplace_back(application, std::vector<DataItem>()).items;
    };
    for (const Property &property : properties.items) {
        if (property.tag->startsWith(u'@')) {
            part(property.tag->mid(1)).push_back({property.type, property.value});
            continue;
        }
        std::vector<DataItem> &items = part(ours);
        // The tag goes first, as the reader takes the items in pairs.
        items.push_back({1000, *property.tag});
        if (const QString *text = std::get_if<QString>(&property.value))
            addText(items, *text);
        else
            items.push_back({property.type, property.value});
    }
    return data;
}

void addProperties(const ApplicationData &data, std::vector<Property> &to) {
    const auto text = [](const DataItem &item) {
        const QString *string = std::get_if<QString>(&item.value);
        return string ? *string : QString();
    };
    if (data.application != ours) {
        const Tag tag = u'@' + data.application;
        for (const DataItem &item : data.items)
            to.push_back({tag, Property::Type(item.code), item.value});
        return;
    }
    // i stands on a tag here, and the body moves it on to the value. A last tag without a value is
    // left out.
    for (std::size_t i = 0; i + 1 < data.items.size(); ++i) {
        const QString tag = text(data.items[i++]);
        const DataItem &item = data.items[i];
        if (item.code != 1002) {
            to.push_back({tag, Property::Type(item.code), item.value});
            continue;
        }
        QString whole;
        // Ends at the closing brace, or at the end of the data if there is none; the text read so
        // far is kept in both cases.
        while (++i < data.items.size() && data.items[i].code != 1002)
            whole += text(data.items[i]);
        to.push_back({tag, Property::Text, whole});
    }
}

} // namespace engine::files
