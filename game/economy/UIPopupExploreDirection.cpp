/*
 * Shows what the player has won and then sends it to the counters. Open creates the popup and
 * fills it through CompleteDirection, which picks the texts by type, lays out the wares, reports
 * them to the statistics and starts Celebrate. That routine pops up the icons one by one, waits
 * for a tap, lets the rewards fly and closes the popup. The winnings are kept as a member because
 * the routine needs them long after the call that brought them.
 */
#include "game/economy/UIPopupExploreDirection.h"

#include "engine/animation/Tween.h"
#include "engine/ui/LayoutGroup.h"
#include "game/core/AppEventName.h"
#include "game/core/TextHelper.h"
#include "game/economy/CQuestClearText.h"
#include "game/economy/RewardDisplayUtility.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/economy/UserLevelManager.h"
#include "game/platform/SoundManager.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupExploreDirection, subTitle, wares, character, continueText, OnClickContinue)

// Keys of its texts, and its name in the statistics.
struct ReceiptTexts {
    std::string title, why, event;
};
static ReceiptTexts TextsOf(ExploreDirectionType type) {
    switch (type) {
        case ExploreDirectionType::REWARD_BLOCK:
            return {"explore_complete", "find_blocks", "ExploreComplete"};
        case ExploreDirectionType::REWARD_BLOCK_LEVELUP:
            return {"get_reward_popup_title_levelup", "", "Levelup"};
        case ExploreDirectionType::REWARD_BLOCK_QUESTCLEAR:
            return {"get_reward_popup_title_quest", CQuestClearText::PickKey("CHAR_EDEN"), "QuestClear"};
        case ExploreDirectionType::REWARD_POSTBOX:
            return {"get_reward_popup_title_postbox", "get_reward_popup_info_postbox", "Postbox"};
        case ExploreDirectionType::REWARD_WEEKEND_ROUND_ALLCLEAR:
            return {"get_reward_title_weekendevent", "get_reward_info_weekendevent", "WeekendRoundAllclear"};
        case ExploreDirectionType::REWARD_TRAINING_ROUND_ALLCLEAR:
            return {"get_reward_title_trainingevent", "", "TrainingEventRoundAllclear"};
        case ExploreDirectionType::CHARACTER_STORY_TUTORIAL_CLEAR:
            return {"get_reward_popup_title_postbox", "get_reward_popup_info_postbox", "CharacterStoryTutorialClear"};
        case ExploreDirectionType::DAILY_MISSION_COMPLETE:
            return {"get_reward_title_dailymission", "", "DailyMissionAllClear"};
        case ExploreDirectionType::POLARBEAR_CATEGORY_CLEAR:
            return {"get_reward_popup_title", "", "PolarbearCategoryClear"};
        case ExploreDirectionType::GAMBLE_END:
            return {"get_reward_popup_title", "", "GambleEnd"};
    }
    // A type without a case gets empty keys, and so no line of explanation.
    return {};
}

UIPopupExploreDirection* UIPopupExploreDirection::Open(ExploreDirectionType type, const Earned& won,
                                                       const std::string& textKey, const std::string& who,
                                                       const std::string& titleKey) {
    return UIManager::Instance()->OpenPopup<UIPopupExploreDirection>(
        [&](auto& popup) {
            // Comes first because CompleteDirection plays an animation on the character.
            popup.character->SetFigure(who);
            popup.CompleteDirection(type, won, textKey);
            // Comes last because CompleteDirection sets the title of the type, which this one
            // replaces.
            if (!titleKey.empty()) popup.SetTitle(TextHelper::GetText(titleKey));
        },
        SoundId::EFFECT_reward);
}

void UIPopupExploreDirection::CompleteDirection(ExploreDirectionType type, const Earned& earned,
                                                const std::string& textKey) {
    won = earned;
    const Rewards& rewards = won.rewards;
    const ReceiptTexts texts = TextsOf(type);
    // The caller's key takes precedence over the one of the type.
    const std::string& why = textKey.empty() ? texts.why : textKey;
    // Only this title has a place for a number, the level that the player has at this moment.
    SetTitle(type == ExploreDirectionType::REWARD_BLOCK_LEVELUP
                 ? TextHelper::GetFormatText(texts.title, UserLevelManager::Instance().Level())
                 : TextHelper::GetText(texts.title));
    subTitle->text = why.empty() ? "" : TextHelper::GetText(why);
    wares->Show(rewards);
    auto grid = wares->object->Get<GridLayout>(); // a traveller's finds lie in a row
    // Widens the grid until the wares fit in one row less than it has columns. From 3 columns, 31
    // wares pass the limits 6, 12, 20 and 30 and stop at 7 columns, which hold 42, at scale 3/7.
    while (grid && int(wares->Views().size()) > grid->columns * (grid->columns - 1)) { // a month's worth
        ++grid->columns;
        wares->object->scale = Vec2{3, 3} / float(grid->columns);
    }
    character->Play("explore_complete", Skeleton::Loop);

    Report(texts.event, rewards);
    StartRoutine(Celebrate());
}

void UIPopupExploreDirection::Report(const std::string& event, const Rewards& rewards) {
    const auto counts = RewardDisplayUtility::GetCounts(rewards);
    // Rewards without anything to count send no event.
    if (!counts.empty()) AppEventLog::SendEventAction(AppEventName::GET_REWARD, event, counts);
}

Routine UIPopupExploreDirection::Celebrate() {
    std::optional<CloseBan> ban(*this);
    std::optional<GoodsDisplaysAbovePopups> counters(std::in_place);
    // All are hidden before the first one pops up, or the later ones would be seen too early.
    for (auto& [item, icon] : wares->Views()) icon->scale = {};
    co_await Seconds(0.3);
    for (auto& [item, icon] : wares->Views()) {
        Tween::Scale(*icon, 1, 0.3f).With(Ease::OutBack);
        SoundManager::PlayEffect(SoundId::EFFECT_object_pop);
        if (!isTapped) co_await Seconds(0.2); // whoever is in a hurry sees all at once
    }
    // Uses up a tap that hurried the icons, so that going on takes a new one.
    isTapped = false;
    continueText->SetActive(true);
    co_await Until([this] { return isTapped; });

    continueText->SetActive(false);
    // The flight gets the icons before they begin to shrink, and is awaited only after that, so
    // that they vanish while the rewards are on their way.
    auto flight = won.Fly(wares->Views());
    for (auto& [item, icon] : wares->Views()) Tween::Scale(*icon, 0, 0.2f);
    co_await flight;
    // The counters stay above the popup until the flight has ended, and return to their places
    // before it closes.
    counters.reset();
    ban.reset();
    Close();
}
