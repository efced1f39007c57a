#include "game/town/quests/UIPopupDayComplete.h"

#include "game/core/TextHelper.h"
#include "game/platform/SoundManager.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupDayComplete, leaf, delay)

void UIPopupDayComplete::Open(int day) {
    SoundManager::PlayEffect(SoundId::EFFECT_reward);
    SetTitle(TextHelper::GetFormatText("n_days", day));
    leaf->text = TextHelper::GetText(fmt::format("D_{:03}_leaf", day));
    StartRoutine(GoAfterwards());
}

Routine UIPopupDayComplete::GoAfterwards() {
    {
        CloseBan ban(*this);
        HiddenHud hidden;
        co_await Seconds(delay);
    }
    Close();
}
