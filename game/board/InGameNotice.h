#pragma once

#include "engine/animation/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/Hooks.h"
#include "game/core/Timers.h"

// Something in the town will be done while the player is on the board.
struct InGameNoticeData {
    Instant time;
    std::string itemKey = "InGameNoticeItem_Blue"; // the layout
    std::string iconKey, message;
    std::function<void()> onShortcut; // leads there
};

// Tells the player of it at its time, above the board. It looks out from behind the sign that stands for what is on, or
// from the screen's edge while there is none.
class InGameNotice : public Component {
    COMPONENT(InGameNotice, Component)

public:
    // Whoever has something under way says so when the board opens.
    inline static Hooks<std::vector<InGameNoticeData>()> underWay;

private:
    void Started() override;
    void LateUpdate() override;
    Routine ShowInTime(InGameNoticeData notice);
    void ShowNoticeItem(const InGameNoticeData& notice);

    Ref<SceneObject> sign;
    Vec2 behindSign; // its own place there
};

// It slides in, folds to a tab after a while, and comes out once more when that is tapped. Then a tap leads there.
class InGameNoticeItem : public Component {
    COMPONENT(InGameNoticeItem, Component)

public:
    void Show(const InGameNoticeData& notice);
    void Hide();
    bool IsHiding() const { return isHiding; }

private:
    Routine SlideIn();
    Routine Unfold();
    Tween Slide(float hiddenWidth);
    Tween TakeRoom(float height);
    void OnClick();

    Ref<SceneObject> panel;
    Ref<Image> icon;
    Ref<Label> message;
    Vec2 tabSize{80, 22}; // what is seen of it when folded; many make a pile, or they would cover the board
    std::function<void()> onShortcut;
    RoutineHandle routine;
    bool isFolded = false, isHiding = false;
};
