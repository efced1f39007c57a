#pragma once

#include "engine/scene/Callback.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"

// Sizes and colours of the common button are values and styles of the house style with these names.
ENUM(ButtonSize, None, SS, MS, MM, ML, LS, LL, LM)
ENUM(ButtonColor, None, Green, Orange, Blue, Sand, Black, Red, BlueGreen, YellowGreen, Purple)

// The common button as code sees it; the layout "Button" has it at its root.
class UIButtonController : public Component {
    COMPONENT(UIButtonController, Component)

public:
    bool isClickSoundPlay = true;

    void SetText(const std::string& text);
    // In place of what it did before. It needs all fingers off the screen, so nobody presses two buttons at once.
    void SetOnClickAction(Callback<> action);
    bool ButtonEnabled() const { return GetButton().usable; }
    void SetButtonEnabled(bool enabled) { GetButton().usable = enabled; }

    void SetSize(ButtonSize size);
    void SetColor(ButtonColor color);

    // Below the scene's root without a parent, for those who move it where it belongs. None if the layout is wrong.
    static UIButtonController* Make(const std::string& layout, SceneObject* parent, const std::string& text,
                                    Callback<> action);
    static UIButtonController* MakeCommon(ButtonSize size, ButtonColor color, SceneObject* parent,
                                          const std::string& text, Callback<> action);

private:
    Button& GetButton() const { return object->GetOrAdd<Button>(); }

    Ref<Label> buttonText;
};
