/*
 * Plays the board of doors: it shows the prizes, lets one be opened for points and swaps them for
 * others. The manager settles a pick or a refresh at once, and the routines then act out the
 * result, so for a while the screen lags behind the data on purpose. A CloseBan covers that time
 * and holds back both clicks and the regular Refresh. The items therefore keep their own reward
 * and open state instead of reading the manager's list.
 */
#include "game/events/doors/UIPopupSeason.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Layout.h"
#include "game/core/AppEventName.h"
#include "game/core/GameManager.h"
#include "game/core/TextHelper.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/RewardHelpPopups.h"
#include "game/platform/NativeManager.h"
#include "game/platform/RewardVideo.h"
#include "game/platform/SoundManager.h"
#include "game/town/post/PostBoxPresents.h"
#include "game/tutorial/TutorialPlayer.h"
#include "game/ui/ShortMessage.h"
#include "game/ui/UIManager.h"

REGISTER(UISeasonBoardItem, looks, tag, light, prize, OnClickIcon)
REGISTER(UISeasonPickReward, prize, pointCount, states, yours, OnClickReward, OnClickIcon)
REGISTER(UIPopupSeason, things, shelf, stage, hand, basket, won, gauge, opened, pickPrice, time, refreshPrice,
         pickButton, music, OnClickPick, OnClickStage, OnClickRefresh)

static GambleEventManager& Doors() { return GambleEventManager::Instance(); }

// --- A thing

void UISeasonBoardItem::Init(const GambleBoardRewardItem& door) {
    // This is a copy. After the last door the manager's list is already the next board, while this
    // item still shows the old one.
    reward = Doors().RewardBehind(door).jsonReward;
    isOpen = door.receive;
    prize->Show(reward);
    tag->SetActive(!isOpen);
    looks->Set(isOpen);
}

void UISeasonBoardItem::Open() {
    isOpen = true;
    tag->SetActive(false);
    looks->Set(1);
}

void UISeasonBoardItem::FxShow() const {
    SoundManager::PlayEffect(SoundId::EFFECT_pick_roll);
    NativeManager::HapticVibrate(HapticType::LightImpact);
    // Full brightness is set anew each time, so an item that is lit again during its fade starts
    // from the top.
    light->GetOrAdd<CanvasGroup>().alpha = 1;
    Tween::Fade(*light, 0, 0.3f);
}

void UISeasonBoardItem::OnClickIcon() {
    if (isOpen || object->GetAbove<UIPopupSeason>()->IsCloseBanned()) return;
    Tween::Scale(*looks->object, 1.08f, 0.08f).Yoyo(2);
    TellAbout(reward);
}

// --- The shelf

void UISeasonPickReward::Init(size_t its) {
    step = its;
    pointCount->text = std::to_string(Doors().Shelf().count[step]);
    // Shelf returns a value, so the reward is copied out of it. A reference to the element would
    // dangle after this line.
    const Rewards reward = Doors().Shelf().reward[step];
    Rewards shown = Doors().IsHisAlready(reward) ? reward : PostBoxPresents::WhatIsNew(reward);
    if (shown.HasHouse()) shown.animalIds.clear(); // there is room for one thing
    prize->Show(shown);
    Refresh();
}

void UISeasonPickReward::Refresh() {
    const auto state = Doors().StateOf(step);
    // The number is that of the enum: Later 0, Ready 1, Taken 2. The groups in the layout must
    // stand in this order.
    states->SetActive(int(state));
    const bool isTaken = state == GambleEventManager::ShelfState::Taken;
    prize->object->GetOrAdd<CanvasGroup>().alpha = isTaken ? 0.4f : 1;
    // Once taken, a house is his through this very shelf, so the mark is left to those that he has
    // from elsewhere.
    yours->SetActive(!isTaken && Doors().IsHisAlready(Doors().Shelf().reward[step]));
}

