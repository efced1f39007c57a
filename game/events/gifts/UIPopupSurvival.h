#pragma once

#include "engine/animation/Skeleton.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/economy/UIRewardRow.h"
#include "game/ui/UIPopupBase.h"

struct SurvivalInfo;

// A parcel, and whoever has found a reason for it. What is in it are its stamps.
class UIPopupSurvival : public UIPopupBase {
    COMPONENT(UIPopupSurvival, UIPopupBase)

public:
    void Init(const SurvivalInfo& info);
    void Close() override;

private:
    void OnClickReceive();
    Routine Unpack();

    Ref<Skeleton> sender;
    Ref<SceneObject> beside;
    Ref<Label> text, senderName;
    Ref<UIRewardRow> stamps;
    Ref<SceneObject> receive;

    const SurvivalInfo* info = nullptr;
    std::optional<CloseBan> ban;
    GoodsDisplaysAbovePopups counters;
};
