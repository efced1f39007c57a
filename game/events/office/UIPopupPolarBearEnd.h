#pragma once

#include "engine/ui/Label.h"
#include "game/economy/Earn.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/economy/UIRewardRow.h"
#include "game/ui/UIPopupBase.h"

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

// June is over. What the player has had for it flies to its counters when he goes.
class UIPopupPolarBearEnd : public UIPopupBase {
    COMPONENT(UIPopupPolarBearEnd, UIPopupBase)

public:
    void InitPopup(int iceSold, const Earned& won);
    void Close() override;

private:
    Ref<SceneObject> swap, cubes; // the ice that was left, and what has become of it
    Ref<UIRewardRow> gains;
    Ref<Label> desc, ice;
    Earned won;
    GoodsDisplaysAbovePopups counters;
};

// The office, of as many blocks of ice as notes have been read, from the ground up. With the last one it has towers.
class PolarbearPalace : public Component {
    COMPONENT(PolarbearPalace, Component)

private:
    void Enabled() override;

    Ref<SceneObject> blocks, whole;
    Ref<SceneObject> onTop; // of the left tower
};
