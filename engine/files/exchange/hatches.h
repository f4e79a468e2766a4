// Hatches as DXF and DWG hold them: paths of edges that are filled where an odd number of them lies around, and pattern
// lines that are turned and scaled already.
#pragma once

#include "document/document.h"

namespace engine::files {

// Puts edges together to one loop. They come head to tail; one that runs the other way is turned.
class LoopBuilder {
public:
    void line(Point from, Point to) { edge(from, to, 0); }
    // Start and end in radians, counted clockwise for a clockwise arc.
    void arc(Point centre, double radius, double start, double end, bool clockwise);
    // start and end of the ellipse are parameters, counted clockwise for a clockwise one.
    void ellipse(Ellipse ellipse, bool clockwise);
    void points(const std::vector<Point> &line);
    Loop finish();

private:
    void edge(Point from, Point to, double bulge);
    std::vector<Vertex> vertices; // the last one ends what is there
};

// Our hatches take cut-outs away whatever lies in them, so an island in a hole begins another hatch.
enum class Islands { EvenOdd = 0, Outermost = 1, Ignored = 2 };
// Boxes around texts may cut out, but never fill.
std::vector<std::vector<Loop>> areasOf(std::vector<Loop> paths, Islands islands, std::vector<Loop> textBoxes = {});
// Paths that show the same area when odd and even ones fill and cut by turns. Mostly these are the loops themselves.
std::vector<Loop> pathsOf(const Hatch &hatch);

struct PatternLook {
    enum Kind { User = 0, Predefined = 1, Custom = 2 };
    QString name;
    bool solid = false, crossed = false;
    Kind kind = Predefined;
    double angle = 0, scale = 1; // User: the distance of the lines
    struct Line {
        double angle = 0;
        Point base{}, offset{}; // offset: from one line to the next
        std::vector<double> dashes{};
    };
    std::vector<Line> lines{};
};
Fill fillFrom(const PatternLook &look);            // one of a pattern has its name
HatchPattern patternFrom(const PatternLook &look); // as it is at scale 1
// Where the drawing has it, or gets it: its name there, and how much larger it is drawn then.
std::pair<QString, double> patternIn(Document &document, HatchPattern pattern);
// unitsPerMm: for the fixed patterns, which have a size on paper.
PatternLook lookOf(const Document &document, const Fill &fill, double unitsPerMm);

} // namespace engine::files
