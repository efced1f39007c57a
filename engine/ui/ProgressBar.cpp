/*
 * Sizes a bar by a shown share that runs after the set value, and lets a finger on the track set
 * that value.
 */
#include "engine/ui/ProgressBar.h"

#include "engine/scene/Camera.h"
#include "engine/scene/Time.h"

REGISTER(ProgressBar, value, bar)
REGISTER(Slider, handle, changed)

void ProgressBar::ForceValue(float to) {
    SetValue(to);
    shown = value;
}

void ProgressBar::Animate() {
    // The gap falls to about 37 percent in each tenth of a second, whatever the frame rate.
    shown = Mix(value, shown, std::exp(-10 * Time::delta));
    if (std::abs(shown - value) < 0.001f) shown = value;
}

void ProgressBar::Arrange() {
    if (!bar) return;
    // Never shorter than high, or its round ends would be cut.
    float room = bar->Parent()->RectSize().x - 2 * bar->position.x, least = std::min(bar->RectSize().y, room);
    bar->SetActive(shown > 0);
    bar->size.x = Mix(least, room, shown);
}

void Slider::Drag(Pointer& pointer) {
    if (!bar) return;
    SceneObject& track = *bar->Parent();
    // With a track from 0 to 200, the bar at 4 and 20 high, the finger's range is 14 to 186, just
    // where Arrange puts the handle for 0 and 1.
    Rect room = track.LocalRect().Grown(-bar->position.x - bar->RectSize().y / 2);
    float share = (Camera::Inside(track, pointer.at).x - room.min.x) / std::max(room.Width(), 1.f);
    float before = Value();
    ForceValue(share);
    if (Value() != before) changed(Value());
}

void Slider::Arrange() {
    ProgressBar::Arrange();
    if (bar && handle) handle->position.x = bar->position.x + bar->size.x - bar->RectSize().y / 2;
}
