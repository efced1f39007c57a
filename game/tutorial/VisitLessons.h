#pragma once

#include "game/tutorial/TutorialPlayer.h"

// A lesson as a step of a visit to the town. The player looks around in what he or the lesson has opened, for as long
// as he likes.
Routine Teach(Lesson lesson);
