/*
 * Places a layout on its paper and draws it there for a printer, a PDF file or a picture on the
 * screen. sheetOf() turns print settings into paper size, window, scale and one transform in
 * millimetres. Job multiplies that by a resolution into the Paint that a Renderer takes, so
 * print() and preview() get the same placing at different resolutions. writePdf() is print() on a
 * PDF writer whose output goes through files::writeWhole().
 */
#include "render/printing.h"
#include "files/whole_file.h"
#include "geometry/curves.h"
#include "render/renderer.h"

#include <QFileInfo>
#include <QPageLayout>
#include <QPainter>
#include <QPdfWriter>
#include <QPrinter>

namespace engine::printing {

namespace {

bool takesExtents(const PrintSettings &settings) {
    // A window whose corners coincide counts as not chosen. One without width but with some height
    // is a mere line and still counts.
    const Box chosen(settings.windowFrom, settings.windowTo);
    return settings.extents || (chosen.width() == 0 && chosen.height() == 0);
}

} // namespace

Sheet sheetOf(const PrintSettings &settings, const Box &extents) {
    Sheet sheet;
    sheet.paper = settings.landscape ? settings.paperSize.transposed() : settings.paperSize;
    sheet.window = takesExtents(settings) && !extents.empty() ? extents : Box(settings.windowFrom, settings.windowTo);
    const Box &window = sheet.window;

    const double roomX = sheet.paper.width() - settings.left - settings.right;
    const double roomY = sheet.paper.height() - settings.top - settings.bottom;
    // Both must be positive, or the 1:1 of a new Sheet stays; the division by drawingUnits below
    // relies on it.
    if (settings.paperMm > 0 && settings.drawingUnits > 0) {
        sheet.paperMm = settings.paperMm;
        sheet.drawingUnits = settings.drawingUnits;
    }
    // Fitting overrides the stored scale, and the side that needs more units per millimetre
    // decides: a window of 554 × 190 on room of 277 × 190 mm gives max(2, 1) = 2 units to 1 mm.
    // One side of the window must be longer than zero, or drawingUnits would become 0.
    if (settings.fit && roomX > 0 && roomY > 0 && (window.width() > 0 || window.height() > 0)) {
        sheet.paperMm = 1;
        sheet.drawingUnits = std::max(window.width() / roomX, window.height() / roomY);
    }
    const double scale = sheet.paperMm / sheet.drawingUnits;
    const double width = window.width() * scale, height = window.height() * scale;
    const double x = settings.left + (settings.centred ? (roomX - width) / 2 : 0);
    const double y = settings.top + (settings.centred ? (roomY - height) / 2 : 0);
    // Read from right to left: turn the drawing, bring the window's upper left corner to the
    // origin, scale with y flipped to run downwards, then move to the place on the paper. The
    // window is thus measured in the drawing as already turned.
    sheet.toPaper = Transform::move({x, y}) * Transform{scale, 0, 0, -scale} *
                    Transform::move({-window.min.x, -window.max.y}) * Transform::rotate({}, settings.rotation);
    // Not by QRectF::intersected(), which gives nothing for a mere line.
    const auto onPaper = [&](double px, double py) {
        return QPointF(std::clamp(px, 0., sheet.paper.width()), std::clamp(py, 0., sheet.paper.height()));
    };
    sheet.printed = QRectF(onPaper(x, y), onPaper(x + width, y + height));
    return sheet;
}

Sheet sheetOf(const Document &document, LayoutId id) {
    const Layout &layout = document.layouts()[id];
    return sheetOf(layout.print, takesExtents(layout.print) ? document.extents(layout.space) : Box());
}

namespace {

// A layout as it is drawn on a sheet, at a resolution.
struct Job {
    const Layout &layout;
    Sheet sheet;
    Paint how;
    QRectF clip; // device pixels

