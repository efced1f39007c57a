/*
 * Leads a purchase from the tap to the flying goods, for the popups that sell something.
 * PurchaseShopSlot lets one sale run at a time; Sell checks the offer, the purse and the player's
 * consent, and Hand takes the payment and gives out the goods. Between these steps the player may
 * take his time, so the slot is held by a Ref and checked again before use. While `selling` runs,
 * changed offers don't refresh the popup.
 */
#include "game/shop/UIPopupStall.h"

#include "engine/ui/UiEvents.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/board/InGameRewardBlockBoxDisplay.h"
#include "game/core/GameManager.h"
#include "game/core/TextHelper.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/RewardDisplayUtility.h"
#include "game/economy/ShopShortcuts.h"
#include "game/economy/StampPopups.h"
#include "game/platform/RewardVideo.h"
#include "game/shop/InAppManager.h"
#include "game/shop/ShopInfoManager.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupStall)

void UIPopupStall::Initialization() {
    InAppManager::Instance()->InitializePurchasing();
    // The result itself doesn't matter here: whatever it was, the cards may be out of date.
    InAppManager::onPurchaseResult.Add(this, [this](auto&, bool, int) { OnOffersChange(); });
    StartRoutine(AwaitPrices());
}

// Until then the store's prices are guesses.
Routine UIPopupStall::AwaitPrices() {
    auto store = InAppManager::Instance();
    if (store->HasPrices()) co_return;
    co_await Until([store] { return store->HasPrices(); });
    OnOffersChange();
}

void UIPopupStall::PurchaseShopSlot(IShopSlot& slot) {
    // A tap during a sale is dropped, not kept for later.
    if (!IsCloseBanned() && !IsClosing() && selling.Done()) selling = StartRoutine(Sell(&slot));
}

static Question QuestionAbout(const ShopOffer& offer) {
    const ShopInfo& item = offer.item;
    Question question(fmt::format("{}<br><br>{}", item.GetName(), TextHelper::GetText("can_you_buy")), "buy");
    const bool isMoney = item.Purchase() == PurchaseType::CASH;
    question.price = isMoney ? item.GetPriceText() : offer.price.ToText();
    question.picture = item.resIcon;
    if (isMoney) question.note = item.GetRefundNoticeText();
    // A block's own picture and description replace what was set above.
    if (!offer.goodsID.empty()) {
        question.picture = BlockResourceResolver::GetResourceID(offer.goodsID);
        question.note = TextHelper::GetText("block_info_" + offer.goodsID); // what it is good for
    }
    return question;
}

Routine UIPopupStall::Sell(Ref<IShopSlot> slot) {
    auto& ui = *UIManager::Instance();
    const ShopInfo& item = *slot->GetShopInfo();
    std::optional<ShopOffer> offer(std::in_place, item);
    const PurchaseType payment = item.Purchase();
    // The card showed something that can't be had any more, so it is drawn anew.
    if (!offer->isOpen) co_return Refresh();

    const auto [kind, amount] = offer->price;
    // With 30 jewels and a price of 50 he is asked whether to go to the jewels. The sale ends here
    // either way, and he has to tap again once he has enough.
    if (GoodsManager::Instance().GetGoods(kind) < amount) {
        const bool isJewel = kind == UserGoodsKind::Jewel;
        Question question(TextHelper::GetText(isJewel ? "not_enough_ruby" : "not_enough_coin"));
        question.ok = isJewel ? "shop_jewel" : "shop_coin";
        question.no = "confirm"; // he may prefer to earn it
        if (co_await ui.Ask(question)) ShopShortcuts::ShowPopupShop(isJewel ? ShopType::JEWEL : ShopType::COIN);
        co_return;
    }
    // Neither a film nor a free offer is asked about: the film is itself the payment.
    if (payment == PurchaseType::ADS) {
        if (!*co_await RewardVideo::show(FilmPlacement())) co_return;
        offer.emplace(item); // it may have taken until tomorrow
    } else if (payment == PurchaseType::CASH && !InAppManager::Instance()->IsInitialized()) {
        ui.ShowMessage(TextHelper::GetText("check_network"));
        co_return;
    } else if (payment != PurchaseType::FREE) {
        const Question question = QuestionAbout(*offer);
        if (!co_await ui.Ask(question)) co_return;
    }
    bool isSold = false;
    // If the slot has gone meanwhile, nothing is paid and `isSold` stays false.
    if (slot) co_await Hand(*offer, slot, isSold);
    isSold ? OnSold() : Refresh();
}

// Each thing from its own place.
static std::vector<FlyingRewardInfo> ToFlyingRewards(const ShopInfo& item, const IShopSlot& slot) {
    std::vector<FlyingRewardInfo> flying;
    int index = 0;
    for (auto& ware : item.Wares()) {
        // Counts wares, not rewards: three blocks of one ware start from the same place.
        const Vec2 from = slot.GetSlotPosition(index++);
        for (auto& reward : RewardDisplayUtility::ToFlyingRewards(ware.AsRewards(), from, {120, 120})) {
            if (ware.goods == ShopGoodsType::BLOCK_CHARACTER_STORY) // into the box of that board
                if (auto box = GameManager::GetManager()->GetObject<InGameRewardBlockBoxDisplay>())
                    reward.endPosition = box->object->WorldCentre();
            flying.push_back(reward);
        }
    }
    return flying;
}

Routine UIPopupStall::Hand(const ShopOffer& offer, Ref<IShopSlot> slot, bool& isSold) {
    // Holds until the end of the routine, so the popup can't be closed between paying and
    // receiving.
    CloseBan ban(*this);
    auto& ui = *UIManager::Instance();
    const ShopInfo& item = offer.item;
    const bool isMoney = item.Purchase() == PurchaseType::CASH;
    // The places are read before paying, since the slot may be gone afterwards.
    auto flying = ToFlyingRewards(item, *slot);
    FlyingRewardManager::Options options;
    options.counters = std::make_shared<WaitingCounters>(FlyingRewardManager::CountersOf(flying));
    if (isMoney && offer.IsStillThere()) {
        const auto bought = co_await InAppManager::Instance()->ExecutePurchase(item);
        // No answer and a refusal both count as not sold.
        isSold = bought && *bought;
        if (isSold) co_await ui.ShowMessage(TextHelper::GetText("iap_complete"));
    } else {
        // An offer for money gets here if it has run out. It must not be handed out by
        // PurchaseShopItem, so it ends with the message.
        isSold = !isMoney && ShopInfoManager::Instance().PurchaseShopItem(offer);
        if (!isSold) ui.ShowMessage(TextHelper::GetText("cannot_buy_newitem"));
    }
    if (!isSold) co_return;
    UiEvents::ExpectPause(); // the next one may cost something
    if (slot) slot->OnPurchaseComplete();
    const RoutineHandle flight = FlyingRewardManager::Instance()->Flying(flying, options);
    // Stamp boxes wait for the flight to land before their popup opens. Without them the routine
    // ends while things are still in the air, and OnSold follows at once.
    if (auto& boxes = ShopInfoManager::Instance().LastStampBoxes()) {
        co_await flight;
        co_await WaitForPopupClose(UIPopupDefaultPost::Pick(*boxes));
    }
}
