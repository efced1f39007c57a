#pragma once

#include "engine/base/DateTime.h"
#include "engine/scene/Callback.h"
#include "engine/ui/Label.h"

// A short fact on a plate of its own. It is there only while it has something to say.
class UIChip : public Component {
    COMPONENT(UIChip, Component)

public:
    void Say(const std::string& text);
    // How long it is until then. Without a time ahead it isn't there.
    void CountTo(DateTime end, Callback<> over = {});

private:
    Ref<Label> label;
    bool clock = false;       // "07:41:09" instead of "7h 41m"
    bool largestUnit = false; // "7h"
    std::string before;       // the key of what stands before the time
};
