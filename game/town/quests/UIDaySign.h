#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"
#include "game/ui/Widgets.h"

// Says in the town which day it is, and how many of its wishes are done. With the last one it's evening. Who stays
// after the end of the story sees how long he has been there.
class UIDaySign : public Component {
    COMPONENT(UIDaySign, Component)

private:
    void Started() override;
    void Refresh();

    Ref<Label> day, title, wishes;
    Ref<ProgressBar> progress;
    Ref<ObjectGroupActivate> looks; // until the story ends, and after it
    Ref<Label> stay;                // how long he has been there
};
