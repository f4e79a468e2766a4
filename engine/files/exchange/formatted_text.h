// Texts of several lines as DXF and DWG hold them: with \P for a new line, {…} for groups, \H…; for heights and so on.
#pragma once

#include "document/entity.h"

namespace engine::files {

struct FormattedText {
    QString plain; // lines divided by '\n'; a stacked fraction reads 1/2
    std::vector<LetterLook> looks;
    std::vector<qsizetype> columnEnds; // the '\n' behind which another column begins
};
FormattedText withoutFormat(QStringView text, double height = 0); // the text's, where letters tell their own
QString withFormat(QStringView plain, const std::vector<LetterLook> &looks = {});

// In texts of one line and of several: ^J for a control character, "^ " for ^ itself.
QString withoutCarets(QString text);
QString withCarets(QString text);

} // namespace engine::files
