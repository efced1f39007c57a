#pragma once

#include "game/core/Singleton.h"
#include "game/town/OutGameObject.h"
#include "game/town/quests/QuestInfo.h"

// Out of sight for as long as this lives.
class Away {
public:
    explicit Away(SceneObject* its) : thing(its) {
        if (thing) thing->SetActive(false);
    }
    Away(const Away&) = delete;
    Away& operator=(const Away&) = delete;
    ~Away() {
        if (thing) thing->SetActive(true);
    }

private:
    Ref<SceneObject> thing;
};

// The town: the layout "Land_001_bg", in which everything stands in the step to which the story has brought it.
class TownLand : public ComponentSingleton<TownLand> {
    COMPONENT(TownLand, ComponentSingleton<TownLand>)

public:
    // Sets all of it to what the story's history says. It does so by itself when the town opens.
    void SetLand();
    // The town of another day, as these have left it. It stays that until somebody asks for the player's own again.
    void SetLand(std::vector<const TimelineInfo*> timelines);
    // Once this one is over, seen or skipped, all is as it has left it.
    void Settle(const std::string& timelineID);

    // Looks at something at once.
    void Show(SceneObject& place);

    // How something new appears, whatever it is: the camera goes there, it grows, and the neighbours near it hop.
    //
    //   co_await TownLand::Instance()->Grow({{"EdensHouse", 3}});
    Routine Grow(std::vector<TimelineStepInfo> steps);
    // All that a quest or day changes; nothing if there is no such timeline.
    Routine Grow(std::string timelineID);
    // Brings what it has changed into view beside the neighbour who then tells of it.
    Routine Present(std::string timelineID);
    // After such close-ups: as near as the player had it, at whoever comes next.
    Routine LookBack(SceneObject* next);

private:
    bool KeepAcrossScenes() const override { return false; }
    void Started() override;
    Routine LetThingsBreathe();
    Routine Grow(Ref<OutGameObject> thing, int step);
    Routine LookAt(SceneObject& place, Vec2 beside = {});

    std::optional<float> playersZoom; // while the camera is nearer
    std::optional<std::vector<const TimelineInfo*>> otherDay;
};
