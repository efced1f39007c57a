#pragma once

#include "game/core/Singleton.h"

class FilmStage;

// Shows what happens in the town: the film of that name, if there is one in content/cutscenes, or else how all that the
// story changes grows. Meanwhile the player watches, or skips it; the town then stands there as that has left it.
//
//   co_await TimelinePlayer::Instance()->Play("Q_001_10_clear");
class TimelinePlayer : public ComponentSingleton<TimelinePlayer> {
    COMPONENT(TimelinePlayer, ComponentSingleton<TimelinePlayer>)

public:
    // At once over if there is nothing of that name.
    Routine Play(std::string timelineID, bool canSkip = true);
    void Skip();
    bool IsPlaying() const { return isPlaying; }
    bool WasSkipped() const { return isSkipped; } // the last one

private:
    bool KeepAcrossScenes() const override { return false; }
    Routine Close(bool closed); // the curtain

    Ref<FilmStage> stage;
    Ref<SceneObject> skipButton, curtain;
    RoutineHandle playing;
    bool isPlaying = false, isSkipped = false;
};
