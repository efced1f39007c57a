/*
 * Mixes the game's sounds and music into what the audio device asks for. Two threads meet here:
 * the game's, which starts and stops voices and music and calls Update as time passes, and the
 * device's, which calls Mix for each new stretch of samples. They share the voices under
 * voicesLock, the synthesizer under synthesizerLock, and the gains as atomics. Update counts
 * voices down on the game's clock, reopens a lost device and moves fades on; Mix renders the
 * synthesizer, adds the voices and limits the sum.
 */
#include "engine/audio/Audio.h"

#include "engine/audio/Synthesizer.h"
#include "engine/base/Background.h"
#include "engine/base/Content.h"
#include "engine/base/Log.h"

#include <SDL2/SDL.h>

#include <array>
#include <atomic>
#include <cstring>
#include <future>
#include <mutex>

static const int sampleRate = 44100;
static const double sameMoment = 0.03; // seconds
// A sound may begin at the end of a long frame, whose time then counts at once. So voices can be heard a little longer
// than the game's clock says.
static const double deviceDelay = 0.25;
static const float silence = 0.001f;

struct Audio::Data {
    struct Effect {
        std::vector<int16_t> samples;
        double lastStart = -1;
        Voice lastVoice = 0;
    };
    struct Playback {
        // Points into effects, a map that never moves its entries. So none may be erased or
        // refilled while a voice plays it.
        const std::vector<int16_t>* samples;
        // 0 goes on for ever.
        int times;
        double pitch;
        double secondsLeft;
        float gain;          // loops begin and stopped sounds end within a moment, since sudden edges click
        double position = 0; // in samples
        int played = 0;      // how many times
        bool stopped = false;

        // Playing says no at once, while Mix still fades the voice out until Update removes it.
        void Stop() { stopped = true, secondsLeft = 0; }
    };
    struct Piece {
        std::string name;
        double fadeSeconds;
        int times;
        // True once the synthesizer has been given it; until then the piece before may still be
        // dying away.
        bool begun = false;
    };

    std::map<std::string, std::string> arrangements =
        Content::Read<decltype(arrangements)>(Content::Path("music.json"));
    std::map<std::string, Effect> effects;
    std::array<double, 3> decibels{};
    std::array<bool, 3> muted{};
    bool paused = false;
    double now = 0;

    std::optional<Piece> music, nextMusic;
    double musicSecondsLeft = 0;
    double fade = 1, fadeChange = 0; // the music's share of its volume, and how that changes in a second
    std::future<std::unique_ptr<Synthesizer>> loading;
    struct Left {
        int moment;
        double when;
    };
    std::map<std::string, Left> left; // where each arrangement was cut off
    std::string arrangement;          // the one in the synthesizer

    // Shared with the device's thread.
    std::mutex voicesLock, synthesizerLock;
    std::map<Voice, Playback> voices;
    Voice lastVoice = 0;
    std::unique_ptr<Synthesizer> synthesizer;
    std::atomic<float> musicGain = 0, effectsGain = 1;
    std::atomic<float> heardMusicGain = 0; // follows smoothly, since steps would crackle

    unsigned device = 0;
    std::atomic<bool> devicesChanged = false;
    // Infinite until a device has been there, so where there never was one, only news of devices
    // leads to another attempt.
    double nextLook = INFINITY; // for one that was lost

    float Gain(SoundGroup group) const;
    void Start(const Piece& piece);
    void UpdateMusic(double seconds);
    void OpenDevice(Audio& audio);
    static int HearOfDevices(void* data, SDL_Event* event);
};

Audio::Audio() : data(std::make_unique<Data>()) {}

Audio::~Audio() {
    // The watch and the device's thread both use data, so they have to end before it goes.
    SDL_DelEventWatch(Data::HearOfDevices, data.get());
    if (data->device) SDL_CloseAudioDevice(data->device);
}

Audio& Audio::Main() {
    static Audio audio;
    return audio;
}

static std::filesystem::path Sounds() { return Content::Generated() / "sounds"; }

