/*
 * Fills the widgets of the pass popups: a step with the prizes on its two sides, a mission with
 * its gauge and mouse, and the month's house with its owner. They hold hardly any state of their
 * own; what they show is read again from PassEventManager or passed in whenever they are filled.
 * Data flows down from the popup through Init and Show, and a tap on a prize goes back up to the
 * UIPopupPass above it, which receives it and refreshes.
 */
#include "game/events/pass/PassViews.h"

#include "engine/scene/Layout.h"
#include "engine/text/Characters.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/core/TextHelper.h"
#include "game/core/TimeFormatter.h"
#include "game/events/pass/UIPopupPass.h"
#include "game/town/homes/HouseObject.h"

REGISTER(PassPrizeView, things, lock, taken, take, OnClickReceive)
REGISTER(CPassRewardItem, thread, come, done, later, now, again, doneText, laterText, mice, againText, normal, special)
REGISTER(CPassMissionItem, plate, picture, title, gauge, gaugeCount, time, mouse, cushion, done, mice)
REGISTER(PassStage, house, owner, words)

static PassEventManager& Pass() { return PassEventManager::Instance(); }

void PassPrizeView::Show(PassPrize shown) {
    prize = shown;
    auto& had = prize.isSpecial ? Pass().Progress().specialReceived : Pass().Progress().received;
    const bool isTaken = had.contains(prize.step);
    const RewardItem item = GetRewardItems(Pass().RewardOf(prize), true).at(0);
    SetItem(item);
    things->alpha = isTaken ? 0.45f : 1;
    taken->SetActive(isTaken);
    take->SetActive(Pass().CanReceive(prize));
    lock->SetActive(prize.isSpecial && !Pass().Progress().hasPassItem);
    // The button takes the place of the words: a number moves beside the picture, a name has no room there.
    const bool canTake = take->Active();
    // Without an '@' find gives npos, and substr then keeps the whole id.
    const std::string plainID = item.id.substr(0, item.id.find('@')); // nor has "with a scarf"; that can be seen
    if (!canTake && item.kind == RewardItemKind::HOUSE) SetCountText(TextHelper::GetText("house_name_" + plainID));
    if (!canTake && item.kind == RewardItemKind::ANIMAL) SetCountText(TextHelper::GetText("animal_name_" + plainID));
    // The picture moves left by 34 only if button and number are both there; it rises by 24 for
    // either, and sits in the middle if there is neither.
    icon->object->position = {canTake && !count->text.empty() ? -34.f : 0.f,
                              count->text.empty() && !canTake ? 0.f : 24.f};
    count->object->position = canTake ? Vec2{42, 26} : Vec2{0, -46};
    count->object->size.x = canTake ? 80 : 176;
}

void PassPrizeView::OnClickReceive() { object->GetAbove<UIPopupPass>()->Receive({prize}, icon->object->WorldCentre()); }

// Steps count from 1. If way.reached is 3, steps 1 to 3 are done, 4 is the one being climbed and 5
// is still to come.
void CPassRewardItem::Init(int step, int miceNow) {
    const auto way = Pass().WayOf(miceNow);
    const PassConfig& config = Pass().Config();
    const bool isDone = step <= way.reached, isNow = step == way.reached + 1, isLast = step == Pass().RepeatStep();
    thread->scale.x = step % 2 ? 1 : -1;
    come->size.y = thread->size.y * (isDone ? 1 : isNow ? 0.5f : 0);
    done->SetActive(isDone);
    later->SetActive(!isDone && !isNow);
    now->SetActive(isNow);
    for (auto number : {doneText, laterText}) number->text = isLast ? "..." : std::to_string(step);
    const int goal = isLast ? config.repeat_require : config.steps[size_t(step - 1)].goal;
    // At the last step way.rest goes on growing, so what earlier rounds used up is taken off: with
    // a goal of 50, two rounds received and a rest of 130, the row reads 30/50. The cap at the
    // goal holds it at 50/50 if more than one round waits.
    const int had = isLast ? Pass().Progress().repeatReceived * goal : 0;
    mice->text = fmt::format("{}/{}", isNow ? std::min(way.rest - had, goal) : 0, goal);

    normal->object->SetActive(!isLast);
    again->SetActive(isLast);
    if (!isLast) normal->Show({step, false});
    special->Show({step, true});
    if (isLast) againText->text = AboutAgain();
}

std::string CPassRewardItem::AboutAgain() {
    const std::string what = TextHelper::GetText("block_name_" + Pass().Config().repeat_reward);
    return Pass().Progress().hasPassItem
               ? TextHelper::GetFormatText("pass_reward_popup_desc", what)
               : TextHelper::GetFormatText("pass_reward_desc", TextHelper::GetText("shop_name_96201"), what);
}

