/*
 * Presents the neighbour's thanks and brings out the rewards one by one, then waits for a tap and
 * lets them fly. Show fills the popup, and Celebrate runs the rest as a routine.
 */
#include "game/town/quests/UIPopupQuestClear.h"

#include "engine/animation/Tween.h"
#include "game/core/TextHelper.h"
#include "game/economy/CQuestClearText.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/platform/NativeManager.h"
#include "game/platform/SoundManager.h"

REGISTER(UIPopupQuestClear, figure, praise, neighbourName, says, prizes, confetti, continueText, OnClickContinue)

void UIPopupQuestClear::Show(const QuestInfo& quest, const Earned& its) {
    won = its;
    NativeManager::HapticVibrate(HapticType::Success);
    figure->SetFigure(quest.characterID);
    figure->Play(quest.spineAnimationName, Skeleton::Loop);
    const std::string key = CQuestClearText::PickKey(quest.characterID);
    praise->text = key.empty() ? "" : TextHelper::GetText(key);
    neighbourName->text = TextHelper::GetText(quest.NameKey());
    says->text = TextHelper::GetText(quest.characterTextKey);
    prizes->Show(quest.jsonRewards);
    StartRoutine(Celebrate());
}

Routine UIPopupQuestClear::Celebrate() {
    // Keeps the popup open until the rewards have landed. It has to be released before the Close
    // at the end.
    std::optional<CloseBan> ban(*this);
    std::optional<GoodsDisplaysAbovePopups> counters(std::in_place);
    // One reward after the other.
    for (auto& [item, icon] : prizes->Views()) icon->scale = {};
    co_await Seconds(0.3);
    for (auto& [item, icon] : prizes->Views()) {
        Tween::Scale(*icon, 1, 0.3f).With(Ease::OutBack);
        SoundManager::PlayEffect(SoundId::EFFECT_object_pop);
        if (icon == prizes->Views().back().icon) confetti->Play();
        if (!isHurried) co_await Seconds(0.25);
    }
    continueText->SetActive(true);
    // OnClickContinue hides the text, which ends this wait. A tap during the loop above only
    // hurries it, for the text is switched on again afterwards.
    co_await Until([this] { return !continueText->Active(); });

    auto flight = won.Fly(prizes->Views());
    for (auto& [item, icon] : prizes->Views()) Tween::Scale(*icon, 0, 0.2f);
    co_await flight;
    counters.reset();
    ban.reset();
    Close();
}
