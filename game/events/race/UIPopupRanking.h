#pragma once

#include "engine/animation/Particles.h"
#include "engine/animation/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/economy/UIRewardRow.h"
#include "game/events/UIWantedThing.h"
#include "game/server/Protocol.h"
#include "game/ui/UIChip.h"
#include "game/ui/UIPopupBase.h"
#include "game/ui/UITabParent.h"

struct MissionInfo;

// An animal with sticky notes on it.
class UIRaceRunner : public Component {
    COMPONENT(UIRaceRunner, Component)

public:
    void Show(int character, const std::string& text);
    void Hop(float height);

private:
    void OnClick();

    Ref<Image> picture;
    Ref<Label> notes;
    Ref<Particles> hearts;
};

// A place: who has it, how far he is and what it brings.
class UIRaceLane : public Component {
    COMPONENT(UIRaceLane, Component)

public:
    void Show(const RankBoardData& player, int most, bool isMe = false);
    void SetPlace(int no);
    // He has yet to arrive there.
    void SetEmpty(bool isEmpty);
    // He is still so far above, on the way to it.
    void SetWay(float above) { team->position.y = above; }
    UIRaceRunner& Runner() const { return *runner; }

private:
    Ref<Label> place, who;
    Ref<UIRaceRunner> runner;
    Ref<UIRewardRow> prize;
    Ref<SceneObject> team, own; // all that moves with him
    int no = 0;
};

// Something on the player's own shelf.
class UIRaceStep : public Component {
    COMPONENT(UIRaceStep, Component)

public:
    void Init(int its);
    void Refresh();

private:
    void OnClickRecieve();

    Ref<CanvasGroup> things;
    Ref<UIRewardRow> prizes;
    Ref<Label> score;
    Ref<SceneObject> taken, take;
    int step = 0;
};

// A wish, small.
class UIRaceWish : public Component {
    COMPONENT(UIRaceWish, Component)

public:
    void Show(const MissionInfo& mission);

private:
    Ref<UIWantedThing> first, second;
    Ref<SceneObject> ready;
    Ref<Label> notes;
};

// The Monday race, as it stands. On one page the thirty run, on the other are the player's own notes.
class UIPopupRanking : public UIPopupBase {
    COMPONENT(UIPopupRanking, UIPopupBase)

public:
    void Init();
    // Another race, such as one that is over, to be looked at.
    void ShowOther(const std::vector<RankBoardData>& players, int place);

private:
    void Show(const std::vector<RankBoardData>& players, const RankBoardData* me, int before = 0);
    void Refresh();
    bool IsOnPodium() const;
    UIRaceLane& PodiumOf(int no) const;
    void Overtake();
    void ScrollTo(float lane);
    void CountNotes();
    void FillShelf(int total);
    Routine Bob();
    void Started() override;
    void LateUpdate() override;
    void OnClickGiveUP();
    Routine GiveUp();

    Ref<UIChip> time, best;
    Ref<SceneObject> podium, lanes, view, waiting, mine, shelf, wishes, leave, merge;
    Ref<UITabParent> tabs;

    std::vector<UIRaceStep*> steps;
    std::vector<Ref<UIRaceRunner>> near; // those before and behind him, and he himself
    int goal = 0;                        // his place, if he takes part
    float place = 0;                     // where his lane is on the way there
    std::optional<Tween> run;
    float notes = 0; // the same with what lies on his shelf
    GoodsDisplaysAbovePopups counters;
};
