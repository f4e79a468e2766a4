#include "render/printing.h"
#include "files/whole_file.h"
#include "render/renderer.h"

#include <QBuffer>
#include <QFileInfo>
#include <QPageLayout>
#include <QPainter>
#include <QPdfWriter>
#include <QPrinter>
#include <QRegularExpression>

namespace engine::printing {

namespace {

bool takesExtents(const PrintSettings &settings) {
    const Box chosen(settings.windowFrom, settings.windowTo);
    return settings.extents || (chosen.width() == 0 && chosen.height() == 0);
}

} // namespace

Sheet place(const PrintSettings &settings, const Box &extents) {
    Sheet sheet;
    sheet.paper = settings.landscape ? settings.paperSize.transposed() : settings.paperSize;
    sheet.window = takesExtents(settings) && !extents.empty() ? extents : Box(settings.windowFrom, settings.windowTo);
    const Box &window = sheet.window;

    const double roomX = sheet.paper.width() - settings.left - settings.right;
    const double roomY = sheet.paper.height() - settings.top - settings.bottom;
    if (settings.paperMm > 0 && settings.drawingUnits > 0) {
        sheet.paperMm = settings.paperMm;
        sheet.drawingUnits = settings.drawingUnits;
    }
    if (settings.fit && roomX > 0 && roomY > 0 && (window.width() > 0 || window.height() > 0)) {
        sheet.paperMm = 1;
        sheet.drawingUnits = std::max(window.width() / roomX, window.height() / roomY);
    }
    const double scale = sheet.paperMm / sheet.drawingUnits;
    const double width = window.width() * scale, height = window.height() * scale;
    const double x = settings.left + (settings.centred ? (roomX - width) / 2 : 0);
    const double y = settings.top + (settings.centred ? (roomY - height) / 2 : 0);
    sheet.toPaper = Transform::move({x, y}) * Transform{scale, 0, 0, -scale} *
                    Transform::move({-window.min.x, -window.max.y}) * Transform::rotate({}, settings.rotation);
    // What lies on the paper; of a mere line too, which Qt would take for nothing.
    const auto onPaper = [&](double px, double py) {
        return QPointF(std::clamp(px, 0., sheet.paper.width()), std::clamp(py, 0., sheet.paper.height()));
    };
    sheet.printed = QRectF(onPaper(x, y), onPaper(x + width, y + height));
    return sheet;
}

Sheet place(const Document &document, LayoutId id) {
    const Layout &layout = document.layouts()[id];
    return place(layout.print, takesExtents(layout.print) ? document.extents(layout.space) : Box());
}

namespace {

struct Job {
    const Layout &layout;
    Sheet sheet;
    Paint how;
    QRectF clip; // device pixels
    std::vector<Entity> frame;

    Job(const Document &document, LayoutId id, double pixelsPerMm) : layout(document.layouts()[id]) {
        const PrintSettings &print = layout.print;
        sheet = place(document, id);
        how.space = layout.space;
        how.toDevice = Transform::scale({}, pixelsPerMm, pixelsPerMm) * sheet.toPaper;
        how.size = (sheet.paper * pixelsPerMm).toSize();
        how.pixelsPerMm = pixelsPerMm;
        how.background = 0xFFFFFF;
        how.pens = print.pens ? &*print.pens : nullptr;
        how.blackAndWhite = print.blackAndWhite;
        how.skip = [](const Entity &entity) { return entity.properties().has(screenOnly); };
        how.onPaper = true;
        how.lockedColor = {};
        how.weights = true;
        for (const Id part : print.frame)
            if (const EntityPtr entity = document.find(part)) frame.push_back(*entity);
        if (!frame.empty())
            how.skip = [&print](const Entity &entity) { return std::ranges::count(print.frame, entity.id) > 0; };
        const double half = 0.5; // of a wide line that lies on the window's edge
        const QRectF seen = sheet.printed.adjusted(-half, -half, half, half);
        clip = QRectF(seen.topLeft() * pixelsPerMm, seen.size() * pixelsPerMm);
    }

