#pragma once

// The game as the program sees it.

// Begins a run with the title. The window, the pilot and the benchmarks all start it here.
void StartGame();

// The game goes to the background, from where it may be ended without another word: it saves everything, and its clock
// stands still until it comes back.
void PauseGame();
void ResumeGame();
