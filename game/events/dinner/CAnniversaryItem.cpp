/*
 * Draws one seat: its guest, his plates with each dish wanted, here or eaten, and his tip. Init
 * copies the guest out of the event data; a click on a dish that is here goes up to the popup's
 * Serve, which comes back with Eat. The seat works on its own copy, so a guest can finish his meal
 * on screen after the data has moved on, until ChangeOver calls Init again.
 */
#include "game/events/dinner/CAnniversaryItem.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Layout.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/economy/RewardHelpPopups.h"
#include "game/events/dinner/AnniversaryEventManager.h"
#include "game/events/dinner/UIPopupAnniversary.h"

REGISTER(CAnniversaryItem, guests, plates, tip, tipLooks, OnClickReward)

void CAnniversaryItem::Init(int its) {
    seat = its;
    guest = AnniversaryEventManager::Instance().EventData().guests.at(seat);
    tip->Show(guest.reward);
    ShowGuest();
    Refresh();
}

void CAnniversaryItem::ShowGuest() {
    auto& dinner = AnniversaryEventManager::Instance().EventData();
    const bool isAtTable = seat + 1 < int(dinner.guests.size());
    // The last seat goes by blockMissionCompleteCount, the others share the course step. The
    // remainder lets the figures come round: with 4 children, number 5 shows child 1.
    const int number = isAtTable ? dinner.currentExchangeCoinStep : dinner.blockMissionCompleteCount;
    for (int i = 0; i < guests->ChildCount(); ++i) guests->Child(i)->SetActive(i == number % guests->ChildCount());
}

void CAnniversaryItem::Refresh() {
    enum { Wanted, Here, Eaten };
    for (int dish = 0; dish < int(guest.requireblocks.size()); ++dish) {
        SceneObject& plate = *plates->Child(dish);
        const bool isHere = AnniversaryEventManager::HasDish(guest, dish);
        plate.Get<ObjectGroupActivate>()->SetActive(guest.report[dish] ? Eaten : isHere ? Here : Wanted);
        auto thing = plate.Get<UIRewardIcon>();
        thing->SetBlock(guest.requireblocks[dish]);
        // Cleared first, as a dish that was here at the last call may be gone by now.
        thing->SetOnClickAction({});
        if (isHere)
            thing->SetOnClickAction(
                {this, [this, dish] { object->GetAbove<UIPopupAnniversary>()->Serve(seat, dish); }});
    }
    tipLooks->SetActive(IsFull());
    for (auto eyes : guests->AllBelow<ObjectGroupActivate>()) eyes->SetActive(IsFull());
}

// The dish flies up to him, he chews twice, and the plate is licked clean.
Routine CAnniversaryItem::Eat(int dish) {
    guest.report[dish] = true;
    SceneObject& plate = *plates->Child(dish);
    SceneObject& bite = Layouts::Copy(*plate.Get<UIRewardIcon>()->icon->object, &plate);
    bite.Get<Image>()->SetPicture(BlockResourceResolver::GetResourceID(guest.requireblocks[dish]));
    Refresh();
    plate.Get<AnimationPlayer>()->Play("PlateIsLicked");
    // Not awaited, so the bite shrinks during its flight, which takes the same 0.25 seconds.
    Tween::Scale(bite, 0.3f, 0.25f);
    const std::vector<Vec2> toMouth{bite.WorldPosition(), guests->WorldPosition()};
    co_await Tween::Fly(bite, toMouth, 0.25f);
    bite.Destroy();
    co_await guests->Get<AnimationPlayer>()->Play("GuestChews");
}

// Down under the table, and up again in another coat.
Routine CAnniversaryItem::ChangeOver(float delay) {
    co_await Seconds(delay);
    auto moves = guests->Get<AnimationPlayer>();
    co_await moves->Play("GuestDucks");
    // Figure, plates and tip are swapped between the two clips, while he is down.
    Init(seat);
    co_await moves->Play("GuestComesUp");
}

void CAnniversaryItem::OnClickReward() { TellAbout(guest.reward); }
