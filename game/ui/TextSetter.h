#pragma once

#include "engine/scene/Component.h"

#include <string>

// Gives the label on its object a text that never changes:
//
//   <Label style="Text"/><TextSetter key="shop_closed"/>
//
// Shared layouts such as Button and Popup have a `key` beside their `text` for it. Without a key the label is left
// alone.
class TextSetter : public Component {
    COMPONENT(TextSetter, Component)

public:
    std::string key;

private:
    void Started() override;
    void Refresh();
};
