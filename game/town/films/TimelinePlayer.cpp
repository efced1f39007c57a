/*
 * Runs a film or the growth of the town as one routine, and afterwards settles the town for that
 * name. Play waits for the handle in playing; Skip stops only that handle, so the steps after it
 * are done in either case. The curtain covers the jumps: before and after a film, and after growth
 * that was cut short.
 */
#include "game/town/films/TimelinePlayer.h"

#include "engine/animation/Tween.h"
#include "engine/ui/Groups.h"
#include "game/core/Features.h"
#include "game/core/Hold.h"
#include "game/economy/FlyingRewardManager.h"
#include "game/town/SpotRewardPoint.h"
#include "game/town/TownLand.h"
#include "game/town/films/FilmStage.h"
#include "game/town/quests/QuestManager.h"
#include "game/ui/OutGameObjectUIRoot.h"
#include "game/ui/UIManager.h"

REGISTER(TimelinePlayer, stage, skipButton, curtain, Skip)

static const bool connected = Features::isCutscenePlaying.Set([] {
    auto player = TimelinePlayer::Instance();
    return player && player->IsPlaying();
});

Routine TimelinePlayer::Play(std::string timelineID, bool canSkip) {
    isSkipped = false;
    const bool isFilm = FilmStage::HasFilm(timelineID);
    if (!isFilm && !QuestManager::Instance().GetTimelineInfo(timelineID)) co_return;
    InputBan ban;
    if (isFilm) co_await FlyingRewardManager::AllLanded();
    HiddenHud hidden;
    // What waits for the player's taps is no part of the story.
    auto marksRoot = OutGameObjectUIRoot::Instance();
    auto spots = TownLand::Instance()->object->GetBelow<SpotRewardPointManager>(true);
    Away marks(marksRoot ? marksRoot->object : nullptr), gifts(spots ? spots->object : nullptr);
    const Hold hold(isPlaying);
    if (isFilm) co_await Close(true);
    playing =
        isFilm ? stage->StartRoutine(stage->Play(timelineID)) : StartRoutine(TownLand::Instance()->Grow(timelineID));
    // Not awaited: the curtain opens while the film already runs.
    if (isFilm) StartRoutine(Close(false));
    skipButton->SetActive(canSkip);
    co_await playing;

    skipButton->SetActive(false);
    // Growth that came to its end has nothing to hide, so the town settles in full view.
    const bool jumps = isFilm || isSkipped;
    if (jumps) co_await Close(true);
    if (isFilm) stage->Clear();
    TownLand::Instance()->Settle(timelineID);
    if (jumps) StartRoutine(Close(false));
}

void TimelinePlayer::Skip() {
    // Set before the stop, so that Play finds it when it goes on.
    isSkipped = true;
    playing.Stop();
}

Routine TimelinePlayer::Close(bool closed) {
    curtain->SetActive(true);
    co_await Tween::Fade(*curtain, closed, 0.2f);
    curtain->SetActive(curtain->Get<CanvasGroup>()->alpha > 0); // the next film may be closing it again
}
