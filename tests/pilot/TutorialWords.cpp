#include "game/tutorial/TutorialManager.h"
#include "game/tutorial/TutorialPlayer.h"
#include "tests/pilot/Words.h"

// From now on, until the game ends, the player is taught.
static const Command lessons("lessons",
                             [](Pilot&, Words&) { TutorialManager::isTeaching.SetForThisRun([] { return true; }); });

// Whether a lesson is under way.
static const Query lesson("lesson", [](Words&) { return TutorialPlayer::IsPlaying() ? "true" : "false"; });
