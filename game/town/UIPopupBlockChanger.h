#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/town/BlockChangerManager.h"
#include "game/ui/UIPopupBase.h"

// A workshop from within: its recipes, and the workbench where things are made one after the other.
class UIPopupBlockChanger : public UIPopupBase {
    COMPONENT(UIPopupBlockChanger, UIPopupBase)

public:
    // Also when it shows another one already.
    void SetPopup(const BlockChangerInfo& changer);

private:
    Routine Watch();
    void Refresh();
    void ShowRecipes();
    void ShowRecipe();
    void ShowBench();
    void AddSlot(size_t place);
    void Take(size_t place);
    void Hurry(size_t place);
    // What keeps the chosen recipe from being begun, as a text's key; empty if nothing does.
    std::string Problem() const;

    void OnClickMake();
    void OnClickAny();
    void OnClickPrevious() { GoOn(-1); }
    void OnClickNext() { GoOn(1); }
    void GoOn(int steps);
    const BlockChangerInfo& Neighbour(int steps) const;

    const BlockChangerInfo* changer = nullptr;
    const BlockChangerRecipeInfo* recipe = nullptr; // the chosen one
    size_t doneCount = 0, queueCount = 0;           // as the player sees them

    Ref<SceneObject> roof, recipes, materials, slots, previous, next;
    Ref<Label> recipeName, time, universalCount;
    Ref<Image> product;
    Ref<Image> ring; // of what is being made
    Ref<Label> left;
};
