// The widget in which a drawing is seen and edited: pan, zoom, input, snaps, grips and previews.
// It does not know what the entities mean: prompts, colours, sizes and words come from the program.
#pragma once

#include "document/document.h"
#include "view/snaps.h"

#include <QColor>
#include <QEvent>
#include <QWidget>
#include <functional>

namespace engine {

class ViewCore;

// The kind of answer that an input reads from the keyboard beside its words. For a point, a distance goes towards the
// pointer.
// Line and Lines: a text is typed in its place; Enter ends a single line.
enum class Asks { Nothing, Words, Point, Distance, Angle, Number, Line, Lines };
// A window is parallel to the screen, a rectangle to the axes.
enum class Band { None, Line, Rectangle, Window };

// What a preview draws: entities, or plain shapes.
struct Shown : std::vector<Entity> {
    Shown(std::vector<Entity> entities) : vector(std::move(entities)) {}
    template <std::convertible_to<Shape> S>
    Shown(const S &shape) : vector{Entity{.shape = shape}} {}
    template <class S>
    Shown(const std::optional<S> &shape) : vector(shape ? Shown(*shape) : vector()) {}
    template <class S>
    Shown(const std::vector<S> &shapes) {
        for (const S &shape : shapes)
            push_back({.shape = shape});
    }
};
// Entities that follow the pointer. Cheaper than making new ones at every move.
struct Carried {
    std::vector<Entity> entities{};
    std::function<Transform(Point)> by{};
};
struct PointPrompt {
    QString prompt{};
    QString second{};            // where a distance or angle is measured between two points; empty: the same
    std::optional<Point> from{}; // where the band starts; also what typed distances and ortho refer to
    Band band = Band::Line;
    std::function<Shown(Point)> preview{}; // drawn while the pointer moves; never in the document
    Carried carried{};
    QStringList words{}; // typed words that end the input, without regard to case: no point, and word() tells which
    std::optional<std::uint32_t> snaps{}; // instead of the document's
    bool straight = true;                 // follows the document's ortho mode
    bool toMarker = false;                // but a marked snap counts more, as with carried entities
    bool turns = false;                   // Shift and Ctrl turn what hangs there: two quick clicks are two
};
struct Picked {
    Id id;
    Point at; // where it was picked
};
struct EntityPrompt {
    QString prompt{};
    Filter filter{};
    // Shown in place of a highlight: what a pick there would do.
    std::function<Shown(const Picked &)> preview{};
};
// Click, window to the right, crossing to the left, Shift takes out; Enter or a right click ends it.
// The typed words PREV and ALL take the last selection and everything.
struct SelectionPrompt {
    QString prompt{};
    Filter filter = unlocked();
    std::vector<Id> start{}; // selected already
    bool known = false;      // and that is the answer, unless an undo asks for it again
    // Entities that are selected together with one: partner faces, linked zones.
    std::function<std::vector<Id>(Id)> linked{};
    bool single = false; // the first pick or window ends it

    static Filter unlocked() {
        Filter filter;
        filter.locked = false;
        return filter;
    }
};
// Entities that hang on the pointer are scaled, then turned, then moved.
struct Placement {
    Point at{};
    double xScale = 1, yScale = 1, rotation = 0;

    Transform transform() const {
        return Transform::move(at) * Transform::rotate({}, rotation) * Transform::scale({}, xScale, yScale);
    }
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
        int cross = 30, pickBox = 7, grip = 7, snapMarker = 10; // pixels, from edge to edge
        static constexpr int snapReach = 10;                    // pixels from the pointer
        bool boxWithPoints = false;                             // the pick box also while a point is asked
        // Directions at multiples of an angle attract a second point, or no other is possible.
        enum class Polar { Off, Near, Only } polar = Polar::Off;
        double polarStep = pi / 12;
        QColor gripColor{0x2F, 0x7D, 0xE1}, snapColor{0xF2, 0xB1, 0x0C};
        static constexpr QColor highlight{0xE8, 0x59, 0x0C}; // of what is picked, and of previews
        QColor locked{0x80, 0x80, 0x80};                     // the shade of locked layers; not valid: their own colours
        bool axes = true, hover = true;
        double wheelStep = 1.5;
        // Shown beside a snap marker while the pointer rests, by Snap; empty: nothing.
        std::function<QString(Snap)> snapName{};
        QString gripPrompt{}; // while a grip is moved
    };
    const Look &look() const;
    void setLook(const Look &look);
    template <class Change>
    void changeLook(Change edit) { // edit(Look &)
        Look copy = look();
        edit(copy);
        setLook(copy);
    }
    // In a preview nothing is edited; presses and snap queries still reach the program.
    void setPreviewOnly(bool preview);

    // ---- What is seen. All of it works while an input waits.
    void zoom(double factor, std::optional<Point> about = {}); // 2: twice as large
    void zoomWindow(Point a, Point b);                         // the window that is seen between them
    void zoomTo(const Box &box);
    void zoomExtents();
    bool zoomPrevious();
    void pan(Point by);                      // drawing units
    void setRotation(double angle);          // about the middle of the view
    void askPan(const QString &prompt = {}); // by dragging; Enter, Escape or a right click ends it
    // While a viewport is active, these mean the model behind it.
    View camera() const;
    void setCamera(const View &view);
    Point toDrawing(QPointF pixel) const;
    QPointF toPixel(Point point) const;
    double pixelSize() const;  // drawing units
    double unitsPerMm() const; // a paper millimetre in drawing units, for texts and marks of fixed size
    Point pointer() const;     // in the drawing, with snaps and ortho
    // Entities at a point, nearest first, with the pick box or the given aperture in pixels.
    std::vector<Id> at(Point point, const Filter &filter = {}, std::optional<int> aperture = {}) const;
    // Entities in the window that is seen between two points.
    std::vector<Id> in(Point a, Point b, Reach reach, const Filter &filter = {}) const;

