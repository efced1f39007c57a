#pragma once

#include <array>
#include <atomic>
#include <cmath>
#include <future>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <span>
#include <string>
#include <vector>

class Tune;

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

    // Looks for a sound device, which can take a moment. Where there is none, everything plays on in silence until it
    // is called again, as when a device has come or gone.
    void Open();

    // Plays an effect once, several times, or with 0 times until it is stopped. A pitch of 2 is an octave higher.
    // What is asked for again within a moment is heard once, not louder. None if there is no such effect.
    Voice Play(const std::string& effect, int times = 1, double pitch = 1);
    void Stop(Voice voice);
    void StopEffects(); // those that play once; the others go on
    bool Playing(Voice voice) const;

    // What plays fades out first, then the new piece fades in; after silence it starts at once.
    // It repeats a number of times, or with 0 for ever. False if there is no such piece.
    bool PlayMusic(const std::string& piece, double fadeSeconds = 1, int times = 0);
    void StopMusic(double fadeSeconds = 0);
    bool MusicPlaying() const { return music.has_value(); }

    void SetPaused(bool paused); // everything stays where it is, and later goes on from there
    // Silence that leaves the volume as it is.
    void SetMuted(SoundGroup group, bool mute) { muted[int(group)] = mute; }
    bool Muted(SoundGroup group) const { return muted[int(group)]; }

    // From 0 to 1, kept as decibels: 0 for 1, and -80, which nobody hears, for 0.0001 and less.
    void SetVolume(SoundGroup group, double volume);
    float Volume(SoundGroup group) const { return float(std::pow(10, Decibels(group) / 20)); }
    double Decibels(SoundGroup group) const { return decibels[int(group)]; }

    void Update(double realSeconds);

    // Fills in the next moment of stereo sound, left and right in turn. The device asks for it from its own thread.
    void Mix(std::span<float> stereo);

private:
    struct Effect {
        std::vector<int16_t> samples;
        double lastStart = -1;
        Voice lastVoice = 0;
    };
    struct Playback {
        const std::vector<int16_t>* samples;
        int times;
        double pitch;
        double secondsLeft;
        float gain;          // loops begin and stopped sounds end within a moment, since sudden edges click
        double position = 0; // in samples
        int played = 0;      // how many times
        bool stopped = false;

        void Stop() { stopped = true, secondsLeft = 0; }
    };
    struct Piece {
        std::string name;
        double fadeSeconds;
        int times;
    };

    void Start(const Piece& piece);
    void SetTune(std::unique_ptr<Tune> newTune);
    void UpdateMusic(double seconds);
    float Gain(SoundGroup group) const;

    std::map<std::string, std::string> arrangements;
    std::map<std::string, Effect> effects;
    std::array<double, 3> decibels{};
    std::array<bool, 3> muted{};
    bool paused = false;
    double now = 0;

    std::optional<Piece> music, nextMusic;
    double musicSecondsLeft = 0;
    double fade = 1, fadeChange = 0; // the music's share of its volume, and how that changes in a second
    std::future<std::unique_ptr<Tune>> loadingTune;
    std::vector<std::future<std::unique_ptr<Tune>>> unwanted; // no longer, but still loading

    // Shared with the device's thread.
    std::mutex voicesLock, tuneLock;
    std::map<Voice, Playback> voices;
    Voice lastVoice = 0;
    std::unique_ptr<Tune> tune;
    std::atomic<float> musicGain = 1, effectsGain = 1;
    std::atomic<float> heardMusicGain = 0; // follows smoothly, since steps would crackle
    unsigned device = 0;
};
