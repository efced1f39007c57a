#pragma once

#include "engine/text/TextLayout.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/LayoutElement.h"

// A text, plain or with tags (see RichText.h). It is laid out anew only when something about it has changed.
class Label : public Graphic, public TextStyle, public IMeasured {
    COMPONENT(Label, Graphic)

public:
    using Graphic::color;
    std::string text;

    Label() { color = TextStyle::color; }

    // The letters as they lie in the label's rectangle, from its lower left corner. They may be hidden, moved and
    // tinted; that lasts until they are laid out anew.
    TextLayout& Letters();
    // Tells of each new layout, for those who bend its letters.
    Event<TextLayout&> laidOut;
    void LayOutAnew() { shown.text.reset(); }

    // Without a width it counts as one line.
    Vec2 PreferredSize(float width = 0);
    Wish Measure(Axis axis) override;
    // The id of the link at a point of the screen, or empty.
    std::string LinkAt(Vec2 screen);

protected:
    void Paint(Painter& painter) override;

private:
    // A layout and what it was made from.
    struct Laid {
        std::optional<std::string> text;
        std::string language;
        TextStyle style;
        Vec2 box;
        TextLayout layout;
    };
    bool Refresh(Laid& laid, Vec2 box);

    Laid shown, oneLine, wrapped;
    TextLayout before; // what was shown last, until all letters of the new text have come
};
