#pragma once

#include "engine/ui/Label.h"
#include "game/events/UIPopupGoodbye.h"

struct PolarbearData;

// The bear himself holds up the note that the player has turned round. A tap anywhere puts it back.
class UIPopupPolarBearPick : public UIPopupBase {
    COMPONENT(UIPopupPolarBearPick, UIPopupBase)

public:
    void Init(const PolarbearData& subject, int index, const Earned& won);
    void Close() override;

private:
    Ref<Label> title, desc, ownTip;
    Ref<UIRewardRow> gift; // if something was stuck to it
    Earned won;
};

// June is over.
class UIPopupPolarBearEnd : public UIPopupGoodbye {
    COMPONENT(UIPopupPolarBearEnd, UIPopupGoodbye)

public:
    void InitPopup(int iceSold, const Earned& won);

private:
    Ref<SceneObject> cubes; // that have become coins
    Ref<Label> desc, ice;
};

// The office, of as many blocks of ice as notes have been read, from the ground up. With the last one it has towers.
class PolarbearPalace : public Component {
    COMPONENT(PolarbearPalace, Component)

private:
    void Enabled() override;

    Ref<SceneObject> blocks, whole;
    Ref<SceneObject> onTop; // of the left tower
};
