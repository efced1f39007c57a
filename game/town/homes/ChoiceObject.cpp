/*
 * Lets the player tap something in the town and choose how it looks. React turns the camera to it,
 * waits until the popup is closed and then calls Change, whether or not something was chosen. Each
 * item in the popup hands its id to the popup above it, where the subclass stores it.
 */
#include "game/town/homes/ChoiceObject.h"

#include "engine/base/Finally.h"
#include "engine/scene/Layout.h"
#include "engine/ui/ScrollView.h"
#include "game/core/SaveDataManager.h"
#include "game/town/homes/HouseObject.h"
#include "game/ui/UIManager.h"

REGISTER(ChoiceObject, vcam)
REGISTER(UIPopupChange, itemRoot)
REGISTER(ChangeItem, house, icon, btnApplying, btnChange, OnClickChange, OnClickIcon)

Routine ChoiceObject::React() {
    InputBan ban;
    HiddenHud hidden;
    vcam->SetActive(true);
    const Finally end([eye = vcam] { // also if a film takes it away meanwhile
        if (eye) eye->SetActive(false);
    });
    co_await Seconds(0.8);
    if (!UIManager::Instance()->IsOpenPopup()) co_await WaitForPopupClose(OpenPopup()); // another one may have come
    co_await Change();
}

void UIPopupChange::Show(const std::vector<std::string>& ids, const std::string& current) {
    for (auto& id : ids) {
        SceneObject& item = Layouts::Create("ChangeItem", itemRoot);
        item.name = id;
        item.Get<ChangeItem>()->Show(id, id == current);
    }
    // The new items must be laid out before the list can be asked for the position of the current
    // one, which is found by its id as name.
    World::Current().Arrange(*object);
    auto list = itemRoot->GetAbove<ScrollView>();
    if (SceneObject* item = itemRoot->Find(current)) list->SetPosition(list->PositionOf(*item));
}

void UIPopupChange::Choose(const std::string& id) {
    // A second tap while the popup closes changes nothing.
    if (IsCloseBanned() || IsClosing()) return;
    SetCurrent(id);
    SaveDataManager::Instance().SaveAll();
    Close();
}

void ChangeItem::Show(const std::string& shown, bool isCurrent) {
    id = shown;
    // An id that Build can't make a house of is shown as the picture of that name.
    if (!HouseObject::Build(id, house)) icon->SetPicture(id);
    btnApplying->SetActive(isCurrent);
    btnChange->SetActive(!isCurrent);
}

void ChangeItem::OnClickChange() { object->GetAbove<UIPopupChange>()->Choose(id); }

void ChangeItem::OnClickIcon() { object->GetAbove<UIPopupChange>()->ShowInfo(id); }
