#pragma once

#include "game/core/Singleton.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

// Something to play in a scene. It may change its priority while it waits.
class ScheduleItem {
public:
    virtual ~ScheduleItem() = default;
    virtual int Priority() const { return priority; }
    virtual void SetPriority(int to) { priority = to; }
    virtual Routine Play() = 0;

private:
    int priority = 100;
};

class RoutineScheduleItem : public ScheduleItem {
public:
    RoutineScheduleItem(std::function<Routine()> routine, int priority) : routine(std::move(routine)) {
        SetPriority(priority);
    }
    Routine Play() override { return routine(); }

private:
    std::function<Routine()> routine;
};

// Keeps what is to be played in each scene, and plays one scene's one after another. Other than in a PriorityStepQueue
// the lowest priority comes first. The end of any scene ends it all.
class SceneScheduler : public AutoCreatedComponentSingleton<SceneScheduler> {
    COMPONENT(SceneScheduler, AutoCreatedComponentSingleton<SceneScheduler>)

public:
    void AddSceneSchedule(const std::string& scene, std::function<Routine()> routine, int priority = 100);
    void AddSceneSchedule(const std::string& scene, std::unique_ptr<ScheduleItem> item);

    // Does nothing while another one plays.
    void Play(const std::string& scene);
    void Stop();
    Routine GetPlayCoroutine(std::string scene);

private:
    void InstanceCreated() override;

    std::map<std::string, std::vector<std::unique_ptr<ScheduleItem>>> schedules;
    RoutineHandle playing;
    bool isPlaying = false;
};
