#pragma once

#include "engine/ui/LayoutElement.h"
#include "engine/ui/UiEvents.h"

#include <vector>

// Moves its content, which is larger than the window it is seen through: the content's parent. A drag along an axis on
// which it has nothing to move goes to the next view above. With a SizeFitter it is as large as its content, or as
// there is room for.
class ScrollView : public Component,
                   public IDrag,
                   public IBeginDrag,
                   public IEndDrag,
                   public IScroll,
                   public IMeasured {
    COMPONENT(ScrollView, Component)

public:
    Ref<SceneObject> content;
    bool horizontal = false, vertical = true;
    bool elastic = true; // it can be pulled beyond its ends, and springs back
    bool inertia = true;

    // Each move of the content, whoever moved it. Gives the new position.
    Event<Vec2> moved;

    // Which part of the content shows: 0 is the left or lower end, 1 the right or upper one.
    Vec2 Position() const;
    void SetPosition(Vec2 position);
    void SetPosition(Axis axis, float position);
    // The position that has something of the content in the middle, as far as the ends allow.
    Vec2 PositionOf(const SceneObject& item) const;

    bool Dragging() const { return finger >= 0 && !takesDrag; }
    // Ends the drag and all movement.
    void Stop();

    void PrepareDrag(Pointer& pointer) override;
    bool MovesAlong(Axis axis) const override { return CanMove(axis) || ViewAbove(axis); }
    void BeginDrag(Pointer& pointer) override;
    void Drag(Pointer& pointer) override;
    void EndDrag(Pointer& pointer) override;
    void Scroll(Pointer& pointer) override;
    Wish Measure(Axis axis) override;

protected:
    void Created() override { TakeTouches(*object); }
    void LateUpdate() override;
    void Arrange() override;
    void Disabled() override { Stop(); }

private:
    Rect Window() const { return content->Parent()->LocalRect(); }
    Rect ContentArea() const; // in the window's space
    bool Scrolls(Axis axis) const { return axis == Axis::Horizontal ? horizontal : vertical; }
    bool CanMove(Axis axis) const;
    // How far the content would have to move to lie within its ends.
    Vec2 Beyond() const;
    void Glide(Axis axis, float seconds);
    void TellMoved();
    void PinStart();
    ScrollView* ViewAbove(Axis axis) const; // the next one that can move that way

    int finger = -1; // that drags
    Vec2 grip;       // from the finger to the content's place
    Vec2 speed, wheelWay;
    bool placed = false;
    Vec2 toldPosition, toldSize;
    Ref<ScrollView> takesDrag;

    struct Sample {
        double time;
        Vec2 position;
    };
    std::vector<Sample> samples; // of the last moments of a drag
    void ForgetOldSamples();
};

// Shows which part of a view's content is seen, and moves it.
class ScrollBar : public Component, public IDrag {
    COMPONENT(ScrollBar, Component)

public:
    Ref<ScrollView> view;    // by itself that around it
    Ref<SceneObject> handle; // stretched along its parent
    Axis axis = Axis::Vertical;

    void Drag(Pointer& pointer) override;

protected:
    void Created() override;
    void Arrange() override;
};
