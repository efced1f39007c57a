#pragma once

#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "engine/ui/Label.h"
#include "game/core/UserGoodsKind.h"

#include <optional>
#include <queue>

// Shows in the HUD how much of one kind of goods the player has. While rewards fly to it, it is paused, and each one
// that arrives applies the value that it brings. TagRegistry knows it as "Coin_Display", "Energy_Display" ...
class UIGoodsDisplay : public Component {
    COMPONENT(UIGoodsDisplay, Component)

public:
    virtual UserGoodsKind GoodsType() const = 0;
    // Of the scene, or none.
    static UIGoodsDisplay* Find(UserGoodsKind kind);

    // Where a reward flies to, in the world; zero without an icon.
    Vec2 IconPosition() const { return iconRect ? iconRect->WorldCentre() : Vec2(); }
    Vec2 IconSize() const { return iconRect ? iconRect->RectSize() : Vec2(); }

    bool IsDisplayPause() const { return pauses > 0; }
    // The next one of the changes that came in during the pause.
    void ApplyChangedValue();

    // Something has arrived.
    void GetAnimation();

    bool IsAbovePopup() const { return liftings > 0; }

protected:
    // It only counts then, but for the shop, which moves to what is tapped.
    bool IsOverPopup() const;
    void Created() override;
    void Enabled() override { Refresh(); }
    void Started() override;

    virtual void ShowValue(int value, bool animated) = 0;
    void Refresh(); // whatever has happened counts at once

private:
    friend class GoodsDisplaysAbovePopups;
    friend class WaitingCounters;
    virtual bool CanTouch() const; // whether a tap leads to more of it
    virtual void OnClick();
    void SetPause(bool pause);
    void Lift(int by);
    void RefreshTouch();
    void Change(int to);
    void Play(std::string_view trigger);

    Ref<SceneObject> iconRect, parent;
    Ref<SceneObject> touchPart, abovePart; // there while a tap leads somewhere, and while it is above popups
    int displayed = 0, pauses = 0, liftings = 0;
    std::queue<int> changedValues; // during the pause
};

// Lets counters wait for what flies to them, which is given after that. They go on when it has arrived, or when this
// ends. With infinite energy the counter of energy waits, and so does its time.
class WaitingCounters {
public:
    explicit WaitingCounters(const std::vector<UserGoodsKind>& kinds);
    WaitingCounters(const WaitingCounters&) = delete;
    WaitingCounters& operator=(const WaitingCounters&) = delete;
    ~WaitingCounters();

    void Arrive(UserGoodsKind kind); // one of them

private:
    std::vector<std::pair<UserGoodsKind, Ref<UIGoodsDisplay>>> waiting;
};

// Keeps counters bright above all popups while it lives.
//
//   GoodsDisplaysAbovePopups counters; // in a routine, or as an optional member of a popup
class GoodsDisplaysAbovePopups {
public:
    explicit GoodsDisplaysAbovePopups(const std::vector<UserGoodsKind>& kinds = {
                                          UserGoodsKind::Exp, UserGoodsKind::Energy, UserGoodsKind::Coin,
                                          UserGoodsKind::Jewel});
    GoodsDisplaysAbovePopups(const GoodsDisplaysAbovePopups&) = delete;
    GoodsDisplaysAbovePopups& operator=(const GoodsDisplaysAbovePopups&) = delete;
    ~GoodsDisplaysAbovePopups();

private:
    std::vector<Ref<UIGoodsDisplay>> lifted; // the next scene has others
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
