/*
 * Fills one common popup for all kinds of packs. Open hands type and items to SetShopPackage,
 * which sets title, words and seller and then calls Refresh; that one drops what is no longer
 * offered and builds the slots anew, or closes the popup if nothing is left. The day of the last
 * popup is kept in the preferences and limits those that open unasked. At the end a visit step
 * tells of helpers who have gone, and the hooks for the board's rows are set.
 */
#include "game/shop/PackPopups.h"

#include "engine/scene/Layout.h"
#include "game/board/InGameGridExpand.h"
#include "game/core/DayMark.h"
#include "game/core/Features.h"
#include "game/core/LocalPreferences.h"
#include "game/core/TextHelper.h"
#include "game/core/VisitSteps.h"
#include "game/shop/ShopInfoManager.h"
#include "game/ui/UILayoutControl.h"
#include "game/ui/UIManager.h"
#include "game/ui/Unasked.h"

REGISTER(UIPopupPackBase, packs, seller, words)

static ShopInfoManager& Shop() { return ShopInfoManager::Instance(); }

// The key of its title, whose words have "_words" behind it, and who says them.
struct PackLook {
    const char *title, *seller;
};
// Title and SetShopPackage read this with at(), which throws for a missing key, so a new PackType
// needs its entry here before it is used.
static const std::map<PackType, PackLook> looks{
    {PackType::BEGINNER, {"pack_beginner", "CHAR_THISTLE"}},
    {PackType::FOOD, {"pack_food", "CHAR_OLIVE"}},
    {PackType::END, {"pack_end", "CHAR_QUINCE"}},
    {PackType::WEEKEND, {"pack_week", "CHAR_REED"}},
    {PackType::SUPPORT, {"pack_support", "CHAR_ALDER"}},
    {PackType::INVENTORY, {"pack_inventory", "CHAR_MO"}},
    {PackType::BLACK_FRIDAY, {"pack_attic", "CHAR_BERT"}},
    {PackType::SURVIVAL, {"pack_survival", "CHAR_OLIVE"}},
    {PackType::BOARD_ROW, {"pack_board", "CHAR_ALDER"}},
};

// When he saw the last one, however often he has started the game since.
static constexpr const char* lastOpened = "PackShown";

bool UIPopupPackBase::MayOpenItself() { return LocalPreferences::Instance().Read<DayMark>(lastOpened).IsOver(); }

void UIPopupPackBase::NoMoreToday() { LocalPreferences::Instance().SetString(lastOpened, ToText(DayMark::Now())); }

std::string UIPopupPackBase::Title(PackType type) { return TextHelper::GetText(looks.at(type).title); }

UIPopupPackBase* UIPopupPackBase::Open(PackType type, std::vector<const ShopInfo*> items) {
    // The callback refers to the parameters of Open, so it has to run before Open returns.
    return UIManager::Instance()->OpenPopup<UIPopupPackBase>("UIPopupPackCommon",
                                                             [&](auto& popup) { popup.SetShopPackage(type, items); });
}

UIPopupPackBase* UIPopupPackBase::OpenSupport() { return Open(PackType::SUPPORT, Shop().GetSupportPacks()); }

void UIPopupPackBase::SetShopPackage(PackType type, std::vector<const ShopInfo*> items) {
    // Popups that he has opened himself count as well: after a tap on an icon, none opens unasked
    // until that day mark is over.
    NoMoreToday();
    // Type and list have to be set before Refresh, which chooses by them what is offered and how a
    // slot looks.
    packType = type;
    shopInfoList = std::move(items);
    const PackLook& look = looks.at(type);
    SetTitle(Title(type));
    SetWords(TextHelper::GetText(look.title + std::string("_words")));
    Layouts::Create("shop/Seller", seller, {{"figure", look.seller}});
    Refresh();
}

