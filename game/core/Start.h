#pragma once

// Brings the game to life in the current world. The window, the pilot and the benchmarks all start it here.
void StartGame();
