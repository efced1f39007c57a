/*
 * Runs the game on a clock of its own, a start time plus the frames made since, so game time
 * doesn't depend on the machine's speed. Do hands a line to its command; waits, touches and
 * measurements come down to Step, where the app moves on. Step also notes times for Measure and
 * takes the pictures of a film.
 */
#include "tests/pilot/Pilot.h"

#include "engine/base/Background.h"
#include "engine/base/Random.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Camera.h"
#include "game/makers/PassTime.h"
#include "tests/pilot/Words.h"

#include <ctime>
#include <numeric>
#include <ranges>

// The clocks are set before start runs, so that the game finds the pilot's time from the
// beginning. clockAhead is read at each question, so a later change takes effect at once.
Pilot::Pilot(const std::function<void()>& start, DateTime time, TimeSpan clockAhead) : clockAhead(clockAhead) {
    SetNow(time);
    DateTime::SetClock([this] { return Now() + this->clockAhead; });
    Uptime::SetClock([this] { return Uptime{"pilot", {Now().ticks}}; });
    passTime.Set([this](TimeSpan span) { SetNow(Now() + span); });
    for (auto& [name, cheat] : Cheat::All()) Command(name, [&cheat](Pilot&, Words& words) { cheat(words); });
    Random::Shared() = Random(uint64_t(time.ticks));
    start();
    Step();
}

// The command reads its own words first, so the error about words left over comes after it has
// run.
void Pilot::Do(const std::string& line) {
    Words words(line);
    Command::Get(Next<std::string>(words))(*this, words);
    if (std::string rest; words >> rest)
        throw PlayError(fmt::format("nothing follows here, but there is \"{}\"", rest));
}

// Of this thread alone, whatever else the machine does.
static double OwnMilliseconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

std::string Pilot::Measure(double seconds, const std::string& line) {
    measured.emplace();
    Wait(1); // he has looked at what there was
    measured = {OwnMilliseconds()};
    if (!line.empty()) Do(line);
    Wait(seconds);
    auto frames = *std::exchange(measured, {});
    // Readings of 100, 108 and 111 become 100, 8 and 3, and the first, which is no duration, is
    // dropped. At least two durations must remain for what follows.
    std::adjacent_difference(frames.begin(), frames.end(), frames.begin());
    frames.erase(frames.begin());
    const double first = frames[0], slowest = std::ranges::max(frames | std::views::drop(1));
    // The second half shows what it costs while nothing happens.
    const std::span still(frames.begin() + ptrdiff_t(frames.size() / 2), frames.end());
    // This reorders frames itself, so first and slowest have to be taken before.
    std::ranges::sort(still);
    OpenWindow();
    window->Show(painter);
    return fmt::format("{:6.2f} ms first, {:6.2f} at most later, {:5.3f} still; {:2} draw calls", first, slowest,
                       still[still.size() / 2], Renderer::DrawCalls());
}

void Pilot::Step(int length) {
    if (app.Quits()) throw PlayError("the game has ended itself");
    FinishBackgroundWork(); // so that it takes no time, as it does nowhere else
    steps += length;
    app.Step(length / 60., touching || measured ? &painter : nullptr);
    if (measured) measured->push_back(OwnMilliseconds());
    // Every other frame: a stepsLeft of 4 gives pictures at 4 and at 2.
    if (film.stepsLeft > 0 && film.stepsLeft-- % 2 == 0)
        TakePicture(fmt::format("{}{:02}.png", film.name, film.pictures++));
}

void Pilot::Wait(double seconds) {
    for (int64_t left = std::llround(seconds * 60); left > 0; --left) Step();
}

void Pilot::Touch(Input::Touch::Phase phase, Vec2 at) {
    touching = phase != Input::Touch::Phase::Up;
    Input::Add(Input::Touch{phase, 0, at});
    Step();
}

void Pilot::TakePicture(const std::filesystem::path& file) {
    OpenWindow();
    Look();
    FinishBackgroundWork(); // texts ask for their pictures when they are drawn
    Look();
    auto image = Renderer::Capture(painter, int(Screen::size.x), int(Screen::size.y), {0, 0, 0, 1});
    if (!image.Save(file)) throw PlayError("no picture can be written there");
}

DateTime Pilot::Now() const { return began + TimeSpan{steps * TimeSpan::second / 60}; }

void Pilot::SetNow(DateTime to) {
    began = to;
    // Otherwise the frames already made would be added to the new time.
    steps = 0;
}
