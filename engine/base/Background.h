#pragma once

#include <functional>
#include <memory>

// Other threads wait for disks and servers, and read pictures and sounds. All else happens on the main one.

// Runs `work` on another thread and then `done(result)` on the main one. If `work` throws, that is logged and there is
// no result. `work` must own what it uses.
template <class Work, class Done>
void RunInBackground(Work work, Done done);

// In a later frame. May be called from any thread.
void RunOnMainThread(std::function<void()> work);

// Hands over what has been finished. The frame loop calls it once a frame.
void RunMainThreadWork();

// Waits for everything that was started, and hands it over: for tests, and for plays that must go the same way each
// time. What that starts in turn waits for the next call. Who wants to end doesn't wait for ever.
void FinishBackgroundWork(double seconds = 3600);

// The part without types. What waits for others, such as servers, doesn't hold up the reading of pictures.
enum class Waits { ForDisk, ForOthers };
void QueueBackgroundWork(std::function<void()> work, Waits waits = Waits::ForDisk);

template <class Work, class Done>
void RunInBackground(Work work, Done done) {
    QueueBackgroundWork([work = std::move(work), done = std::move(done)]() mutable {
        auto result = std::make_shared<decltype(work())>(work());
        RunOnMainThread([result, done = std::move(done)]() mutable { done(std::move(*result)); });
    });
}
