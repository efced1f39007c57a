#pragma once

#include "engine/draw/Painter.h"
#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/LayoutElement.h"

#include <map>
#include <vector>

// A finger or the mouse, from its press to its release.
struct Pointer {
    int finger = 0;
    Vec2 at;    // the screen's pixels, y up
    Vec2 moved; // since the event before
    Vec2 pressedAt;
    float notches = 0; // of the wheel
    bool dragging = false;
    bool mayClick = true; // a handler may clear it

private:
    friend class UiEvents;
    Ref<SceneObject> pressed, clicked, dragged; // whose handlers have it
};

// What components implement to hear of touches. Each event goes to the nearest object, from the touched graphic up,
// that has a handler, and there to all of them. They can be called by code too, to pass an event on.
struct IPointerDown {
    virtual ~IPointerDown() = default;
    virtual void PointerDown(Pointer& pointer) = 0;
};
// To the object that heard of the press, wherever the finger is now; also when a drag takes over.
struct IPointerUp {
    virtual ~IPointerUp() = default;
    virtual void PointerUp(Pointer& pointer) = 0;
};
// Pressed and let go on the same object, without a drag.
struct IPointerClick {
    virtual ~IPointerClick() = default;
    virtual void PointerClick(Pointer& pointer) = 0;
};
struct IDrag {
    virtual ~IDrag() = default;
    virtual void Drag(Pointer& pointer) = 0;
    // With the press, when it isn't known yet whether there will be a drag.
    virtual void PrepareDrag(Pointer&) {}
    // Whether a finger that goes this way drags. One that doesn't may still click.
    virtual bool MovesAlong(Axis) const { return true; }
};
struct IBeginDrag {
    virtual ~IBeginDrag() = default;
    virtual void BeginDrag(Pointer& pointer) = 0;
};
struct IEndDrag {
    virtual ~IEndDrag() = default;
    virtual void EndDrag(Pointer& pointer) = 0;
};
struct IScroll {
    virtual ~IScroll() = default;
    virtual void Scroll(Pointer& pointer) = 0;
};

// Turns fingers, mouse and wheel into events of the UI. What the player sees is what he touches: the graphics of the
// last drawn frame, the topmost first. Made beside the world.
class UiEvents : public Object {
public:
    explicit UiEvents(World& world);

    // How far a finger moves before it drags, in units: a thumb rolls a little when it taps.
    static constexpr float dragThreshold = 16;
    inline static bool mayDrag = true; // otherwise no drag begins; clicks still work

    // What can be touched at a point of the screen, the topmost first.
    static std::vector<Graphic*> At(Vec2 screen);
    static bool IsPointerOverUi(Vec2 screen) { return !At(screen).empty(); }

    // Many tap twice by habit, or go on tapping while they wait. They mean what lay there when they began, so whatever
    // has come under the thumb since takes no taps until it pauses, or has gone on for so long that it must mean that.
    static bool IsMeant(Vec2 screen);
    // What he has just tapped would do something else now. Even that takes no taps until then, or for a second.
    static void ExpectPause();

private:
    void Send();
    void Press(const Input::Touch& touch);
    void Move(Pointer& pointer, Vec2 to);
    void Release(Pointer& pointer, bool lost);
    void Scroll(const Input::Wheel& wheel);

    struct Target {
        Ref<Graphic> graphic;
        Rect area, clip;
        Matrix place;

        bool Covers(Vec2 screen) const { return clip.Contains(screen) && area.Contains(place.Inverse() * screen); }
    };
    // A thumb that taps: where, since when, until when its next tap goes on with that, and what there was before.
    struct Thumb {
        Vec2 at;
        double since, until;
        std::vector<Target> before;
        bool isDone = false; // even what it tapped would do something else now

        bool IsAt(Vec2 screen) const;
        bool Knows(Vec2 screen) const; // what lies there now
    };
    static void Prolong(Vec2 screen, double seconds);

    inline static std::vector<Target> targets; // the lowest first
    inline static std::vector<Thumb> thumbs;
    std::map<int, Pointer> pointers; // by finger
};
