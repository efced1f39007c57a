#include "engine/app/App.h"
#include "game/core/Game.h"

int main() { return RunInWindow("Brasvelt", StartGame); }
