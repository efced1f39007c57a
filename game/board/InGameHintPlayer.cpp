/*
 * Runs hints while the board is left alone. A press stops the waiting routine and the current
 * hint, and its release starts the wait afresh with the shortest pause. The routine asks the
 * modules below its object in turn, plays the first that can, and waits for it to end.
 */
#include "game/board/InGameHintPlayer.h"

#include "game/core/Features.h"
#include "game/core/SystemUserSetting.h"
#include "game/ui/UIManager.h"

REGISTER(InGameHintModule)
REGISTER(InGameHintPlayer, waitTime)

void InGameHintModule::Play() {
    Stop();
    playing = StartRoutine(PlayAndReset());
}

Routine InGameHintModule::PlayAndReset() {
    co_await PlayRoutine();
    Reset();
}

void InGameHintModule::Stop() {
    if (!IsPlaying()) return;
    // A stopped routine no longer gets to the Reset in PlayAndReset, so it is called here.
    playing.Stop();
    Reset();
}

void InGameHintPlayer::Created() {
    controls.inGame.press.performed.Add(this, [this](Vec2) { StopHints(); });
    controls.inGame.press.canceled.Add(this, [this](Vec2) { RestartHints(); });
}

void InGameHintPlayer::Enabled() {
    controls.Enable();
    RestartHints();
}

void InGameHintPlayer::Disabled() {
    controls.Disable();
    StopHints();
}

void InGameHintPlayer::StopHints() {
    waiting.Stop();
    if (current) current->Stop();
    current = nullptr;
}

void InGameHintPlayer::RestartHints() {
    StopHints();
    if (object->ActiveInTree()) waiting = StartRoutine(WaitAndPlay());
}

static bool IsBusy() {
    return !SystemUserSetting::Instance().GetHint() || UIManager::Instance()->IsOpenPopup() ||
           Features::isTutorialPlaying() || Features::isCutscenePlaying();
}

Routine InGameHintPlayer::WaitAndPlay() {
    constexpr float longest = 30;
    auto modules = object->AllBelow<InGameHintModule>();
    // With a waitTime of 2 the pauses are 2, 4, 8, 16 and then 30 seconds. Rounds without a hint
    // leave the pause as it is.
    for (float pause = waitTime;;) {
        co_await Seconds(pause);
        if (IsBusy()) continue;
        const auto next = std::ranges::find_if(modules, [](auto module) { return module->CanPlay(); });
        if (next == modules.end()) continue;
        current = *next;
        // If B of A, B, C has played, the order becomes C, A, B.
        std::rotate(modules.begin(), next + 1, modules.end());
        current->Play();
        co_await Until([this] { return !current || !current->IsPlaying(); });
        pause = std::min(pause * 2, longest);
    }
}
