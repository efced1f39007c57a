/*
 * Draws the sprites of a shared `BlockRenderInfo` layer by layer and makes child objects of its
 * texts. `Draw` reads the sprites each time, while the texts are rebuilt as a whole when another
 * info is set or `textsChanged` comes.
 */
#include "game/blocks/BlockRenderer.h"

#include "engine/draw/Painter.h"
#include "engine/scene/Layout.h"
#include "engine/ui/Label.h"

REGISTER(BlockRenderer, shadow)

void BlockRenderer::SetBlockRenderInfo(std::shared_ptr<BlockRenderInfo> its) {
    if (info == its) return;
    // The old info may live on in another renderer and would go on calling this one.
    if (info) info->textsChanged.Remove(this);
    info = std::move(its);
    if (info) info->textsChanged.Add(this, &BlockRenderer::ShowTexts);
    ShowTexts();
}

void BlockRenderer::ShowTexts() {
    for (auto& text : texts)
        if (text) text->Destroy();
    texts.clear();
    // What covers the block covers its texts too.
    if (!info || info->Layers()[size_t(BlockRenderLayer::Main)].visibleCount <= 0) return;
    for (auto& layer : info->Layers())
        for (auto& text : layer.texts) {
            SceneObject& made = Layouts::Create("blocks/" + text.style, object);
            made.GetBelow<Label>()->text = text.text;
            texts.push_back(&made);
        }
}

void BlockRenderer::Draw(Painter& painter) {
    if (!info) return;
    Rect area = object->LocalRect();
    area = Rect::Around(area.Centre(), Vec2{1, 1} * std::min(area.Width(), area.Height()));
    float below = shadow;
    for (auto& layer : info->Layers()) {
        for (auto& sprite : layer.sprites) {
            if (!sprite.picture || layer.visibleCount <= 0 || sprite.visibleCount <= 0) continue;
            // A raised block's shadow gets a pass of its own, shifted by `height`: 0.1 of a side
            // of 80 is 8. After that `below` is 0, so the sprites themselves are drawn without
            // one.
            if (below > 0 && height > 0) {
                painter.DrawPicture(*sprite.picture, area.Moved({0, -height * area.Height()}),
                                    {.tint = {1, 1, 1, 0}, .shadow = below});
                below = 0;
            }
            painter.DrawPicture(*sprite.picture, area, {.tint = layer.color, .shadow = below});
        }
        below = 0;
    }
}
