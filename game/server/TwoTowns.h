#pragma once

#include "game/core/SaveDataManager.h"

// The player has gone on with his town on two phones: which one shall it be?
Routine ChooseTown(SaveDataManager::Texts there, bool& staysHere);
