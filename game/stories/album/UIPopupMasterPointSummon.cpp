/*
 * Sells two kinds of draw for the player's points, then shows what came out. Each click starts a
 * routine that refuses what can't be paid, asks the player, picks the prize and hands Pay a
 * callback that grants it. Once that has worked, the routine refreshes its own popup and opens the
 * second one through one of the two Pick overloads. Both of these lead into the same Reveal, which
 * waits for a click, sends the prize flying and closes.
 */
#include "game/stories/album/UIPopupMasterPointSummon.h"

#include "engine/animation/Tween.h"
#include "engine/ui/Image.h"
#include "game/core/AppEventName.h"
#include "game/core/TextHelper.h"
#include "game/economy/FlyingRewardManager.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/Pay.h"
#include "game/platform/SoundId.h"
#include "game/stories/CharacterStoryManager.h"
#include "game/stories/album/UIStampCollection.h"
#include "game/ui/ShortMessage.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupMasterPointSummon, masterPointText, stampSummonButton, itemSummonButton, stampChoice, allStamps, stamps,
         items, OnClickSummonStamp, OnClickSummonItem)
REGISTER(UIPopupMasterPointPick, prize, continueText, stamp, rewards, shine, OnClickContinue)

static Price StampPrice() {
    return {UserGoodsKind::MasterPoint, CharacterStoryManager::Instance().GetSummonStampPoint()};
}
static Price ItemPrice() {
    return {UserGoodsKind::MasterPoint, CharacterStoryManager::Instance().GetSummonItemPoint()};
}
static bool CanPay(const Price& price) { return GoodsManager::Instance().GetGoods(price.kind) >= price.amount; }

static PlayersAnswer Ask(const std::string& title, const Price& price) {
    Question question(TextHelper::GetFormatText("master_point_draw_info", price.amount), "season_pick");
    question.title = title;
    return UIManager::Instance()->Ask(question);
}

void UIPopupMasterPointSummon::Initialization() {
    // The prices are written once, at the opening; what changes with a draw is left to Refresh.
    stampSummonButton->SetText(StampPrice().ToText());
    itemSummonButton->SetText(ItemPrice().ToText());
    std::vector<RewardItem> mayCome;
    for (auto& row : CharacterStoryManager::Instance().GetPointItemRewards())
        std::ranges::copy(GetRewardItems(row.jsonRewards, true), std::back_inserter(mayCome));
    CreateRewardItemViews(mayCome, *items, "RewardIcon", {84, 84});
    Refresh();
}

// Runs at the opening and again after each paid draw, so it has to set both states of all that it
// shows.
void UIPopupMasterPointSummon::Refresh() {
    auto& stories = CharacterStoryManager::Instance();
    masterPointText->text = std::to_string(GoodsManager::Instance().GetGoods(UserGoodsKind::MasterPoint));
    std::vector<std::string> lacking;
    for (auto& stamp : stories.GetStampInfos())
        if (!stamp.IsComplete()) lacking.push_back(stamp.id);
    // The views are used again, so the count comes first and each picture is set anew. If A, B and
    // C are lacking and B gets complete, the second view turns from B to C.
    stamps->SetActiveCount(int(lacking.size()));
    for (size_t i = 0; i < lacking.size(); ++i)
        stamps->GetItem(int(i))->Get<Image>()->SetPicture("stamp_" + lacking[i]);
    stampChoice->SetActive(!lacking.empty());
    allStamps->SetActive(lacking.empty());
    auto color = [](bool usable) { return usable ? ButtonColor::Blue : ButtonColor::Sand; };
    // Sand is just a look here: SummonStamp and SummonItem check the same conditions themselves
    // and tell the player what is missing.
    stampSummonButton->SetColor(color(!lacking.empty() && CanPay(StampPrice())));
    itemSummonButton->SetColor(color(CanPay(ItemPrice())));
}