void UISeasonPickReward::OnClickReward() {
    if (object->GetAbove<UIPopupSeason>()->IsCloseBanned()) return;
    const Earned won = Doors().ReceivePickReward(step);
    // Nothing was handed out, so the place keeps its look and makes no sound.
    if (!won) return;
    SoundManager::PlayEffect(SoundId::EFFECT_gauge_reward);
    won.Fly(prize->object->WorldCentre());
    Refresh();
}

void UISeasonPickReward::OnClickIcon() { TellAbout(Doors().Shelf().reward[step]); }

// --- All of it

// For the first door of all, whichever event it is.
LESSON(GambleEventJoinInGame) {
    // The popup and its button are looked up anew each time. As soon as the first door is paid
    // for, FirstButton gives null and the lesson ends.
    co_await stage.GuideWhile([&] {
        auto popup = UIManager::Instance()->FindPopup<UIPopupSeason>();
        auto button = popup ? popup->FirstButton() : nullptr;
        if (!button) return false;
        stage.Open(*button);
        stage.Say("doors_first");
        stage.ShowTap(*button->Find("Price"));
        return true;
    });
}

SceneObject* UIPopupSeason::FirstButton() const {
    // pickCount also counts earlier boards, so a new board doesn't bring the first-time help back.
    const bool canOpen = Doors().UserGambleEventInfo().pickCount == 0 && Doors().Points() >= Doors().PickPrice();
    return canOpen && !IsClosing() ? pickButton->object : nullptr;
}

void UIPopupSeason::Init(bool isFirstTime) {
    SetTitle(TextHelper::GetText("gamble_name_" + Doors().UserGambleEventInfo().resourceID));
    SoundManager::PlayBgm(music);
    // The items must be gathered before ShowBoard fills them, and filled before Refresh counts the
    // open ones.
    for (auto item : things->AllBelow<UISeasonBoardItem>()) boardItems.push_back(item);
    auto places = shelf->AllBelow<UISeasonPickReward>();
    for (size_t step = 0; step < places.size(); ++step) places[step]->Init(step);
    pickPrice->text = std::to_string(Doors().PickPrice());
    time->CountTo(Doors().End());
    ShowBoard();
    Refresh();
    gauge->ForceValue(gauge->Value());
    // The lesson is tried only on a first visit with enough points. The hand stands in for it when
    // it doesn't start.
    hand->SetActive(isFirstTime && FirstButton() && !TutorialPlayer::Launch(GambleEventJoinInGame));
    StartRoutine(Watch());
}

void UIPopupSeason::Destroyed() {
    // Init put on the event's music, so the scene's own has to be started again.
    if (auto scene = GameManager::GetManager()) scene->PlayBGM();
    UIPopupBase::Destroyed();
}

void UIPopupSeason::ShowBoard() {
    auto& board = Doors().UserGambleEventInfo().boardRewardList;
    for (size_t place = 0; place < boardItems.size(); ++place) {
        // Places beyond the end of the list are hidden, so a shorter board does no harm.
        boardItems[place]->object->SetActive(place < board.size());
        if (place < board.size()) boardItems[place]->Init(board[place]);
    }
}

// At midnight other doors are to be had for a film again, and in one of the baskets there are points.
Routine UIPopupSeason::Watch() {
    // During a pick the manager is ahead of the screen. A Refresh then would give away the result
    // before the light has stopped.
    for (;; co_await Seconds(0.5))
        if (!IsCloseBanned()) Refresh();
}

static std::string PriceText(const Price& price) {
    return price.amount > 0 ? price.ToText() : RewardVideo::PriceText();
}

void UIPopupSeason::Refresh() {
    // The items are counted, not the manager's list: after the sixteenth door that list is new and
    // all shut, while sixteen are still open on the screen.
    const auto open = std::ranges::count_if(boardItems, &UISeasonBoardItem::IsReceived);
    const size_t doors = Doors().UserGambleEventInfo().boardRewardList.size();
    opened->text = TextHelper::GetFormatText("gamble_opened", open, doors);
    pickButton->SetColor(Doors().Points() < Doors().PickPrice() ? ButtonColor::Sand : ButtonColor::Green);
    refreshPrice->Say(PriceText(Doors().RefreshPrice()));
    basket->SetActive(!Doors().Baskets().empty());
    gauge->SetValue(Progress());
    for (auto place : shelf->AllBelow<UISeasonPickReward>()) place->Refresh();
}

