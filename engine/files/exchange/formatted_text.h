// Texts of several lines as DXF and DWG hold them: with \P for a new line, {…} for groups, \H…; for heights and so on.
#pragma once

#include <QString>

namespace engine::files {

struct FormattedText {
    QString plain;           // lines divided by '\n'; a stacked fraction reads 1/2
    double height = 0;       // where the text begins, when it says so; 0: it does not
    double heightFactor = 1; // the same as a multiple
    double widthFactor = 0;  // 0: it does not say
    QString font;
};
FormattedText withoutFormat(QStringView text);
QString withFormat(QStringView plain);

// In texts of one line and of several: ^J for a control character, "^ " for ^ itself.
QString withoutCarets(QString text);
QString withCarets(QString text);

} // namespace engine::files
