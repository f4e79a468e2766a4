// The inside of a DrawingView, for the files of this folder: camera, pointer, inputs and painting.
// It outlives the widget for as long as an input waits, so that a window may be closed at any time.
#pragma once

#include "view/answers.h"
#include "view/early_events.h"
#include "view/id_set.h"
#include "view/picture.h"

#include <QElapsedTimer>
#include <QPen>
#include <QTimer>
#include <array>
#include <map>

class QMouseEvent;
class QWheelEvent;

namespace engine {

class Idle;

class ViewCore : public Observer, public std::enable_shared_from_this<ViewCore> {
public:
    ViewCore(DrawingView &widget, std::shared_ptr<Document> drawing);
    ~ViewCore() override;
    void setDocument(std::shared_ptr<Document> drawing);
    void detach(); // the widget goes

    DrawingView *view; // null once it is gone
    std::shared_ptr<Document> document;
    DrawingView::Look look{};
    bool previewOnly = false;

    // ---- Camera
    View camera() const;
    enum class Step { Own, Running }; // running: of a wheel or a drag, one step back for all of them
    void setCamera(const View &camera, Step step = Step::Own);
    bool previousCamera();
    void zoom(double factor, Point about, Step step = Step::Own);
    void show(const Box &box, const Transform &upright = {}); // of the drawing, turned like that
    void showAll();
    void resized(QSize before);
    void dragFrom(QPointF &held); // the view follows the pointer, which took it up there
    double ratio() const;         // device pixels to one of the widget
    QSize deviceSize() const;
    SpaceId paper() const; // the space that the active layout shows
    using Workspace = std::pair<SpaceId, Id>;
    Workspace workspace() const; // the layout's space, and the viewport that is worked in
    const Viewport *viewport() const;
    Transform paperToDevice() const;
    Transform toDevice() const; // from the space that is worked in
    double pixelSize() const;   // drawing units to one of the widget
    double unitsPerMm() const;

    // ---- Pointer
    struct Pointer {
        QPointF pixel{-1, -1}, pressed{}; // where it is, and where the left button went down
        bool inside = false;
        Point raw{}, at{};
        std::optional<Snapped> snapped{};
    } pointer;
    void follow(); // the pointer, the camera or what counts for them has changed
    void track();  // what the pointer means to the input that waits
    bool dragging() const { return (pointer.pixel - pointer.pressed).manhattanLength() > 5; } // away from the press
    Point guided(const std::optional<Snapped> &snapped) const;
    Point typedFrom() const;
    Point typedTo(double distance) const; // so far from there, towards the pointer
    Point alongPolar(Point from, Point to) const;
    std::vector<Id> at(Point point, const Filter &filter, std::optional<int> aperture) const;
    // Between two points as the user sees it: parallel to the screen, however the view is turned.
    std::vector<Point> windowBetween(Point a, Point b) const;
    std::vector<Id> in(const std::vector<Point> &window, Reach reach, const Filter &filter) const;
    std::vector<Id> shownOf(std::vector<Id> found) const;
    // Each behind what belongs to it: by the program's word, and a viewport's outline.
    std::vector<Id> withPartners(std::vector<Id> ids, const std::function<std::vector<Id>(Id)> &linked) const;
    std::vector<Id> partners(Id id, const std::function<std::vector<Id>(Id)> &linked) const {
        std::vector<Id> all = withPartners({id}, linked);
        all.pop_back();
        return all;
    }
    std::optional<Snapped> snap(Point near, std::uint32_t kinds, std::optional<Point> from) const;

    // ---- Inputs
    bool wait(Input &input); // false: no value
    void end(Input &input, Input::End how);
    Input &top() const;
    void showPrompt();
    bool asking() const { return !inputs.empty(); }
    bool ending() const { return asking() && top().end != Input::End::Waiting; } // but has not returned yet
    bool busy() const { return ending() || (view && view->busy && view->busy()); }
    bool listens() const { return (asking() || top().asksPoint) && !ending(); } // typed answers have a taker
    void interrupt();
    void endAll();
    bool type(const QString &text);
    bool give(Point at, bool relative);
    bool give(double number);
    bool undoAnswer();
    bool redoAnswer();
    void refuse();
    void rememberPoint(Point point); // the document's last point
    Answers answers{*this};
    EarlyEvents early{*this};
    LastInput last;
    bool stopped = false, deleteWhenFree = false;

