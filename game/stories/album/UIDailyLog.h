#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/ui/Label.h"
#include "engine/ui/RecyclingList.h"
#include "game/town/quests/QuestInfo.h"

// The diary: a leaf for each day, and below what the neighbours have asked for on it. What is done can be seen again.
class UIDailyLog : public Component {
    COMPONENT(UIDailyLog, Component)

public:
    void SelectDay(int index);

private:
    void Created() override;
    void Started() override;
    const DayInfo& Selected() const;

    Ref<RecyclingList> days, entries;
    Ref<Label> dayTitle, leaf; // what the cat has written that evening
    int selectedDayIndex = 0;
};

// A day's leaf of the calendar. The cat's paw means that the day is over.
class UIDailylogDayItem : public Component {
    COMPONENT(UIDailylogDayItem, Component)

public:
    void Init(const DayInfo& day, int index, bool isSelected);

private:
    void OnClick();

    Ref<Label> number;
    Ref<SceneObject> selected, done, locked;
    int index = 0;
};

// A line of the diary. Without a quest it is the film with which the game begins.
class UIDailylogItem : public Component {
    COMPONENT(UIDailylogItem, Component)

public:
    void Init(const QuestInfo* quest, int number);

private:
    void OnclickReplay();

    Ref<Label> number, questName;
    Ref<Skeleton> asker;
    Ref<SceneObject> enableBtn, disableBtn; // what stands there once it is done, and before
    const QuestInfo* quest = nullptr;
};
