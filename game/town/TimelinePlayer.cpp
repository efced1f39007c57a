/*
 * Plays a timeline, either as a film on the stage or as things growing in the town, with input,
 * HUD and marks out of the way. Skipping stops that playing routine behind a curtain. The town is
 * then set anew from the history, so it doesn't depend on how far the playing got.
 */
#include "game/town/TimelinePlayer.h"

#include "engine/animation/Tween.h"
#include "game/core/Features.h"
#include "game/town/FilmStage.h"
#include "game/town/QuestManager.h"
#include "game/town/TownLand.h"
#include "game/ui/OutGameObjectUIRoot.h"
#include "game/ui/UIManager.h"

REGISTER(TimelinePlayer, stage, skipButton, curtain, Skip)

static const bool connected = Features::isCutscenePlaying.Set([] {
    auto player = TimelinePlayer::Instance();
    return player && player->IsPlaying();
});

Routine TimelinePlayer::Play(std::string timelineID, bool canSkip) {
    const bool isFilm = FilmStage::HasFilm(timelineID);
    // An id that is neither a film nor a known timeline leaves before anything is hidden.
    if (!isFilm && !QuestManager::Instance().GetTimelineInfo(timelineID)) co_return;
    InputBan ban;
    HiddenHud hidden;
    SceneObject& marks = *OutGameObjectUIRoot::Instance()->object;
    marks.SetActive(false);
    skipButton->SetActive(canSkip);
    // A routine of its own, so that Skip can stop it without stopping this one, which still has to
    // tidy up.
    playing =
        isFilm ? stage->StartRoutine(stage->Play(timelineID)) : StartRoutine(TownLand::Instance()->Grow(timelineID));
    co_await playing;
    if (isFilm) stage->Clear();
    TownLand::Instance()->SetLand();
    skipButton->SetActive(false);
    marks.SetActive(true);
}

void TimelinePlayer::Skip() {
    skipButton->SetActive(false);
    if (IsPlaying()) StartRoutine(SkipRoutine());
}

Routine TimelinePlayer::SkipRoutine() {
    const RoutineHandle skipped = playing; // the next one may have begun by then
    curtain->SetActive(true);
    co_await Tween::Fade(*curtain, 1, 0.15f);
    // Only once the curtain has closed, so that nobody sees the town jump to its final state.
    RoutineHandle(skipped).Stop();
    co_await Seconds(0.1);
    co_await Tween::Fade(*curtain, 0, 0.25f);
    curtain->SetActive(false);
}
