#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/board/InGameGrid.h"
#include "game/core/Hook.h"
#include "game/economy/Discount.h"

// Rows for the main board that the shop sells, one pack after the other. The shop puts its answers in place; the board
// grows by itself when they change.
struct GridRowPacks {
    inline static Hook<int()> bought;
    inline static Hook<std::string()> next; // the shop's id of the one for sale, if any
    inline static Hook<void()> open;        // shows it
    inline static Hook<Discount()> discount;
};

// The main board, which grows by whole rows.
class InGameGridExpand : public InGameGrid {
    COMPONENT(InGameGridExpand, InGameGrid)

public:
    int GridRow() const override { return gridRow + *expandCount + GridRowPacks::bought(); }
    bool CanExpand() const override { return !GridRowPacks::next().empty(); }

    void RowExpandWithGoods() { ++*expandCount; } // once they are paid
    void RowExpandWithInApp();                    // offers the next pack

private:
    Saved<int> expandCount{*this, "Main_Grid_MainInGame_ExpandInfo"}; // rows that were paid with goods
};

// Stands below the last row as long as the shop has another one.
class InGameGridExpandButton : public Component {
    COMPONENT(InGameGridExpandButton, Component)

private:
    void Update() override;

    Ref<SceneObject> content, discountRoot;
    Ref<Image> pkgImage;
    Ref<Label> buttonText, discountText;
    std::string pack; // that it shows
};
