// Turns the recipes of content/sounds.json into WAV files:  synth sounds.json FOLDER

#include "engine/base/Content.h"

#include <cmath>
#include <fstream>
#include <iostream>
#include <numbers>
#include <random>

static const int sampleRate = 44100;
using Samples = std::vector<double>;

// One voice of an effect: a few notes on an instrument. An instrument is a layer that others start from.
struct Layer {
    RECORD(Layer, on, play, at, step, volume, partials, noise, attack, hold, bend, bendTime)

    std::string on;          // the instrument
    std::string play = "C5"; // a note or "-" for each step, "C5+E5" for several at once
    double at = 0;           // seconds before the first note
    double step = 0.1;       // seconds from note to note
    double volume = 1;       // beside the other layers

    // What sounds: [times the note's pitch, loudness, seconds until only a tenth is left].
    std::vector<std::array<double, 3>> partials;
    // Noise around the note's pitch: [how narrow, from 0.5 for wind to 20 for a whistle, loudness, seconds as above].
    std::array<double, 3> noise{};

    double attack = 0.002;  // seconds until a note is at its loudest
    double hold = 0;        // seconds before it begins to fade
    double bend = 0;        // the pitch comes from this many half tones away...
    double bendTime = 0.05; // ...within these seconds
};

struct Effect {
    RECORD(Effect, like, layers, volume, up, room, loop)

    std::string like;         // another effect, from which it starts: {"like": "EFFECT_merge_01", "up": 2}
    std::vector<Json> layers; // layers that may name an instrument: {"on": "marimba", "play": "C5"}
    double volume = 0.5;      // of the loudest moment, from 0 to 1
    double up = 0;            // half tones by which everything is moved
    double room = 0.15;       // how much the room answers
    double loop = 0; // seconds after which it can repeat without a seam: what rings on longer does so at the start
};

struct Sounds {
    RECORD(Sounds, instruments, effects)
    std::map<std::string, Layer> instruments;
    std::map<std::string, Json> effects;
};

static std::vector<std::string> Split(const std::string& text, char separator) {
    std::vector<std::string> parts;
    std::istringstream stream(text);
    for (std::string part; std::getline(stream, part, separator);)
        if (!part.empty()) parts.push_back(part);
    return parts;
}

// "C#5" in half tones above the lowest C.
static double Pitch(const std::string& note) {
    static const std::string names = "C D EF G A B";
    size_t tone = names.find(note[0]);
    bool sharp = note.size() == 3 && note[1] == '#', flat = note.size() == 3 && note[1] == 'b';
    if (tone == names.npos || !std::isdigit(note.back()) || note.size() != 2u + (sharp || flat))
        throw RecordError("\"" + note + "\" is no note such as C5, F#4 or Bb3");
    return 12 * (note.back() - '0') + double(tone) + sharp - flat;
}

static void AddNote(Samples& out, const Layer& layer, double start, double pitch, std::minstd_rand& chance) {
    const double a4 = 57, tau = 2 * std::numbers::pi;
    double longest = layer.noise[2];
    for (auto& partial : layer.partials) longest = std::max(longest, partial[2]);
    size_t first = size_t(start * sampleRate), count = size_t((layer.attack + layer.hold + 3 * longest) * sampleRate);
    out.resize(std::max(out.size(), first + count));

    std::uniform_real_distribution<double> white(-1, 1);
    double phase = 0, low = 0, band = 0; // the state of the tone and of the noise's filter
    for (size_t i = 0; i < count; i++) {
        double time = double(i) / sampleRate, fading = std::max(0.0, time - layer.attack - layer.hold);
        double bend = layer.bend * std::exp(-3 * time / layer.bendTime);
        double frequency = 440 * std::exp2((pitch + bend - a4) / 12);
        auto left = [&](double seconds) { return std::pow(0.1, fading / seconds); };
        double sample = 0;
        for (auto& [times, loudness, seconds] : layer.partials)
            if (frequency * times < 15000) sample += loudness * left(seconds) * std::sin(phase * times);
        phase += tau * frequency / sampleRate;
        if (auto& [narrow, loudness, seconds] = layer.noise; loudness > 0) {
            double reach = 2 * std::sin(std::numbers::pi * std::min(frequency, 5000.0) / sampleRate);
            low += reach * band;
            band += reach * (white(chance) - low - band / narrow);
            sample += loudness * left(seconds) * band;
        }
        out[first + i] += sample * layer.volume * std::min(1.0, time / layer.attack);
    }
}

