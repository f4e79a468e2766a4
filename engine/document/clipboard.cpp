/*
 * Turns chosen entities into clipboard data and back. What is chosen is exported into a small
 * drawing of its own, which goes out behind a base point and a unit; the way back reads the same
 * fields in the same order and gives nothing when no drawing comes of them.
 */
#include "document/clipboard.h"

#include "files/files.h"

#include <QDataStream>
#include <QMimeData>

namespace engine::clipboard {
namespace {

const QString format = "application/x-varko-entities"; // the base point, then a drawing

QString textOf(const Entity &entity) {
    if (const Text *text = entity.as<Text>()) return text->string;
    if (const MultilineText *text = entity.as<MultilineText>()) return text->text.string;
    if (const ArcText *text = entity.as<ArcText>()) return text->string;
    return {};
}

} // namespace

std::unique_ptr<QMimeData> pack(const Document &document, std::span<const Id> ids, Point base) {
    Settings settings = document.settings();
    if (document.space() != document.model()) settings.realUnits = 0; // there is no other unit than the millimetre
    const Document copy = document.exportEntities(ids, settings);
    QByteArray bytes;
    QDataStream stream(&bytes, QIODevice::WriteOnly);
    // The order and the types here have to match the reads in unpack. The unit is that of the
    // document's own settings, even where the exported copy had its unit set to 0 for a sheet.
    stream << base.x << base.y << base.z << qint32(document.settings().realUnits)
           << files::native::writeCompressed(copy);
    auto data = std::make_unique<QMimeData>();
    data->setData(format, bytes);
    QStringList texts;
    for (const EntityPtr &entity : copy.entities(copy.model()))
        if (const QString text = textOf(*entity); !text.isEmpty()) texts.push_back(text);
    if (!texts.isEmpty()) data->setText(texts.join('\n'));
    return data;
}

std::optional<Pasted> unpack(const QMimeData &data) {
    if (!data.hasFormat(format)) return {};
    Pasted pasted;
    QByteArray drawing;
    qint32 units = 0;
    QDataStream stream(data.data(format));
    stream >> pasted.base.x >> pasted.base.y >> pasted.base.z >> units >> drawing;
    pasted.modelUnits = units;
    pasted.document = files::native::read(drawing).document;
    if (!pasted.document) return {};
    return pasted;
}

} // namespace engine::clipboard
