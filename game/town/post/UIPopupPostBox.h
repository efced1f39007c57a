#pragma once

#include "engine/animation/ClipPlayer.h"
#include "game/core/UITimeText.h"
#include "game/economy/UIRewardRow.h"
#include "game/server/PostBoxInfo.h"
#include "game/ui/UIButtonController.h"
#include "game/ui/UILayoutControl.h"
#include "game/ui/UIPopupBase.h"
#include "game/ui/Widgets.h"

class UIPostBoxItem;

// News, letters and presents. What the server has to add comes while the player looks already.
class UIPopupPostBox : public UIPopupBase {
    COMPONENT(UIPopupPostBox, UIPopupBase)

public:
    void Initialization() override;

private:
    Routine Ask();
    Routine AddNews();
    void ShowList();
    // The dove has something to say to it.
    void ShowCount();
    void OnClick(UIPostBoxItem& item);
    Routine Take(Ref<UIPostBoxItem> item);

    Ref<SceneObject> list;
    Ref<Label> doveText;
    bool isOffline = false;
    int taking = 0;
    RoutineHandle adding;
};

// One thing in it.
class UIPostBoxItem : public Component {
    COMPONENT(UIPostBoxItem, Component)

public:
    void Initialization(const PostBoxInfo& info, Callback<> click);
    void ShowIsNew();
    void SetButtonEnabled(bool enabled) { button->SetButtonEnabled(enabled); }
    // Somebody has put a stamp on it, and it goes.
    Routine GoAway();

    const PostBoxInfo& Info() const { return info; }
    const std::vector<RewardItemView>& Views() const { return rewards->Views(); }

private:
    Ref<ObjectGroupActivate> kinds; // news, a letter, a present
    Ref<Label> titleText, descText, dateTimeText;
    Ref<UIRewardRow> rewards;
    Ref<UIButtonController> button;
    Ref<SceneObject> newObject;
    Ref<AnimationPlayer> postmark;
    PostBoxInfo info;
};

// News or a letter, to be read.
class UIPopupNotice : public UIPopupBase, public IPointerClick {
    COMPONENT(UIPopupNotice, UIPopupBase)

public:
    void Show(const PostBoxInfo& info);
    void PointerClick(Pointer& pointer) override;

private:
    Ref<Label> titleText, contentsText;
    std::map<std::string, std::string> links;
};

// The way to it, there while something is in it.
class UILayoutPostBoxIcon : public UILayoutChildBase {
    COMPONENT(UILayoutPostBoxIcon, UILayoutChildBase)

public:
    bool IsVisible() override;
    void AfterVisible() override;
    void OnClickLayoutChild() override;

private:
    void Created() override;

    Ref<SceneObject> notiIconObj;
};
