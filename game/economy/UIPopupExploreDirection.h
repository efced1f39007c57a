#pragma once

#include "engine/animation/Skeleton.h"
#include "game/economy/Earn.h"
#include "game/economy/RewardIcons.h"
#include "game/economy/UIRewardRow.h"
#include "game/ui/UIPopupBase.h"

// What the rewards are for.
ENUM(ExploreDirectionType, REWARD_BLOCK, REWARD_BLOCK_LEVELUP, REWARD_BLOCK_QUESTCLEAR, REWARD_POSTBOX,
     REWARD_WEEKEND_ROUND_ALLCLEAR, REWARD_TRAINING_ROUND_ALLCLEAR, CHARACTER_STORY_TUTORIAL_CLEAR,
     DAILY_MISSION_COMPLETE, POLARBEAR_CATEGORY_CLEAR, GAMBLE_END)

// The receipt: shows what the player has just got, one thing after the other. With a tap all of it flies to where it
// is counted.
//
//   const Earned won = Earn(row.rewards, EarnPlacement::DAILY_MISSION, [&] { return taken->insert(row.id).second; });
//   if (won) UIPopupExploreDirection::Open(ExploreDirectionType::DAILY_MISSION_COMPLETE, won);
class UIPopupExploreDirection : public UIPopupBase {
    COMPONENT(UIPopupExploreDirection, UIPopupBase)

public:
    // Texts of its own, if there are any, take the place of the usual ones. Whoever gives it rejoices.
    static UIPopupExploreDirection* Open(ExploreDirectionType type, const Earned& won, const std::string& textKey = "",
                                         const std::string& who = "CHAR_EDEN", const std::string& titleKey = "");
    // Tells the statistics what the player is shown, for receipts of another kind, too.
    static void Report(const std::string& event, const Rewards& rewards);

protected:
    void CompleteDirection(ExploreDirectionType type, const Earned& won, const std::string& textKey = "");

    Ref<Skeleton> character;

private:
    Routine Celebrate();
    void OnClickContinue() { isTapped = true; }

    Ref<Label> subTitle;
    Ref<UIRewardRow> wares;
    Ref<SceneObject> continueText;
    Earned won;
    bool isTapped = false;
};
