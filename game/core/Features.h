#pragma once

#include "engine/base/Log.h"

#include <functional>
#include <string>

// What the core asks of features that are built on it. Each puts its own answer in place beside its class:
//
//   static const bool connected = (Features::isQuestCleared = [](auto& id) { ... }, true);
struct Features {
    // Of the town's quests. Where there are none, all that they open is open. The first received one is empty if there
    // is none.
    inline static std::function<bool(const std::string& questId)> isQuestCleared = [](auto&) { return true; };
    inline static std::function<std::string()> firstReceivedQuest = [] { return ""; };
    inline static std::function<int()> currentDayNumber = [] { return 1; }; // of the story

    // The player only watches, or is led by the hand, so the back key does nothing.
    inline static std::function<bool()> isTutorialPlaying = [] { return false; }, isCutscenePlaying = isTutorialPlaying;

    // Of the sound, from 0 to 1. Muting leaves the volume as it is.
    inline static std::function<void(float)> setBgmVolume = [](float) {}, setEffectVolume = [](float) {};
    inline static std::function<void(bool)> muteEffects = [](bool) {};
    // A light tap that the player's hand feels.
    inline static std::function<void()> lightImpact = [] {};

    // For those who make the game: what went wrong, with details.
    inline static std::function<void(const std::string& message, const std::string& detail)> systemErrorLog =
        [](auto& message, auto& detail) { LogError("{}\n{}", message, detail); };
};
