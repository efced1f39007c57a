#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/ui/Image.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/economy/UIRewardRow.h"
#include "game/events/hotel/WeekendEventManager.h"
#include "game/ui/UIButtonController.h"
#include "game/ui/UIChip.h"
#include "game/ui/UIPopupBase.h"
#include "game/ui/Widgets.h"

// A room of the hotel, by its number.
class CombItem : public Component {
    COMPONENT(CombItem, Component)

public:
    void Init(int cell);
    void Refresh(); // unless it is asleep, or just falling so
    Playing Play(std::string_view clip) { return object->Get<AnimationPlayer>()->Play(clip); }

private:
    void OnClick();
    const HoneyCombCell& Cell() const;

    Ref<CanvasGroup> lamp;          // and all that can be seen while it is on
    Ref<ObjectGroupActivate> looks; // he misses something, or it is there
    Ref<Image> thing;
    Ref<SceneObject> asleep;
    int index = 0;
};

// The bees' hotel: the floor on which the player is, and what sleep brings there.
class UIPopupWeekendEvent : public UIPopupBase {
    COMPONENT(UIPopupWeekendEvent, UIPopupBase)

public:
    void Initialization() override;
    void Give(int cell);

private:
    void ShowFloor();
    void ShowSharePrize();
    void ShowNight(bool isNight, float seconds);
    void Say(const std::string& key);
    Routine Celebrate(WeekendDelivery given);
    Routine GoUp();
    void OnClickReceive();
    void OnClickShare();

    Ref<ObjectGroupActivate> looks; // in the evening, at night, and after the last floor
    Ref<CanvasGroup> night;
    Ref<SceneObject> house, upstairs, rooms;
    Ref<Label> words, signText;
    Ref<SceneObject> sign;
    Ref<UIRewardRow> signPrizes;
    Ref<UIChip> where, time, share;
    Ref<SceneObject> rows;
    Ref<UIButtonController> up;

    std::vector<CombItem*> items;
    Price upPrice; // that the player sees
    GoodsDisplaysAbovePopups counters;
};
