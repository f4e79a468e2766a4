// A drawing as lines of text: what it holds, with records by their names and numbers rounded. To compare drawings that
// came by different ways, and to see what differs.
#pragma once

#include "document/document.h"
#include "files/native/fields.h"

#include <QStringList>
#include <gtest/gtest.h>
#include <map>

namespace engine::sample {

// What the drawing has in each field of what is saved, by struct and number: one value for each time that the struct
// occurs, a null one where it is the usual.
using FieldsUsed = std::map<std::string, std::map<std::uint32_t, QStringList>>;

// Takes the place of the own format's writer.
class Describer {
public:
    // Holds references to the document and the map, so both must outlive it. The name is the key
    // for its fields in the map, and stays empty for the outermost one.
    explicit Describer(const Document &of, FieldsUsed &used, const char *owner = "")
        : document(of), fieldsUsed(used), name(owner) {}

    // type_identity_t keeps the fallback out of the deduction of T, so a plain 0 will do for a
    // double.
    template <class T>
    void operator()(std::uint32_t number, const T &value, const std::type_identity_t<T> &fallback = {}) {
        // The texts are compared, not the values, so a number that differs from the usual one by
        // less than the rounding counts as the usual.
        const QString shown = text(value);
        field(number, shown != text(fallback) ? shown : QString());
    }
    template <class T>
    void operator()(std::uint32_t number, const std::vector<T> &values) {
        QStringList all;
        for (const T &value : values)
            all += text(value);
        field(number, all.isEmpty() ? QString() : u'[' + all.join(u' ') + u']');
    }
    template <class T>
    void operator()(std::uint32_t number, const RareList<T> &values) {
        (*this)(number, std::vector<T>(values.begin(), values.end()));
    }
    template <class T, std::size_t count>
    void operator()(std::uint32_t number, const std::array<T, count> &values) {
        (*this)(number, std::vector<T>(values.begin(), values.end()));
    }
    template <class T>
    void operator()(std::uint32_t number, const Rare<T> &value) {
        field(number, value ? text(*value) : QString());
    }
    template <class T>
    void operator()(std::uint32_t number, const std::optional<T> &value) {
        // One that is set is shown even if it holds the usual value: what counts is whether it is
        // there.
        field(number, value ? text(*value) : QString());
    }
    template <class... Types>
    bool alternatives(std::uint32_t first, const std::variant<Types...> &value) {
        // Each alternative has its own number: with first at 10, the second one is field 11. Those
        // not held get a null entry in the map.
        for (std::uint32_t index = 0; index < sizeof...(Types); ++index)
            field(first + index,
                  index == value.index() ? std::visit([&](const auto &v) { return text(v); }, value) : QString());
        return true;
    }

    template <class T>
    QString text(const T &value) const {
        if constexpr (std::is_same_v<T, QString>) {
            return u'"' + value + u'"';
        } else if constexpr (std::is_same_v<T, QByteArray>) {
            return QStringLiteral("%1 bytes").arg(value.size());
        } else if constexpr (std::is_floating_point_v<T>) {
            const double rounded = std::round(value * 1e6) / 1e6;
            // -0.0000001 rounds to -0, which would not read the same as 0; the comparison turns it
            // into 0.
            return QString::number(rounded == 0 ? 0 : rounded, 'g', 10);
        } else if constexpr (std::is_enum_v<T>) {
            return QString::number(int(value));
        } else if constexpr (std::is_arithmetic_v<T>) {
            return QString::number(value);
        } else if constexpr (std::is_same_v<T, Id>) {
            return u'#' + value.text();
        } else if constexpr (std::is_same_v<T, Point>) {
            return u'(' + text(value.x) + u',' + text(value.y) + (value.z == 0 ? QString() : u',' + text(value.z)) +
                   u')';
        } else if constexpr (std::is_same_v<T, files::native::LinetypeRef>) {
            // An own line type is coded as linetypeOwn plus its record's number. The number may
            // differ between drawings, so the name is shown. For a lower code the subtraction
            // gives no meaningful number, so what find returns counts only together with the check
            // of the code below.
            const Linetype *own =
                document.linetypes().find(RecordId<Linetype>{std::uint32_t(value.code - linetypeOwn)});
            return own && value.code > linetypeOwn ? own->name : QString::number(value.code);
        } else {
            using files::native::fields;
            // What is left is taken as a struct: fields hands its members to inner, which comes
            // back to text for each value and so goes down through all it holds. inner has parts
            // of its own but shares the map, under the type's name. That name depends on the
            // compiler, so it is no key to store.
            Describer inner(document, fieldsUsed, typeid(T).name());
            fields(inner, value);
            return u'{' + inner.parts.join(u' ') + u'}';
        }
    }
    template <class Record>
    QString text(RecordId<Record> id) const {
        // Names in place of numbers let references be compared between drawings that number their
        // records differently.
        const Record *record = document.table<Record>().find(id);
        return record ? record->name : QStringLiteral("-");
    }

private:
    void field(std::uint32_t number, const QString &shown) {
        fieldsUsed[name][number] += shown;
        // A null value stays out of the text, so a member with its usual value makes no difference
        // between two descriptions.
        if (!shown.isNull()) parts += QString::number(number) + u':' + shown;
    }
    const Document &document;
    // A reference, so that text can be const and still fill the map.
    FieldsUsed &fieldsUsed;
    std::string name;
    QStringList parts;
};

inline QStringList describe(const Document &document, FieldsUsed &used) {
    QStringList lines;
    const Describer describer(document, used);
    const auto table = [&](const char *title, const auto &records) {
        for (const auto &record : records)
            lines += QLatin1String(title) + u' ' + describer.text(record);
    };
    table("text style", document.textStyles());
    table("line type", document.linetypes());
    table("layer", document.layers());
    table("dimension style", document.dimensionStyles());
    table("pattern", document.patterns());
    table("image", document.images());
    table("block", document.blocks());
    table("layout", document.layouts());
    const auto space = [&](const QString &name, SpaceId id) {
        lines += QStringLiteral("in %1, seen %2").arg(name, describer.text(document.view(id)));
        // Entities come in the order of the document, so the same ones in another order count as a
        // difference.
        for (const EntityPtr &entity : document.entities(id))
            lines += QStringLiteral("  ") + describer.text(*entity);
    };
    for (const Block &block : document.blocks())
        space(block.name, block.space);
    for (const Layout &layout : document.layouts())
        space(layout.name, layout.space);
    lines += QStringLiteral("current ") + describer.text(document.current());
    lines += QStringLiteral("settings ") + describer.text(document.settings());
    lines += QStringLiteral("properties ") + describer.text(document.properties());
    return lines;
}

inline QStringList describe(const Document &document) {
    FieldsUsed used;
    return describe(document, used);
}

inline void expectSame(const QStringList &expected, const QStringList &read) {
    // The loop reads both lists by one index and needs equal lengths. A failure here ends this
    // function alone; the test that called it goes on.
    ASSERT_EQ(expected.size(), read.size());
    for (qsizetype i = 0; i < expected.size(); ++i)
        EXPECT_EQ(expected[i].toStdString(), read[i].toStdString());
}

} // namespace engine::sample
