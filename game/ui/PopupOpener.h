#pragma once

#include "engine/scene/Component.h"

// Lets a button open a popup by its key, where nothing else is to be done.
class PopupOpener : public Component {
    COMPONENT(PopupOpener, Component)

private:
    void Open();

    std::string popup;
};
