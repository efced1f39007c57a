/*
 * Shows one parcel and makes sure that it is unpacked before the popup goes. Init fills it and
 * sets a CloseBan; the button or Close leads to OnClickReceive, and Unpack books the parcel, plays
 * the stamps, lifts the ban and closes.
 */
#include "game/events/gifts/UIPopupSurvival.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Layout.h"
#include "game/core/TextHelper.h"
#include "game/events/gifts/SurvivalRewardManager.h"
#include "game/platform/SoundManager.h"
#include "game/town/post/PostBoxPresents.h"

REGISTER(UIPopupSurvival, sender, beside, text, senderName, stamps, receive, OnClickReceive)

void UIPopupSurvival::Init(const SurvivalInfo& its) {
    // Only the address is kept, so the row has to outlive the popup, as the manager's rows do.
    info = &its;
    ban.emplace(*this);
    const bool isOfStory = info->type == SurvivalRewardType::SURVIVAL;
    SetTitle(isOfStory ? TextHelper::GetFormatText("n_days", info->period) : TextHelper::GetText(info->id + "_title"));
    // The story's texts go by the number of days, the others by id: a period of 7 asks for
    // survival_7.
    text->text = TextHelper::GetText(isOfStory ? fmt::format("survival_{}", info->period) : info->id + "_info");
    sender->SetFigure(info->sender);
    sender->Play("idle", Skeleton::Loop);
    senderName->text = TextHelper::GetText("character_name_" + info->sender);
    for (auto& picture : info->beside) Layouts::Create("gifts/Beside", beside, {{"picture", picture}});
    stamps->Show(PostBoxPresents::WhatIsNew(info->reward));
}

// There is one button, and it unpacks. So does the back key.
void UIPopupSurvival::Close() { receive->Active() ? OnClickReceive() : UIPopupBase::Close(); }

void UIPopupSurvival::OnClickReceive() {
    // Hidden before the routine starts, so that a second press can't unpack again and the Close at
    // the end reaches the base class.
    receive->SetActive(false);
    StartRoutine(Unpack());
}

// The stamps come off one after the other and go where they belong.
Routine UIPopupSurvival::Unpack() {
    const Earned won = SurvivalRewardManager::Instance().Receive(*info);
    for (auto& [item, icon] : stamps->Views()) {
        SoundManager::PlayEffect(SoundId::EFFECT_object_pop);
        // Each stamp takes 0.28 seconds and the next starts after 0.12, so they overlap. The
        // callback has its own copy of the pointer, as the loop's is gone by then.
        Tween::Scale(*icon, 1.15f, 0.12f).Then([icon = icon] { Tween::Scale(*icon, 0, 0.16f); });
        co_await Seconds(0.12);
    }
    co_await won.Fly(stamps->Views());
    // The ban has to go before Close.
    ban.reset();
    Close();
}