// The shelf isn't as long as there are doors: between two prizes it goes by how far he is from one to the next.
float UIPopupSeason::Progress() const {
    // Shelf returns a value, and this reference to its member keeps the whole of it alive to the
    // end of the method.
    const auto& counts = Doors().Shelf().count;
    const auto places = shelf->AllBelow<UISeasonPickReward>();
    const float width = gauge->object->size.x;
    float doors = 0, at = 0;
    for (size_t step = 0; step < counts.size() && step < places.size(); ++step) {
        const float nextDoors = float(counts[step]), next = places[step]->object->position.x + width / 2;
        // Take prizes at 5 and 10 doors, 100 and 300 from the left of a gauge 400 wide. With 7
        // doors the first share is 1.4, so it goes on; the second is (7 - 5) / (10 - 5) = 0.4,
        // which gives 180 / 400 = 0.45. The counts have to rise from step to step.
        const float share = (float(Doors().UserGambleEventInfo().pickCount) - doors) / (nextDoors - doors);
        if (share < 1) return Mix(at, next, share) / width;
        doors = nextDoors;
        at = next;
    }
    // All prizes on the shelf are reached, so the gauge is full.
    return 1;
}

void UIPopupSeason::OnClickPick() {
    if (IsCloseBanned()) return;
    auto picked = Doors().Pick();
    if (picked.place < 0)
        return ShortMessage::Refuse(Doors().HasPointsOnBoard() ? "season_points_on_board" : "season_not_enough_points");
    hand->SetActive(false);
    // The result is moved into the routine, which goes on after this method has returned and so
    // can't hold a reference to a local.
    StartRoutine(Pick(std::move(picked)));
}

Routine UIPopupSeason::Pick(GambleEventManager::Opened picked) {
    CloseBan ban(*this);
    auto& chosen = *boardItems.at(size_t(picked.place));
    co_await Choose(chosen);
    co_await Until([this] { return UIManager::Instance()->GetTopPopup() == this; }); // he may be reading the help
    co_await Present(chosen, picked.won);
    Refresh();
    auto& board = Doors().UserGambleEventInfo().boardRewardList;
    // A pick leaves at least one door open on its own board. If none is, the manager has already
    // laid out the next.
    if (std::ranges::none_of(board, &GambleBoardRewardItem::receive)) co_await ChangeBoard(); // that was the last one
}

// A light runs over all that are shut, and slows down. It takes a second.
Routine UIPopupSeason::Choose(UISeasonBoardItem& chosen) {
    std::vector<UISeasonBoardItem*> shut;
    std::ranges::copy_if(boardItems, std::back_inserter(shut), [](auto item) { return !item->IsReceived(); });
    // The chosen item must still be shut here. Present opens it, so it can only come after this.
    const size_t target = size_t(std::ranges::find(shut, &chosen) - shut.begin());
    // Whole rounds come first and then the way to the target. With 16 items, 5 of them shut and
    // the target at 2, it is 3 + 3 * 5 = 18 steps, and the last one, 17 % 5, is 2 again.
    const size_t steps = shut.size() == 1 ? 1 : target + 1 + (boardItems.size() / shut.size()) * shut.size();
    for (size_t step = 0; step < steps; ++step) {
        shut[step % shut.size()]->FxShow();
        const float share = float(step + 1) / float(steps);
        // The squares add up to about a third of the steps, so the pauses come to roughly 0.6 +
        // 0.4 seconds however many steps there are.
        co_await Seconds(1.8f * share * share / float(steps) + 0.4f / float(steps));
    }
}

