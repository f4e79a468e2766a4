// Where a drawing is painted, in device pixels. One for any QPainter; one that writes hair lines into an image itself.
#pragma once

#include <QImage>
#include <QPainter>
#include <QPainterPath>
#include <span>
#include <vector>

namespace engine {

struct Ink {
    QRgb color = 0xFF000000;
    double width = 0;  // up to 1: as thin as the device can
    bool flat = false; // ends of wide lines; else round
    friend bool operator==(const Ink &, const Ink &) = default;
};

// The part of a–b inside the area; false when there is none.
bool clipLine(QPointF &a, QPointF &b, const QRectF &area);
// A closed ring cut to the area; edges along its border may remain.
std::vector<QPointF> clipRing(std::span<const QPointF> ring, const QRectF &area);

class Canvas {
public:
    // `area`: what has to be painted.
    Canvas(QPainter &painter, const QRectF &area);
    virtual ~Canvas();
    Canvas(const Canvas &) = delete;
    Canvas &operator=(const Canvas &) = delete;

    virtual void stroke(std::span<const QPointF> line, const Ink &ink); // a single point is a dot
    void fill(const std::vector<std::vector<QPointF>> &rings, QRgb color, Qt::FillRule rule = Qt::OddEvenFill);
    void fill(const QPainterPath &letters, QRgb color); // smooth
    void stroke(const QPainterPath &letters, const Ink &ink);
    void image(const QImage &image, const QTransform &toDevice, const QPainterPath &clip); // clip: in image pixels
    void clip(const QPainterPath &area); // on top of the clip in force, until unclip()
    void unclip();
    const QRectF &area() const { return areas.back().first; }
    int hairline = 1; // how wide a line without a width is

protected:
    void flush(); // lines with one ink go out together
    bool plainClip() const { return shaped == 0; }
    bool pending() const { return !lines.isEmpty() || !wide.isEmpty(); }
    const QRect &inside() const { return areas.back().second; } // the pixels whose corner lies in the area

private:
    void enter(const QRectF &area);
    QPainter &painter;
    std::vector<std::pair<QRectF, QRect>> areas;
    std::vector<bool> rectangular;
    int shaped = 0; // clips in force that are no upright rectangles
    Ink ink;
    QList<QLineF> lines;
    QPainterPath wide;
};

// A band of rows of an image with 32 bits a pixel. Bands of one image may be painted side by side, and fit exactly.
struct BandPixels {
    QRgb *pixels; // of the whole image
    qsizetype stride;
    QSize size;
    int top, rows;
    QImage image;
    QPainter painter;
    BandPixels(uchar *bits, qsizetype bytesPerLine, QSize size, int top, int rows);
};
class BandCanvas final : private BandPixels, public Canvas {
public:
    BandCanvas(uchar *bits, qsizetype bytesPerLine, QSize size, int top, int rows);
    using Canvas::stroke;
    void stroke(std::span<const QPointF> line, const Ink &ink) override;

private:
    void onePixel(QPointF a, QPointF b, QRgb color, int aside);
};

} // namespace engine
