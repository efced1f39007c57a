#pragma once

#include "engine/scene/Routine.h"

class Earned;
struct QuestInfo;

// The story's part of a visit to the town: the end of a day, the next neighbour, and what comes of his wishes. Most of
// it are steps of the visit (VisitSteps.h).
struct StoryVisit {
    // The player has just cleared it: shows what has changed, and gives the rewards.
    static Routine Celebrate(const QuestInfo& quest, Earned won);
};