// Nothing is converted: a file has to hold 16-bit samples in one channel at sampleRate. One that
// can't be read gives an empty vector, which Play takes as no sound.
static std::vector<int16_t> ReadSamples(const std::filesystem::path& file) {
    SDL_AudioSpec format;
    Uint8* bytes = nullptr;
    Uint32 size = 0;
    if (!SDL_LoadWAV(file.c_str(), &format, &bytes, &size)) return {};
    auto samples = reinterpret_cast<const int16_t*>(bytes);
    std::vector<int16_t> copy(samples, samples + size / sizeof(int16_t));
    SDL_FreeWAV(bytes);
    return copy;
}

void Audio::Open() {
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return LogWarning("The game stays silent: {}", SDL_GetError());
    // Nobody hears the dummy device, so nothing needs to be mixed for it.
    if (!std::strcmp(SDL_GetCurrentAudioDriver(), "dummy")) return;
    SDL_AddEventWatch(Data::HearOfDevices, data.get());
    data->OpenDevice(*this);
    // Beforehand, since reading one takes a good part of a frame.
    RunInBackground(
        [] {
            std::map<std::string, Data::Effect> all;
            std::error_code noFolder;
            for (auto& file : std::filesystem::directory_iterator(Sounds(), noFolder))
                all[file.path().stem()].samples = ReadSamples(file.path());
            // The merge leaves alone what Play has read meanwhile, as voices may point to it.
            return all;
        },
        [this](std::map<std::string, Data::Effect> all) { data->effects.merge(all); });
}

void Audio::Data::OpenDevice(Audio& audio) {
    if (device) SDL_CloseAudioDevice(device);
    // UpdateMusic begins a piece only when this has fallen, and without a device it would wait for
    // ever.
    heardMusicGain = 0; // nobody fades it out any more
    SDL_AudioSpec wanted{};
    wanted.freq = sampleRate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 512;
    wanted.userdata = &audio;
    wanted.callback = [](void* audio, Uint8* bytes, int size) {
        static_cast<Audio*>(audio)->Mix({reinterpret_cast<float*>(bytes), size / sizeof(float)});
    };
    // No changes are allowed, so SDL converts for the device, and Mix can count on stereo floats
    // at sampleRate.
    device = SDL_OpenAudioDevice(nullptr, false, &wanted, nullptr, 0);
    if (device)
        SDL_PauseAudioDevice(device, paused);
    else
        LogWarning("The game is silent for now: {}", SDL_GetError());
}

// On whatever thread the system tells it.
int Audio::Data::HearOfDevices(void* data, SDL_Event* event) {
    if (event->type == SDL_AUDIODEVICEADDED || event->type == SDL_AUDIODEVICEREMOVED)
        static_cast<Data*>(data)->devicesChanged = true;
    return 0;
}

Audio::Voice Audio::Play(const std::string& name, int times, double pitch) {
    auto [entry, isNew] = data->effects.try_emplace(name);
    Data::Effect& effect = entry->second;
    // A name is tried once: if its file can't be read, the empty entry stays, and later calls
    // return 0 without a look at the disk.
    if (isNew) effect.samples = ReadSamples(Sounds() / (name + ".wav"));
    if (isNew && effect.samples.empty()) LogWarning("No sound \"{}\": {}", name, SDL_GetError());
    if (effect.samples.empty()) return 0;
    // A sound asked for at 2.00 and again at 2.02 seconds is heard once, and both callers get the
    // same voice. The number noted here is the one handed out at the end.
    if (times == 1) {
        if (effect.lastVoice && data->now - effect.lastStart < sameMoment) return effect.lastVoice;
        effect.lastStart = data->now;
        effect.lastVoice = data->lastVoice + 1;
    }
    // Two times 44100 samples at pitch 2 last 2 / 2 = 1 second. The pitch has to be above 0.
    double seconds = times ? times * effect.samples.size() / pitch / sampleRate : INFINITY;
    std::lock_guard lock(data->voicesLock);
    data->voices[++data->lastVoice] = {&effect.samples, times, pitch, seconds, times ? 1.f : 0.f};
    return data->lastVoice;
}

bool Audio::Playing(Voice voice) const {
    // Needs no lock, since Mix changes neither the map nor secondsLeft.
    auto found = data->voices.find(voice);
    return found != data->voices.end() && found->second.secondsLeft > 0;
}

