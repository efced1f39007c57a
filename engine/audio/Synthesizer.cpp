#include "engine/audio/Synthesizer.h"

#include "engine/base/Content.h"
#include "engine/base/Log.h"

static const int sampleRate = 44100;
static const int ticksPerBeat = 480; // as abc2midi writes it

// abc2midi ends each track 25 ticks after its last bar, which a loop would stumble over.
static void EndTracksInTime(std::string& midi) {
    const std::string endOfTrack("\xFF\x2F\x00", 3);
    for (size_t end = midi.find(endOfTrack); end != midi.npos; end = midi.find(endOfTrack, end + 1)) {
        // The wait before the end: seven bits a byte, and all but the last byte have their highest bit set.
        size_t start = end - 1;
        while (midi[start - 1] & 0x80) start--;
        int ticks = 0;
        for (size_t i = start; i < end; i++) ticks = ticks << 7 | (midi[i] & 0x7F);
        ticks = std::max(0, ticks - 25);
        for (size_t i = end; i-- > start; ticks >>= 7) midi[i] = char((ticks & 0x7F) | (i + 1 < end ? 0x80 : 0));
    }
}

Synthesizer::Synthesizer() : settings(new_fluid_settings()) {
    for (int level : {FLUID_WARN, FLUID_INFO, FLUID_DBG}) fluid_set_log_function(level, nullptr, nullptr);
    fluid_settings_setnum(settings.get(), "synth.sample-rate", sampleRate);
    fluid_settings_setnum(settings.get(), "synth.gain", 1.2);
    fluid_settings_setint(settings.get(), "player.reset-synth", 0);           // let the last notes ring into the repeat
    fluid_settings_setint(settings.get(), "synth.dynamic-sample-loading", 1); // only those of the piece's instruments
    synth.reset(new_fluid_synth(settings.get()));

    const std::string instruments = Content::Generated() / "instruments.sf2";
    if (fluid_synth_sfload(synth.get(), instruments.c_str(), true) == FLUID_FAILED)
        LogError("{}: no such sound font, so the music is silent", instruments);
}

void Synthesizer::Play(const std::filesystem::path& midiFile, int from) {
    player.reset();
    fluid_synth_system_reset(synth.get());
    std::string midi = Content::ReadText(midiFile);
    EndTracksInTime(midi);
    player.reset(new_fluid_player(synth.get()));
    fluid_player_add_mem(player.get(), midi.data(), midi.size());
    fluid_player_set_loop(player.get(), -1);
    fluid_player_play(player.get());

    // The player reads the file, and with it the length, when it starts to play: a thousandth of a second does.
    float start[2 * 64];
    Render(start);
    seconds = fluid_player_get_total_ticks(player.get()) / double(ticksPerBeat) *
              fluid_player_get_midi_tempo(player.get()) / 1e6;
    if (from > 0) fluid_player_seek(player.get(), from);
}

int Synthesizer::Moment() const { return player ? fluid_player_get_current_tick(player.get()) : 0; }

void Synthesizer::Render(std::span<float> stereo) {
    fluid_synth_write_float(synth.get(), int(stereo.size() / 2), stereo.data(), 0, 2, stereo.data(), 1, 2);
}
