#pragma once

#include "game/core/Singleton.h"

// Saves the game shortly after blocks have come onto the board or gone from it, at most about once a second.
class InGameAutoSaver : public ComponentSingleton<InGameAutoSaver> {
    COMPONENT(InGameAutoSaver, ComponentSingleton<InGameAutoSaver>)

private:
    bool KeepAcrossScenes() const override { return false; }
    void Started() override;
    void Disabled() override { isResting = false; }
    void ScheduleSave();
    Routine Save();

    RoutineHandle saving;
    bool hasChanged = false, isResting = false; // changes during its rest are saved after it
};
