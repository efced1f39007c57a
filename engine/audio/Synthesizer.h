#pragma once

#include "engine/base/Owned.h"

#include <fluidsynth.h>

#include <filesystem>
#include <span>

// Plays a MIDI file at a time, in an endless loop, on the instruments of a sound font.
class Synthesizer {
public:
    // Reading the sound font takes longer than a frame.
    Synthesizer();

    // Cuts off what it played before. It can go on from where a piece was (`Moment`).
    void Play(const std::filesystem::path& midiFile, int from = 0);
    int Moment() const;
    double Seconds() const { return seconds; } // until it repeats
    void Render(std::span<float> stereo);      // left and right in turn

private:
    Owned<fluid_settings_t, delete_fluid_settings> settings;
    Owned<fluid_synth_t, delete_fluid_synth> synth;
    Owned<fluid_player_t, delete_fluid_player> player;
    double seconds = 0;
};
