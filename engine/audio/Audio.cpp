#include "engine/audio/Audio.h"

#include "engine/audio/Tune.h"
#include "engine/base/Background.h"
#include "engine/base/Content.h"
#include "engine/base/Log.h"

#include <SDL.h>

#include <cstring>

static const int sampleRate = 44100;
static const double sameMoment = 0.03; // seconds
// A sound may begin at the end of a long frame, whose time then counts at once. So voices can be heard a little longer
// than the game's clock says.
static const double deviceDelay = 0.25;

Audio::Audio() : arrangements(Content::Read<decltype(arrangements)>(Content::Path("music.json"))) {}

Audio::~Audio() {
    if (device) SDL_CloseAudioDevice(device);
}

Audio& Audio::Main() {
    static Audio audio;
    return audio;
}

static std::filesystem::path Sounds() { return Content::Generated() / "sounds"; }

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
    if (device && SDL_GetAudioDeviceStatus(device) != SDL_AUDIO_STOPPED) return;
    if (device) SDL_CloseAudioDevice(std::exchange(device, 0));
    SDL_AudioSpec wanted{};
    wanted.freq = sampleRate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 512;
    wanted.userdata = this;
    wanted.callback = [](void* audio, Uint8* bytes, int size) {
        static_cast<Audio*>(audio)->Mix({reinterpret_cast<float*>(bytes), size / sizeof(float)});
    };
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
        // Nobody hears the dummy device, so nothing needs to be mixed for it.
        if (!std::strcmp(SDL_GetCurrentAudioDriver(), "dummy")) return;
        device = SDL_OpenAudioDevice(nullptr, false, &wanted, nullptr, 0);
    }
    if (!device) return LogWarning("The game stays silent: {}", SDL_GetError());
    SDL_PauseAudioDevice(device, paused);
    if (!effects.empty()) return;
    // Beforehand, since reading one takes a good part of a frame.
    RunInBackground(
        [] {
            std::map<std::string, Effect> all;
            std::error_code noFolder;
            for (auto& file : std::filesystem::directory_iterator(Sounds(), noFolder))
                all[file.path().stem()].samples = ReadSamples(file.path());
            return all;
        },
        [this](std::map<std::string, Effect> all) { effects.merge(all); });
}

Audio::Voice Audio::Play(const std::string& name, int times, double pitch) {
    auto [entry, isNew] = effects.try_emplace(name);
    Effect& effect = entry->second;
    if (isNew) effect.samples = ReadSamples(Sounds() / (name + ".wav"));
    if (isNew && effect.samples.empty()) LogWarning("No sound \"{}\": {}", name, SDL_GetError());
    if (effect.samples.empty()) return 0;
    if (times == 1) {
        if (effect.lastVoice && now - effect.lastStart < sameMoment) return effect.lastVoice;
        effect.lastStart = now;
        effect.lastVoice = lastVoice + 1;
    }
    double seconds = times ? times * effect.samples.size() / pitch / sampleRate : INFINITY;
    std::lock_guard lock(voicesLock);
    voices[++lastVoice] = {&effect.samples, times, pitch, seconds, times ? 1.f : 0.f};
    return lastVoice;
}

bool Audio::Playing(Voice voice) const {
    auto found = voices.find(voice);
    return found != voices.end() && found->second.secondsLeft > 0;
}

void Audio::Stop(Voice voice) {
    std::lock_guard lock(voicesLock);
    if (auto found = voices.find(voice); found != voices.end()) found->second.Stop();
}

void Audio::StopEffects() {
    std::lock_guard lock(voicesLock);
    for (auto& [id, voice] : voices)
        if (voice.times == 1) voice.Stop();
}

bool Audio::PlayMusic(const std::string& name, double fadeSeconds, int times) {
    if (!arrangements.contains(name)) {
        LogWarning("No music \"{}\" in music.json", name);
        return false;
    }
    Piece piece{name, fadeSeconds, times};
    if (music && fadeSeconds > 0) {
        nextMusic = piece;
        fadeChange = -1 / fadeSeconds;
    } else {
        fade = 1;
        fadeChange = 0;
        Start(piece);
    }
    return true;
}

void Audio::Start(const Piece& piece) {
    StopMusic();
    music = piece;
    auto file = Content::Generated() / "music" / (arrangements[piece.name] + ".mid");
    loadingTune = std::async(std::launch::async, [file] { return std::make_unique<Tune>(file); });
    musicSecondsLeft = INFINITY;
    if (piece.times) {
        SetTune(loadingTune.get());
        musicSecondsLeft = piece.times * tune->Seconds();
    }
}

