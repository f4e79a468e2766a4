// The points, entities and selections that a view asks for, and the idle state beneath them.
#pragma once

#include "view/core.h"

namespace engine {

class PointInput : public Input {
public:
    PointInput(ViewCore &core, const PointPrompt &asked);
    void moved() override;
    void pressed(Qt::KeyboardModifiers) override { given(core.pointer.at); }
    void released() override;
    bool given(Point at) override;
    bool given(double number) override;
    void drawingChanged() override { moved(); }
    void paint(QPainter &painter) override;

private:
    PointPrompt ask;
    std::vector<Entity> preview;
    Transform carried{};
};

class EntityInput : public Input {
public:
    EntityInput(ViewCore &core, const EntityPrompt &asked);
    void moved() override;
    void pressed(Qt::KeyboardModifiers) override;
    bool given(Point at) override;
    void drawingChanged() override { moved(); }
    void paint(QPainter &painter) override;

private:
    EntityPrompt ask;
    std::vector<Entity> hovered; // or what the program shows for it
};

// Click, window to the right, crossing to the left; by two clicks or by dragging.
class PickingInput : public Input {
public:
    using Input::Input;
    void moved() override;
    void pressed(Qt::KeyboardModifiers modifiers) override;
    void released() override;
    void drawingChanged() override;
    void paint(QPainter &painter) override;
    const std::vector<Id> *selected() const override { return &ids; }
    bool undoBegun() override;

protected:
    virtual void picked(std::vector<Id> found, bool takeOut) = 0;
    // Adds or takes out, with what belongs to each; true when that changed anything.
    bool change(std::vector<Id> found, bool takeOut, const std::function<std::vector<Id>(Id)> &linked);
    // Picks the entities found for the filter, or tells that they are locked.
    void pick(const std::function<std::vector<Id>(const Filter &)> &find);

    std::vector<Id> ids, hovered;
    Filter filter = SelectionPrompt::unlocked();
    std::optional<Point> corner{};
    bool takesOut = false;

private:
    void closeWindow();
    bool toTheRight() const;
    void pickNext(const std::vector<Id> &hits);
    std::vector<Id> below{}; // only hatches: a click takes one of them, a drag begins a window there
};

class SelectionInput : public PickingInput {
public:
    SelectionInput(ViewCore &core, const SelectionPrompt &asked);
    bool typed(const QString &text) override;
    void finish() override;
    bool undoBegun() override;
    void reopen(const Answer &before) override;
    bool answersItself() override;

private:
    void picked(std::vector<Id> found, bool takeOut) override;
    SelectionPrompt ask;
    Selected picks{{}}; // none at first
};

// While nothing is asked: entities are selected to show their grips, and changed by them.
class Idle : public PickingInput {
public:
    using PickingInput::PickingInput;
    void moved() override;
    void pressed(Qt::KeyboardModifiers modifiers) override;
    void released() override;
    void finish() override {}
    void cancel() override;        // a begun window or grip, or else the selection
    bool given(Point at) override; // a held grip goes there
    bool given(double number) override { return given(core.typedTo(number)); }
    bool undoBegun() override { return drop(); }
    bool drop(); // the first two only
    bool holds(Id id) const { return std::ranges::find(held, id, &Held::id) != held.end(); }
    bool away() const { return !held.empty() && where != core.workspace(); } // what it holds lies in another layout
    void paint(QPainter &painter) override;
    const std::vector<Id> *selected() const override { return nullptr; } // shown with their grips

private:
    void picked(std::vector<Id> found, bool takeOut) override;
    void hold(Point at);
    void moveGrips(Point to);

    struct Held {
        Id id;
        int grip;
        bool moves;
    };
    std::vector<Entity> changedBy(const Held &grip, Point to) const;
    std::vector<Held> held; // grips at one place are moved together
    ViewCore::Workspace where;
    std::vector<Entity> preview;
};

class PanInput : public Input {
public:
    using Input::Input;
    void moved() override;
    void pressed(Qt::KeyboardModifiers) override { last = core.pointer.pixel; }
    void released() override { last.reset(); }

private:
    std::optional<QPointF> last;
};

} // namespace engine