    // ---- Events
    void mouse(QMouseEvent &event);
    void wheel(QWheelEvent &event);
    void key(QKeyEvent &event);
    void left();
    std::optional<Point> exact; // of the mouse event that is on its way
    void refresh();             // repaint what lies over the picture
    void refreshBackdrop();
    void repaintPicture() { shown->invalidate(); }

    // ---- Painting, in device pixels
    void paint(QPainter &painter);
    QImage picture();
    Paint paintOptions() const;
    QColor contrast() const;
    // Drawn one after the other: the first one is a rim that sets the second off from a scanned plan or a filled area.
    std::array<QPen, 2> pens() const;
    QPointF pixel(Point point) const { return device(toDevice()(point)); }
    static QPointF device(Point point) { return {point.x, point.y}; }
    void paintEntities(QPainter &painter, std::span<const Entity> entities, QColor color, const Transform &moved = {});
    void paintMarked(QPainter &painter, std::span<const Entity> entities); // wide lines, and nothing is covered
    void paintHighlight(QPainter &painter, std::span<const Id> ids);
    std::vector<Entity> entities(std::span<const Id> ids) const;
    void dropMissing(std::vector<Id> &ids) const; // removes ids of erased entities

    struct Layer {
        std::vector<Entity> entities;
        QColor color;
    };
    std::map<QString, Layer> transients;
    std::vector<Id> highlight;
    std::map<Workspace, std::vector<Id>> grips;
    std::vector<Id> &gripsHere();
    static constexpr std::size_t mostGrips = 1000; // larger selections are only highlighted
    std::vector<Id> selectedBefore;                // by the last selection: PREV

private:
    void apply(const View &camera);
    void added(const Entity &entity, SpaceId space) override { touched(entity, space); }
    void changed(const Entity &before, const Entity &after, SpaceId space) override;
    void removed(const Entity &entity, SpaceId space) override;
    void tablesChanged() override;
    void settingsChanged() override;
    void hiddenChanged() override;
    void undone() override;
    void replaced() override;
    void touched(const Entity &entity, SpaceId space);
    void content(); // everything may have changed

    void guarded(const std::function<void()> &run);
    bool answerTyped(const std::function<bool(Input &)> &answer); // false when the input has no use for it
    void clicked(QMouseEvent &event);
    void doubleClicked();

    void paintBackdrop();
    void paintGrid(QPainter &painter) const;
    void paintAxes(QPainter &painter) const;
    void paintSheet(QPainter &painter) const;
    void paintGrips(QPainter &painter) const;
    void paintPointer(QPainter &painter) const;
    void paintSnap(QPainter &painter, const Snapped &snapped) const;
    void clipToViewport(QPainter &painter) const;

    std::unique_ptr<Idle> idle;
    std::vector<Input *> inputs;

    std::unique_ptr<Picture> shown;
    std::unique_ptr<Snapper> snapper;
    QImage backdrop; // picture, grid, highlight, transients and grips
    bool backdropStale = true;
    std::map<Workspace, std::vector<View>> earlier;
    QElapsedTimer sinceRunning;
    std::optional<QPointF> dragged; // by the middle button
    QSize windowSize;               // and the view's corner in it, when the view last changed its size
    QPoint cornerInWindow;
    QTimer resting;         // until the name of a snap is shown
    Settings seen{};        // the document's, before the next change
    std::vector<Id> tinted; // the large selection in the picture
    IdSet tint;
    int changes = 0;         // since the last picture
    bool gripsStale = false; // some may be gone from the drawing
};

} // namespace engine
