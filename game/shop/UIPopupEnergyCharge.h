#pragma once

#include "game/shop/ShopGroups.h"

// More energy: first it says how long it takes to come back by itself.
class UIPopupEnergyCharge : public UIPopupStall {
    COMPONENT(UIPopupEnergyCharge, UIPopupStall)

public:
    void Refresh() override { cards->Refresh(); }

private:
    void Initialization() override;
    void OnSold() override { Close(); }
    std::string FilmPlacement() const override { return "SHOP_ENERGY_CHARGE"; }
    void ShowHelper();
    Routine Watch();
    void OnClickSeeMore();

    Ref<Label> words;
    Ref<SceneObject> asleep; // while there is none
    Ref<UIChip> rest;
    Ref<UIShopGroupProduct> cards;
    Ref<SceneObject> supportRoot;
    Ref<UIChip> supportItemCountText;
};
