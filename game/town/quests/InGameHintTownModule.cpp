#include "game/town/quests/InGameHintTownModule.h"

#include "game/board/UIPopupBlockInfo.h"
#include "game/town/quests/UIMissionItem.h"
#include "game/ui/UIManager.h"

REGISTER(InGameHintTownModule)

bool InGameHintTownModule::CanPlay() {
    picture = nullptr;
    for (auto slot : UIManager::Instance()->object->AllBelow<UIMissionTargetBlock>()) {
        const std::string id = slot->MissingBlock();
        auto makesIt = [&](const BlockInTown& way) { return way.product == id && way.go; };
        if (!id.empty() && std::ranges::any_of(BlockInTown::ways(id), makesIt)) picture = slot->object;
        if (picture) break;
    }
    return picture;
}
