#pragma once

#include "engine/animation/Skeleton.h"
#include "game/economy/Earn.h"
#include "game/events/dinner/CAnniversaryItem.h"
#include "game/shop/ShopSlots.h"
#include "game/ui/UIChip.h"
#include "game/ui/UITabParent.h"

// What the cook has packed. Once it is sold it stays there, closed.
class UIAnniversaryBasket : public UIPackSlot {
    COMPONENT(UIAnniversaryBasket, UIPackSlot)

public:
    void OnPurchaseComplete() override { UIShopSlotBase::OnPurchaseComplete(); }
};

// The dining room: on one page the guests, on the other the table with the dishes that hide a coin.
class UIPopupAnniversary : public UIPopupStall {
    COMPONENT(UIPopupAnniversary, UIPopupStall)

public:
    void Initialization() override;
    void Refresh() override;
    void Serve(int seat, int dish);

private:
    void Say(const char* who, const std::string& key);
    void SayWhoIsThere();
    void ShowMarks();
    void OnFocus(int page);
    Routine Explain();
    Routine Feed(int seat, int dish, Earned won);

    void ShowCoins();
    Routine TakePresents(Earned won);
    void OnClickPresents();
    void OnClickShare();
    Routine Share();

    Ref<Skeleton> speaker;
    Ref<Label> words;
    Ref<UIChip> course, time;
    Ref<UITabParent> tabs;
    Ref<SceneObject> coins, presents, pile;
    Ref<UIRewardRow> others; // in the place of the pile in later years
    Ref<Label> found;
    Ref<ObjectGroupActivate> presentLooks;
    Ref<UIRewardRow> sharePrize;
    Ref<UIAnniversaryBasket> basket;

    std::vector<CAnniversaryItem*> seats;
    std::vector<RoutineHandle> moves; // of the guests; their page stays until the last has ended
    RoutineHandle sharing;
};
