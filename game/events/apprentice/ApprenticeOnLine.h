#pragma once

#include "engine/ui/Label.h"

// On the washing line, behind the wishes: what the teacher's open list still lacks, and what bringing it pays. A tap
// opens his lists.
class UITrainingOnLine : public Component {
    COMPONENT(UITrainingOnLine, Component)

    void Started() override;
    void LateUpdate() override;
    void Refresh();
    void OnClick();

    Ref<Label> title, pay;
    Ref<SceneObject> things, bring;
    bool hasChanged = false;
};
