#pragma once

#include <memory>
#include <span>
#include <string>

// What is heard together is set together. Music and effects both lie in the master group.
enum class SoundGroup { Master, Music, Effects };

// Everything that is heard: any number of effects, and one piece of music at a time.
// Effects are the WAV files that the build makes of sounds.json; music.json names the pieces and their arrangements.
// Time passes in Update alone, so sounds end and music fades on the game's own clock, with or without a sound device.
class Audio {
public:
    using Voice = int; // one playing of an effect; 0 is none

    Audio();
    ~Audio();
    // The one that the game is heard through.
    static Audio& Main();

    // Looks for a sound device, which can take a moment. Where there is none, everything plays on in silence until one
    // comes.
    void Open();

    // Plays an effect once, several times, or with 0 times until it is stopped. A pitch of 2 is an octave higher.
    // What is asked for again within a moment is heard once, not louder. None if there is no such effect.
    Voice Play(const std::string& effect, int times = 1, double pitch = 1);
    void Stop(Voice voice);
    void StopEffects(); // those that play once; the others go on
    bool Playing(Voice voice) const;

    // What plays fades out first, then the new piece fades in; after silence it starts at once. It repeats a number of
    // times, or with 0 for ever; then one that was cut off not long ago goes on from there. False if there is no such
    // piece.
    bool PlayMusic(const std::string& piece, double fadeSeconds = 1, int times = 0);
    void StopMusic(double fadeSeconds = 0);
    bool MusicPlaying() const;

    void SetPaused(bool paused); // everything stays where it is, and later goes on from there
    // Silence that leaves the volume as it is.
    void SetMuted(SoundGroup group, bool mute);
    bool Muted(SoundGroup group) const;

    // From 0 to 1, kept as decibels: 0 for 1, and -80, which nobody hears, for 0.0001 and less.
    void SetVolume(SoundGroup group, double volume);
    float Volume(SoundGroup group) const;
    double Decibels(SoundGroup group) const;

    void Update(double realSeconds);

    // Fills in the next moment of stereo sound, left and right in turn. The device asks for it from its own thread.
    void Mix(std::span<float> stereo);

private:
    struct Data;
    std::unique_ptr<Data> data;
};