// Helpers who are at work stay in sight, and so does what a sale has again tomorrow, or had until it ended just now.
bool UIPopupPackBase::IsOffered(const ShopInfo& item) const {
    auto dates = item.UnlockDates();
    // The HUD's icon passes only what was on sale at the tap, so for its lists this is a sale that
    // has ended while the popup was open.
    const bool isSaleOver = dates && dates->unlockEndDate < TimeManager::Instance().GetNow();
    const bool comesAgain = packType == PackType::BLACK_FRIDAY && item.unlockType == ShopUnlockType::REPEAT_DAILY;
    return packType == PackType::SUPPORT || isSaleOver || comesAgain || item.IsOnSale();
}

void UIPopupPackBase::Refresh() {
    // As long as there are no slots, the list that was handed in stands; later calls fetch the
    // helpers anew.
    if (packType == PackType::SUPPORT && packs->ChildCount() > 0) shopInfoList = Shop().GetSupportPacks();
    // This comes before the filter, which might otherwise drop the item that is no longer current
    // instead of swapping it. The new one takes the same place in the list. A bought row keeps the
    // item it was bought as.
    for (auto& row : Shop().GetAllGridRowPackages()) // a discount may have begun or ended
        if (!row.IsBought()) std::ranges::replace(shopInfoList, row.OtherShopInfo(), row.CurrentShopInfo());
    std::erase_if(shopInfoList, [&](auto item) { return !IsOffered(*item); });
    // Close is not called a second time while the popup is already closing, and the old slots stay
    // as they are.
    if (shopInfoList.empty()) return IsClosing() ? void() : Close();
    packs->DestroyChildren();
    for (auto item : shopInfoList) AddSlot(*item);
}

void UIPopupPackBase::AddSlot(const ShopInfo& item) {
    // 0 becomes 1 and 3 stays 3, so a higher count isn't lost. The HUD's icon takes 0 for new.
    item.User().viewCount = std::max(1, item.User().viewCount);
    const bool isHelper = packType == PackType::SUPPORT;
    const LayoutParameters look{{"height", "356"}, {"waresAt", "0 -102"}, {"hasNote", "true"}};
    Layouts::Create(isHelper ? "shop/Helper" : "shop/Pack", packs, isHelper ? LayoutParameters() : look)
        .Get<UIPackSlot>()
        ->InitSlot(item);
}

// The offer for the bag opens by itself again on a later day.
void UIPopupPackBase::Destroyed() {
    if (packType == PackType::INVENTORY)
        for (auto item : shopInfoList) item->User().unlockVal = Features::currentDayNumber();
    UILayoutControl::SetDirtyLayout();
    UIPopupStall::Destroyed();
}

// Once for each time that helpers have gone home.
VISIT_STEP(ExpiredPack) {
    const ShopInfo* last = Shop().GetExpiredSupportPackShopInfo();
    // hadTurn is only read here, while the step Icons sets it: once that one has run, this one
    // does nothing more in the same run.
    const bool mayOpen = !*UIPopupPackBase::hadTurn && UIPopupPackBase::MayOpenItself();
    if (!Shop().IsExpiredSupportPack() || !last || !mayOpen) co_return;
    // The name is copied before the packs are marked as seen. They are marked only when the popup
    // is really about to open, so if its turn never comes, the news isn't lost.
    const std::function<UIPopupBase*()> open = [name = last->GetName()] {
        Shop().SeenExpiredSupportPacks();
        auto popup = UIPopupPackBase::OpenSupport();
        if (popup) popup->SetWords(TextHelper::GetFormatText("pack_expiration_text", name));
        return popup;
    };
    co_await Unasked::Show(open);
}

// Rows for the board are sold where they are missing.
static const bool connected = GridRowPacks::next.Set([] {
    auto row = Shop().GetNextGridRowPackage();
    // An empty text means that no row is left to sell, and it hides the discount's icon in the
    // HUD.
    return row ? std::to_string(row->normalShopID) : "";
}) && GridRowPacks::open.Set([] {
    if (auto row = Shop().GetNextGridRowPackage()) UIPopupPackBase::Open(PackType::BOARD_ROW, {row->CurrentShopInfo()});
});
