// From a layout's print settings to a sheet. One pure function places it; preview, printer and PDF use that.
#pragma once

#include "document/document.h"

#include <QImage>
#include <QRectF>

class QPrinter;
class QPagedPaintDevice;

namespace engine::printing {

struct Sheet {
    QSizeF paper;                         // mm, as it is turned
    QRectF printed;                       // mm from the upper left corner: what the window covers, cut by the margins
    Transform toPaper{};                  // drawing point → mm from the upper left corner, y downwards
    double paperMm = 1, drawingUnits = 1; // the scale in force
};
Sheet place(const PrintSettings &settings, const Box &extents);

void print(const Document &document, LayoutId layout, QPagedPaintDevice &device,
           const std::function<bool(double)> &progress = {});
bool writePdf(const Document &document, LayoutId layout, const QString &file, QString *error = nullptr);
QImage preview(const Document &document, LayoutId layout, QSize size); // the sheet with its margins

} // namespace engine::printing
