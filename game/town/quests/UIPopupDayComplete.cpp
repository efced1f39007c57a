/*
 * Shows the day that is over and the leaf of the next, then closes by itself.
 */
#include "game/town/quests/UIPopupDayComplete.h"

#include "game/core/TextHelper.h"
#include "game/platform/SoundManager.h"
#include "game/town/quests/QuestManager.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupDayComplete, leaf, next, nextDay, nextTitle, delay)

void UIPopupDayComplete::Open(int day) {
    SoundManager::PlayEffect(SoundId::EFFECT_reward);
    SetTitle(TextHelper::GetFormatText("n_days", day));
    leaf->text = TextHelper::GetText(fmt::format("D_{:03}_leaf", day));
    const std::string tomorrow = fmt::format("D_{:03}", day + 1);
    // Day 7 looks for "D_008"; after the last day there is none, and the leaf stays hidden.
    next->SetActive(QuestManager::Instance().GetDayInfo(tomorrow));
    nextDay->text = TextHelper::GetFormatText("n_days", day + 1);
    nextTitle->text = next->Active() ? TextHelper::GetText(tomorrow + "_title") : "";
    StartRoutine(GoAfterwards());
}

Routine UIPopupDayComplete::GoAfterwards() {
    {
        HiddenHud hidden;
        {
            // A tap can't close it for 1.6 seconds; after that it stays for delay at most.
            CloseBan ban(*this);
            co_await Seconds(1.6); // until tomorrow's leaf lies there
        }
        co_await Seconds(delay);
    }
    Close();
}
