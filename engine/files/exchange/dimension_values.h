// Dimension styles by the numbers that DXF gives to their variables: in its table, and in the extended data "DSTYLE"
// with which a single dimension differs from its style, in DXF and DWG alike.
#pragma once

#include "document/dimension_parts.h"
#include "document/number_look.h"
#include "document/tables.h"

#include <span>

namespace engine::files {

struct DimensionValues {
    DimensionStyle style{}; // sizes as they stand
    double scale = 1;       // of all sizes
    NumberLook numbers{};

    DimensionValues();                 // what other programs take where a file says nothing
    void set(int variable, double to); // text style and arrow are references: those are the caller's
    DimensionStyle scaled() const;
};

// Under which names release 2000 repeats the current style's values in the header.
std::span<const std::pair<int, const char *>> headerNames();

// Other programs draw a solid arrow unless told otherwise; ours is a style whose block is missing.
inline const QString solidArrow = QStringLiteral("_ClosedFilled"), tickArrow = QStringLiteral("_Oblique");
// Their name of an arrow block as ours, and back; one for "none" is an empty text with us.
QString arrowFrom(const QString &name);
QString arrowTo(const QString &name);

// Copies the values of `own` that differ from the style's.
void copyDifferences(const DimensionStyle &style, const DimensionStyle &own, DimensionDetails &into);

} // namespace engine::files
