/*
 * Draws the shop's offers as slots: single wares with one picture, and packs with lists of them. A
 * slot's Refresh reads everything anew from its shopInfo, and ShowPrice sets the buy button first,
 * because later steps read or overrule that button. Pressing it passes the slot to the
 * UIPopupStall above it, and OnPurchaseComplete then redraws the slot or lets it vanish. Places on
 * the shelf that still have to be bought show a second face, with a purchase of their own in
 * BuyPlace.
 */
#include "game/shop/ShopSlots.h"

#include "engine/scene/Layout.h"
#include "engine/ui/Button.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/core/GoodsIconHelper.h"
#include "game/core/TextHelper.h"
#include "game/core/TimeFormatter.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/RewardHelpPopups.h"
#include "game/economy/RewardIcons.h"
#include "game/platform/RewardVideo.h"
#include "game/shop/ShopInfoManager.h"
#include "game/ui/UIManager.h"
#include "game/ui/UIPopupSystem.h"

REGISTER(UIPackSlotItem, goodsIcon, countText, infoObj, plate, OnClick)
REGISTER(UIShopSlotBase, buyButton, OnClickBtnBuy)
REGISTER(UIShopSlotProduct, root, later, ware, btnFreeNoti, fact, mark, discount, struck, laterText, laterLock,
         btnAddObj, OnClickBtnAdd)
REGISTER(UIPackSlot, titleText, descriptText, limitText, timer, wares, daily, background)

static ShopInfoManager& Shop() { return ShopInfoManager::Instance(); }

// The first source that has something wins: the ware's own icon, then the picture of the block
// named in val, then one chosen by the kind of goods. Several of the last depend on the count, so
// a big pack of jewels can look different from a small one.
static std::string PictureOf(const ShopPackage& ware) {
    if (!ware.icon.empty()) return ware.icon;
    if (!ware.val.empty()) return BlockResourceResolver::GetResourceID(ware.val);
    switch (ware.goods) {
        case ShopGoodsType::JEWEL:
            return GoodsIconHelper::GetJewelPackIcon(ware.count);
        case ShopGoodsType::ENERGY:
            return GoodsIconHelper::GetEnergyPackIcon(ware.count);
        case ShopGoodsType::INVEN_SLOT:
            return GoodsIconHelper::GetInvenPackIcon(ware.count);
        case ShopGoodsType::GAMBLE_POINT:
            return GoodsIconHelper::GetGamblePackIcon(ware.count);
        case ShopGoodsType::SHOP_BLOCK_RESET:
            return GoodsIconHelper::GetSupportTicketIcon();
        case ShopGoodsType::INFINITE_ENERGY:
            return GoodsIconHelper::GetInfiniteEnergyIcon();
        case ShopGoodsType::STAMP_BOXES:
            return GoodsIconHelper::GetStampWalletIcon();
        default:
            return GoodsIconHelper::GetRewardIcon(GoodsKindOf(ware.goods), ware.count);
    }
}

// Nobody buys question marks: what may be in a box is seen, even if he has never had it.
static void TellAboutBlock(const std::string& blockID) {
    // An ID without info, or a block that is no box, goes to the ordinary help. The null test has
    // to stay in front of HasCategory.
    auto info = BlockInfoManager::Instance().GetBlockInfo(blockID);
    if (!info || !info->HasCategory(BlockCategory::Box)) return UIRewardIcon::tellAboutBlock(blockID);
    UIManager::Instance()->OpenPopup<UIPopupCreateBlockHelp>([&](auto& popup) { popup.Init(blockID); });
}

static void TellAboutFreshShelf() {
    UIManager::Instance()->OpenPopup<UIPopupSystem>([](auto& box) {
        box.Tell(TextHelper::GetText("surprise_tickets_help"), {});
        box.SetTitle(TextHelper::GetText("surprise_tickets_help_title"));
    });
}

void UIPackSlotItem::Show(const ShopPackage& ware, bool isAlone) {
    goodsIcon->SetPicture(PictureOf(ware));
    const UserGoodsKind kind = GoodsKindOf(ware.goods);
    const bool isCounted = kind != UserGoodsKind::None && kind != UserGoodsKind::InvenSlot;
    // The number is left out only for a block standing alone. In a list, or for goods without a
    // block, it is shown.
    countText->object->SetActive(!isAlone || ware.val.empty());
    // For infinite energy the count is a length of time, so it is written as one. Other goods get
    // a bare number if they have a goods kind other than InvenSlot, and else the X format.
    countText->text =
        ware.goods == ShopGoodsType::INFINITE_ENERGY
            ? TimeFormatter::ToNonZeroText(ware.count)
            : NumberFormatHelper::Format(ware.count, isCounted ? NumberFormatKind::None : NumberFormatKind::X);
    // Emptied first, because list items are used again and would otherwise keep the help of the
    // ware they showed before. The lambda holds its own copy of the block ID: the ware can belong
    // to a list that ShowWares drops on return, long before a tap.
    tellMore = {};
    if (!ware.val.empty()) tellMore = [blockID = ware.val] { TellAboutBlock(blockID); };
    // These two come after the block's help so that they replace it if a ware has both.
    if (ware.goods == ShopGoodsType::SHOP_BLOCK_RESET) tellMore = TellAboutFreshShelf;
    if (ware.goods == ShopGoodsType::STAMP_BOXES) tellMore = [] { TellAbout({RewardItemKind::STAMP_BOX}); };
    infoObj->SetActive(bool(tellMore));
    // Without help to show, the item doesn't react to taps, so tellMore isn't called while empty.
    object->Get<Button>()->SetEnabled(bool(tellMore));
    if (plate) Styles::Apply(*plate, GoodsIconHelper::GetPlateStyle(kind));
}