    // ---- Inputs. They block in an event loop of their own and answer with nothing when cancelled or interrupted.
    std::optional<Point> askPoint(const PointPrompt &prompt = {});
    std::optional<Point> askCorner(Point first, const QString &prompt = {}, Band band = Band::Window);
    std::optional<double> askDistance(const PointPrompt &prompt); // a second point, or a typed number
    std::optional<double> askAngle(const PointPrompt &prompt);    // radians
    std::optional<double> askNumber(const PointPrompt &prompt);   // without unit; picked as a distance
    std::optional<Picked> askEntity(const EntityPrompt &prompt = {});
    std::optional<std::vector<Id>> askSelection(const SelectionPrompt &prompt = {});
    std::optional<QString> askText(const Text &format); // typed in place, as it will look
    std::optional<QString> askText(const MultilineText &format);
    bool asking() const;
    bool selecting() const; // the innermost input is a selection
    QString prompt() const; // of the innermost input
    QString word() const;   // the word that ended the last input; empty: none did
    // Enter or a right click ended the last input without a value; else it was cancelled or interrupted.
    bool finished() const;
    bool typed() const;                      // the last answer was typed, not picked
    Qt::KeyboardModifiers modifiers() const; // of the last left press
    Point rawPoint() const;                  // the same press, without snaps and ortho
    // Typed answers for the innermost input. The program tells numbers from points and words. False: of no use there.
    Asks asks() const;
    bool type(const QString &text); // one of its words, or a text typed in place; an empty one finishes like Enter
    bool give(Point at, bool relative = false); // to the prompt's `from`, or the last point
    bool give(double number);                   // drawing units, radians
    // An undo takes back what the user gave last, as long as it is not in the drawing: a pick, a point, an answer. It
    // is asked for again, and a redo gives it back. False: nothing is pending. Inputs with the word UNDO do it
    // themselves.
    bool undoAnswer();
    bool redoAnswer();
    // The last answer makes nothing: it is asked for again, and those before it hold. Without a reason: the points make
    // no figure.
    void refuse(const QString &why = {});
    void askAgain();        // the command asks anew, and what it was told already still holds
    void beginAnswers();    // a command begins
    bool comesBack() const; // it is on its way to the question that an undo has opened
    bool mustEnd() const;   // it did not come to that question, and has to run once more to get there
    bool runsAgain();       // asked when it has ended: whether it does
    void refreshInput(); // preview and hanging entities anew: after a key that turned them, or a changed ortho or snap
    void interrupt();    // ends the innermost input, from anywhere
    void interruptAll(); // ends every input, from the top; those asked for afterwards end at once, until resume()
    void resume();

    // Mouse at exact drawing points instead of pixels, on the same way through the program and the view.
    void moveTo(Point exact, Qt::KeyboardModifiers modifiers = {});
    void press(Point exact, Qt::MouseButton button = Qt::LeftButton, Qt::KeyboardModifiers modifiers = {});
    void release(Point exact, Qt::MouseButton button = Qt::LeftButton, Qt::KeyboardModifiers modifiers = {});
    void doubleClick(Point exact, Qt::MouseButton button = Qt::LeftButton, Qt::KeyboardModifiers modifiers = {});

    std::optional<Snapped> snap(Point near, std::uint32_t snaps, std::optional<Point> from = {}) const;

    // ---- Program's own drawing, never in the document. One list for each name; an empty one clears it.
    void setTransient(const QString &name, std::vector<Entity> entities, QColor color = {}); // not valid: their own
    void setHighlight(std::span<const Id> ids);

    // ---- Grips: the selection while no command runs; each space has its own.
    const std::vector<Id> &grips() const;
    void setGrips(std::vector<Id> ids);

    // ---- The program comes first. True: handled, the view does nothing.
    std::function<bool(QMouseEvent &, Point)> mouseFilter;
    std::function<bool(QKeyEvent &)> keyFilter;
    std::function<bool()> busy;                // a command is about to begin: keys and clicks wait for what it asks
    std::function<Point(Point)> project;       // may replace the point under the pointer, after snaps
    std::function<std::vector<Id>(Id)> linked; // entities that are selected and moved along with one

    QImage picture(); // as it is seen, without cross-hair

signals:
    void pointerMoved(engine::Point at);
    void promptChanged(const QString &prompt); // empty: nothing is asked
    void inputEnded();                         // each of them, with or without a value
    void cameraChanged();
    void gripsChanged();
    void gripMoved(const std::vector<engine::Id> &ids); // after it is in the document, inside its undo group
    void doubleClicked(engine::Point at, engine::Id id);
    void missed(bool locked); // a click on no entity of the wanted kinds, or on a locked one
    void refused(const QString &why);

protected:
    bool event(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    void send(QEvent::Type type, Point exact, Qt::MouseButton button, Qt::MouseButtons held,
              Qt::KeyboardModifiers modifiers);

    std::shared_ptr<ViewCore> core; // outlives the view while inputs wait
};

} // namespace engine
