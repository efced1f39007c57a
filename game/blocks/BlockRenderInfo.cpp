/*
 * Holds a block's sprites and texts in layers for renderers to read. Changes to texts and layer
 * counts raise `textsChanged`, because labels are built from them; changes to sprites raise
 * nothing, as those are read anew at each drawing.
 */
#include "game/blocks/BlockRenderInfo.h"

#include "game/blocks/BlockInfoManager.h"

// Takes away one entry, the first of that name, so a sprite added twice stays once. An unknown
// name changes nothing.
template <class List>
static void RemoveFirst(List& list, const std::string& name) {
    auto found = std::ranges::find(list, name, &List::value_type::name);
    if (found != list.end()) list.erase(found);
}

BlockRenderInfo::BlockRenderInfo(const std::string& blockID)
    : mainSprite(BlockResourceResolver::GetResourceID(blockID)) {
    if (!mainSprite.empty()) AddSprite(mainSprite, BlockRenderLayer::Main);
}

void BlockRenderInfo::AddSprite(const std::string& name, BlockRenderLayer layer) {
    layers[size_t(layer)].sprites.push_back({name, Pictures::Find(name)});
}

void BlockRenderInfo::RemoveSprite(const std::string& name, BlockRenderLayer layer) {
    RemoveFirst(layers[size_t(layer)].sprites, name);
}

void BlockRenderInfo::AddVisibleCount(int n, BlockRenderLayer layer) {
    layers[size_t(layer)].visibleCount += n;
    // Renderers make no labels while the Main layer's count is 0 or less, so they must hear of
    // this too.
    textsChanged();
}

void BlockRenderInfo::AddSpriteVisibleCount(int n, const std::string& name, BlockRenderLayer layer) {
    auto& sprites = layers[size_t(layer)].sprites;
    auto found = std::ranges::find(sprites, name, &Sprite::name);
    if (found != sprites.end()) found->visibleCount += n;
}

void BlockRenderInfo::AddText(Text text, BlockRenderLayer layer) {
    layers[size_t(layer)].texts.push_back(std::move(text));
    textsChanged();
}

void BlockRenderInfo::RemoveText(const std::string& name, BlockRenderLayer layer) {
    RemoveFirst(layers[size_t(layer)].texts, name);
    textsChanged();
}
