#pragma once

#include "engine/ui/Label.h"

// Lets the text of the label on its object look written by hand: no letter stands quite straight, or is quite as large
// as the next. The same text always looks the same.
class Handwriting : public Component {
    COMPONENT(Handwriting, Component)

private:
    void Created() override;
    static void Write(TextLayout& text);
};
