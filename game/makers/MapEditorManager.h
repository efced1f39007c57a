#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/blocks/BlockComponentInfo.h"
#include "game/board/InGameManager.h"
#include "game/board/SavedBoard.h"
#include "game/core/MainControls.h"

// The scene in which boards are laid out for content/boards. A tap puts the block in hand on a cell, and takes it away
// again. It has no progress of its own, so nothing that happens here is saved with the player's. What has changed stays
// until the game ends, whatever else is opened.
class MapEditorManager : public InGameManagerBase {
    COMPONENT(MapEditorManager, InGameManagerBase)

public:
    bool PlayBGM() override { return false; }

    void Open(const std::string& board);
    void Keep(); // in its file
    void Play(); // as a player who comes there for the first time
    void Take(const std::string& blockID, DecoType cover);

    std::string blockID = "TOOL_01";
    DecoType cover = DecoType::None;

private:
    void Started() override;
    void OnPress(Vec2 screen);
    void Show();

    Ref<Label> title, help;
    Ref<Image> inHand;
    std::string name;
    SavedBoard board;
    MainControls controls;
};
