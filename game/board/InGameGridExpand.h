#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/board/InGameGrid.h"
#include "game/core/Hook.h"
#include "game/economy/Discount.h"

// Rows for the main board that the shop sells, one pack after the other. The shop puts its answers in place, and tells
// when they change.
struct GridRowPacks {
    inline static Hook<int()> bought;
    inline static Hook<std::string()> next; // the shop's id of the one for sale, if any
    inline static Hook<void()> open;        // shows it
    inline static Hook<Discount()> discount;
    inline static Event<> changed;
};

// The main board, which grows by whole rows.
class InGameGridExpand : public InGameGrid {
    COMPONENT(InGameGridExpand, InGameGrid)

public:
    int GridRow() const override { return gridRow + *expandCount + boughtCount; }
    bool CanExpand() const override { return !nextPack.empty(); }

    void RowExpandWithGoods() { ++*expandCount; } // once they are paid
    void RowExpandWithInApp();                    // offers the next pack

private:
    void Started() override { GridRowPacks::changed.Add(this, &InGameGridExpand::AskShop); }
    void Loaded() override;
    void AskShop();

    Saved<int> expandCount{*this, "Main_Grid_MainInGame_ExpandInfo"}; // rows that were paid with goods
    int boughtCount = 0;                                              // those from the shop
    std::string nextPack;
};

// Stands below the last row as long as the shop has another one.
class InGameGridExpandButton : public Component {
    COMPONENT(InGameGridExpandButton, Component)

private:
    void Enabled() override { StartRoutine(Discount::ShowOn(discount, GridRowPacks::discount)); }
    void Started() override;
    void Refresh();

    Ref<SceneObject> content, discount;
    Ref<Image> pkgImage;
    Ref<Label> buttonText;
};
