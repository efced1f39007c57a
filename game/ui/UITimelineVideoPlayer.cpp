#include "game/ui/UITimelineVideoPlayer.h"

REGISTER(UITimelineVideoPlayer, Skip)

void UITimelineVideoPlayer::Started() {
    Contain("Preparing a film", [this] { object->Get<Film>()->Prepare(); });
    if (!object->Get<Film>()->Prepared()) return object->Destroy();
    StartRoutine(Play());
}

Routine UITimelineVideoPlayer::Play() {
    auto film = object->Get<Film>();
    film->Play();
    co_await Until([film] { return !film->IsPlaying(); });
    object->Destroy();
}
