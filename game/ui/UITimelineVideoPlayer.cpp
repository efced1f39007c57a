/*
 * Waits until the film no longer plays, which Skip brings about early, then destroys the object.
 */
#include "game/ui/UITimelineVideoPlayer.h"

REGISTER(UITimelineVideoPlayer, Skip)

Routine UITimelineVideoPlayer::Play() {
    auto film = object->Get<Film>();
    Contain("Playing a film", [film] { film->Play(); });
    co_await Until([film] { return !film->IsPlaying(); });
    object->Destroy();
}
