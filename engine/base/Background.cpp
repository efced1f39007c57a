#include "engine/base/Background.h"

#include <condition_variable>
#include <deque>
#include <exception>
#include <mutex>
#include <thread>
#include <vector>

namespace {
struct Workers {
    std::mutex mutex;
    std::condition_variable changed;
    std::deque<std::function<std::function<void()>()>> waiting;
    std::vector<std::function<void()>> finished;
    int threads = 0, idle = 0, unfinished = 0;

    void Work() {
        std::unique_lock lock(mutex);
        while (true) {
            idle++;
            changed.wait(lock, [this] { return !waiting.empty(); });
            idle--;
            auto work = std::move(waiting.front());
            waiting.pop_front();
            lock.unlock();
            std::function<void()> finish;
            try {
                finish = work();
            } catch (...) {
                finish = [error = std::current_exception()] { std::rethrow_exception(error); };
            }
            work = nullptr;
            lock.lock();
            finished.push_back(std::move(finish));
            unfinished--;
            changed.notify_all();
        }
    }
};
} // namespace

// Never destroyed, so that the program can end while a thread still waits for a server.
static Workers& workers = *new Workers;

void QueueBackgroundWork(std::function<std::function<void()>()> work) {
    std::lock_guard lock(workers.mutex);
    workers.waiting.push_back(std::move(work));
    workers.unfinished++;
    if (workers.idle < int(workers.waiting.size()) && workers.threads < 8) {
        workers.threads++;
        std::thread([] { workers.Work(); }).detach();
    }
    workers.changed.notify_all();
}

void RunMainThreadWork() {
    // One at a time, so that nothing is lost behind one that throws.
    std::unique_lock lock(workers.mutex);
    for (size_t left = workers.finished.size(); left > 0 && !workers.finished.empty(); left--) {
        auto finish = std::move(workers.finished.front());
        workers.finished.erase(workers.finished.begin());
        lock.unlock();
        finish();
        lock.lock();
    }
}

void FinishBackgroundWork() {
    while (true) {
        {
            std::unique_lock lock(workers.mutex);
            workers.changed.wait(lock, [] { return workers.unfinished == 0; });
            if (workers.finished.empty()) return;
        }
        RunMainThreadWork();
    }
}