// It comes to the middle, its lid comes off, and what was in it rises. After a second, or a tap, that goes its way.
Routine UIPopupSeason::Present(UISeasonBoardItem& chosen, const Earned& earned) {
    SceneObject& its = *chosen.object;
    const Vec2 home = its.WorldPosition();
    stage->SetActive(true);
    auto& front = Layouts::Copy(its, stage);
    // The copy starts exactly over the original, which is then made transparent, so nothing seems
    // to jump.
    front.SetWorldPosition(home);
    its.GetOrAdd<CanvasGroup>().alpha = 0;
    Tween::Scale(front, 2.2f, 0.25f);
    co_await Tween::Move(front, {}, 0.25f);
    SoundManager::PlayEffect(SoundId::EFFECT_training_block);
    front.Get<UISeasonBoardItem>()->Open();
    // The copy is what he sees now, and the original has to look the same when it reappears.
    chosen.Open();
    won->Show(earned.rewards);
    won->object->scale = {};
    Tween::Scale(*won->object, 1, 0.3f).With(Ease::OutBack);
    // A tap from an earlier showing would otherwise end this one at once.
    isTapped = false;
    co_await Until([this, since = Time::now] { return isTapped || Time::now - since > 1.1; });
    auto flight = earned.Fly(won->Views());
    Tween::Scale(*won->object, 0, 0.15f);
    Tween::Scale(front, 1, 0.2f);
    // Move works within the stage, so the place in the world is turned into the stage's own
    // coordinates.
    co_await Tween::Move(front, stage->WorldPlace().Inverse() * home, 0.2f);
    its.GetOrAdd<CanvasGroup>().alpha = 1;
    front.Destroy();
    stage->SetActive(false);
    // The prize set off before the thing went back. Waiting for it here keeps the ban until it has
    // arrived.
    co_await flight;
}

Routine UIPopupSeason::AskForOthers() {
    if (IsCloseBanned()) co_return;
    const Price price = Doors().RefreshPrice();
    if (!GoodsManager::Instance().CanUseGoods(price.kind, price.amount)) co_return; // the shop opens
    Question question(TextHelper::GetText("refresh_pick_desc"), "ok");
    question.title = "refresh_pick_title";
    question.note = TextHelper::GetText("doors_help_kinds"); // he should know what he pays for
    question.price = PriceText(price);
    if (!co_await UIManager::Instance()->Ask(question) || IsCloseBanned()) co_return; // another finger opens one
    if (TimeManager::Instance().GetNow() > Doors().End()) co_return;                  // he would have paid for nothing
    CloseBan ban(*this);                                                              // a film takes its time
    // An amount of 0 stands for a film. If that isn't watched to its reward, the doors stay as
    // they are.
    if (price.amount == 0) {
        if (!*co_await RewardVideo::show("ATTENDANCE_SEASON")) co_return;
        AppEventLog::SendEventAction(AppEventName::GET_ADS_SEASON_RESET);
    }
    // This is the price that he was asked about, even if midnight has passed since and a new one
    // would be due.
    if (!Doors().Refresh(price)) co_return;
    co_await ChangeBoard();
}

// The things sink away one after the other, and others come up from the upper left corner.
Routine UIPopupSeason::ChangeBoard() {
    // Both callers already hold a ban, so bans have to nest.
    CloseBan ban(*this);
    for (auto item : boardItems) {
        Tween::Scale(*item->object, 0, 0.15f);
        co_await Seconds(0.03);
    }
    co_await Seconds(0.2);
    // By now all items have shrunk to nothing, so their contents change unseen.
    ShowBoard();
    // With four in a row, place 6 is in row 1 and column 2 and comes up in round 3. The last of
    // sixteen has 3 + 3 = 6, hence seven rounds.
    for (int diagonal = 0; diagonal < 7; ++diagonal) {
        for (int place = 0; place < int(boardItems.size()); ++place)
            if (place / 4 + place % 4 == diagonal)
                Tween::Scale(*boardItems[size_t(place)]->object, 1, 0.25f).With(Ease::OutBack);
        SoundManager::PlayEffect(SoundId::EFFECT_object_pop);
        co_await Seconds(0.05);
    }
    co_await Seconds(0.25);
    Refresh();
}