void Audio::Stop(Voice voice) {
    std::lock_guard lock(data->voicesLock);
    if (auto found = data->voices.find(voice); found != data->voices.end()) found->second.Stop();
}

void Audio::StopEffects() {
    std::lock_guard lock(data->voicesLock);
    for (auto& [id, voice] : data->voices)
        if (voice.times == 1) voice.Stop();
}

bool Audio::PlayMusic(const std::string& name, double fadeSeconds, int times) {
    if (!data->arrangements.contains(name)) {
        LogWarning("No music \"{}\" in music.json", name);
        return false;
    }
    Data::Piece piece{name, fadeSeconds, times};
    // The old piece fades out, then UpdateMusic starts the next, which fades in over the same
    // time. With nothing to fade out, the new one starts at full volume.
    if (data->music && fadeSeconds > 0) {
        data->nextMusic = piece;
        data->fadeChange = -1 / fadeSeconds;
    } else {
        data->fade = 1;
        data->fadeChange = 0;
        data->Start(piece);
    }
    return true;
}

void Audio::Data::Start(const Piece& piece) {
    nextMusic.reset();
    music = piece;
    musicSecondsLeft = INFINITY;
    if (!synthesizer && !loading.valid())
        loading = std::async(std::launch::async, [] { return std::make_unique<Synthesizer>(); });
    if (piece.times && loading.valid()) loading.wait(); // it ends on the game's clock
}

void Audio::StopMusic(double fadeSeconds) {
    data->nextMusic.reset();
    if (data->music && fadeSeconds > 0)
        data->fadeChange = -1 / fadeSeconds;
    else
        data->music.reset();
}

bool Audio::MusicPlaying() const { return data->music.has_value(); }

void Audio::SetPaused(bool paused) {
    data->paused = paused;
    if (data->device) SDL_PauseAudioDevice(data->device, paused);
}

void Audio::SetMuted(SoundGroup group, bool mute) { data->muted[int(group)] = mute; }
bool Audio::Muted(SoundGroup group) const { return data->muted[int(group)]; }

void Audio::SetVolume(SoundGroup group, double volume) {
    // 1 gives 0 decibels and 0.5 about -6. The lower bound keeps 0 away from the logarithm and
    // ends at -80.
    data->decibels[int(group)] = 20 * std::log10(std::clamp(volume, 0.0001, 1.0));
}

double Audio::Decibels(SoundGroup group) const { return data->decibels[int(group)]; }
float Audio::Volume(SoundGroup group) const { return float(std::pow(10, Decibels(group) / 20)); }

float Audio::Data::Gain(SoundGroup group) const {
    if (muted[int(group)] || muted[int(SoundGroup::Master)]) return 0;
    // Adding decibels multiplies volumes: half for the group and half for the master give a
    // quarter.
    return float(std::pow(10, (decibels[int(group)] + decibels[int(SoundGroup::Master)]) / 20));
}

void Audio::Update(double realSeconds) {
    // A device that is still there goes on by itself. If the sound server is started anew, nobody says so.
    const bool isThere = data->device && SDL_GetAudioDeviceStatus(data->device) != SDL_AUDIO_STOPPED;
    // Kept at now while the device is there, so a loss is answered in the next Update, and a
    // failed attempt is repeated after 10 seconds.
    if (isThere) data->nextLook = data->now;
    if (!isThere && (data->devicesChanged.exchange(false) || data->now >= data->nextLook)) {
        data->nextLook = data->now + 10;
        data->OpenDevice(*this);
    }
    if (data->paused) return;
    data->now += realSeconds;
    {
        std::lock_guard lock(data->voicesLock);
        for (auto& [id, voice] : data->voices) voice.secondsLeft -= realSeconds;
        std::erase_if(data->voices, [](auto& voice) { return voice.second.secondsLeft <= -deviceDelay; });
    }
    data->UpdateMusic(realSeconds);
    data->effectsGain = data->Gain(SoundGroup::Effects);
}

