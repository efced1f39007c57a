#pragma once

#include "engine/input/InputActions.h"
#include "game/ui/UIPopupBase.h"

// A button for those who make the game: a tap does its words (Words.h). What they leave open, as "quest ?quest" does,
// he is asked for before. Whatever comes of it is told in a line at the bottom.
class UIDebugButton : public Component {
    COMPONENT(UIDebugButton, Component)

public:
    std::string name, does;

    void Tap();
};

// The way to their tools, in every scene: F4 shows it, and takes it away again.
class DebugMode : public Component {
    COMPONENT(DebugMode, Component)

public:
    inline static bool DebugEnable = false; // until the game ends

private:
    void Created() override;
    void Show() { content->SetActive(DebugEnable); }

    Ref<SceneObject> content;
    struct : InputActions {
        InputAction& toggle = Add(InputAction::Kind::Key, "F4");
    } keys;
};
