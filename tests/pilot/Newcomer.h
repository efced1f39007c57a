#pragma once

#include <initializer_list>

class Pilot;

// Somebody new to the game, who only does what he is shown. After each thing he looks for the next one; tells if he
// found something to do.
bool Follow(Pilot& pilot);
// Between two things, in long frames, which make long plays short.
void Idle(Pilot& pilot, double seconds);

// The first that is there.
bool TapOneOf(Pilot& pilot, std::initializer_list<const char*> names);
