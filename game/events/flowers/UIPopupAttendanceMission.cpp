/*
 * Draws the bed of flowers and lets the player look after today's one, while
 * AttendanceMissionEventManager keeps the count. Show fills the slots, and from then on Refresh
 * redraws everything from the manager, called by Watch twice a second. A click on the button leads
 * to Grow, which takes the step first and plays it afterwards, under a CloseBan that also holds
 * Watch off. The third step of a day is handed to UIOpenedFlower, and Grow waits until the player
 * has seen it.
 */
#include "game/events/flowers/UIPopupAttendanceMission.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Layout.h"
#include "engine/scene/Steps.h"
#include "game/board/BlockCountHelper.h"
#include "game/core/TextHelper.h"
#include "game/core/Timers.h"
#include "game/economy/RewardHelpPopups.h"
#include "game/events/flowers/AttendanceMissionEventManager.h"
#include "game/platform/SoundManager.h"
#include "game/town/post/PostBoxPresents.h"
#include "game/ui/UIChip.h"
#include "game/ui/UIManager.h"

REGISTER(UIAttendanceMissionRewardSlot, looks, prize, sprout, flower, OnClick)
REGISTER(UIOpenedFlower, sign, prizes, goOn, OnClick)
REGISTER(UIPopupAttendanceMission, garden, bed, steps, wants, signText, descText, flower, prize, button, eventTime,
         dayTime, OnClickPrize, OnClickMerge)

static AttendanceMissionEventManager& Flowers() { return AttendanceMissionEventManager::Instance(); }

static std::string SignOf(int day) { return TextHelper::GetText(fmt::format("event_flower_sign_{:02}", day)); }

// Where there is room for one thing, a coat is shown rather than what comes with it.
static void ShowBest(UIRewardIcon& icon, const Rewards& rewards) {
    // With no items the icon keeps what it had, since max must not be asked about an empty list.
    // Among several of the greatest kind the first one is shown.
    const auto items = GetRewardItems(rewards, true);
    if (!items.empty()) icon.SetItem(std::ranges::max(items, {}, &RewardItem::kind));
}

void UIAttendanceMissionRewardSlot::SetInfo(const Rewards& its) {
    rewards = its;
    ShowBest(*prize, rewards);
}

void UIAttendanceMissionRewardSlot::OnClick() { TellAbout(rewards); }

void UIAttendanceMissionRewardSlot::SetGrowth(int step, bool animated) {
    // The scale is 0.3 before the first step, then 0.65, 1 and, after the third, 1.35.
    const float size = 0.3f + 0.35f * float(step);
    if (animated)
        Tween::Scale(*sprout, size, 0.5f).With(Ease::OutBack);
    else
        sprout->scale = {size, size};
}

Routine UIOpenedFlower::Show(int day, Earned won) {
    sign->text = SignOf(day);
    Steps::Set(*object, day);
    prizes->Show(won.rewards);
    SoundManager::PlayEffect(SoundId::EFFECT_Flower_Grow);
    co_await Seconds(0.7);
    SoundManager::PlayEffect(SoundId::EFFECT_Big_Flower);
    co_await Seconds(1.8);
    goOn->SetActive(true);
    // A click during the 2.5 seconds before this counts too, as isTapped isn't cleared here, and
    // the wait is then over at once. Grow creates a new layout for each opening, so it starts as
    // false.
    co_await Until([this] { return isTapped; });
    goOn->SetActive(false);
    // The flight sets off while the icons are still showing, and is awaited only after they are
    // hidden.
    const RoutineHandle flight = won.Fly(prizes->Views());
    prizes->object->SetActive(false);
    co_await flight;
}

void UIPopupAttendanceMission::Show(bool isFirstTime) {
    // The order in the layout is the order of the days: index 0 is day 1.
    slots = bed->AllBelow<UIAttendanceMissionRewardSlot>(true);
    for (size_t i = 0; i < slots.size(); ++i)
        slots[i]->SetInfo(PostBoxPresents::WhatIsNew(Flowers().GetReward(int(i) + 1)));
    eventTime->CountTo(Flowers().End());
    Refresh();
    StartRoutine(Watch());
    if (isFirstTime) StartRoutine(ShowHelp());
}

Routine UIPopupAttendanceMission::ShowHelp() {
    co_await Seconds(0.5);
    UIManager::Instance()->OpenPopup<UIPopupBase>("UIPopupAttendanceMissionHelp");
}

