#include "game/platform/SoundManager.h"

#include "engine/scene/Time.h"
#include "engine/ui/Button.h"

void SoundManager::PlayEffect(SoundId sound) {
    if (auto manager = sound == SoundId::NONE ? nullptr : Instance()) manager->audio.Play(NameOf(sound));
}

void SoundManager::InstanceCreated() {
    Button::anyClick.Add(this, [](Button&) { PlayEffect(SoundId::EFFECT_button); });
}

void SoundManager::Update() { audio.Update(Time::realDelta); }
