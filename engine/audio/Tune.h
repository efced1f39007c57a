#pragma once

#include <fluidsynth.h>

#include <filesystem>
#include <memory>
#include <span>

// A MIDI file that plays in an endless loop on the instruments of a sound font.
class Tune {
public:
    // The first one reads the sound font, which takes longer than a frame.
    explicit Tune(const std::filesystem::path& midiFile);
    ~Tune();

    double Seconds() const { return seconds; } // until it repeats
    void Render(std::span<float> stereo);      // left and right in turn

private:
    template <auto Delete>
    struct Deleter {
        void operator()(auto* object) const { Delete(object); }
    };
    std::unique_ptr<fluid_settings_t, Deleter<delete_fluid_settings>> settings;
    std::unique_ptr<fluid_synth_t, Deleter<delete_fluid_synth>> synth;
    std::unique_ptr<fluid_player_t, Deleter<delete_fluid_player>> player;
    double seconds = 0;
};
