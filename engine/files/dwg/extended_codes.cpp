/*
 * Turns the packed extended data of an object into DXF groups and back. groupsOf walks through the
 * bytes of each application and opens its list with group 1001; extendedOf gathers values in one
 * buffer and hands it over at the next 1001 and at the end. The two are not mirror images:
 * groupsOf gives applications and layers by name, while extendedOf expects their handles in the
 * number of the group.
 */
#include "files/dwg/extended_codes.h"

#include <QtEndian>

namespace engine::files::dwg {

// Each value begins with its code less 1000, and the code alone tells how long the value is. The
// reader stops when the bytes of the part are used up.
std::vector<dxf::Group> groupsOf(const FieldReader &object, const RecordNames &records) {
    std::vector<dxf::Group> groups;
    for (const ExtendedData &part : object.extended) {
        groups.push_back({1001, 0, records(part.application)});
        BitReader in(part.bytes);
        // Handles here are eight bytes with the highest first, unlike the other numbers.
        const auto handle = [&] { return qFromBigEndian<std::uint64_t>(in.bytes(8).constData()); };
        while (in.left() > 0) {
            const int code = 1000 + in.rc();
            switch (code) {
            case 1000:
                // Since 2007 a text is a count of UTF-16 units and the units. Before, it is a
                // length, a code page and the bytes; the code page is read over, and that of the
                // file is used.
                if (object.since(Version::R2007)) {
                    QString text(in.rs(), Qt::Uninitialized);
                    for (QChar &sign : text)
                        sign = QChar(in.rs());
                    groups.push_back({code, 0, encoded(text)});
                } else {
                    const std::size_t size = in.rc();
                    in.rs();
                    groups.push_back({code, 0, encoded(fromCodePage(in.bytes(size), object.codePage()))});
                }
                break;
            case 1002:
                groups.push_back({code, 0, in.rc() == 0 ? "{" : "}"});
                break;
            case 1003:
                groups.push_back({code, 0, records(handle())});
                break;
            case 1004:
                groups.push_back({code, 0, in.bytes(in.rc()).toHex().toUpper()});
                break;
            case 1005:
                groups.push_back({code, 0, QByteArray::number(qulonglong(handle()), 16).toUpper()});
                break;
            case 1010:
            case 1011:
            case 1012:
            case 1013:
                // A point has one code for three numbers, while DXF wants a code for each: 1011
                // becomes 1011, 1021 and 1031.
                for (int axis = 0; axis < 3; ++axis)
                    groups.push_back({code + 10 * axis, in.rd()});
                break;
            case 1040:
            case 1041:
            case 1042:
                groups.push_back({code, in.rd()});
                break;
            case 1070:
                // The cast brings back the sign: 0xFFFF becomes -1.
                groups.push_back({code, double(std::int16_t(in.rs()))});
                break;
            case 1071:
                groups.push_back({code, double(std::int32_t(in.rl()))});
                break;
            default:
                // Without knowing the code there is no telling where the next value starts, so the
                // rest cannot be skipped.
                throw Damaged("unknown extended data");
            }
        }
    }
    return groups;
}

// Groups ahead of the first 1001 belong to no application and are lost.
std::vector<ExtendedData> extendedOf(const std::vector<dxf::Group> &groups) {
    std::vector<ExtendedData> parts;
    BitWriter out;
    const auto handle = [&](Handle value) {
        // Highest byte first, as groupsOf reads it: 0x2A5 becomes six zero bytes, then 02 and A5.
        for (int shift = 56; shift >= 0; shift -= 8)
            out.rc(static_cast<unsigned>(value >> shift & 0xFF));
    };
    // Gives the gathered bytes to the latest part, so it has to run before a new part is added,
    // and once more after the last group.
    const auto finish = [&] {
        if (!parts.empty())
            parts.back().bytes =
                QByteArray(reinterpret_cast<const char *>(out.bytes().data()), qsizetype(out.bytes().size()));
        out.clear();
    };
    for (const dxf::Group &group : groups) {
        if (group.code == 1001) {
            finish();
            parts.push_back({static_cast<Handle>(group.number), {}});
            continue;
        }
        // The codes 1020 to 1039 are y and z of a point; they follow the x without a code of their
        // own.
        if (group.code < 1020 || group.code >= 1040) out.rc(static_cast<unsigned>(group.code - 1000));
        switch (group.code) {
        case 1000: {
            // The length has one byte, so longer texts are cut at 255 bytes.
            const QByteArray text = toCodePage(FromGroups::decoded(group.text), 1252).left(255);
            out.rc(static_cast<unsigned>(text.size()));
            out.rc(0);
            out.rc(30); // the file's number of 1252, highest byte first
            out.append(text);
            break;
        }
        case 1002:
            out.rc(group.text == "}");
            break;
        case 1003:
            handle(static_cast<Handle>(group.number));
            break;
        case 1004: {
            const QByteArray chunk = QByteArray::fromHex(group.text).left(255);
            out.rc(static_cast<unsigned>(chunk.size()));
            out.append(chunk);
            break;
        }
        case 1005:
            handle(group.handle());
            break;
        case 1070:
            out.rs(static_cast<unsigned>(static_cast<int>(group.number)));
            break;
        case 1071:
            out.rl(static_cast<std::uint32_t>(static_cast<std::int32_t>(group.number)));
            break;
        // Points, distances and other real numbers.
        default:
            out.rd(group.number);
        }
    }
    finish();
    return parts;
}

} // namespace engine::files::dwg
