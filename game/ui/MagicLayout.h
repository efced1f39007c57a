#pragma once

#include "engine/scene/Component.h"

#include <vector>

// Lets the children of the layout group on its object glide to their new places instead of jumping, while the edit mode
// is on: when one is taken out, the others close the gap.
class MagicLayout : public Component {
    COMPONENT(MagicLayout, Component)

public:
    // Until all have arrived, for those who change something once.
    void Glide();
    void EditModeStart();
    // All are where they belong at once.
    void EditModeExit();
    bool IsEditMode() const { return isEditMode; }
    // Also for a moment after the last one has arrived.
    bool IsMovement() const;

    float movementTime = 0.1f; // the larger, the slower

private:
    void BeforeDraw() override;
    Routine ExitWhenStill();

    struct Child {
        Ref<SceneObject> object;
        Vec2 shown, target;
    };
    std::vector<Child> children;
    double lastMovement = -1;
    bool isEditMode = false;
    RoutineHandle gliding;
};