void Audio::StopMusic(double fadeSeconds) {
    nextMusic.reset();
    if (music && fadeSeconds > 0) {
        fadeChange = -1 / fadeSeconds;
    } else {
        music.reset();
        // Letting go of it would wait until it is there.
        if (loadingTune.valid()) unwanted.push_back(std::move(loadingTune));
    }
}

void Audio::SetTune(std::unique_ptr<Tune> newTune) {
    std::lock_guard lock(tuneLock);
    tune.swap(newTune); // the old one goes after the lock, or the device would wait for that
}

void Audio::SetPaused(bool paused) {
    this->paused = paused;
    if (device) SDL_PauseAudioDevice(device, paused);
}

void Audio::SetVolume(SoundGroup group, double volume) {
    decibels[int(group)] = 20 * std::log10(std::clamp(volume, 0.0001, 1.0));
}

float Audio::Gain(SoundGroup group) const {
    return Muted(group) || Muted(SoundGroup::Master) ? 0 : Volume(group) * Volume(SoundGroup::Master);
}

void Audio::Update(double realSeconds) {
    if (paused) return;
    now += realSeconds;
    {
        std::lock_guard lock(voicesLock);
        for (auto& [id, voice] : voices) voice.secondsLeft -= realSeconds;
        std::erase_if(voices, [](auto& voice) { return voice.second.secondsLeft <= -deviceDelay; });
    }
    UpdateMusic(realSeconds);
    musicGain = music && !loadingTune.valid() ? Gain(SoundGroup::Music) * float(fade) : 0;
    effectsGain = Gain(SoundGroup::Effects);
}

void Audio::UpdateMusic(double seconds) {
    auto isThere = [](auto& loading) { return loading.wait_for(std::chrono::seconds(0)) == std::future_status::ready; };
    std::erase_if(unwanted, isThere);
    if (loadingTune.valid() && isThere(loadingTune)) SetTune(loadingTune.get());
    if (!music && tune && heardMusicGain < 0.001f) SetTune(nullptr); // cut off while it is heard, it would click
    fade = std::clamp(fade + fadeChange * seconds, 0.0, 1.0);
    musicSecondsLeft -= seconds;
    if (!music || (fade > 0 && musicSecondsLeft > 0)) return;
    if (auto next = nextMusic) {
        fade = 0;
        fadeChange = 1 / next->fadeSeconds;
        Start(*next);
    } else {
        StopMusic();
    }
}

// Many sounds at once get denser, not distorted: what is loud bends towards full volume and never passes it.
static float Limit(float sample) {
    const float bend = 0.7f;
    float loudness = std::abs(sample);
    if (loudness <= bend) return sample;
    return std::copysign(bend + (1 - bend) * std::tanh((loudness - bend) / (1 - bend)), sample);
}

void Audio::Mix(std::span<float> stereo) {
    std::fill(stereo.begin(), stereo.end(), 0.f);
    {
        std::lock_guard lock(tuneLock);
        if (tune) tune->Render(stereo);
    }
    float heard = heardMusicGain;
    for (size_t i = 0; i < stereo.size(); i += 2) {
        heard += (musicGain - heard) * 0.005f;
        stereo[i] *= heard;
        stereo[i + 1] *= heard;
    }
    heardMusicGain = heard;
    {
        std::lock_guard lock(voicesLock);
        const float gain = effectsGain / 32768;
        for (auto& [id, voice] : voices) {
            if (voice.stopped && voice.gain < 0.0001f) continue;
            auto& samples = *voice.samples;
            const size_t count = samples.size();
            for (size_t i = 0; i < stereo.size(); i += 2, voice.position += voice.pitch) {
                for (; voice.position >= double(count); voice.position -= double(count)) voice.played++;
                if (voice.times && voice.played >= voice.times) break;
                auto whole = size_t(voice.position);
                float share = float(voice.position - double(whole));
                float sample =
                    std::lerp(float(samples[whole]), float(samples[whole + 1 < count ? whole + 1 : 0]), share);
                voice.gain += ((voice.stopped ? 0 : 1) - voice.gain) * 0.01f;
                stereo[i] += sample * gain * voice.gain;
                stereo[i + 1] += sample * gain * voice.gain;
            }
        }
    }
    for (float& sample : stereo) sample = Limit(sample);
}
