#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/town/workshops/BlockChangerManager.h"
#include "game/town/workshops/MakingRing.h"
#include "game/ui/UIPopupBase.h"

#include <set>

// A workshop from within: its recipes, and the workbench where things are made one after the other.
class UIPopupBlockChanger : public UIPopupBase {
    COMPONENT(UIPopupBlockChanger, UIPopupBase)

public:
    // Also when it shows another one already. Without a block it chooses the most useful recipe.
    void SetPopup(const BlockChangerInfo& changer, const std::string& changeBlockID = "");

private:
    Routine ShowChosen();
    Routine Watch();
    void Refresh();
    void ShowRecipes();
    void Choose(const BlockChangerRecipeInfo& recipe);
    void ShowRecipe();
    void ShowBench();
    void AddSlot(size_t place);
    void ShowTime();
    void Pop(size_t place, float delay = 0);
    void Take(size_t place);
    void Hurry(size_t place);
    Routine BuySlot(size_t place);

    void OnClickMake();
    void OnClickAny();
    void ShowStart(size_t place);
    void Hop(SceneObject& picture, Vec2 to);
    void OnClickPrevious() { GoOn(-1); }
    void OnClickNext() { GoOn(1); }
    void GoOn(int steps);
    const BlockChangerInfo& Neighbour(int steps) const;

    const BlockChangerInfo* changer = nullptr;
    const BlockChangerRecipeInfo* recipe = nullptr; // the chosen one
    std::set<const BlockChangerRecipeInfo*> unseen; // marked as new
    size_t doneCount = 0, queueCount = 0;           // as the player sees them

    Ref<SceneObject> panel, roof, recipes, materials, plus, bench, slots, previous, next;
    Ref<Label> recipeName, time, universalCount;
    Ref<Button> make, any;
    Ref<Image> product;
    Ref<MakingRing> ring; // of what is being made
    Ref<Label> left;
    GoodsDisplaysAbovePopups counters{{UserGoodsKind::Jewel}};
};
