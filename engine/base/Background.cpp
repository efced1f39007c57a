/*
 * Hands work to two teams of threads and carries answers back to the main one. A thread is started
 * only when the idle ones can't take all that waits, and then it stays for good. One mutex guards
 * the queues, the answers and the counts, but isn't held while work runs, so work may queue more.
 */
#include "engine/base/Background.h"

#include "engine/base/Contain.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

namespace {
// Never destroyed, so that the program can end while a thread still waits for a server.
struct Workers {
    std::mutex mutex;
    std::condition_variable finishing;
    std::vector<std::function<void()>> finished; // for the main thread
    // Work that is queued or running, in both teams; an answer that waits for the main thread no
    // longer counts.
    int unfinished = 0;

    struct Team {
        int most;
        std::condition_variable work{};
        std::deque<std::function<void()>> waiting{};
        int threads = 0, idle = 0;
    };
    Team readers{8}, waiters{64};

    void Work(Team& team) {
        std::unique_lock lock(mutex);
        while (true) {
            team.idle++;
            team.work.wait(lock, [&] { return !team.waiting.empty(); });
            team.idle--;
            auto work = std::move(team.waiting.front());
            team.waiting.pop_front();
            lock.unlock();
            Contain("Work in the background", work);
            // Frees what the work held before it counts as finished, and outside the lock, as a
            // destructor may queue something itself.
            work = nullptr;
            lock.lock();
            unfinished--;
            finishing.notify_all();
        }
    }
};
} // namespace

static Workers& workers = *new Workers;

void QueueBackgroundWork(std::function<void()> work, Waits waits) {
    std::lock_guard lock(workers.mutex);
    auto& team = waits == Waits::ForDisk ? workers.readers : workers.waiters;
    team.waiting.push_back(std::move(work));
    workers.unfinished++;
    // A thread that was notified but hasn't woken still counts as idle, so the length of the queue
    // decides: with one idle and two waiting, another starts.
    if (team.idle < int(team.waiting.size()) && team.threads < team.most) {
        team.threads++;
        std::thread([&team] { workers.Work(team); }).detach();
    }
    team.work.notify_one();
}

void RunOnMainThread(std::function<void()> work) {
    std::lock_guard lock(workers.mutex);
    workers.finished.push_back(std::move(work));
}

void RunMainThreadWork() {
    std::unique_lock lock(workers.mutex);
    // Taken out as a whole, so that an answer can call RunOnMainThread without a deadlock; what it
    // adds waits for the next call.
    auto finished = std::exchange(workers.finished, {});
    lock.unlock();
    for (auto& work : finished) Contain("An answer from the background", work);
}

void FinishBackgroundWork(double seconds) {
    {
        std::unique_lock lock(workers.mutex);
        workers.finishing.wait_for(lock, std::chrono::duration<double>(seconds),
                                   [] { return workers.unfinished == 0; });
    }
    RunMainThreadWork();
}
