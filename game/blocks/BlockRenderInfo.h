#pragma once

#include "engine/base/Enum.h"
#include "engine/draw/Picture.h"
#include "engine/scene/Event.h"

#include <array>
#include <string>
#include <vector>

// What lies over what.
ENUM(BlockRenderLayer, Main, Front1, Deco, Last)

// What a block looks like: pictures and texts in layers. Components change it; whatever shows the block, on the board
// or in the UI, draws it as it is.
class BlockRenderInfo {
public:
    explicit BlockRenderInfo(const std::string& blockID);

    // The block's own one bears the name of its resource.
    const std::string& MainSprite() const { return mainSprite; }
    void AddSprite(const std::string& name, BlockRenderLayer layer);
    void RemoveSprite(const std::string& name, BlockRenderLayer layer);

    // Whoever hides something counts it down and up again; it shows while its count is above 0.
    void AddVisibleCount(int n, BlockRenderLayer layer);
    void AddSpriteVisibleCount(int n, const std::string& name, BlockRenderLayer layer);
    void SetColor(const Color& color, BlockRenderLayer layer) { layers[size_t(layer)].color = color; }

    // A short text, found by its name. Its style is a layout in content/layouts/blocks.
    struct Text {
        std::string name, text, style;
    };
    void AddText(Text text, BlockRenderLayer layer);
    void RemoveText(const std::string& name, BlockRenderLayer layer);
    Event<> textsChanged;

    struct Sprite {
        std::string name;
        const Picture* picture;
        int visibleCount = 1;
    };
    struct Layer {
        std::vector<Sprite> sprites;
        std::vector<Text> texts;
        int visibleCount = 1;
        Color color;
    };
    const std::array<Layer, 4>& Layers() const { return layers; }

private:
    std::string mainSprite;
    std::array<Layer, 4> layers;
};