Routine UIPopupMasterPointSummon::SummonStamp() {
    auto& stories = CharacterStoryManager::Instance();
    // Kept over the wait for the answer, so the amount in the question is also the amount that is
    // paid.
    const Price price = StampPrice();
    if (stories.IsAllStampsComplete()) co_return ShortMessage::Refuse("no_stamp");
    if (!CanPay(price)) co_return ShortMessage::Refuse("no_master_point");
    if (!co_await Ask("stamp_draw_title", price)) co_return;
    auto stamp = stories.DrawIncompleteStamp();
    int draws = 0;
    // Stops at the first step that fails: no stamp was drawn, it couldn't be added, or the count
    // came back as 0. The last step is an assignment, which keeps the new count for the event
    // below.
    auto give = [&] { return stamp && stories.AddStamp(stamp->id) && (draws = stories.IncreaseStampPickCount()); };
    if (!Pay(price, SpendItem::CHARACTER_STORY_MASTER_POINT_PICK, give)) co_return;
    AppEventLog::SendEventAction(AppEventName::MASTER_POINT_PICK_STAMP, "", draws);
    // Before the next popup opens, so that the points and the lacking stamps below it are already
    // the new ones.
    Refresh();
    UIManager::Instance()->OpenPopup<UIPopupMasterPointPick>([&](auto& popup) { popup.Pick(*stamp); },
                                                             SoundId::EFFECT_reward);
}

Routine UIPopupMasterPointSummon::SummonItem() {
    auto& stories = CharacterStoryManager::Instance();
    const Price price = ItemPrice();
    if (!CanPay(price)) co_return ShortMessage::Refuse("no_master_point");
    if (!co_await Ask("stamp_title_goods_stamp_item", price)) co_return;
    auto row = stories.DrawPointItemReward();
    Earned won;
    int draws = 0;
    auto give = [&] {
        // Without a row it fails before a draw is counted or anything is earned.
        if (!row) return false;
        draws = stories.IncreaseItemPickCount();
        // The result goes to a variable outside the callback, because the reveal needs it after
        // the payment.
        won = Earn(row->jsonRewards, EarnPlacement::MASTER_POINT, [] { return true; });
        return true;
    };
    if (!Pay(price, SpendItem::CHARACTER_STORY_MASTER_POINT_PICK, give)) co_return;
    AppEventLog::SendEventAction(AppEventName::MASTER_POINT_PICK_ITEM, "", draws);
    Refresh();
    UIManager::Instance()->OpenPopup<UIPopupMasterPointPick>([&](auto& popup) { popup.Pick(std::move(won)); },
                                                             SoundId::EFFECT_reward);
}

void UIPopupMasterPointPick::Pick(const CharacterStoryStampInfo& drawn) {
    rewards->object->SetActive(false);
    stamp->Init(drawn);
    // Reveal tells the two cases apart by this: the other overload leaves it empty.
    stampID = drawn.id;
    StartRoutine(Reveal());
}

void UIPopupMasterPointPick::Pick(Earned won) {
    stamp->object->SetActive(false);
    // Must come before the move below, which may leave the list of rewards empty.
    rewards->Show(won.rewards);
    earned = std::move(won);
    StartRoutine(Reveal());
}

// Into the album, where it belongs.
RoutineHandle UIPopupMasterPointPick::FlyStamp() {
    FlyingRewardInfo flying;
    flying.type = FlyingRewardType::STAMP;
    flying.itemID = "stamp_" + stampID;
    flying.startPosition = stamp->object->WorldCentre();
    flying.SetStartSize({200, 200});
    return FlyingRewardManager::Instance()->Flying({flying});
}

Routine UIPopupMasterPointPick::Reveal() {
    // Keeps the popup open while the prize comes and goes.
    std::optional<CloseBan> ban(*this);
    const Vec2 place = prize->position;
    prize->scale = {};
    prize->position.y -= 500; // out of the envelope
    co_await Seconds(0.5);
    // Not awaited, so it runs along with the scaling. Both take 0.4 seconds, and waiting for one
    // covers the other.
    Tween::Move(*prize, place, 0.4f).With(Ease::OutBack);
    co_await Tween::Scale(*prize, 1, 0.4f).With(Ease::OutBack);
    shine->Play();
    // From here on a click counts: OnClickContinue takes over whether this text is active, so an
    // impatient click during the entrance skips nothing.
    continueText->SetActive(true);
    co_await Until([this] { return isRead; });
    continueText->SetActive(false);
    // Starts before the prize shrinks, as the flight takes its start from where the prize is
    // shown. It is awaited after the shrinking, so the popup stays until the flight is over.
    const RoutineHandle flight = stampID.empty() ? earned.Fly(rewards->Views()) : FlyStamp();
    co_await Tween::Scale(*prize, 0, 0.2f);
    co_await flight;
    // Has to end before Close; as a local it would last beyond that call.
    ban.reset();
    Close();
}
