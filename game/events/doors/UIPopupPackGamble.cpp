/*
 * Shows the event's baskets and the second-hand houses in one popup, and opens that popup from an
 * icon. Refresh asks the event manager for both lists and builds the houses anew, so the slots
 * keep no state that must be brought up to date. Taking a house goes back to the manager, which
 * hands out the shelf's reward.
 */
#include "game/events/doors/UIPopupPackGamble.h"

#include "engine/base/Culture.h"
#include "engine/scene/Layout.h"
#include "game/core/TextHelper.h"
#include "game/economy/RewardHelpPopups.h"
#include "game/town/homes/HouseInfoManager.h"
#include "game/town/homes/HouseObject.h"
#include "game/ui/UIManager.h"

REGISTER(UIPackGambleSlot, left, words, contents)
REGISTER(UISecondHandHouse, house, month, doors, tags, OnClickIcon, OnClickTake)
REGISTER(UIPopupPackGamble, time, baskets, houses)
REGISTER(UILayoutPackGambleIcon, timer)

static GambleEventManager& Doors() { return GambleEventManager::Instance(); }

void UIPackGambleSlot::Show(const std::vector<const ShopInfo*>& baskets) {
    left->SetActive(int(baskets.size()));
    buyButton->object->SetActive(!baskets.empty());
    contents->object->SetActive(!baskets.empty());
    words->text = TextHelper::GetText("gamble_shop_desc");
    // Without a basket the general words stay, and baskets[0] below is never read from an empty
    // list.
    if (baskets.empty()) return;
    InitSlot(*baskets[0]);
    ShowPrice();
    words->text = shopInfo->GetDescription();
    contents->Show(shopInfo->Wares().at(0));
}

void UISecondHandHouse::Show(const GambleEventManager::SecondHand& what) {
    its = what;
    SceneObject* home = HouseObject::Build(its.houseID, house);
    // A tenant is drawn only if the house could be built and a coat is named. If either is
    // lacking, places is null.
    if (auto places = home && !its.coatID.empty() ? home->Find("Pos") : nullptr)
        Layouts::Create("pass/Tenant", places->Child(0), {{"picture", its.coatID}});
    month->text = its.start ? Format("{0:LLLL}", *its.start) : TextHelper::GetText("gamble_shop_parcel");
    doors->text = fmt::format("<sprite name=GamblePoint_{}> {}/{}", Doors().UserGambleEventInfo().resourceID,
                              its.opened, its.doors);
    using enum GambleEventManager::ShelfState;
    // A house that isn't on this event's shelf has no step and counts as Later, so tag 2 implies
    // that there is a step.
    const auto state = its.step ? Doors().StateOf(*its.step) : Later;
    const bool isHis = state == Taken || HouseInfoManager::Instance().IsOwnedHouse(its.houseID);
    // Ownership goes first: a house that is Ready but already his gets tag 3, not 2.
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
    // Without this each Refresh would add the same houses once more.
    houses->DestroyChildren();
    for (auto& house : Doors().SecondHandHouses())
        Layouts::Create("doors/SecondHand", houses).Get<UISecondHandHouse>()->Show(house);
}

void UILayoutPackGambleIcon::OnClickLayoutChild() { UIManager::Instance()->OpenPopup<UIPopupPackGamble>(); }
