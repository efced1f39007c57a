#pragma once

#include "engine/ui/UiEvents.h"

// Shows a share from 0 to 1 as the width of its bar, which grows smoothly.
class ProgressBar : public Component {
    COMPONENT(ProgressBar, Component)

public:
    Ref<SceneObject> bar; // at the left of what it fills; its distance from there is kept at both ends

    float Value() const { return value; }
    void SetValue(float value) { this->value = std::clamp(value, 0.f, 1.f); }
    // Without the bar's moving there.
    void ForceValue(float value);

protected:
    void Created() override { ForceValue(value); }
    void Animate() override;
    void Arrange() override;

private:
    float value = 0, shown = 0;
};

// A bar that is set by touch.
class Slider : public ProgressBar, public IPointerDown, public IDrag {
    COMPONENT(Slider, ProgressBar)

public:
    Ref<SceneObject> handle; // stands at the bar's end
    Event<float> changed;    // by the player

    void PointerDown(Pointer& pointer) override { Drag(pointer); }
    void Drag(Pointer& pointer) override;

protected:
    void Created() override {
        TakeTouches(*object);
        ProgressBar::Created();
    }
    void Arrange() override;
};
