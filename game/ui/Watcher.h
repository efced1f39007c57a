#pragma once

#include "engine/scene/Component.h"

// Looks each second at what it shows, for as long as it can be seen. Films hide the HUD and the town's marks, which
// ends all routines there.
class Watcher : public Component {
    COMPONENT(Watcher, Component)

protected:
    void Started() override { Refresh(); }
    virtual void Refresh() = 0;

private:
    void Enabled() override { StartRoutine(Watch()); }
    Routine Watch();
};
