/*
 * Fills the inspector with a block's icon, name, level and description when it is selected. The
 * texts are found by keys made from the block's ID. OnSelect also connects the block to the
 * inspector, and OnDeselect ends that connection.
 */
#include "game/blocks/components/SelectBlockComponent.h"

#include "game/blocks/BlockInfoManager.h"
#include "game/core/LocalizationManager.h"

REGISTER(SelectBlockComponent)

static std::string LevelText(const std::string& blockID) {
    auto& texts = LocalizationManager::Instance();
    auto node = BlockInfoManager::Instance().GetMergeChain().GetNode(blockID);
    // Without a level the title is the bare name.
    if (!node || node->GetLevel() == 0) return "";
    const std::string level = texts.GetText("level") + std::to_string(node->GetLevel());
    // The last block of a chain shows the text for the highest level instead of its number.
    return fmt::format(" <size=23><#A47A55>{}</color></size>", node->IsLast() ? texts.GetText("max_level") : level);
}

void SelectBlockComponent::OnSelect() {
    auto inspector = BoardScene::inspector.Get();
    if (!inspector) return;
    auto& texts = LocalizationManager::Instance();
    inspector->ConnectBlock(*block);
    inspector->SetIcon(10, block->GetSprite().GetBlockRenderInfo(), true);
    inspector->SetTitle(10, texts.GetText("block_name_" + block->ID()) + LevelText(block->ID()));
    inspector->SetText(10, texts.GetText("block_info_" + block->ID()));
}

void SelectBlockComponent::OnDeselect() {
    // Another block may be connected by now, and its entry must stay.
    if (auto inspector = BoardScene::inspector.Get(); inspector && inspector->IsConnectBlock(*block))
        inspector->DisconnectBlock();
}
