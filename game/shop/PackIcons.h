#pragma once

#include "game/board/InGameGridExpand.h"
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
    Ref<Label> title;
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

// A row for the board that costs less for a while.
class UILayoutGridRowDiscountIcon : public UILayoutChildBase {
    COMPONENT(UILayoutGridRowDiscountIcon, UILayoutChildBase)

public:
    bool IsVisible() override { return GridRowPacks::discount().IsValid() && !GridRowPacks::next().empty(); }
    void AfterVisible() override;
    void OnClickLayoutChild() override { GridRowPacks::open(); }

private:
    Ref<UIChip> timer;
    Ref<Label> discountText;
};
