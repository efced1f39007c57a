/*
 * Shrinks a button while a finger holds it, lets it spring back, and keeps a toggle's mark and
 * knob in step with its state. PointerDown stores the finger, Animate turns that into a scale, and
 * BeginDraw applies the scale to the painter. Toggle adds its own state and runs the button's
 * steps too.
 */
#include "engine/ui/Button.h"

#include "engine/scene/Camera.h"
#include "engine/scene/Time.h"

REGISTER(Button, click, usable, pressedScale)
REGISTER(Toggle, on, mark, knob, changed)

void Button::PointerDown(Pointer& pointer) {
    if (!usable) return;
    finger = pointer.finger;
    // With 0.93 this starts at 0.958; the minimum keeps a button that is already smaller from
    // jumping up.
    scale = std::min(scale, Mix(1.f, pressedScale, 0.6f)); // seen in this very frame
}

void Button::PointerClick(Pointer&) {
    if (!usable) return;
    anyClick(*this);
    click();
}

void Button::Animate() {
    const Input::Finger* pressing = finger < 0 ? nullptr : Input::Find(finger);
    bool down = pressing && object->LocalRect().Grown(20).Contains(Camera::Inside(*object, pressing->at));
    float target = down ? pressedScale : 1;
    if (scale == target && speed == 0) return;
    // A soft spring, in steps short enough to stay calm in long frames.
    constexpr float step = 1 / 120.f, stiffness = 700, friction = 24;
    for (float left = std::min(Time::realDelta, 0.1f); left > 0; left -= step) {
        float time = std::min(left, step);
        speed += ((target - scale) * stiffness - speed * friction) * time;
        scale += speed * time;
    }
    // Lands exactly on the target, since the early return above compares for equality.
    if (std::abs(scale - target) < 0.0005f && std::abs(speed) < 0.01f) scale = target, speed = 0;
}

void Button::BeginDraw(Painter& painter) {
    if (!usable) { // pale as sand, whatever its colour
        painter.state.grey = 1;
        painter.state.flash = 0.4f;
        painter.state.tint = painter.state.tint * Color::Hex(0xFFF6E6);
    }
    if (scale == 1) return;
    Vec2 centre = object->LocalRect().Centre();
    // The shift holds the centre still: at scale 0.9 a centre at 50 goes to 45 + 5.
    painter.state.place = painter.state.place * Matrix{{scale, 0}, {0, scale}, centre * (1 - scale)};
}

void Button::Disabled() {
    finger = -1;
    scale = 1;
    speed = 0;
}

void Toggle::SetOn(bool turnOn) {
    if (on == turnOn) return;
    on = turnOn;
    if (mark) mark->SetActive(on);
    changed(on);
}

void Toggle::SetOnQuietly(bool turnOn) {
    on = turnOn;
    if (mark) mark->SetActive(on);
    PlaceKnob(on);
}

// Turns first, so that those who hear the click already read the new state.
void Toggle::PointerClick(Pointer& pointer) {
    if (usable) SetOn(!on);
    Button::PointerClick(pointer);
}

void Toggle::Animate() {
    Button::Animate();
    // The exponent makes the slide independent of frame length: two frames of 0.01 s go as far as
    // one of 0.02 s.
    if (knob) PlaceKnob(Mix(knob->anchorMin.x, float(on), 1 - std::exp(-20 * Time::realDelta)));
}

// It keeps the same distance from either end.
void Toggle::PlaceKnob(float share) {
    if (!knob) return;
    if (std::abs(share - float(on)) < 0.002f) share = on;
    knob->anchorMin.x = knob->anchorMax.x = knob->pivot.x = share;
}