// A small warm room: echoes that come back ever softer and duller, then blurred.
static void AddRoom(Samples& out, double amount) {
    if (amount <= 0) return;
    out.resize(out.size() + sampleRate / 2);
    Samples wet(out.size());
    for (size_t delay : {1309, 1637, 1811, 1931}) {
        Samples echo(out.size());
        double dull = 0;
        for (size_t i = delay; i < out.size(); i++) {
            dull += 0.45 * (echo[i - delay] - dull);
            echo[i] = out[i - delay] + 0.78 * dull;
            wet[i] += echo[i] / 4;
        }
    }
    for (size_t delay : {225, 556}) {
        Samples blurred(out.size());
        for (size_t i = 0; i < out.size(); i++) {
            double before = i < delay ? 0 : blurred[i - delay];
            blurred[i] = wet[i] + 0.5 * before;
            wet[i] = before - 0.5 * blurred[i];
        }
    }
    for (size_t i = 0; i < out.size(); i++) out[i] += amount * wet[i];
}

static Samples Render(const Effect& effect, const std::map<std::string, Layer>& instruments) {
    Samples out;
    std::minstd_rand chance;
    for (auto& json : effect.layers) {
        Layer layer;
        if (json.contains("on")) {
            auto instrument = instruments.find(json["on"]);
            if (instrument == instruments.end()) throw RecordError(fmt::format("no instrument {}", json["on"].dump()));
            layer = instrument->second;
        }
        ReadExactly([&] { ReadValue(json, layer); });
        double start = layer.at;
        for (auto& chord : Split(layer.play, ' ')) {
            for (auto& note : Split(chord, '+'))
                if (note != "-") AddNote(out, layer, start, Pitch(note) + effect.up, chance);
            start += layer.step;
        }
    }
    AddRoom(out, effect.room);

    if (effect.loop > 0) {
        size_t length = size_t(effect.loop * sampleRate);
        out.resize(std::max(out.size(), length));
        for (size_t i = length; i < out.size(); i++) out[i % length] += out[i];
        out.resize(length);
    }
    double peak = 0;
    for (double sample : out) peak = std::max(peak, std::abs(sample));
    if (peak == 0) throw RecordError("makes no sound");
    for (double& sample : out) sample *= effect.volume / peak;
    if (effect.loop <= 0) {
        const double silence = 0.0005;
        while (std::abs(out.back()) < silence) out.pop_back();
    }
    return out;
}

static void WriteWav(const std::filesystem::path& file, const Samples& samples) {
    std::ofstream stream(file, std::ios::binary);
    auto write = [&](auto value) { stream.write(reinterpret_cast<const char*>(&value), sizeof value); };
    auto size = uint32_t(samples.size() * 2);
    stream << "RIFF", write(size + 36), stream << "WAVEfmt ", write(uint32_t(16));
    write(uint16_t(1)), write(uint16_t(1)), write(uint32_t(sampleRate)), write(uint32_t(sampleRate * 2));
    write(uint16_t(2)), write(uint16_t(16)), stream << "data", write(size);
    for (double sample : samples) write(int16_t(std::lround(sample * 32767)));
}

int main(int count, char** arguments) try {
    if (count != 3) throw std::runtime_error("synth sounds.json FOLDER");
    std::filesystem::path file = arguments[1], folder = arguments[2];
    const auto sounds = Content::Read<Sounds>(file);

    int depth = 0;
    std::function<void(const std::string&, Effect&)> read = [&](const std::string& name, Effect& effect) {
        auto found = sounds.effects.find(name);
        if (found == sounds.effects.end()) throw RecordError("no effect \"" + name + "\"");
        const Json& json = found->second;
        if (++depth > 20) throw RecordError("it is like itself");
        if (json.contains("like")) read(json["like"], effect);
        ReadExactly([&] { ReadValue(json, effect); });
    };
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    for (auto& [name, json] : sounds.effects) {
        try {
            Effect effect;
            depth = 0;
            read(name, effect);
            WriteWav(folder / (name + ".wav"), Render(effect, sounds.instruments));
        } catch (RecordError& error) {
            throw ContentError(file, error.Under(name).path, error.problem);
        }
    }
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
