/*
 * Runs the dining room on two pages, the guests and the coins. Serve first books a dish with the
 * manager, then Feed plays the meal, the tip and the change of guests, comparing the seats' copies
 * with the event data that is already ahead of them. Turning to the coins marks them as seen and
 * takes the collect reward if it is due. Routines kept in moves hold the page in place, and a
 * CloseBan does so for prizes that must be watched.
 */
#include "game/events/dinner/UIPopupAnniversary.h"

#include "game/core/TextHelper.h"
#include "game/economy/RewardHelpPopups.h"
#include "game/events/dinner/AnniversaryEventManager.h"
#include "game/platform/NativeManager.h"
#include "game/platform/SoundManager.h"
#include "game/shop/ShopInfoManager.h"
#include "game/ui/UIManager.h"

REGISTER(UIAnniversaryBasket)
REGISTER(UIPopupAnniversary, speaker, words, course, time, tabs, coins, presents, pile, others, found, presentLooks,
         sharePrize, basket, OnClickPresents, OnClickShare)

static AnniversaryEventManager& Dinner() { return AnniversaryEventManager::Instance(); }

void UIPopupAnniversary::Initialization() {
    UIPopupStall::Initialization();
    seats = object->AllBelow<CAnniversaryItem>(true);
    for (int seat = 0; seat < int(seats.size()); ++seat) seats[seat]->Init(seat);
    time->CountTo(Dinner().End());
    // Without a pack the basket is not set up, and Refresh then passes it by.
    if (auto pack = ShopInfoManager::Instance().GetShopInfoByID(Dinner().EventData().config.purchase_id))
        basket->InitSlot(*pack);
    sharePrize->Show(Dinner().CanRecieveShareReward() ? Dinner().EventData().config.share_reward : Rewards());
    // One unfinished move is enough to keep the page, so no meal or change of guests is cut off
    // halfway.
    tabs->closeBans.push_back([this] { return IsCloseBanned() || !std::ranges::all_of(moves, &RoutineHandle::Done); });
    // Set before tabs->Init, so that a focus given in there already reaches OnFocus.
    tabs->onFocus = {this, [this](int page) { OnFocus(page); }};
    tabs->Init(Dinner().CanRecieveCollectReward());
    if (Dinner().IsNew()) StartRoutine(Explain());
}

Routine UIPopupAnniversary::Explain() {
    co_await Seconds(0.5);
    UIManager::Instance()->OpenPopup<UIPopupBase>("UIPopupAnniversaryHelp");
}

void UIPopupAnniversary::Refresh() {
    if (basket->GetShopInfo()) basket->Refresh();
}

void UIPopupAnniversary::Say(const char* who, const std::string& key) {
    speaker->SetFigure(who);
    speaker->Play("idle", Skeleton::Loop);
    words->text = TextHelper::GetText(key);
}

void UIPopupAnniversary::SayWhoIsThere() {
    auto& dinner = Dinner().EventData();
    // The order counts: a course is named only when the dinner has begun and is not yet cleared.
    // Step 0 gives dinner_course_1.
    if (!dinner.HasBegun()) return Say("CHAR_OLIVE", "dinner_hello");
    if (Dinner().IsAllClearCoinMission()) return Say("CHAR_EDEN", "dinner_plate");
    Say("CHAR_WREN", fmt::format("dinner_course_{}", dinner.currentExchangeCoinStep + 1));
}

void UIPopupAnniversary::ShowMarks() {
    tabs->GetTabButton(0)->SetNoti(Dinner().DishesToServe() > 0);
    tabs->GetTabButton(1)->SetNoti(Dinner().NewCoins() > 0);
    const int number = Dinner().EventData().currentExchangeCoinStep + 1;
    const bool isAtTable = tabs->CurrentTabButtonIndex() == 0;
    course->Say(isAtTable ? TextHelper::GetFormatText("dinner_course", number, Dinner().CourseCount()) : "");
}

void UIPopupAnniversary::OnFocus(int page) {
    if (page == 0)
        SayWhoIsThere();
    else
        ShowCoins();
    // Comes after ShowCoins, which calls SeeCoins, so the mark on the coin tab is worked out from
    // what he has now seen.
    ShowMarks();
}

// --- The guests

void UIPopupAnniversary::Serve(int seat, int dish) {
    const Earned won = Dinner().ReportBlock(seat, dish);
    if (!won) return;
    constexpr SoundId sounds[]{SoundId::EFFECT_Coin_Report_1, SoundId::EFFECT_Coin_Report_2,
                               SoundId::EFFECT_Coin_Report_3};
    SoundManager::PlayEffect(sounds[dish % std::size(sounds)]);
    moves.push_back(StartRoutine(Feed(seat, dish, won)));
}

