#pragma once

#include "game/core/Hook.h"

#include <map>
#include <string>

// What the core asks of features that are built on it.
struct Features {
    // Of the town's quests. Where there are none, all that they open is open. The first received one is empty if there
    // is none.
    inline static Hook<bool(const std::string& questId)> isQuestCleared = [](auto&) { return true; };
    inline static Hook<std::string()> firstReceivedQuest;
    inline static Hook<int()> currentDayNumber = [] { return 1; }; // of the story
    // That of another town, by its saves.
    inline static Hook<int(const std::map<std::string, std::string>& saves)> dayNumberIn = [](auto&) { return 1; };

    // Whether the player has paid real money for something in this town.
    inline static Hook<bool()> hasPaid;

    // The player only watches, or is led by the hand, so the back key does nothing.
    inline static Hook<bool()> isTutorialPlaying, isCutscenePlaying;

    // Of the sound, from 0 to 1. Muting leaves the volume as it is.
    inline static Hook<void(float)> setBgmVolume, setEffectVolume;
    inline static Hook<void(bool)> muteEffects;
    // A light tap that the player's hand feels.
    inline static Hook<void()> lightImpact;
};
