#pragma once

#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/economy/UserGoodsKind.h"

#include <optional>
#include <queue>

// Shows in the HUD how much of one kind of goods the player has. While rewards fly to it, it is paused, and each one
// that arrives applies the value that it brings. TagRegistry knows it as "Coin_Display", "Energy_Display" ...
class UIGoodsDisplay : public Component {
    COMPONENT(UIGoodsDisplay, Component)

public:
    virtual UserGoodsKind GoodsType() const = 0;

    // Where a reward flies to, in the world; zero without an icon.
    Vec2 IconPosition() const { return iconRect ? iconRect->WorldCentre() : Vec2(); }
    Vec2 IconSize() const { return iconRect ? iconRect->RectSize() : Vec2(); }

    // Counted. A pause that nobody lifts ends by itself after ten seconds, unless this is off.
    bool IsDisplayPause() const { return pauses > 0; }
    void SetDisplayPause(bool pause);
    bool enableMissingPauseChecking = true;
    // The next one of the changes that came in during the pause.
    void ApplyChangedValue();

    // Something has arrived.
    void GetAnimation();

    // Whether a tap leads to more of it.
    bool CanTouch() const { return canTouch; }
    void SetCanTouch(bool touch);

    // Counted too: what shows rewards lifts it above popups meanwhile.
    bool IsAbovePopup() const { return liftings > 0; }
    void Lift(SceneObject* above);
    bool Lower(); // true once it is back in its place

protected:
    void Created() override;
    void Enabled() override;
    void Started() override;

    virtual void ShowValue(int value, bool animated) = 0;
    void Refresh(); // whatever has happened counts at once

private:
    virtual void OnClick();
    void Change(int to);
    void Play(std::string_view trigger);
    Routine EndMissingPause();

    Ref<SceneObject> iconRect, touchPart, parent;
    bool canTouch = true;
    int displayed = 0, pauses = 0, liftings = 0;
    std::queue<int> changedValues; // during the pause
    RoutineHandle pauseCheck;
};

class UIGoodsDisplay_Text : public UIGoodsDisplay {
    COMPONENT(UIGoodsDisplay_Text, UIGoodsDisplay)

public:
    UserGoodsKind GoodsType() const override { return goodsType; }

protected:
    void ShowValue(int value, bool animated) override;

    UserGoodsKind goodsType = UserGoodsKind::None;
    Ref<Label> count;

private:
    void Write(int value);

    int written = 0;
    std::optional<Tween> counting;
};

// The points of the gamble event, with the picture that the running one gives them.
class UIGoodsDisplay_GamblePoint : public UIGoodsDisplay_Text {
    COMPONENT(UIGoodsDisplay_GamblePoint, UIGoodsDisplay_Text)

private:
    void Enabled() override;
    Routine ShowIcon();

    Ref<Image> pointIcon;
};
