#pragma once

#include "game/blocks/components/ItemBlockComponent.h"

class UIPopupBase;

// A tool that is used by dropping it on another block, once the player has seen what will happen and agreed. While it
// is carried, everything that it is no good for goes pale.
class TargetingItemBlockComponent : public ItemBlockComponent, public IOnDrag {
    COMPONENT(TargetingItemBlockComponent, ItemBlockComponent)

public:
    bool OnMerge(Block& other, bool isOwner) override;
    bool OnInteractionCheck(Block& below, Block& dragged) override;
    void OnDragStart() override { dimming = StartRoutine(Dim()); }
    void OnDragEnd() override;

protected:
    virtual bool IsValidTarget(const Block& target) const = 0;
    // None if there is nothing to do after all.
    virtual UIPopupBase* OpenGuidePopup(Block& target) = 0;
    // False if nothing has happened.
    virtual bool Use(Block& target) = 0;

    bool CanUseOn(const Block& target) const;
    // The usual popup: the target, this item, and what becomes of them.
    UIPopupBase* OpenGuide(const Block& target, const std::string& afterBlockID, const std::string& infoKey,
                           const std::string& layout = "UIPopupTargetingGuide");
    // What OK does in a popup.
    Callback<> ConfirmIn(UIPopupBase& popup);

private:
    Routine AskAndUse(Ref<Block> target);
    Routine Dim();

    bool isConfirmed = false;
    std::vector<Ref<Block>> dimmedBlocks;
    RoutineHandle dimming;
};
