/*
 * Runs the game in a forked child and talks with it over a pair of sockets. Start forks; the child
 * stays in Run, which answers once when it is ready and then once after each command, while the
 * parent waits in Answer. An answer also carries the game's time and clock offset, which the
 * parent keeps so that the next Start goes on from there. End and Kill both finish in Wait, which
 * collects the child.
 */
#include "tests/pilot/Game.h"

#include "engine/base/Contain.h"
#include "game/core/LocalPreferences.h"
#include "game/core/SaveDataManager.h"
#include "game/platform/StandIns.h"
#include "game/server/ErrorReports.h"
#include "game/tutorial/TutorialManager.h"
#include "game/ui/Unasked.h"
#include "server/LocalServer.h"
#include "tests/pilot/Pilot.h"
#include "tests/pilot/Words.h"

#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>

#include <csignal>
#include <cstring>

// Commands and answers are one message each.
static void Send(int socket, const std::string& text) { send(socket, text.data(), text.size(), MSG_NOSIGNAL); }

// Empty when the other side has gone.
static std::string Receive(int socket) {
    std::string text(1 << 16, 0);
    // A failed recv returns -1, which counts as 0 and so looks like a closed socket. What exceeds
    // 65,536 bytes of a message is cut off.
    text.resize(size_t(std::max<ssize_t>(0, recv(socket, text.data(), text.size(), 0))));
    return text;
}

std::string Game::Start() {
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0, ends)) return std::strerror(errno);
    std::fflush(nullptr); // or both would write it
    process = fork();
    socket = ends[process ? 0 : 1];
    // The parent keeps end 0 and the child end 1. Were the other end left open here, this process
    // would never see that its partner has gone.
    close(ends[process ? 1 : 0]);
    if (!process) Run();
    // Only the parent comes here, as Run never returns. The child has its own copy from the fork,
    // so these texts serve one start only.
    saved.clear();
    return Answer();
}

// Saves texts by key, as the game does, before it starts.
static void Store(const std::map<std::string, std::string>& texts) {
    if (texts.empty()) return;
    World world;
    for (auto& [key, text] : texts) SaveDataManager::Instance().SetString(key, text);
    SaveDataManager::Instance().Flush();
    Run::End();
}

// Plays begin after the film that a newcomer sees, unless they ask for it: "local _PlayedIntroVideo 0".
static void SkipTheFilm() {
    constexpr const char* key = "_PlayedIntroVideo";
    auto& local = LocalPreferences::Instance();
    if (!local.Has(key)) local.SetInt(key, 1);
}

void Game::Run() {
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    std::string problem;
    auto answer = [&] {
        if (problem.empty() && Faults()) problem = "the game goes on, but something in it failed: see the log";
        std::fflush(stdout);
        const DateTime now{Uptime::Now().time.ticks, DateTime::Kind::Utc};
        Send(socket, fmt::format("{} {} {}", now.Text(), (DateTime::UtcNow() - now).Text(), problem));
    };
    try {
        Store(saved);
        Unasked::isWanted.Set([] { return false; });           // unless the play says "unasked"
        TutorialManager::isTeaching.Set([] { return false; }); // unless the play says "lessons"
        StandIns::areSeen.Set([] { return false; });           // unless it says so: "order Ads.show {\"seen\": true}"
        HearErrors();
        const auto server = LocalServer::BringAlong();
        Pilot pilot(start, time, clockAhead);
        SkipTheFilm();
        answer();
        // An empty message ends the loop, whether the parent has shut its side or sent an empty
        // command.
        for (std::string command; !(command = Receive(socket)).empty(); answer()) {
            try {
                pilot.Do(command);
            } catch (const PlayError& error) {
                problem = error.what();
            }
        }
        pilot.app.End();
    } catch (const std::exception& error) {
        problem = error.what();
        answer();
    }
    std::exit(0);
}

std::string Game::Do(const std::string& command) {
    Send(socket, command);
    return Answer();
}

std::string Game::Answer() {
    std::string text = Receive(socket);
    if (text.empty()) {
        std::string problem = Wait();
        return problem.empty() ? "the game has ended" : problem;
    }
    // Only the problem may have blanks. In "T C no", first is 1 and second is 3, so the offset is
    // the one character at 2 and the problem begins at 4.
    const size_t first = text.find(' '), second = text.find(' ', first + 1);
    time = *DateTime::Parse(text.substr(0, first));
    clockAhead = *TimeSpan::Parse(text.substr(first + 1, second - first - 1));
    return text.substr(second + 1);
}

std::string Game::End() {
    // The child then receives an empty message, leaves its loop and ends the app in order, which
    // Kill gives it no time for.
    shutdown(socket, SHUT_WR);
    return Wait();
}

void Game::Kill() {
    // Process 0 would send the signal to the whole process group, this process included.
    if (!process) return;
    kill(process, SIGKILL);
    Wait();
}

// For its end. Tells if that was a bad one.
std::string Game::Wait() {
    int status = 0;
    waitpid(std::exchange(process, 0), &status, 0);
    close(std::exchange(socket, -1));
    if (WIFSIGNALED(status)) return fmt::format("the game crashed: {}", strsignal(WTERMSIG(status)));
    return status ? fmt::format("the game ended with status {}", WEXITSTATUS(status)) : "";
}
