#include "engine/app/App.h"
#include "game/core/Start.h"

int main() { return RunInWindow("Brasvelt", StartGame); }
