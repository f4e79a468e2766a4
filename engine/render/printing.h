// From a layout's print settings to a sheet. One pure function places it; preview, printer and PDF use that.
#pragma once

#include "document/document.h"

#include <QImage>
#include <QRectF>

class QPrinter;
class QPagedPaintDevice;

namespace engine {
class Renderer;
}

namespace engine::printing {

inline const QString screenOnly = "SOLOPANTALLA"; // extended property of entities and layers that don't print

struct Sheet {
    QSizeF paper;                         // mm, as it is turned
    QRectF printed;                       // mm from the upper left corner: what the window covers of the paper
    Transform toPaper{};                  // drawing point → mm from the upper left corner, y downwards
    Box window;                           // the part of the drawing in force
    double paperMm = 1, drawingUnits = 1; // the scale in force
};
// The window's upper left corner lies at the left and top margin. The other two margins only
// count where the scale is fitted to the paper or the print is centred; they cut nothing off. An empty window, and
// settings for the extents, take `extents`. To keep a fitted scale, store it and switch `fit` off.
Sheet sheetOf(const PrintSettings &settings, const Box &extents);
Sheet sheetOf(const Document &document, LayoutId layout); // with its extents where they count

// On paper everything on locked layers has its own colour. False: stopped by `progress`, or the device refuses.
bool print(const Document &document, LayoutId layout, QPagedPaintDevice &device,
           const std::function<bool(double)> &progress = {});
bool writePdf(const Document &document, LayoutId layout, const QString &file, QString *error = nullptr,
              const std::function<bool(double)> &progress = {});
// The whole sheet, in the middle of a table. A renderer of the same document that is kept from one preview to the next
// saves time.
QImage preview(const Document &document, LayoutId layout, QSize size, Renderer *renderer = nullptr,
               const QColor &table = {0xC8, 0xCC, 0xD0});

} // namespace engine::printing
