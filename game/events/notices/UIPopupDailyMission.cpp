/*
 * Shows the day's tasks as lines that can be torn off, with a gauge and a reward for all of them.
 * Both classes ask DailyMissionManager for the current state whenever they refresh. Show builds
 * the lines, Watch refreshes them twice a second, and a click on a line has it paid, plays TearOff
 * and then lets the popup refresh and sort.
 */
#include "game/events/notices/UIPopupDailyMission.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Layout.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/core/TextHelper.h"
#include "game/core/TextsInTurn.h"
#include "game/economy/RewardIcons.h"
#include "game/economy/UIPopupExploreDirection.h"
#include "game/events/notices/DailyMissionManager.h"
#include "game/platform/SoundManager.h"

REGISTER(UIDailyMissionItem, marker, things, picture, title, desc, count, looks, strip, seal, OnClickGet,
         OnClickDescIcon)
REGISTER(UIPopupDailyMission, author, words, day, time, list, bites, totalGauge, totalGaugeCount, totalReward,
         getButton, goBoard, totalSeal, OnClickTotalReward)

static DailyMissionManager& Notices() { return DailyMissionManager::Instance(); }

// Looked up anew by mID each time, since Write rebuilds the map and a kept reference would no
// longer hold.
const CDailyItem& UIDailyMissionItem::Item() const { return Notices().DailyMissionInfos().itemDic.at(mID); }

void UIDailyMissionItem::Init(const CDailyItem& item) {
    // Follows the order of DailyMissionKind, so a new kind needs an entry here. The first is
    // empty, as BLOCK shows the picture of its block.
    static constexpr const char* pictures[] = {"", "Bubbles", "Map", "Energy", "Hammer", "Basket"};
    mID = item.mID;
    const bool isBlock = item.require == DailyMissionKind::BLOCK;
    title->text = TextHelper::GetText(item.TitleKey());
    desc->text = isBlock ? TextHelper::GetText("block_name_" + item.blockID) + " " + TextHelper::GetText("dailycommon")
                         : TextHelper::GetText(mID + "_desc");
    picture->SetPicture(isBlock ? BlockResourceResolver::GetResourceID(item.blockID) : pictures[int(item.require)]);
    picture->object->Get<Button>()->SetEnabled(isBlock);
    for (auto prize : object->AllBelow<UIRewardIcon>(true)) {
        prize->SetItem({RewardItemKind::GOODS, NameOf(item.reward), item.reward_cnt});
        prize->SetCountText(NumberFormatHelper::Format(item.reward_cnt, NumberFormatKind::Plus));
    }
    Refresh();
    marker->ForceValue(marker->Value());
}

void UIDailyMissionItem::Refresh() {
    // While the strip falls the item is already paid, and Watch would turn the line to Taken too
    // early.
    if (!tearing.Done()) return;
    const CDailyItem& item = Item();
    state = item.isRewarded ? State::Taken : item.IsComplete() ? State::Ready : State::Open;
    looks->SetActive(int(state));
    count->text = fmt::format("{}/{}", item.Count(), item.require_cnt);
    marker->SetValue(state == State::Taken ? 0 : float(item.Count()) / float(item.require_cnt));
    things->alpha = state == State::Taken ? 0.5f : 1;
    things->grey = state == State::Taken ? 0.7f : 0;
}

void UIDailyMissionItem::SlideTo(float y, bool animated) {
    if (animated)
        Tween::Move(*object, {0, y}, 0.3f).With(Ease::OutCubic);
    else
        object->position = {0, y};
}

void UIDailyMissionItem::OnClickDescIcon() { UIRewardIcon::tellAboutBlock(Item().blockID); }

void UIDailyMissionItem::OnClickGet() {
    const Earned won = Notices().Get(mID);
    if (!won) return;
    won.Fly(strip->WorldCentre());
    SoundManager::PlayEffect(SoundId::EFFECT_mission_clear);
    object->SetLastSibling(); // it falls in front of the others
    tearing = StartRoutine(TearOff());
}

