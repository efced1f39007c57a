#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"

// Says in the town which day it is, and how many of its wishes are done. With the last one it's evening.
class UIDaySign : public Component {
    COMPONENT(UIDaySign, Component)

private:
    void Started() override;
    void Refresh();

    Ref<Label> day, title, wishes;
    Ref<ProgressBar> progress;
};
