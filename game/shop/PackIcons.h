#pragma once

#include "game/shop/PackPopups.h"
#include "game/ui/UILayoutControl.h"

// Leads from the HUD to packs that are there for a while.
class UILayoutPackIcon : public UILayoutChildBase {
    COMPONENT(UILayoutPackIcon, UILayoutChildBase)

public:
    bool IsVisible() override { return !Visible().empty(); }
    void AfterVisible() override;
    bool HasNewChild() override;
    void OnClickLayoutChild() override;

private:
    std::vector<const ShopInfo*> Visible() const;

    PackType popupPackType = PackType::BEGINNER;
    int shopGroupId = 0;
    Ref<UIChip> timer;
};

// The helpers' own one. It is there whether they are at work or not.
class UILayoutPackSupport : public UILayoutChildBase {
    COMPONENT(UILayoutPackSupport, UILayoutChildBase)

public:
    void AfterVisible() override;
    bool IsVisible() override;
    void OnClickLayoutChild() override { UIPopupPackBase::OpenSupport(); }

private:
    Ref<UIChip> timer;
};
