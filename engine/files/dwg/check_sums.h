// The check sums that guard the parts of a DWG file.
#pragma once

#include <QByteArray>
#include <cstdint>

namespace engine::files::dwg {

std::uint16_t crc16(QByteArrayView bytes);                       // of objects and plain sections
std::uint32_t pageSum(QByteArrayView bytes, std::uint32_t seed); // of packed pages

} // namespace engine::files::dwg
