#pragma once

#include "engine/scene/Component.h"
#include "game/blocks/BlockRenderInfo.h"

#include <memory>

// Shows a block in its object's rectangle, on the board as in the UI. Several may show the same one.
class BlockRenderer : public Component {
    COMPONENT(BlockRenderer, Component)

public:
    float shadow = 0; // as in PictureStyle, below the block itself
    float height = 0; // above its shadow, as a share of its own size

    void SetBlockRenderInfo(std::shared_ptr<BlockRenderInfo> info);
    const std::shared_ptr<BlockRenderInfo>& GetBlockRenderInfo() const { return info; }

private:
    void Draw(Painter& painter) override;
    void ShowTexts();

    std::shared_ptr<BlockRenderInfo> info;
    std::vector<Ref<SceneObject>> texts;
};
