/*
 * Offers the cushion in three places: a popup of its own, a line in the shop and an item on the
 * HUD. CushionOnSale decides for each of them whether there is anything to show, and their chips
 * count down to the end of the pass. The popup adds up the special rewards of a range of steps and
 * lists them as PassGot tiles, once for what comes at once and once for what is still to be
 * climbed.
 */
#include "game/events/pass/UIPopupPassShop.h"

#include "engine/scene/Layout.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/core/GoodsIconHelper.h"
#include "game/core/TextHelper.h"
#include "game/events/pass/UIPopupPass.h"
#include "game/shop/ShopInfoManager.h"
#include "game/shop/UIPopupShop.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupPassShop, cushion, house, atOnce, later, after, time, end)
REGISTER(PassGot, plate, picture, count)
REGISTER(PassItemSlot)
REGISTER(UIShopGroupPass, timer, house, coat, OnClickGoTo)
REGISTER(UILayoutPassItem, timer)

static PassEventManager& Pass() { return PassEventManager::Instance(); }

UIPopupPassShop* UIPopupPassShop::Open() {
    return Pass().CushionOnSale() ? UIManager::Instance()->OpenPopup<UIPopupPassShop>() : nullptr;
}

void UIPopupPassShop::Started() {
    const DateTime end = Pass().End();
    PassStage::Build(Pass().Month(), house);
    time->CountTo(end, {this, [this] { OnOffersChange(); }});
    // An end at midnight belongs to the day before: if it falls on the 31st at 0:00, the 30th is
    // named.
    this->end->text = TextHelper::GetFormatText("pass_buy_end", Culture::LongDate(end.AddDays(-1)));
    Refresh();
}

// Nobody is promised what he can't reach before she moves out. An hour a day brings about so many mice.
static bool CanClimbAll(int mice) {
    int left = -mice;
    for (auto& step : Pass().Config().steps) left += step.goal;
    // With 1800 mice to go there must be ten days left; parts of a day count too.
    return left <= 180 * (Pass().End() - TimeManager::Instance().GetNow()).TotalDays();
}

// At midnight there is nothing to sell any more.
void UIPopupPassShop::Refresh() {
    auto item = Pass().CushionOnSale();
    // Refresh may come while the popup is going already, and it mustn't be closed twice.
    if (!item) return IsClosing() ? void() : Close();
    cushion->InitSlot(*item);
    const PassConfig& config = Pass().Config();
    // The mice that come with the cushion count as if they were there, so the steps they open go
    // to the first list.
    const int mice = Pass().Progress().mice + config.count, reached = Pass().WayOf(mice).reached;
    atOnce->DestroyChildren();
    later->DestroyChildren();
    Layouts::Create("pass/Got", atOnce)
        .Get<PassGot>()
        ->Show("Mouse", NumberFormatHelper::Format(config.count), "Plate/plain");
    Show(*atOnce, 1, reached);
    // If the first list reaches the last step, this range is empty, and after is hidden.
    if (CanClimbAll(mice)) Show(*later, reached + 1, int(config.steps.size()));
    after->SetActive(later->ChildCount() > 0);
}

// Houses and coats by name, goods by number, and all else together.
void UIPopupPassShop::Show(SceneObject& list, int firstStep, int lastStep) const {
    Rewards rewards;
    for (int step = firstStep; step <= lastStep; ++step) rewards.Add(Pass().RewardOf({step, true}));
    auto add = [&](const std::string& picture, const std::string& text, const std::string& plate) {
        Layouts::Create("pass/Got", &list).Get<PassGot>()->Show(picture, text, plate);
    };
    for (auto& id : rewards.houseIds) add(id, TextHelper::GetText("pass_buy_house"), "Plate/thing");
    for (auto& id : rewards.animalIds) add(id, TextHelper::GetText("pass_buy_coat"), "Plate/thing");
    for (auto& [kind, count] : rewards.goods)
        add(GoodsIconHelper::GetGoodsIcon(kind), NumberFormatHelper::Format(count),
            GoodsIconHelper::GetPlateStyle(kind));
    if (const size_t letters = rewards.stampBoxes.size())
        add(GoodsIconHelper::GetStampWalletIcon(), fmt::format("x{}", letters), "Plate/thing");
    // The last thing lends its picture to all of them.
    if (const size_t things = rewards.blockIDs.size())
        add(BlockResourceResolver::GetResourceID(rewards.blockIDs.back()),
            TextHelper::GetFormatText("pass_buy_things", things), "Plate/thing");
}

// What came lies on the steps.
void UIPopupPassShop::OnSold() {
    Close();
    // Bought from the HUD there may be no pass popup underneath, so it is opened; one that is
    // there notices the cushion in Watch.
    if (!UIManager::Instance()->FindPopup<UIPopupPass>()) Pass().Open();
}

void PassGot::Show(const std::string& icon, const std::string& text, const std::string& style) {
    Styles::Apply(*plate, style);
    picture->SetPicture(icon);
    count->text = text;
}

bool UIShopGroupPass::Refresh() {
    // Returns false if the line has nothing to offer, or has to give way to a discount.
    if (!Pass().CushionOnSale() || ShopInfoManager::Instance().IsVisibleShopDiscount()) return false;
    if (auto its = PassTables::Instance().HouseOf(Pass().Month())) house->SetPicture(its->hid);
    if (auto its = PassTables::Instance().AnimalOf(Pass().Month())) coat->SetPicture(its->aid);
    timer->CountTo(Pass().End(), {this, [this] { object->GetAbove<UIPopupShop>()->OnOffersChange(); }});
    return true;
}

void UIShopGroupPass::OnClickGoTo() {
    auto shop = object->GetAbove<UIPopupShop>();
    if (shop->IsCloseBanned()) return;
    shop->Close();
    Pass().Open();
}

void UILayoutPassItem::AfterVisible() {
    timer->CountTo(Pass().End(), [] { UILayoutControl::SetDirtyLayout(); });
}
