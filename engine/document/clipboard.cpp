#include "document/clipboard.h"

#include "files/files.h"
#include "render/printing.h"

#include <QDataStream>
#include <QMimeData>

namespace engine::clipboard {
namespace {

const QString format = "application/x-varko-entities";  // the base point, then a drawing
const QString pictureFormat = "application/x-qt-image"; // offered to others as PNG and the like

// Other programs take a picture, which is painted when one asks for it.
class Copied : public QMimeData {
public:
    QStringList formats() const override { return QMimeData::formats() << pictureFormat; }

protected:
    QVariant retrieveData(const QString &type, QMetaType as) const override {
        if (type != pictureFormat) return QMimeData::retrieveData(type, as);
        if (picture.isNull())
            if (const auto copied = unpack(*this)) picture = printing::picture(*copied->document);
        return picture;
    }

private:
    mutable QImage picture;
};

// A sheet that the copied entities fill, as large as the text of an A4 page, with the pens of their drawing.
PrintSettings asPicture(const Document &copied, const PrintSettings &pens) {
    PrintSettings print{.extents = true, .fit = true, .blackAndWhite = pens.blackAndWhite, .pens = pens.pens};
    const Box all = copied.extents(copied.model());
    print.paperSize = QSizeF(all.width(), all.height()).scaled(160, 230, Qt::KeepAspectRatio) + QSizeF(2, 2);
    print.left = print.top = print.right = print.bottom = 1;
    return print;
}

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
    Document copy = document.exportEntities(ids, settings);
    const PrintSettings print = asPicture(copy, document.layouts()[document.activeLayout()].print);
    copy.change(copy.layouts().at(0).id, [&](Layout &layout) { layout.print = print; });
    QByteArray bytes;
    QDataStream stream(&bytes, QIODevice::WriteOnly);
    stream << base.x << base.y << base.z << qint32(document.settings().realUnits) << files::native::write(copy, true);
    auto data = std::make_unique<Copied>();
    data->setData(format, bytes);
    QStringList texts;
    for (const EntityPtr &entity : copy.entities(copy.model()))
        if (const QString text = textOf(*entity); !text.isEmpty()) texts.push_back(text);
    if (!texts.isEmpty()) data->setText(texts.join('\n'));
    return data;
}

bool holdsEntities(const QMimeData &data) {
    return data.hasFormat(format);
}

std::optional<Pasted> unpack(const QMimeData &data) {
    if (!holdsEntities(data)) return {};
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
