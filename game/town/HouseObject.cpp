/*
 * Shows on each plot the house that HouseInfoManager names as the current one, and lets the player
 * change it. A tap runs React, which opens the popup; an item in it hands its id to Choose, which
 * stores and saves it and closes the popup. Only then does Change read the id back from the
 * manager and swap the houses. The popup and the plot thus share nothing but the manager's current
 * id.
 */
#include "game/town/HouseObject.h"

#include "game/core/SaveDataManager.h"
#include "game/core/TextHelper.h"
#include "game/core/VisitSteps.h"
#include "game/economy/RewardHelpPopups.h"
#include "game/platform/SoundManager.h"
#include "game/town/CameraController.h"
#include "game/town/TownLand.h"
#include "game/ui/AddressableInstantiator.h"
#include "game/ui/Effect.h"
#include "game/ui/UIManager.h"

REGISTER(HouseObject, houseKind, vcam)
REGISTER(UIPopupHouseChange, itemRoot)
REGISTER(ChangeItem, house, btnApplying, btnChange, OnClickChange, OnClickIcon)

// What the story gave the player before stands there when he comes.
VISIT_STEP(Houses) {
    auto& houses = HouseInfoManager::Instance();
    houses.Unlock();
    // Each plot is set again after Unlock, since what Started showed may be out of date by now.
    for (HouseObject* plot : TownLand::Instance()->object->AllBelow<HouseObject>())
        plot->SetStep(houses.GetCurrentHouseID(plot->houseKind));
    co_return;
}

// What it gives him now shows itself.
VISIT_STEP(BaseHouses) {
    const auto fresh = HouseInfoManager::Instance().Unlock();
    if (fresh.empty()) co_return;
    SaveDataManager::Instance().SaveAll();
    InputBan ban;
    for (HouseObject* plot : TownLand::Instance()->object->AllBelow<HouseObject>()) {
        if (!std::ranges::count(fresh, plot->houseKind, &HouseInfo::category)) continue;
        if (auto camera = CameraController::Instance()) co_await camera->LookAt(plot->object->WorldPosition());
        co_await plot->Change();
    }
}

void HouseObject::Started() { SetStep(HouseInfoManager::Instance().GetCurrentHouseID(houseKind)); }

void HouseObject::SetStep(const std::string& houseId) {
    // The camera is a child like the houses but has to be left alone. An id that no child bears
    // hides every house.
    for (SceneObject* house : object->Children())
        if (house != vcam) house->SetActive(house->name == houseId);
}

Routine HouseObject::Change() {
    const std::string id = HouseInfoManager::Instance().GetCurrentHouseID(houseKind);
    SceneObject* next = object->Find(id);
    // Nothing moves if the chosen house stands there already, as when the popup was closed without
    // a choice.
    if (!next || next->Active()) co_return;
    for (SceneObject* old : object->Children())
        if (old->Active() && old != vcam) co_await Tween::Scale(*old, 0, 0.2f);
    // The old house has shrunk to nothing and would be invisible when chosen again, so its size is
    // put back before SetStep hides it. This takes for granted that houses have the scale 1.
    for (SceneObject* old : object->Children()) old->scale = {1, 1};
    SetStep(id);
    ShowEffect("fx_TownDust", object->WorldPosition());
    SoundManager::PlayEffect(SoundId::EFFECT_object_pop);
    // SetStep has just switched it on at full size. There is no wait in between, so it isn't drawn
    // that way before it grows.
    next->scale = {0, 0};
    co_await Tween::Scale(*next, 1, 0.35f).With(Ease::OutBack);
    ShowEffect("fx_TownStars", object->WorldPosition() + Vec2{0, 0.8f});
    co_await Seconds(0.8);
}

Routine HouseObject::React() {
    // Without a house of this kind the popup would have nothing to offer.
    if (HouseInfoManager::Instance().GetOwnedHouses(houseKind).empty()) co_return;
    InputBan ban;
    HiddenHud hidden;
    // The view has 0.8 seconds to come near before the popup opens, and stays until the new house
    // has popped up.
    vcam->SetActive(true);
    co_await Seconds(0.8);
    auto open = [this](auto& popup) { popup.Show(houseKind); };
    co_await WaitForPopupClose(UIManager::Instance()->OpenPopup<UIPopupHouseChange>(open));
    co_await Change();
    vcam->SetActive(false);
}

void UIPopupHouseChange::Show(HouseKind shown) {
    kind = shown;
    std::string name = NameOf(kind);
    // The text keys are in lower case, so a kind named CAT asks for "cat_house". The letter is
    // taken as unsigned because tolower isn't defined for negative values.
    std::ranges::transform(name, name.begin(), [](unsigned char letter) { return char(std::tolower(letter)); });
    SetTitle(TextHelper::GetText(name + "_house"));
    auto& houses = HouseInfoManager::Instance();
    for (auto& id : houses.GetOwnedHouses(kind))
        if (auto item = AddressableInstantiator::Instantiate("ChangeItem", itemRoot))
            item->Get<ChangeItem>()->SetHouse(id, id == houses.GetCurrentHouseID(kind));
}

void UIPopupHouseChange::Choose(const std::string& houseId) {
    // While the popup closes, a tap on another item changes nothing, so what was saved is what
    // Change will show.
    if (IsCloseBanned() || IsClosing()) return;
    HouseInfoManager::Instance().SetCurrentHouse(kind, houseId);
    SaveDataManager::Instance().SaveAll();
    Close();
}

void ChangeItem::SetHouse(const std::string& houseId, bool isCurrent) {
    id = houseId;
    AddressableInstantiator::Instantiate("town/Houses/" + id, house);
    btnApplying->SetActive(isCurrent);
    btnChange->SetActive(!isCurrent);
}

// The item has to stand below a UIPopupHouseChange, since the result isn't checked.
void ChangeItem::OnClickChange() { object->GetAbove<UIPopupHouseChange>()->Choose(id); }

void ChangeItem::OnClickIcon() {
    UIManager::Instance()->OpenPopup<UIPopupHouseInfo>([this](auto& popup) { popup.SetHouseID(id); });
}
