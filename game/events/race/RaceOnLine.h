#pragma once

#include "game/events/race/UIPopupRanking.h"
#include "game/ui/UIButtonController.h"

// At the head of the washing line: whoever runs for the player, his place, and how long it goes on. He waits there for
// those who haven't joined yet, too. Between two races he sleeps, and the sign says when the next one begins. A tap
// opens the race.
class UIRankingIcon : public Component {
    COMPONENT(UIRankingIcon, Component)

    void Started() override;
    void Refresh();
    void OnClick();

    Ref<UIRaceRunner> runner;
    Ref<SceneObject> asleep, notes;
    Ref<Label> place;
    Ref<UIChip> time;
};

// At its end: Reed's sack, with other wishes than these. Three times a day, for a film.
class UIButtonRankingReset : public Component {
    COMPONENT(UIButtonRankingReset, Component)

    void Started() override;
    void Refresh();
    void OnClick();
    Routine Shake();

    Ref<UIButtonController> button;
    Ref<SceneObject> sack, film;
    Ref<UIChip> rest;
};