    Job(const Document &document, LayoutId id, double pixelsPerMm) : layout(document.layouts()[id]) {
        const PrintSettings &print = layout.print;
        sheet = sheetOf(document, id);
        how.space = layout.space;
        how.toDevice = Transform::scale({}, pixelsPerMm, pixelsPerMm) * sheet.toPaper;
        how.size = (sheet.paper * pixelsPerMm).toSize();
        how.pixelsPerMm = pixelsPerMm;
        how.background = 0xFFFFFF;
        // Points into the layout, so the document must not change while the Job is in use.
        how.pens = print.pens ? &*print.pens : nullptr;
        how.blackAndWhite = print.blackAndWhite;
        how.onPaper = true;
        how.lockedColor = {};
        const double half = 0.5; // of a wide line that lies on the window's edge
        const QRectF seen = sheet.printed.adjusted(-half, -half, half, half);
        clip = QRectF(seen.topLeft() * pixelsPerMm, seen.size() * pixelsPerMm);
    }
};

// The sheet is ours to the edge: a device's own margins must not move it.
bool setPaper(QPagedPaintDevice &device, const PrintSettings &settings) {
    auto *printer = dynamic_cast<QPrinter *>(&device);
    // The size goes in unturned, as the orientation does the turning; sheetOf() transposes it for
    // itself.
    const QPageSize paper(settings.paperSize, QPageSize::Millimeter, settings.paper,
                          printer ? QPageSize::FuzzyMatch : QPageSize::ExactMatch);
    const auto turned = settings.landscape ? QPageLayout::Landscape : QPageLayout::Portrait;
    if (!printer) {
        QPageLayout page(paper, turned, {}, QPageLayout::Millimeter);
        page.setMode(QPageLayout::FullPageMode);
        return device.setPageLayout(page);
    }
    // A printer of the system takes no page layout as a whole.
    if (!printer->setPageSize(paper) || !printer->setPageOrientation(turned)) return false;
    printer->setFullPage(true);
    printer->setCopyCount(std::max(1, settings.copies));
    printer->setColorMode(settings.blackAndWhite ? QPrinter::GrayScale : QPrinter::Color);
    return true;
}

} // namespace

bool print(const Document &document, LayoutId id, QPagedPaintDevice &device,
           const std::function<bool(double)> &progress) {
    QPainter painter;
    // The paper comes before begin(), since the painter starts the first page with the layout then
    // in force.
    if (!setPaper(device, document.layouts()[id].print) || !painter.begin(&device)) return false;
    Job job(document, id, device.logicalDpiX() / 25.4);
    bool stopped = false;
    if (progress) job.how.progress = [&](double done) { return !(stopped = !progress(done)); };
    painter.setClipRect(job.clip);
    Renderer renderer(document);
    renderer.paint(painter, job.how);
    // Has to come before end(), which would finish the job and let it print.
    if (auto *printer = dynamic_cast<QPrinter *>(&device); stopped && printer) printer->abort();
    return painter.end() && !stopped;
}

bool writePdf(const Document &document, LayoutId layout, const QString &name, QString *error,
              const std::function<bool(double)> &progress) {
    const files::Written written = files::writeWhole(name, [&](QIODevice &to) {
        QPdfWriter writer(&to);
        // Must be set before print(), which takes its pixels per millimetre from it.
        writer.setResolution(1200);
        writer.setTitle(QFileInfo(name).completeBaseName());
        return print(document, layout, writer, progress);
    });
    if (!written && error) *error = written.error;
    return written.done;
}

QImage preview(const Document &document, LayoutId layout, QSize size, Renderer *renderer, const QColor &table) {
    QImage picture(size, QImage::Format_RGB32);
    const QSizeF paper = sheetOf(document.layouts()[layout].print, {}).paper;
    const int border = 8;
    // The tighter direction decides: a picture of 316 × 226 and paper of 297 × 210 mm give min(300
    // / 297, 210 / 210) = 1 pixel per millimetre.
    const double pixelsPerMm =
        std::min((size.width() - 2 * border) / paper.width(), (size.height() - 2 * border) / paper.height());
    picture.fill(table);
    // Written as a negation so that NaN ends here too, along with a picture no larger than its
    // borders.
    if (!(pixelsPerMm > 0)) return picture;
    Job job(document, layout, pixelsPerMm);
    const QPoint corner((size.width() - job.how.size.width()) / 2, (size.height() - job.how.size.height()) / 2);
    QPainter painter(&picture);
    painter.fillRect(QRect(corner + QPoint(3, 3), job.how.size), table.darker(130));
    painter.fillRect(QRect(corner, job.how.size), Qt::white);
    // Clip and image both count from the sheet's corner, so the origin moves there first. Clipping
    // starts only after the white fill, which leaves the paper white outside the window.
    painter.translate(corner);
    painter.setClipRect(job.clip);
    std::optional<Renderer> own;
    if (!renderer) renderer = &own.emplace(document);
    painter.drawImage(0, 0, renderer->image(job.how));
    return picture;
}

} // namespace engine::printing
