#pragma once

#include "engine/scene/Component.h"

#include <functional>
#include <vector>

// Does things once, together, in the next frame.
class NextFrameInvoker : public Component {
    COMPONENT(NextFrameInvoker, Component)

public:
    static NextFrameInvoker& Make(SceneObject& object) { return object.Add<NextFrameInvoker>(); }

    void Invoke(std::function<void()> action);

private:
    void Created() override { SetEnabled(false); }
    void Update() override;

    std::vector<std::function<void()>> pending;
    uint64_t frame = 0; // of the first call; what is called for before a frame's updates waits for the next frame too
};
