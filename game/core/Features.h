#pragma once

#include "engine/base/Log.h"
#include "game/core/Hook.h"

#include <string>

// What the core asks of features that are built on it.
struct Features {
    // Of the town's quests. Where there are none, all that they open is open. The first received one is empty if there
    // is none.
    inline static Hook<bool(const std::string& questId)> isQuestCleared = [](auto&) { return true; };
    inline static Hook<std::string()> firstReceivedQuest;
    inline static Hook<int()> currentDayNumber = [] { return 1; }; // of the story

    // The player only watches, or is led by the hand, so the back key does nothing.
    inline static Hook<bool()> isTutorialPlaying, isCutscenePlaying;

    // Of the sound, from 0 to 1. Muting leaves the volume as it is.
    inline static Hook<void(float)> setBgmVolume, setEffectVolume;
    inline static Hook<void(bool)> muteEffects;
    // A light tap that the player's hand feels.
    inline static Hook<void()> lightImpact;

    // For those who make the game: what went wrong, with details.
    inline static Hook<void(const std::string& message, const std::string& detail)> systemErrorLog =
        [](auto& message, auto& detail) { LogError("{}\n{}", message, detail); };
};
