// Entities on the clipboard: our own format with base point and layers; for others texts as plain text.
#pragma once

#include "document/document.h"

class QMimeData;

namespace engine::clipboard {

std::unique_ptr<QMimeData> pack(const Document &document, std::span<const Id> ids, Point base);
struct Pasted {
    std::unique_ptr<Document> document; // its model holds the entities
    Point base;
    int modelUnits = 0; // as Settings::realUnits, of the model that windows show; the entities of a sheet have none
};
std::optional<Pasted> unpack(const QMimeData &data); // none: there are no entities in it

} // namespace engine::clipboard
