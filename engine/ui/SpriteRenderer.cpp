/*
 * Draws the picture in its sorting layer and order, then gives the painter its former state back.
 */
#include "engine/ui/SpriteRenderer.h"

#include "engine/draw/Painter.h"
#include "engine/scene/Camera.h"

REGISTER(SpriteRenderer, picture, color, grey, flash, dissolve, shadow, layer, order)

void SpriteRenderer::Draw(Painter& painter) {
    if (!picture) return;
    const Painter::State state = painter.state;
    // A layer of its own counts from 0; without one, order is added to the surrounding one.
    if (!layer.empty()) painter.state.layer = SortingLayer(layer), painter.state.order = 0;
    painter.state.order += order;
    painter.DrawPicture(*picture, Area(), {color, grey, flash, dissolve, shadow});
    painter.state = state;
}
