#pragma once

#include "engine/ui/UiEvents.h"

// Something to press. It gives way under the finger and springs back.
class Button : public Component, public IPointerDown, public IPointerUp, public IPointerClick {
    COMPONENT(Button, Component)

public:
    Event<> click;
    bool usable = true; // otherwise it looks grey and does nothing, but still covers what lies behind

    float pressedScale = 0.93f;

    // Each click on any button, for the sound that they share.
    inline static Event<Button&> anyClick;

    void PointerDown(Pointer& pointer) override;
    void PointerUp(Pointer& pointer) override {
        if (finger == pointer.finger) finger = -1;
    }
    void PointerClick(Pointer& pointer) override;

protected:
    void Created() override { TakeTouches(*object); }
    void Animate() override;
    void BeginDraw(Painter& painter) override;
    void Disabled() override;

private:
    int finger = -1;
    float scale = 1, speed = 0;
};

// A button that is on or off.
class Toggle : public Button {
    COMPONENT(Toggle, Button)

public:
    Event<bool> changed;
    Ref<SceneObject> mark; // there while it is on
    Ref<SceneObject> knob; // slides to the right end while it is on

    bool On() const { return on; }
    void SetOn(bool on);
    // Tells nobody.
    void SetOnQuietly(bool on);

    void PointerClick(Pointer& pointer) override;

protected:
    void Created() override {
        Button::Created();
        SetOnQuietly(on);
    }
    void Animate() override;

private:
    void PlaceKnob(float share);

    bool on = false;
};
