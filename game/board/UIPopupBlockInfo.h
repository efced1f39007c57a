#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/LayoutElement.h"
#include "game/blocks/Block.h"
#include "game/core/Hooks.h"
#include "game/ui/UIPopupBase.h"

#include <set>

// Where the town makes a block, or something else of it.
struct BlockInTown {
    std::string name, sign;                        // of the workshop
    std::pair<std::string, std::string> materials; // or none
    std::string product;
    bool isReady = false;     // the player can have it now
    std::function<void()> go; // none until it opens

    inline static Hooks<std::vector<BlockInTown>(const std::string& blockID)> ways;
};

// Explains a block: its chain, what it makes and what makes it. Every picture of a block opens it with a tap.
class UIPopupBlockInfo : public UIPopupBase {
    COMPONENT(UIPopupBlockInfo, UIPopupBase)

public:
    // Also when it shows another one already.
    void SetBlockID(const std::string& blockID);
    // Whether a jewel waits there for the player.
    static bool HasReward(const std::string& blockID);

private:
    void ShowTown(const std::string& blockID);
    Routine ShowLast();

    Ref<SizeFitter> panel;
    Ref<Image> picture;
    Ref<Label> level, description;
    Ref<SceneObject> levelRoot, chain, products, producers, town;
};

// A block of the chain, or of those that it makes and comes from. In a chain those that the player hasn't seen yet stay
// a riddle; each new one holds a jewel. A producer that stands on the board shows itself there.
class UIBlockInfo : public Component {
    COMPONENT(UIBlockInfo, Component)

public:
    void Initialization(const std::string& blockID, bool isSelected, bool isRiddle);
    void SetActiveNextArrow(bool active) { nextArrow->SetActive(active); }
    void LeadToBoard();

private:
    void OnClick();

    Ref<SceneObject> selectBackground, notOpenImg, rubyImg, nextArrow, onBoard;
    Ref<Image> picture;
    Ref<Label> levelText;
    std::string blockID;
    Ref<Block> producer; // to which a tap leads
    bool isSelected = false;
};