Routine UIDailyMissionItem::TearOff() {
    // The first two tweens aren't awaited, so all three run together, for 0.35 seconds.
    Tween::Turn(*strip, -16, 0.35f);
    Tween::Fade(*strip, 0, 0.35f);
    co_await Tween::Move(*strip, strip->position - Vec2{0, 200}, 0.35f).With(Ease::InQuad);
    // This routine is still running, so without the reset Refresh would take the strip for falling
    // and return at once.
    tearing = {};
    Refresh();
    // The seal starts at 1.8 times its size and shrinks back to it within 0.14 seconds. The wait
    // of 0.3 leaves it lying for a moment before the lines change places.
    const float size = seal->scale.x;
    seal->scale = seal->scale * 1.8f;
    Tween::Scale(*seal, size, 0.14f).With(Ease::InQuad);
    co_await Seconds(0.3);
    auto popup = object->GetAbove<UIPopupDailyMission>();
    popup->Refresh();
    popup->Sort(true);
}

void UIPopupDailyMission::Show(bool isFirstTime) {
    const CDailyMission& today = Notices().DailyMissionInfos();
    author->SetFigure(today.author);
    author->Play("idle", Skeleton::Loop);
    // The text keys are built from these three letters, so a qID has to begin with its weekday.
    const std::string weekday = today.qID.substr(0, 3);
    const int64_t week = TimeManager::Instance().GetNow().ticks / (7 * TimeSpan::day);
    words->text = GetTextInTurn("daily_note_" + weekday, week);
    day->text = TextHelper::GetText("daily_day_" + weekday);
    time->CountTo(Notices().End());
    bites->SetActive(today.qID.starts_with("FRI")); // his brother wrote half of it, and ate the other half
    for (auto& [id, item] : today.itemDic) {
        lines.push_back(Layouts::Create("notices/Line", list).Get<UIDailyMissionItem>());
        lines.back()->Init(item);
    }
    totalReward->Show(today.TotalReward());
    goBoard->SetActive(!isFirstTime);
    // Sort goes by the states that Refresh sets, so it comes second.
    Refresh();
    Sort(false);
    StartRoutine(Watch());
}

// What is asked for may happen at any time.
Routine UIPopupDailyMission::Watch() {
    // The first pass comes before the first wait. Lines change their looks here but not their
    // places; sorting is left to TearOff.
    for (;; co_await Seconds(0.5)) Refresh();
}

void UIPopupDailyMission::Refresh() {
    const CDailyMission& today = Notices().DailyMissionInfos();
    for (auto line : lines) line->Refresh();
    totalGauge->SetValue(float(today.RewardedCount()) / float(today.itemDic.size()));
    totalGaugeCount->text = fmt::format("{}/{}", today.RewardedCount(), today.itemDic.size());
    getButton->SetButtonEnabled(today.IsAllRewarded());
    getButton->object->SetActive(!today.isGetTotalReward);
    totalSeal->SetActive(today.isGetTotalReward);
}

// What can be taken first, what is done last.
void UIPopupDailyMission::Sort(bool animated) {
    using State = UIDailyMissionItem::State;
    // y goes down from 0: lines that are 100 high get 0, -100 and -200. Within one state they keep
    // the order of the list.
    float y = 0;
    for (State state : {State::Ready, State::Open, State::Taken})
        for (auto line : lines)
            if (line->GetState() == state) line->SlideTo(std::exchange(y, y - line->object->size.y), animated);
}

void UIPopupDailyMission::OnClickTotalReward() {
    const Earned won = Notices().GetTotalReward();
    if (won) UIPopupExploreDirection::Open(ExploreDirectionType::DAILY_MISSION_COMPLETE, won);
    // If the reward was paid, this puts the seal in the place of the button.
    Refresh();
}