void UIPackSlotItem::SetGrey(bool grey) { object->GetOrAdd<CanvasGroup>().grey = grey ? 0.9f : 0; }

void UIShopSlotBase::ShowPrice() {
    shopInfo->Seen();
    const PurchaseType payment = shopInfo->Purchase();
    const bool isFree = payment == PurchaseType::FREE || payment == PurchaseType::ADS;
    const bool isMoney = payment == PurchaseType::CASH;
    buyButton->SetButtonEnabled(shopInfo->IsPurchasable());
    buyButton->SetColor(isFree ? ButtonColor::Green : isMoney ? ButtonColor::Orange : ButtonColor::Blue);
    // ADS has to be asked before isFree, which is true for films as well; the other way round a
    // film would be labelled as free.
    buyButton->SetText(payment == PurchaseType::ADS ? RewardVideo::PriceText()
                       : isFree                     ? TextHelper::GetText("fee_free")
                       : isMoney                    ? shopInfo->GetPriceText()
                                                    : shopInfo->GetPrice().ToText());
}

void UIShopSlotBase::OnClickBtnBuy() { object->GetAbove<UIPopupStall>()->PurchaseShopSlot(*this); }

void UIShopSlotBase::OnPurchaseComplete() {
    Refresh();
    Tween::Scale(*object, 1.1f, 0.1f).With(Ease::OutCubic).Yoyo(2);
}

void UIShopSlotProduct::Refresh() {
    auto place = Shop().GetShopBlockSetting(shopInfo->shopID);
    // An offer without a place setting counts as open. So when isOpen is false there is a setting,
    // and ShowLater may take it by reference.
    const bool isOpen = !place || place->IsBought();
    root->SetActive(isOpen);
    later->SetActive(!isOpen);
    if (!isOpen) return ShowLater(*place);
    ShowPrice();
    ware->Show(shopInfo->Wares().at(0), true);
    // Grey and the free mark follow the button as ShowPrice has just left it, so ShowPrice must
    // run before them.
    ware->SetGrey(!buyButton->ButtonEnabled());
    btnFreeNoti->SetActive(shopInfo->Purchase() == PurchaseType::FREE && buyButton->ButtonEnabled());
    ShowMarks();
}

// Only one fact is worth the place between picture and price: what it was before, or how many are left.
void UIShopSlotProduct::ShowMarks() {
    const int percent = shopInfo->GetDiscountPercent();
    auto usual = percent > 0 ? shopInfo->UsualOffer() : nullptr;
    const bool isBonus = shopInfo->badge == ShopBadge::BONUS_X2;
    discount->Say(usual ? fmt::format("-{}%", percent) : "");
    mark->Say(isBonus                   ? TextHelper::GetText("shop_bonus")
              : shopInfo->IsBestValue() ? TextHelper::GetText("shop_best")
                                        : "");
    struck->SetActive(usual || isBonus);
    const int left = shopInfo->GetItemsLeft();
    // The usual price goes before the bonus, and the bonus before the number left. With 20 percent
    // off and 3 left, the slot shows "-20%" and the usual price, and the 3 goes unsaid. A negative
    // number left shows nothing, and 0 reads as sold out. The struck object goes with the first
    // two cases only.
    fact->Say(usual      ? usual->GetPriceText()
              : isBonus  ? NumberFormatHelper::Format(shopInfo->count)
              : left < 0 ? ""
              : left > 0 ? TextHelper::GetFormatText("few_left", left)
                         : TextHelper::GetText("sold_out"));
}

void UIShopSlotProduct::ShowLater(const ShopBlockSetting& place) {
    const bool isOffered = place.IsOfferable();
    btnAddObj->object->SetActive(isOffered);
    btnAddObj->SetText(Price{UserGoodsKind::Jewel, place.cost}.ToText());
    laterLock->SetActive(!isOffered);
    // Three states: for sale now, with the button and its cost in jewels; day reached but not for
    // sale yet; or day still to come, which is then named.
    laterText->text = isOffered              ? TextHelper::GetText("available_purchase_slot")
                      : place.IsDayReached() ? TextHelper::GetText("unlock_purchase_slot")
                                             : TextHelper::GetFormatText("open_day", place.openDay);
}

