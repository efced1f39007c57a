#pragma once

#include "game/makers/Words.h"

// What a play does with the player's fingers, clock and device. It also knows every `Cheat`.
class Pilot;
using Command = Word<void(Pilot&, Words&)>;
