#include "game/ui/UITimelineVideoPlayer.h"

#include "game/platform/SoundManager.h"

REGISTER(UITimelineVideoPlayer, Skip)

void UITimelineVideoPlayer::Started() {
    Contain("Preparing a film", [this] { object->Get<Film>()->Prepare(); });
    if (!object->Get<Film>()->Prepared()) return object->Destroy();
    object->GetBelow<TimeLine>(true)->told.Add(this, [](auto& event) {
        if (auto sound = ParseEnum<SoundId>(event)) SoundManager::PlayEffect(*sound);
        if (auto music = ParseEnum<BgmId>(event)) SoundManager::PlayBgm(*music);
    });
    StartRoutine(Play());
}

Routine UITimelineVideoPlayer::Play() {
    auto film = object->Get<Film>();
    film->Play();
    co_await Until([film] { return !film->IsPlaying(); });
    object->Destroy();
}
