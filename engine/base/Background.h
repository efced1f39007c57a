#pragma once

#include <functional>
#include <memory>

// Other threads wait for disks and servers, and read pictures and sounds. All else happens on the main one.

// Runs `work` on another thread and then `done(result)` on the main one. What `work` throws is thrown by
// RunMainThreadWork. `work` must own what it uses.
template <class Work, class Done>
void RunInBackground(Work work, Done done);

// Hands over what has been finished. The frame loop calls it once a frame.
void RunMainThreadWork();

// Waits for everything that was started, and hands it over: for tests, and for plays that must go the same way each
// time.
void FinishBackgroundWork();

// The part without types: runs `work` on another thread, and what it returns on the main one.
void QueueBackgroundWork(std::function<std::function<void()>()> work);

template <class Work, class Done>
void RunInBackground(Work work, Done done) {
    QueueBackgroundWork([work = std::move(work), done = std::move(done)]() mutable -> std::function<void()> {
        auto result = std::make_shared<decltype(work())>(work());
        return [result, done = std::move(done)]() mutable { done(std::move(*result)); };
    });
}