// All of it is his already, and who comes next sits there; here he sees it. Meanwhile he may go on with others.
Routine UIPopupAnniversary::Feed(int seat, int dish, Earned won) {
    // Optional, so that it can be lifted in the middle of the routine; an early co_return lifts it
    // too.
    std::optional<CloseBan> ban;
    if (won.rewards.HasStampBoxes()) ban.emplace(*this); // until he has seen them
    // The handle is copied, because a reference into moves would dangle once the vector grows
    // during the wait.
    auto meal = moves.emplace_back(seats[seat]->StartRoutine(seats[seat]->Eat(dish)));
    // The same dish may have shown as here on other plates, so all seats look again.
    for (auto each : seats) each->Refresh();
    const bool isFull = seats[seat]->IsFull(), isUnderTable = seat + 1 == int(seats.size());
    // The seat's copy is full while the data has a hungry guest in the same place: the next course
    // has already moved in. If he is full in both, the others of his course are still eating, or
    // nobody follows.
    const bool isCourseOver = isFull && !isUnderTable && !Dinner().EventData().guests[seat].IsFull();
    // When the course is over the step already counts the next one, so the marks wait for the
    // change of guests.
    if (!isCourseOver) ShowMarks();
    if (!isFull) co_return;

    co_await meal;
    SoundManager::PlayEffect(SoundId::EFFECT_Get_CoinBlock);
    auto flight = won.Fly(seats[seat]->TipPosition());
    if (isUnderTable) Say("CHAR_EDEN", "dinner_plate");
    co_await flight;
    ban.reset();
    if (!isUnderTable && !isCourseOver) co_return SayWhoIsThere();

    co_await Seconds(0.4);
    SoundManager::PlayEffect(SoundId::EFFECT_Coin_Board_Refresh);
    // When a course ends, all seats but the last change; otherwise the last seat changes alone.
    // The delay makes a wave: seats 0, 1 and 2 start after 0, 0.05 and 0.1 seconds.
    for (int each = 0; each < int(seats.size()); ++each)
        if (each == seat || (isCourseOver && each + 1 < int(seats.size())))
            moves.push_back(seats[each]->StartRoutine(seats[each]->ChangeOver(0.05f * float(each))));
    if (!isCourseOver) co_return;
    ShowMarks();
    SayWhoIsThere();
}

// --- The coins

void UIPopupAnniversary::ShowCoins() {
    enum { Hidden, Found, New };
    auto& dinner = Dinner().EventData();
    Say("CHAR_OLIVE", "dinner_coins");
    for (int i = 0; i < coins->ChildCount(); ++i) {
        SceneObject& plate = *coins->Child(i);
        const AnniversaryCoin& coin = dinner.coins.at(i);
        // Worked out before SeeCoins below, or no coin would ever show as New.
        const bool isNew = coin.isFound && !coin.isSeen;
        plate.Get<UIRewardIcon>()->SetBlock(coin.bid);
        plate.Get<ObjectGroupActivate>()->SetActive(isNew ? New : coin.isFound ? Found : Hidden);
        if (coin.isFound)
            plate.Get<AnimationPlayer>()->Play("CoinIsFound"); // it may have stood on its edge when he left
    }
    found->text = TextHelper::GetFormatText("dinner_found", dinner.FoundCoins(), dinner.coins.size());
    const Rewards& prize = dinner.config.collect_reward;
    pile->SetActive(prize.HasHouse());
    others->Show(prize.HasHouse() ? Rewards() : prize);
    // Read before ReceiveCollectReward, so presents won just now look untaken until TakePresents
    // has flown them off.
    presentLooks->SetActive(dinner.isRecieveCollectReward);
    Dinner().SeeCoins();
    if (const Earned won = Dinner().ReceiveCollectReward()) StartRoutine(TakePresents(won));
}

// One coin after the other turns, and the presents go to the post.
Routine UIPopupAnniversary::TakePresents(Earned won) {
    // Lives as long as the routine, so the popup stays until the presents have flown.
    const CloseBan ban(*this);
    co_await Seconds(1);
    for (int i = 0; i < coins->ChildCount(); ++i) {
        coins->Child(i)->Get<AnimationPlayer>()->Play("CoinIsFound");
        co_await Seconds(0.1);
    }
    SoundManager::PlayEffect(SoundId::EFFECT_Anniversary_Reward);
    co_await won.Fly(presents->WorldCentre());
    presentLooks->SetActive(true);
}

void UIPopupAnniversary::OnClickPresents() { TellAbout(Dinner().EventData().config.collect_reward); }

void UIPopupAnniversary::OnClickShare() {
    // A tap while an earlier share is still running does nothing.
    if (sharing.Done()) sharing = StartRoutine(Share());
}

// Not every device says when he is back, so nothing waits for that.
Routine UIPopupAnniversary::Share() {
    if (!co_await NativeManager::Instance()->Share(TextHelper::GetText("anniversary_link"))) co_return;
    const Earned won = Dinner().AddShareCount();
    if (!won) co_return;
    sharePrize->Show({});
    won.Fly(sharePrize->object->WorldCentre());
}
