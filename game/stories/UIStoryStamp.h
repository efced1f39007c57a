#pragma once

#include "engine/ui/Box.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/stories/CharacterStoryInfo.h"

// A stamp, on the paper of the story that asks for it. As long as pieces of it lack one sees which.
class UIStoryStamp : public Component {
    COMPONENT(UIStoryStamp, Component)

public:
    void Show(const CharacterStoryStampInfo& stamp);

private:
    Ref<Box> paper;
    std::vector<Ref<Image>> pictures;
    Ref<SceneObject> has, lacks, done, count, newMark;
    Ref<Label> countText;
};
