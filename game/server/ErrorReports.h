#pragma once

// From here on what fails on a player's phone reaches the makers: each error of the log, once a run, with the scene and
// the day of the story. In a test, whoever listens to the log already goes on doing so alone.
void HearErrors();