void UIPopupAttendanceMission::Refresh() {
    Flowers().LeaveStoryAlone(); // the next step may ask for something else, and so may the flower after midnight
    using State = UIAttendanceMissionRewardSlot::State;
    const int day = Flowers().CurrentDay(), step = Flowers().ClearStep();
    const bool isDone = Flowers().IsClearToday();
    // Clear is asked before Today, because a flower finished today is both. With four flowers and
    // today's unfinished, day is 5 and index 4 is Today; once it is finished ClearDay is 5, day
    // stays 5, and index 4 is Clear.
    for (int i = 0; i < int(slots.size()); ++i)
        slots[i]->SetState(i < Flowers().ClearDay() ? State::Clear : i == day - 1 ? State::Today : State::Normal);
    auto& today = *slots[day - 1];
    today.SetGrowth(step, false);
    flower->SetPicture(today.Flower());
    ShowBest(*prize, PostBoxPresents::WhatIsNew(Flowers().GetReward(day)));

    signText->text = SignOf(day);
    Steps::Set(*garden, day);
    for (int i = 0; auto look : steps->AllBelow<ObjectGroupActivate>()) {
        // Done, next and still to come: with one step taken the looks are 0, 1, 2, and with all
        // three taken 0, 0, 0.
        look->SetActive(i < step ? 0 : i == step ? 1 : 2);
        ++i;
    }

    const auto blocks = Flowers().GetCurrentQuestBlocks();
    wants->SetActive(!isDone);
    const auto things = wants->AllBelow<UIRewardIcon>(true);
    for (size_t i = 0; i < blocks.size(); ++i) {
        things.at(i)->SetBlock(blocks[i]);
        // Grow leaves a thing at scale zero once it has landed, so without this the next one would
        // stay invisible.
        things[i]->icon->object->scale = {1, 1};
        things[i]->object->Get<ObjectGroupActivate>()->SetActive(BlockCountHelper::CountUsableBlocks(blocks[i]) > 0);
    }
    button->SetButtonEnabled(Flowers().IsClearableQuest());
    button->object->SetActive(!isDone);
    // On a finished day step is 3 and would ask for text number 4, so the hidden button keeps its
    // words.
    if (!isDone) button->SetText(TextHelper::GetText(fmt::format("event_flower_button_0{}", step + 1)));
    descText->text = TextHelper::GetText(Flowers().IsAllClear() ? "event_flower_text_03" : "event_flower_text_02");
    dayTime->CountTo(Flowers().IsAllClear() ? DateTime()
                                            : DailyResetHelper::GetNextMidnight(TimeManager::Instance().GetNow()));
}

// What is wanted may come or go, and at midnight there is another flower.
Routine UIPopupAttendanceMission::Watch() {
    // The wait is in the loop's last part, so continue waits as well. A finished fifth flower
    // keeps day at 5 until midnight makes it 6, which brings the first message. An unfinished one
    // keeps its day but falls from step 2, say, to 0, which brings the second.
    for (int day = Flowers().CurrentDay(), step = Flowers().ClearStep();; co_await Seconds(0.5)) {
        // day and step keep their old values while Grow is at work, so a midnight that passes
        // meanwhile is still noticed afterwards.
        if (IsCloseBanned()) continue;
        const int dayBefore = std::exchange(day, Flowers().CurrentDay());
        const int stepBefore = std::exchange(step, Flowers().ClearStep());
        Refresh();
        if (day > dayBefore)
            UIManager::Instance()->ShowMessage(TextHelper::GetText("event_flower_text_04"));
        else if (step < stepBefore)
            UIManager::Instance()->ShowMessage(TextHelper::GetText("event_flower_text_05"));
    }
}

void UIPopupAttendanceMission::OnClickPrize() { slots[Flowers().CurrentDay() - 1]->OnClick(); }

void UIPopupAttendanceMission::OnClickMerge() {
    // Grow holds a ban until it ends, so a second click meanwhile does nothing.
    if (!IsCloseBanned()) StartRoutine(Grow());
}

Routine UIPopupAttendanceMission::Grow() {
    const CloseBan ban(*this);
    // Both are read before ClearQuest moves the count on: from ClearStep 2 the step to play is 3.
    const int day = Flowers().CurrentDay(), step = Flowers().ClearStep() + 1; // it may be midnight before this is over
    auto& today = *slots[day - 1];
    // The step is taken before anything moves on the screen, so a refusal can simply return, and
    // the ban goes with it.
    const Earned won = Flowers().ClearQuest();
    if (!won) co_return;
    button->SetButtonEnabled(false);
    for (auto want : wants->AllBelow<UIRewardIcon>()) { // both things hop into the bed
        SceneObject& thing = *want->icon->object;
        // place is where the icon belongs, while from and to are world positions for the flight.
        // The callback copies place, which ends with this round of the loop, but refers to the
        // scene object itself, which doesn't.
        const Vec2 place = thing.position, from = thing.WorldCentre(), to = today.Place();
        Tween::Scale(thing, 0.5f, 0.45f);
        Tween::Fly(thing, {from, {(from.x + to.x) / 2, to.y + 1.5f}, to}, 0.45f).Then([&thing, place] {
            thing.position = place;
            thing.scale = {}; // until there is another one
        });
    }
    SoundManager::PlayEffect(SoundId::EFFECT_object_pop);
    // As long as the flight, so the sprout grows when the things have landed.
    co_await Seconds(0.45);
    SoundManager::PlayEffect(step == 1 ? SoundId::EFFECT_Dig : SoundId::EFFECT_Sprout);
    today.SetGrowth(step, true);
    co_await Seconds(0.6);
    if (step == AttendanceMissionEventManager::stepCount) {
        SceneObject& opened = Layouts::Create("flowers/Opened", object);
        co_await opened.Get<UIOpenedFlower>()->Show(day, won);
        co_await Tween::Fade(opened, 0, 0.25f);
        opened.Destroy();
        SoundManager::PlayEffect(SoundId::EFFECT_Flower_Fx);
    }
    // Brings the icons back with what the next step wants. The ban has kept Watch from doing so in
    // the middle of the flight.
    Refresh();
}
