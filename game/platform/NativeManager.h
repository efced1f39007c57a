#pragma once

#include "engine/draw/Pixels.h"
#include "engine/scene/Answer.h"
#include "game/core/Singleton.h"

ENUM(HapticType, Selection, Success, Warning, Failure, LightImpact, MediumImpact, HeavyImpact, None)

// What only the device can do. Its answers say whether it was done, or why not; there is nothing in them.
class NativeManager : public AutoCreatedComponentSingleton<NativeManager> {
    COMPONENT(NativeManager, AutoCreatedComponentSingleton<NativeManager>)

public:
    // If the player wants to feel anything.
    static void HapticVibrate(HapticType type);

    // To the player's own pictures. He may have to allow it first, and reads what for.
    Answer<Json> SaveToGallery(Pixels picture);
    // By one of the apps that the device knows, or by a certain one if it is installed: "Facebook", "Instagram",
    // "Twitter".
    Answer<Json> Share(const std::string& text, std::optional<Pixels> picture = {}, const std::string& app = "Device");

private:
    Routine Save(Pixels picture, Answer<Json> saved);
};
