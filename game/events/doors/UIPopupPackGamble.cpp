#include "game/events/doors/UIPopupPackGamble.h"

#include "engine/base/Culture.h"
#include "engine/scene/Layout.h"
#include "game/core/TextHelper.h"
#include "game/economy/RewardHelpPopups.h"
#include "game/town/homes/HouseInfoManager.h"
#include "game/ui/UIManager.h"

REGISTER(UIPackGambleSlot, left, words, contents)
REGISTER(UISecondHandHouse, picture, month, doors, tags, OnClickIcon, OnClickTake)
REGISTER(UIPopupPackGamble, time, baskets, houses)
REGISTER(UILayoutPackGambleIcon, timer)

static GambleEventManager& Doors() { return GambleEventManager::Instance(); }

void UIPackGambleSlot::Show(const std::vector<const ShopInfo*>& baskets) {
    left->SetActive(int(baskets.size()));
    buyButton->object->SetActive(!baskets.empty());
    contents->object->SetActive(!baskets.empty());
    words->text = TextHelper::GetText("gamble_shop_desc");
    if (baskets.empty()) return;
    InitSlot(*baskets[0]);
    ShowPrice();
    words->text = shopInfo->GetDescription();
    auto& row = shopInfo->packageList.at(0);
    contents->SetShopGoodsInfo(row.goods, row.count, row.val);
}

void UISecondHandHouse::Show(const GambleEventManager::SecondHand& house) {
    its = house;
    picture->SetPicture(its.houseID);
    month->text = its.start ? Format("{0:LLLL}", *its.start) : TextHelper::GetText("gamble_shop_parcel");
    doors->text = fmt::format("<sprite name=GamblePoint_{}> {}/{}", Doors().UserGambleEventInfo().resourceID,
                              its.opened, its.doors);
    using enum GambleEventManager::ShelfState;
    const auto state = its.step ? Doors().StateOf(*its.step) : Later;
    const bool isHis = state == Taken || HouseInfoManager::Instance().IsOwnedHouse(its.houseID);
    tags->SetActive(isHis ? 3 : state == Ready ? 2 : its.step ? 1 : 0);
}

void UISecondHandHouse::OnClickTake() {
    const Vec2 from = object->WorldCentre(); // the shelves are filled anew
    if (!object->GetAbove<UIPopupStall>()->IsCloseBanned()) Doors().ReceivePickReward(*its.step).Fly(from);
}

void UISecondHandHouse::OnClickIcon() {
    UIManager::Instance()->OpenPopup<UIPopupHouseInfo>([&](auto& popup) { popup.SetHouseID(its.houseID); });
}

void UIPopupPackGamble::Initialization() {
    UIPopupStall::Initialization();
    LiveEvent::changed.Add(this, [this] { OnOffersChange(); });
    time->CountTo(Doors().End());
    Refresh();
}

void UIPopupPackGamble::Refresh() {
    if (!Doors().IsOn()) return Close();
    baskets->Show(Doors().Baskets());
    houses->DestroyChildren();
    for (auto& house : Doors().SecondHandHouses())
        Layouts::Create("doors/SecondHand", houses).Get<UISecondHandHouse>()->Show(house);
}

void UILayoutPackGambleIcon::OnClickLayoutChild() { UIManager::Instance()->OpenPopup<UIPopupPackGamble>(); }
