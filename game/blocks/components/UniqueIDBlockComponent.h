#pragma once

#include "game/blocks/BlockComponentBase.h"

// Gives a block an id of its own that lasts through saves.
class UniqueIDBlockComponent : public BlockComponentBase, public IOnSaveAndLoad {
    COMPONENT(UniqueIDBlockComponent, BlockComponentBase)

public:
    const std::string& UniqueID() const { return id; }
    std::optional<ComponentSaveData> OnSave() override;
    void OnLoad(const ComponentSaveData& data) override;

private:
    void Initialize() override;

    std::string id;
};
