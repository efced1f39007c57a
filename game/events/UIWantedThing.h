#pragma once

#include "engine/ui/Image.h"

// A thing that somebody wishes for, and whether it's there.
class UIWantedThing : public Component {
    COMPONENT(UIWantedThing, Component)

public:
    void Show(const std::string& blockID, bool isHere);

private:
    Ref<Image> picture;
    Ref<SceneObject> here, check;
};
