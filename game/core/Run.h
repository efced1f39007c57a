#pragma once

#include <functional>
#include <utility>

class SceneObject;

// One run of the game, from its start to its end. Whatever lives longer than a scene ends here, so the next run in the
// same process starts as a fresh one does: tests and the pilot lean on that.
struct Run {
    // Ends the scene, then what survives scenes, then what was added below, the newest first each time.
    static void End();
    // While this holds nobody should be brought to life again.
    static bool Ending();

    static void AtEnd(std::function<void()> end);

    // Takes an object out of its scene; it then lives until the run ends.
    static void KeepAcrossScenes(SceneObject& object);
    // What a change of scene takes away.
    static void DestroyScene();
};

// A static value that starts anew with each run.
template <class T>
class PerRun {
public:
    PerRun(T start = {}) : start(std::move(start)) {}

    T& operator*() {
        if (!std::exchange(used, true)) {
            value = start;
            Run::AtEnd([this] {
                used = false;
                value = start;
            });
        }
        return value;
    }
    T* operator->() { return &**this; }
    operator T&() { return **this; }
    T& operator=(T to) { return **this = std::move(to); }

private:
    T start, value = start;
    bool used = false;
};