// Needs a shopInfo that has a place setting, as is the case wherever ShowLater has run.
Routine UIShopSlotProduct::BuyPlace() {
    const ShopBlockSetting& place = *Shop().GetShopBlockSetting(shopInfo->shopID);
    const Price price{UserGoodsKind::Jewel, place.cost};
    if (!GoodsManager::Instance().CanUseGoods(price.kind, price.amount)) co_return;
    Question question(TextHelper::GetText("can_you_buy"), "buy");
    question.title = "available_purchase_slot";
    question.picture = "Shop";
    question.price = price.ToText();
    // The place is extended only after a yes, and a refusal by either ends the routine with the
    // slot unchanged.
    if (!co_await UIManager::Instance()->Ask(question) || !Shop().ExtendShopBlockSlot(place)) co_return;
    OnPurchaseComplete();
    object->GetAbove<UIPopupStall>()->OnOffersChange(); // now the next place is for sale
}

// The first rule that fits gives the text, so the order matters. A limit of 1 with a buyTotal of 3
// is told as a limited number of times, even if the offer repeats daily.
static std::string LimitOf(const ShopInfo& item) {
    if (item.unlockType == ShopUnlockType::PURCHASE_DAYS)
        return TextHelper::GetFormatText("pack_support_desc_days", item.count);
    const bool isOnceAPeriod = item.GetDailyLimit() == 1;
    if (isOnceAPeriod && item.buyTotal > 1) return TextHelper::GetText("times_limit");
    if (isOnceAPeriod && item.unlockType == ShopUnlockType::REPEAT_DAILY) return TextHelper::GetText("times_once_day");
    if (isOnceAPeriod && item.unlockType == ShopUnlockType::REPEAT_MONTHLY)
        return TextHelper::GetText("times_once_month");
    const bool isYearly = item.unlockType == ShopUnlockType::REPEAT_UNLOCK_DATE;
    // Weekly is what remains: daily and monthly have returned above, and offers with
    // REPEAT_UNLOCK_DATE are kept out, so they go on to the number left.
    if (isOnceAPeriod && item.buyTotal == 0 && !isYearly) return TextHelper::GetText("times_once_week");
    if (item.buyTotal == 1) return TextHelper::GetFormatText("times_only", 1);
    const int left = item.GetItemsLeft();
    return left < 0 ? "" : TextHelper::GetFormatText("few_left", left);
}

void UIPackSlot::Refresh() {
    ShowPrice();
    titleText->text = shopInfo->GetName();
    if (descriptText) descriptText->text = shopInfo->GetDescription();
    if (limitText) limitText->text = LimitOf(*shopInfo);
    // Added to the limit's text as a second line, so it must follow the assignment above, which
    // would wipe it out.
    if (limitText && shopInfo->GetDiscountPercent() > 0)
        limitText->text += "<br>" + TextHelper::GetFormatText("shop_usually", shopInfo->UsualOffer()->GetPriceText());
    if (timer)
        timer->CountTo(shopInfo->GetOfferEnd(), {this, [this] { object->GetAbove<UIPopupStall>()->OnOffersChange(); }});
    if (background) Styles::Apply(*background, fmt::format("Pack/{}", shopInfo->themeIndex));
    ShowWares(*wares, false);
    if (daily) ShowWares(*daily, true);
    // A pack that works for some days can't be bought again while its timer is showing. This
    // overrules the button that ShowPrice has set, and so comes last.
    const bool isAtWork = shopInfo->unlockType == ShopUnlockType::PURCHASE_DAYS && timer->object->Active();
    if (!isAtWork) return;
    buyButton->SetButtonEnabled(false);
    buyButton->SetText(TextHelper::GetText("pack_support_desc_reward_complete"));
}

void UIPackSlot::ShowWares(UIRecycleObject& list, bool isDaily) const {
    // A copy, since the rows of the other list are erased from it and the offer must keep them
    // all.
    auto rows = shopInfo->packageList;
    // Rows of type NONE belong to the main list and all others to the daily one. For a NONE row
    // the test gives false with isDaily false, so it stays, and true with isDaily true, so it
    // goes.
    std::erase_if(rows, [&](auto& row) { return (row.type != ShopPackageType::NONE) != isDaily; });
    list.SetActiveCount(int(rows.size()));
    for (int i = 0; i < int(rows.size()); ++i) list.GetItem(i)->Get<UIPackSlotItem>()->Show(rows[size_t(i)]);
}

// What can't be bought again makes room.
void UIPackSlot::OnPurchaseComplete() {
    if (shopInfo->IsOnSale()) return UIShopSlotBase::OnPurchaseComplete();
    // The popup may be closed during the quarter of a second this takes, so it is held by a Ref
    // and tested before the refresh.
    Tween::Scale(*object, 0, 0.25f).With(Ease::OutCubic).Then([popup = Ref(object->GetAbove<UIPopupStall>())] {
        if (popup) popup->Refresh();
    });
}

// Counts only the rows of the main list; an index past its end gets the centre of that list.
Vec2 UIPackSlot::GetSlotPosition(int index) const {
    return index < wares->ActiveCount() ? wares->GetItem(index)->Get<UIPackSlotItem>()->GetPositionIcon()
                                        : wares->object->WorldCentre();
}
