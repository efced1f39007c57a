/*
 * Plays the steps queued for a scene one at a time, by priority. Play starts a routine that works
 * through the scene's queue, and isPlaying keeps a second one out until the queue is empty or Stop
 * ends it.
 */
#include "game/core/SceneScheduler.h"

#include "game/core/SceneManager.h"

REGISTER(SceneScheduler)

void SceneScheduler::InstanceCreated() {
    SceneManager::sceneUnloaded.Add(this, [this](auto&) { Stop(); });
}

void SceneScheduler::AddSceneSchedule(const std::string& scene, std::function<Routine()> routine, int priority) {
    AddSceneSchedule(scene, std::make_unique<RoutineScheduleItem>(std::move(routine), priority));
}

void SceneScheduler::AddSceneSchedule(const std::string& scene, std::unique_ptr<ScheduleItem> item) {
    schedules[scene].push_back(std::move(item));
}

void SceneScheduler::Play(const std::string& scene) {
    if (std::exchange(isPlaying, true)) return;
    playing = StartRoutine(GetPlayCoroutine(scene));
}

void SceneScheduler::Stop() {
    // While nothing plays the schedules stay, so steps queued ahead survive the end of another
    // scene.
    if (!std::exchange(isPlaying, false)) return;
    playing.Stop();
    schedules.clear();
}

Routine SceneScheduler::GetPlayCoroutine(std::string scene) {
    while (!schedules[scene].empty()) {
        auto& items = schedules[scene];
        // Looked up anew for each step, since priorities may change and steps may be added while
        // one plays. Of equal ones the first added comes first.
        auto first = std::ranges::min_element(items, {}, &ScheduleItem::Priority);
        auto item = std::move(*first);
        items.erase(first);
        co_await Contain("A step in " + scene, item->Play());
    }
    isPlaying = false;
}
