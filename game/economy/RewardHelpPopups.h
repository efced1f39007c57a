#pragma once

#include "engine/ui/Image.h"
#include "game/economy/RewardItem.h"
#include "game/ui/UIPopupBase.h"

// What can be won somewhere. It gives nothing.
class UIPopupRewardHelp : public UIPopupBase {
    COMPONENT(UIPopupRewardHelp, UIPopupBase)

public:
    UIPopupRewardHelp& SetTitleText(const std::string& text);
    UIPopupRewardHelp& SetDescText(const std::string& text);
    // Of each its goods, else its blocks, else its infinite energy.
    UIPopupRewardHelp& SetRewards(const std::vector<Rewards>& rewards);

private:
    Ref<Label> descText;
    Ref<SceneObject> rootTransform;
};

// What may be in a box, and how likely each thing is.
class UIPopupCreateBlockHelp : public UIPopupBase {
    COMPONENT(UIPopupCreateBlockHelp, UIPopupBase)

public:
    // Closes itself if there is no such block.
    void Init(const std::string& blockID);

private:
    Ref<Label> descText;
    Ref<SceneObject> rootTransform;
    std::vector<std::string> showCountTextBlockIDs; // these show what they sell for
};

// Tells about something that stands or walks in the town.
class UIPopupHouseInfo : public UIPopupBase {
    COMPONENT(UIPopupHouseInfo, UIPopupBase)

public:
    void SetHouseID(const std::string& id) { Show("house", id); }

protected:
    void Show(const std::string& kind, const std::string& id);

private:
    Ref<Label> descText;
    Ref<Image> icon;
};

class UIPopupAnimalInfo : public UIPopupHouseInfo {
    COMPONENT(UIPopupAnimalInfo, UIPopupHouseInfo)

public:
    void SetAnimalID(const std::string& id) { Show("animal", id); }
};

// Tell what something is for: a single item, or the first thing in a reward, or else all of its goods.
void TellAbout(const RewardItem& item);
void TellAbout(const Rewards& reward);