static std::string MissionText(const PassMissionInfo& info) {
    const std::string key = "pass_" + InSmallLetters(NameOf(info.mission));
    if (info.mission == PassMissionKind::BLOCK)
        return TextHelper::GetFormatText(key, TextHelper::GetText("block_name_" + info.block));
    const bool isFirstDay = info.mission == PassMissionKind::LOGIN && info.count == 1;
    return isFirstDay ? TextHelper::GetText("pass_mission_accumulate") : TextHelper::GetFormatText(key, info.count);
}

// Lays the ground for Init and ShowDone, which change single parts afterwards. Rows are used
// again, so the parts that either of them hides or shows are set back here first.
void CPassMissionItem::Show(const PassMissionInfo& info, const std::string& style, float share) {
    // Indexed by the value of PassMissionKind, so the order has to follow the enum, and a new kind
    // needs an entry here. Missions with a block take the block's picture instead.
    static constexpr const char* pictures[] = {"Energy", "Calendar", "", "Bubbles", "Memo", "Map", "Hammer", "Basket"};
    Styles::Apply(*plate, "PassMission/" + style);
    picture->SetPicture(info.block.empty() ? pictures[int(info.mission)]
                                           : BlockResourceResolver::GetResourceID(info.block));
    title->text = MissionText(info);
    title->object->position.y = 20;
    gauge->object->SetActive(true);
    gauge->ForceValue(share);
    // The count is won back from the share. 3 of 7 may come out just under 3, which lround mends
    // and a plain cast would cut to 2.
    gaugeCount->text = fmt::format("{}/{}", int(std::lround(share * float(info.count))), info.count);
    time->Say("");
    mouse->SetActive(true);
    mouse->position.y = 50 * share - 58;
    cushion->SetActive(false);
    done->SetActive(false);
    mice->text = std::to_string(info.reward_count);
}

void CPassMissionItem::Init(const PassMissionItemData& item) {
    const PassMissionInfo& info = *item.Info();
    const bool isForCushion = info.cid == PassMissionCategory::PASS;
    Show(info, isForCushion ? "cushion" : "plain", std::min(1.f, float(item.currentCount) / float(info.count)));
    const bool isUrgent = item.period && !item.IsComplete();
    gauge->object->size.x = isUrgent ? 176 : 346;
    if (isUrgent) time->Say(TimeFormatter::ToShortText(item.period->GetLeft()));
    if (isForCushion && !Pass().Progress().hasPassItem) {
        gaugeCount->text = TextHelper::GetText("pass_mission_pass");
        mouse->SetActive(false);
        cushion->SetActive(true);
    }
    // An expired mission still names its category, and the waiting text replaces what was set
    // above, so this comes last.
    if (!item.expired) return;
    picture->SetPicture("CatFace");
    title->text = TextHelper::GetFormatText("wait_new_mission",
                                            TextHelper::GetText("pass_mission_" + InSmallLetters(NameOf(info.cid))));
    title->object->position.y = 0;
    gauge->object->SetActive(false);
    mouse->SetActive(false);
    mice->text = "";
}

void CPassMissionItem::ShowDone(const PassMissionInfo& info, int times) {
    Show(info, "done", 1);
    if (times > 1) gaugeCount->text = fmt::format("x{}", times);
    mice->text = std::to_string(times * info.reward_count);
    mouse->SetActive(false);
    done->SetActive(true);
}

// Adds to place without clearing it. A month without a house builds nothing, and a house without a
// Pos gets no tenant.
void PassStage::Build(DateTime month, SceneObject* place) {
    const auto its = PassTables::Instance().HouseOf(month);
    SceneObject* home = its ? HouseObject::Build(its->hid, place) : nullptr;
    if (auto places = home ? home->Find("Pos") : nullptr) Layouts::Create("pass/Tenant", places->Child(0));
}

void PassStage::Show(DateTime month, bool isClosed) {
    const auto its = PassTables::Instance().HouseOf(month);
    house->DestroyChildren();
    if (!isClosed) Build(month, house);
    // When the month is closed the house is gone but its owner stays; the figure is hidden only if
    // the month has no house.
    owner->object->SetActive(its.has_value());
    if (its) owner->SetFigure(its->owner);
    owner->Play("idle", Skeleton::Loop);
    words->text = TextHelper::GetText(isClosed ? "pass_closed" : fmt::format("pass_month_{}", month.Month()));
}
