#pragma once

#include "engine/draw/Painter.h"
#include "engine/draw/Picture.h"
#include "engine/ui/Graphic.h"

// In layouts pictures stand by name.
void ReadField(const Attribute& attribute, SceneObject& object, const Picture*& value);
const EnumNames& NamesOf(Fill::Kind);

// A picture in the UI. Without one it neither shows anything nor takes touches.
class Image : public Graphic {
    COMPONENT(Image, Graphic)

public:
    const Picture* picture = nullptr;
    const Picture* instead = nullptr; // shown in its place while set
    std::vector<const Picture*> variants;
    int variant = 0; // which of them shows, from 1; clips can change it
    bool keepAspect = true;
    float grey = 0, flash = 0, dissolve = 0, shadow = 0; // as in PictureStyle
    Fill::Kind fill = Fill::Kind::All;
    float fillAmount = 1;

    void SetPicture(std::string_view name) { picture = Pictures::Find(name); }
    const Picture* Shown() const;
    // Gives the object the size that its picture has by itself.
    void SetNativeSize(float factor = 1);

protected:
    void Draw(Painter& painter) override;
    void Paint(Painter& painter) override;
};

// A picture that stands on its object's place. Its size is that of what can be seen, whatever margin the image has.
class Standing : public Image {
    COMPONENT(Standing, Image)

public:
    float height = 0, width = 0; // one of them is enough

    Standing() { touch = false; }
    bool Covers(Vec2 point) const override;

protected:
    void Paint(Painter& painter) override;

private:
    float Edge() const; // of the whole image
};
