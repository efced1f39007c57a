#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/ui/Label.h"
#include "game/economy/Earn.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/ui/UIChip.h"
#include "game/ui/UIPopupBase.h"
#include "game/ui/UITabParent.h"
#include "game/ui/Widgets.h"

struct PolarbearData;

// One of the bear's notes on the wall. Once it has been read there is a block of ice in its place.
class CPolarbearItem : public Component {
    COMPONENT(CPolarbearItem, Component)

public:
    void Init(const PolarbearData& subject, int index);
    void Refresh(); // whether there is ice enough
    Routine Turn();

    const PolarbearData* subject = nullptr;
    int index = 0;

private:
    void OnClick();

    Ref<ObjectGroupActivate> looks; // too dear, to be had, read, and while it is being turned
    Ref<AnimationPlayer> turning;
};

// A subject's notes, to be read again. Folded it shows how many he has read, and what all of them bring.
class CNoteItem : public Component {
    COMPONENT(CNoteItem, Component)

public:
    void Init(const PolarbearData& subject);
    void Refresh();
    void Fold(bool open);

    const PolarbearData* subject = nullptr;

private:
    void OnClickArrow();
    void OnClickReward();

    Ref<Label> title;
    Ref<ObjectGroupActivate> looks; // what all of them bring: to come, to be taken, taken
    Ref<SceneObject> arrow, tips;
};

// The Deputy Mayor's office: the wall with his notes, and all that he has to say. Between two Junes only the notes are
// there.
class UIPopupPolarBear : public UIPopupBase {
    COMPONENT(UIPopupPolarBear, UIPopupBase)

public:
    void Initialization() override;
    void OnClickPickItem(CPolarbearItem& item);
    void Refresh();

private:
    Routine Explain();
    Routine Turn(Ref<CPolarbearItem> item, Earned won);
    void OnFocus(int page);
    void OnClickReward();
    void ShowSharePrize();
    void OnClickShare();
    void OnClickHouses();

    Ref<SceneObject> wall, sheets, mercury, guest;
    Ref<Label> ice, cooler;
    Ref<UIChip> time, nextTime; // until it ends, and when he will need help again
    Ref<UIChip> share;          // what it brings to show the towers to others
    Ref<UITabParent> tabs;
    Ref<ObjectGroupActivate> looks;      // the office melts, or has towers
    Ref<SceneObject> houses;             // leads to those on the ice, if there is something to choose
    Ref<ObjectGroupActivate> prizeLooks; // for all notes: to come, to be taken, taken
    Ref<AnimationPlayer> bear;

    std::vector<Ref<CPolarbearItem>> notes;
    std::vector<Ref<CNoteItem>> subjects;
    std::string newest; // the subject of the last note
    GoodsDisplaysAbovePopups counters;
};