    void paintFrame(QPainter &painter, Renderer &renderer) {
        if (frame.empty()) return;
        painter.setClipRect(QRect({}, how.size));
        how.skip = {};
        renderer.paint(painter, how, frame);
    }
};

} // namespace

bool print(const Document &document, LayoutId id, QPagedPaintDevice &device,
           const std::function<bool(double)> &progress) {
    const PrintSettings &settings = document.layouts()[id].print;
    auto *printer = dynamic_cast<QPrinter *>(&device);
    const QPageSize paper(settings.paperSize, QPageSize::Millimeter, settings.paper,
                          printer ? QPageSize::FuzzyMatch : QPageSize::ExactMatch);
    const auto turned = settings.landscape ? QPageLayout::Landscape : QPageLayout::Portrait;
    // The sheet is ours to the edge: a device's own margins must not move it.
    if (printer) { // one of the system's takes no page layout as a whole
        if (!printer->setPageSize(paper) || !printer->setPageOrientation(turned)) return false;
        printer->setFullPage(true);
        printer->setCopyCount(std::max(1, settings.copies));
        printer->setColorMode(settings.blackAndWhite ? QPrinter::GrayScale : QPrinter::Color);
    } else {
        QPageLayout page(paper, turned, {}, QPageLayout::Millimeter);
        page.setMode(QPageLayout::FullPageMode);
        if (!device.setPageLayout(page)) return false;
    }
    QPainter painter;
    if (!painter.begin(&device)) return false;
    Job job(document, id, device.logicalDpiX() / 25.4);
    bool stopped = false;
    if (progress) job.how.progress = [&](double done) { return !(stopped = !progress(done)); };
    painter.setClipRect(job.clip);
    Renderer renderer(document);
    renderer.paint(painter, job.how);
    if (!stopped) job.paintFrame(painter, renderer);
    if (stopped && printer) printer->abort();
    return painter.end() && !stopped;
}

namespace {

// Qt's pages measure whole points, up to 0.2 mm too much or too little. The upper left corner stays; what the longer text
// moves is found again by the table at the end.
QByteArray withExactPaper(QByteArray pdf, QSizeF mm) {
    static const QRegularExpression box(R"(/MediaBox \[0 0 [\d.]+ ([\d.]+)\])"), end(R"(startxref\s+(\d+)\s+%%EOF\s*$)");
    const qsizetype page = pdf.indexOf("/MediaBox ");
    const auto before = box.match(QString::fromLatin1(pdf.mid(page, 80)));
    const auto last = end.match(QString::fromLatin1(pdf.last(std::min<qsizetype>(pdf.size(), 80))));
    if (page < 0 || !before.hasMatch() || !last.hasMatch()) return pdf;
    const QSizeF points = mm * 72 / 25.4;
    const double top = before.captured(1).toDouble();
    const auto number = [](double value) { return QByteArray::number(value, 'f', 4); };
    const QByteArray exact = "/MediaBox [0 " + number(top - points.height()) + ' ' + number(points.width()) + ' ' +
                             number(top) + ']';
    const qsizetype longer = exact.size() - before.capturedLength();
    const qsizetype table = last.captured(1).toLongLong() + longer;
    pdf.replace(page, before.capturedLength(), exact);
    constexpr qsizetype digits = 10, row = 20;
    for (qsizetype at = pdf.indexOf(" n", table) - digits - 6; at >= table && at + row <= pdf.size(); at += row) {
        bool place = false;
        const qsizetype offset = pdf.mid(at, digits).toLongLong(&place);
        if (!place) break;
        if (offset > page) pdf.replace(at, digits, QByteArray::number(offset + longer).rightJustified(digits, '0'));
    }
    pdf.truncate(pdf.lastIndexOf("startxref"));
    return pdf + "startxref\n" + QByteArray::number(table) + "\n%%EOF\n";
}

} // namespace

bool writePdf(const Document &document, LayoutId layout, const QString &name, QString *error,
              const std::function<bool(double)> &progress) {
    const files::Written written = files::writeWhole(name, [&](QIODevice &to) {
        QBuffer buffer;
        buffer.open(QIODevice::WriteOnly);
        bool printed = false;
        {
            QPdfWriter writer(&buffer);
            writer.setTitle(QFileInfo(name).completeBaseName());
            printed = print(document, layout, writer, progress);
        }
        if (printed) to.write(withExactPaper(buffer.data(), place(document.layouts()[layout].print, {}).paper));
        return printed;
    });
    if (!written && error) *error = written.error;
    return written.done;
}

QImage preview(const Document &document, LayoutId layout, QSize size, Renderer *renderer) {
    QImage picture(size, QImage::Format_RGB32);
    const QSizeF paper = place(document.layouts()[layout].print, {}).paper;
    const int border = 8; // of the table that the sheet lies on
    const double pixelsPerMm =
        std::min((size.width() - 2 * border) / paper.width(), (size.height() - 2 * border) / paper.height());
    picture.fill(0xFFC8CCD0);
    if (!(pixelsPerMm > 0)) return picture;
    Job job(document, layout, pixelsPerMm);
    const QPoint corner((size.width() - job.how.size.width()) / 2, (size.height() - job.how.size.height()) / 2);
    QPainter painter(&picture);
    painter.fillRect(QRect(corner + QPoint(3, 3), job.how.size), QColor(0x9A, 0xA0, 0xA6));
    painter.fillRect(QRect(corner, job.how.size), Qt::white);
    painter.translate(corner);
    painter.setClipRect(job.clip);
    std::optional<Renderer> own;
    if (!renderer) renderer = &own.emplace(document);
    painter.drawImage(0, 0, renderer->image(job.how));
    job.paintFrame(painter, *renderer);
    return picture;
}

QImage picture(const Document &document) {
    const double pixelsPerMm = 300 / 25.4;
    const Job job(document, document.layouts().at(0).id, pixelsPerMm);
    QImage picture = Renderer(document).image(job.how);
    picture.setDotsPerMeterX(qRound(pixelsPerMm * 1000));
    picture.setDotsPerMeterY(qRound(pixelsPerMm * 1000));
    return picture;
}

} // namespace engine::printing