void Audio::Data::UpdateMusic(double seconds) {
    if (loading.valid() && loading.wait_for(std::chrono::seconds(0)) == std::future_status::ready) {
        std::lock_guard lock(synthesizerLock);
        synthesizer = loading.get();
    }
    // What was played before is cut off, and would click while it is heard.
    if (music && !music->begun && synthesizer && heardMusicGain < silence) {
        std::lock_guard lock(synthesizerLock);
        if (!arrangement.empty()) left[arrangement] = {synthesizer->Moment(), now};
        arrangement = arrangements[music->name];
        // Who is soon back finds the music further on, or he would know the first bars of each piece by heart.
        const auto before = left.find(arrangement);
        // Only endless pieces go on where they were, and only if they were cut off less than 600
        // seconds ago.
        const bool goesOn = !music->times && before != left.end() && now - before->second.when < 600;
        synthesizer->Play(Content::Generated() / "music" / (arrangement + ".mid"), goesOn ? before->second.moment : 0);
        music->begun = true;
        if (music->times) musicSecondsLeft = music->times * synthesizer->Seconds();
    }
    fade = std::clamp(fade + fadeChange * seconds, 0.0, 1.0);
    musicSecondsLeft -= seconds;
    if (music && (fade <= 0 || musicSecondsLeft <= 0)) {
        // A copy, since Start clears nextMusic before it reads the piece. PlayMusic lets a piece
        // wait there only with a fade above 0, which the division below relies on.
        if (auto next = nextMusic) {
            fade = 0;
            fadeChange = 1 / next->fadeSeconds;
            Start(*next);
        } else {
            music.reset();
        }
    }
    // Stays 0 until the piece has begun. So Mix lets the old one die away, heardMusicGain falls
    // below silence, and only then can the new one begin above.
    musicGain = music && music->begun ? Gain(SoundGroup::Music) * float(fade) : 0;
}

// Many sounds at once get denser, not distorted: what is loud bends towards full volume and never passes it.
static float Limit(float sample) {
    // Up to 0.7 a sample stays as it is. 1 becomes 0.7 + 0.3 * tanh(1), about 0.93, and 2 stays
    // just below 1.
    const float bend = 0.7f;
    float loudness = std::abs(sample);
    if (loudness <= bend) return sample;
    return std::copysign(bend + (1 - bend) * std::tanh((loudness - bend) / (1 - bend)), sample);
}

void Audio::Mix(std::span<float> stereo) {
    std::fill(stereo.begin(), stereo.end(), 0.f);
    float heard = data->heardMusicGain;
    const float wanted = data->musicGain;
    // Renders on while the music can still be heard, even if 0 is wanted, or it would end with a
    // click.
    if (heard >= silence || wanted > 0) {
        std::lock_guard lock(data->synthesizerLock);
        if (data->synthesizer) data->synthesizer->Render(stereo);
    }
    for (size_t i = 0; i < stereo.size(); i += 2) {
        // Closes 0.5% of the gap at each step, so the way from 1 to below silence takes about 1380
        // steps, or 31 ms.
        heard += (wanted - heard) * 0.005f;
        stereo[i] *= heard;
        stereo[i + 1] *= heard;
    }
    data->heardMusicGain = heard;
    {
        std::lock_guard lock(data->voicesLock);
        const float gain = data->effectsGain / 32768;
        for (auto& [id, voice] : data->voices) {
            if (voice.stopped && voice.gain < 0.0001f) continue;
            auto& samples = *voice.samples;
            const size_t count = samples.size();
            for (size_t i = 0; i < stereo.size(); i += 2, voice.position += voice.pitch) {
                // Goes back by whole lengths and keeps the rest: with 100 samples at pitch 1.5,
                // 99.5 goes on to 101, which becomes 1 with one more time played.
                for (; voice.position >= double(count); voice.position -= double(count)) voice.played++;
                if (voice.times && voice.played >= voice.times) break;
                auto whole = size_t(voice.position);
                float share = float(voice.position - double(whole));
                float sample =
                    std::lerp(float(samples[whole]), float(samples[whole + 1 < count ? whole + 1 : 0]), share);
                // A stopped voice falls from 1 to below 0.0001 in about 920 steps, or 21 ms, well
                // before Update removes it.
                voice.gain += ((voice.stopped ? 0 : 1) - voice.gain) * 0.01f;
                stereo[i] += sample * gain * voice.gain;
                stereo[i + 1] += sample * gain * voice.gain;
            }
        }
    }
    for (float& sample : stereo) sample = Limit(sample);
}
