#pragma once

#include "game/board/InGameHintHandModules.h"
#include "game/board/InGameHintSwellModules.h"

// The hand taps on a wish whose things are there, or on whoever waits when all is done.
class InGameHintQuestModule : public InGameHintHandModule {
    COMPONENT(InGameHintQuestModule, InGameHintHandModule)

public:
    bool CanPlay() override;

private:
    Routine PlayRoutine() override { return PointTo(target, {0.3f, -0.7f}); }

    Ref<SceneObject> target;
};

// Something that makes what a wish still lacks. If that is locked, it shows itself once what its lock asks for is in
// view; until then that does, or what makes it.
class InGameHintMakerModule : public InGameHintSwellModule {
    COMPONENT(InGameHintMakerModule, InGameHintSwellModule)
    Block* Find() const override;
};
