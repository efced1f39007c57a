#pragma once

#include "engine/animation/ClipPlayer.h"
#include "game/economy/RewardIcons.h"
#include "game/economy/UIRewardRow.h"
#include "game/events/dinner/AnniversaryEventData.h"
#include "game/ui/Widgets.h"

// A place at the table: who sits there, his three plates, and what he will leave.
class CAnniversaryItem : public Component {
    COMPONENT(CAnniversaryItem, Component)

public:
    void Init(int seat);
    void Refresh(); // whether his dishes are there

    // He has been given one. Whoever is full stays until somebody else takes his place.
    Routine Eat(int dish);
    Routine ChangeOver(float delay);
    bool IsFull() const { return guest.IsFull(); }
    Vec2 TipPosition() const { return tip->object->WorldCentre(); }

private:
    void ShowGuest();
    void OnClickReward();

    Ref<SceneObject> guests; // all who will ever sit there; one shows
    Ref<SceneObject> plates;
    Ref<UIRewardRow> tip;
    Ref<ObjectGroupActivate> tipLooks;

    int seat = 0;
    AnniversaryGuest guest;
};
