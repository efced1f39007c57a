#pragma once

#include "engine/ui/Image.h"

// A picture in the world, around its object's place. 100 of the picture's units are one of the world's.
class SpriteRenderer : public Component {
    COMPONENT(SpriteRenderer, Component)

public:
    const Picture* picture = nullptr;
    Color color;
    float grey = 0, flash = 0, dissolve = 0, shadow = 0; // as in PictureStyle
    std::string layer;                                   // empty: that of the canvas or group around it
    int order = 0;                                       // among what lies in the same layer

    void SetPicture(std::string_view name) { picture = Pictures::Find(name); }
    // In its object's space; empty without a picture.
    Rect Area() const { return Rect::Around({}, picture ? picture->size / 100 : Vec2{}); }

protected:
    void Draw(Painter& painter) override;
};
