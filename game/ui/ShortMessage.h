#pragma once

#include "engine/animation/Tween.h"
#include "engine/ui/Label.h"
#include "game/ui/SmoothActiver.h"

// A few words that rise and fade, at a place on the screen or in the world:
//
//   ShortMessage::Show(text, 26, 2).SetWorldPosition(where);
//   ShortMessage::Show(text, 36, 2).SetFullScreenMode(ShortMessage::Bottom);
class ShortMessage : public Component {
    COMPONENT(ShortMessage, Component)

public:
    // It takes the place of the one before. While a scene loads nobody sees it, but it can be used all the same.
    static ShortMessage& Show(const std::string& text, float fontSize, double hideTime);
    // At the bottom of the screen, why something can't be done. The text may name something as {0}.
    static void Refuse(const std::string& textKey, const std::string& name = "");

    // As a band over the whole width, at a height from the screen's middle.
    enum Height { Top, Center, Bottom };
    ShortMessage& SetFullScreenMode(Height height);
    ShortMessage& SetFullScreenMode(float y);
    ShortMessage& SetWorldPosition(Vec2 position);
    ShortMessage& SetLocalPosition(Vec2 position);

private:
    void Created() override;
    void Begin(const std::string& text, float fontSize, double hideTime);
    Routine Place();
    Routine Hide(double hideTime);
    void SetWide(bool wide);

    Ref<Label> message;
    Ref<SceneObject> fullScreenBackground;
    SmoothActiver* fader = nullptr; // on the same object
    std::optional<Tween> rise;
};
