#pragma once

#include "engine/base/DateTime.h"

#include <functional>
#include <map>
#include <string>

// What somebody who lives in the town does about an event while it is on, and when that should be.
struct Habit {
    // One thing that anybody could tap, or false if there is nothing to do. What the event asks for he makes anyway.
    std::function<bool()> act;
    std::string after; // the wish of the story with which it opens
    // As the town knows it. Without this it comes when it pleases.
    std::function<bool(DateTime now)> isDue = {};

    bool IsOpen() const;
};

// By the class of the event's manager.
const std::map<std::string, Habit>& Habits();
const Habit& HabitOf(const std::string& event);
