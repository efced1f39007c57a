#include "engine/animation/ClipPlayer.h"

REGISTER(ClipPlayer, speed)
REGISTER(AnimationPlayer, clip, playOnStart, Play, Stop, Rewind)

void TellEvent(SceneObject& object, const std::string& event, const Event<const std::string&>& listeners) {
    bool action = event.find('.') != event.npos && event.find(' ') == event.npos;
    if (action)
        Contain([&] { return "The clip event " + event; }, [&] { CallAction(object, event); });
    else
        listeners(event);
}

void ClipPlayer::Advance(Playhead& head, double seconds) {
    // The head may go while the pose is written: a clip can switch off its own player.
    Playing play = head.Handle();
    auto events = head.AdvanceTo(head.time + seconds);
    pose.Apply(*head.clip, head.ClipTime());
    Tell(events, play);
}

void ClipPlayer::Tell(const std::vector<std::string>& events, Playing play) {
    Ref<ClipPlayer> self = this;
    for (const std::string& event : events) {
        bool done = play.Done();
        TellEvent(*object, event, told);
        if (!self || play.Done() != done) return;
    }
}

// One that can't be read plays as nothing: a popup whose movement fails must close all the same.
static const Clip& FindOrNone(std::string_view name) {
    static const Clip none;
    const Clip* found = &none;
    Contain("Playing a clip", [&] { found = &Clip::Find(name); });
    return *found;
}

Playing AnimationPlayer::Play(std::string_view name) {
    const Clip& clip = FindOrNone(name);
    last = name;
    pose.Begin(*object, clip);
    pose.Apply(clip, 0);
    Playing play = head.emplace(clip).Handle();
    return play;
}

void AnimationPlayer::Rewind() {
    Play(last.empty() ? clip : last);
    Stop();
}

void AnimationPlayer::Enabled() {
    if (playOnStart && !clip.empty()) Play();
}

void AnimationPlayer::Animate() {
    if (!head || head->frame == Time::frame) return;
    Playing play = head->Handle();
    Advance(*head, Time::delta * speed);
    if (!play.Done() && head->Ended()) Stop();
}
