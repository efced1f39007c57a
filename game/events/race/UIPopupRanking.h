#pragma once

#include "engine/animation/Particles.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/economy/UIRewardRow.h"
#include "game/server/Protocol.h"
#include "game/ui/UIButtonController.h"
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

// Somebody who takes part: his place, his name, how far he is and what the place brings.
class UIRaceLane : public Component {
    COMPONENT(UIRaceLane, Component)

public:
    void Show(const RankBoardData& player, int most, bool isMe = false);
    UIRaceRunner& Runner() const { return *runner; }

private:
    Ref<Label> place, who;
    Ref<UIRaceRunner> runner;
    Ref<UIRewardRow> prize;
    Ref<SceneObject> mown, own;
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

// A thing that somebody wishes for, and whether it's there.
class UIWantedThing : public Component {
    COMPONENT(UIWantedThing, Component)

public:
    void Show(const std::string& blockID, bool isHere);

private:
    Ref<Image> picture;
    Ref<SceneObject> here, check;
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
    void Show(const std::vector<RankBoardData>& players, const RankBoardData* me);
    void Refresh();
    void Overtake(int to);
    void ScrollTo(int lane);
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
    float place = 0;                     // of the player's own lane, on the way to where he stands now
    float notes = 0;                     // the same with what lies on his shelf
    GoodsDisplaysAbovePopups counters;
};
