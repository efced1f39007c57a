/*
 * Makes an ID from the current time and a running number for a block that has none, and saves and
 * loads it with the block.
 */
#include "game/blocks/components/UniqueIDBlockComponent.h"

#include "game/core/TimeManager.h"

REGISTER(UniqueIDBlockComponent)

void UniqueIDBlockComponent::Initialize() {
    static int made = 0; // tells apart those of the same second
    // An ID that was loaded, or made by an earlier OnSave, stays as it is.
    if (!id.empty()) return;
    DateTime now = TimeManager::Instance().GetNow();
    id = fmt::format("{:02}{:02}{:02}_{:02}{:02}{:02}_{}", now.Year() % 100, now.Month(), now.Day(), now.Hour(),
                     now.Minute(), now.Second(), made++);
}

std::optional<ComponentSaveData> UniqueIDBlockComponent::OnSave() {
    Initialize(); // it may be saved before its first frame
    return ComponentSaveData{{{"UniqueIDBlockComponent", id}}};
}

void UniqueIDBlockComponent::OnLoad(const ComponentSaveData& data) {
    if (data.Data.contains("UniqueIDBlockComponent")) id = data.Data.at("UniqueIDBlockComponent");
}
