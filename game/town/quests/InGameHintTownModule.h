#pragma once

#include "game/board/InGameHintHandModules.h"

// A wish lacks what only the town makes: the hand taps on its picture, which tells how and leads there.
class InGameHintTownModule : public InGameHintHandModule {
    COMPONENT(InGameHintTownModule, InGameHintHandModule)

public:
    bool CanPlay() override;

private:
    Routine PlayRoutine() override { return PointTo(picture, {}); }

    Ref<SceneObject> picture;
};
