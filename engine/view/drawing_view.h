// The widget in which a drawing is seen and edited: pan, zoom, input, snaps, grips and previews.
// Knows nothing of what is drawn: prompts, colours, sizes and words are handed to it.
#pragma once

#include "document/document.h"

#include <QColor>
#include <QWidget>
#include <functional>

namespace engine {

enum class Band { None, Line, Rectangle, Circle };

struct PointPrompt {
    QString prompt{};
    std::optional<Point> from{}; // where the band starts; also what typed distances and ortho refer to
    Band band = Band::Line;
    std::function<std::vector<Entity>(Point)> preview{}; // drawn while the pointer moves; never in the document
    QStringList words{};        // typed words that end the input: no point, and word() tells which
    std::optional<std::uint32_t> snaps{}; // instead of the document's
};
struct EntityPrompt {
    QString prompt{};
    Filter filter{};
    QStringList words{};
    std::optional<int> aperture{}; // pixels
};
struct SelectionPrompt {
    QString prompt{};
    Filter filter{};
    std::vector<Id> start{}; // selected already
    QStringList words{};
    // What comes along with an entity that is picked or let go: partner faces, linked zones.
    std::function<std::vector<Id>(Id)> linked{};
};
struct Placement {
    Point at;
    double xScale = 1, yScale = 1, rotation = 0;
};
struct PlacementPrompt {
    QString prompt{};
    std::vector<Entity> entities{}; // hang on the pointer, about the origin
    Placement start{};
    std::function<void(Placement &)> follow{}; // at every move: the program may turn and scale what hangs there
    QStringList words{};
};

struct Picked {
    Id id;
    Point at; // where it was picked
};

// Where a snap was found.
struct Snapped {
    Point point;
    Snap kind = SnapNone;
    Id id{};
};

class DrawingView : public QWidget {
    Q_OBJECT
public:
    explicit DrawingView(QWidget *parent = nullptr);
    explicit DrawingView(std::shared_ptr<Document> document, QWidget *parent = nullptr);
    ~DrawingView() override;
    Document &document() const;
    void setDocument(std::shared_ptr<Document> document);

    struct Look {
        int cross = 30, pickBox = 7, grip = 7, snapMarker = 10; // pixels
        QColor crossColor = Qt::white, gripColor = Qt::blue, snapColor = Qt::yellow, highlight{0xE8, 0x59, 0x0C},
               preview{0xE8, 0x59, 0x0C}, locked{0x80, 0x80, 0x80};
        bool axes = true, weights = false, hover = true;
        double wheelStep = 1.5;
        // Shown beside a snap marker while the pointer rests, by Snap; empty: nothing.
        std::function<QString(Snap)> snapName{};
    };
    const Look &look() const;
    void setLook(const Look &look);
    // In a preview nothing is edited; presses and snap queries still reach the program.
    void setPreviewOnly(bool preview);

    // ---- What is seen. All of it works while an input waits.
    void zoom(double factor, std::optional<Point> about = {}); // 2: twice as large
    void zoomWindow(Point a, Point b);
    void zoomExtents();
    bool zoomPrevious();
    void pan(Point by); // drawing units
    void setRotation(double angle);
    const View &camera() const;
    void setCamera(const View &view);
    Point toDrawing(QPointF pixel) const;
    QPointF toPixel(Point point) const;
    double pixelSize() const; // drawing units
    Point pointer() const;    // in the drawing, with snaps and ortho

    // ---- Inputs. They block in an event loop of their own and answer with nothing when cancelled or interrupted.
    std::optional<Point> askPoint(const PointPrompt &prompt = {});
    std::optional<Point> askCorner(Point first, const QString &prompt = {}); // with a rectangle
    std::optional<double> askDistance(const PointPrompt &prompt);            // a second point, or a typed number
    std::optional<double> askAngle(const PointPrompt &prompt);               // radians; typed in degrees
    std::optional<Picked> askEntity(const EntityPrompt &prompt = {});
    std::optional<std::vector<Id>> askSelection(const SelectionPrompt &prompt = {});
    std::optional<Placement> askPlacement(const PlacementPrompt &prompt);
    std::optional<QString> askText(const Text &format, bool severalLines = false); // typed in place
    bool asking() const;
    QString prompt() const; // of the innermost input
    QString word() const;   // the word that ended the last input; empty: none did
    // Enter or a right click ended the last input without a value; else it was cancelled or interrupted.
    bool finished() const;
    Qt::KeyboardModifiers modifiers() const; // of the press that ended the last input
    Point rawPoint() const;                  // the same press, without snaps and ortho
    // Text for the innermost input: x,y  @x,y  d<a  @d<a  a number, one of its words. False when it can't use it.
    bool type(const QString &text);
    void interrupt();    // ends the innermost input, from anywhere
    void interruptAll(); // ends every input, from the top; those asked for afterwards end at once, until resume()
    void resume();

    std::optional<Snapped> snap(Point near, std::uint32_t snaps, std::optional<Point> from = {}) const;

    // ---- Program's own drawing, never in the document. One list for each name; an empty one clears it.
    void setTransient(const QString &name, std::vector<Entity> entities);
    void setHighlight(std::span<const Id> ids);

    // ---- Grips: what is selected while no command runs; each space keeps its own.
    const std::vector<Id> &grips() const;
    void setGrips(std::vector<Id> ids);

    // ---- The program comes first. True: handled, the view does nothing.
    std::function<bool(QMouseEvent &, Point)> mouseFilter;
    std::function<bool(QKeyEvent &)> keyFilter;
    std::function<Point(Point)> project; // may replace the point under the pointer, after snaps
    std::function<std::vector<Id>(Id)> linked; // what is selected and moved along with a grip entity

    QImage picture(); // as it is seen, without cross-hair

signals:
    void pointerMoved(engine::Point at);
    void promptChanged(const QString &prompt); // empty: no input waits
    void cameraChanged();
    void gripsChanged();
    void gripMoved(const std::vector<engine::Id> &ids); // after it is in the document, inside its undo group
    void doubleClicked(engine::Point at, engine::Id id);
    void menuWanted(engine::Point at, QPoint global); // right click while nothing waits

private:
    struct Inside;
    std::unique_ptr<Inside> inside;
};

} // namespace engine
