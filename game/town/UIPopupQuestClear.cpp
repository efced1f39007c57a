/*
 * Presents the rewards of a finished quest and sends them off before the popup may close. `Show`
 * bans closing and starts `Unveil`, which brings out the icons and then the text to go on. Only
 * while that text shows does a tap start `GoOn`, which waits for the flight, puts the goods layer
 * away and closes.
 */
#include "game/town/UIPopupQuestClear.h"

#include "engine/animation/Tween.h"
#include "game/core/TextHelper.h"
#include "game/platform/SoundManager.h"
#include "game/ui/RewardDisplayUtility.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupQuestClear, figure, neighbourName, says, prizes, confetti, continueText, OnClickContinue)

void UIPopupQuestClear::Show(const QuestInfo& quest) {
    ban.emplace(*this);
    UIManager::Instance()->SetGoodsUILayerAll(true);
    figure->SetFigure(quest.characterID);
    figure->Play(quest.spineAnimationName, Skeleton::Loop);
    neighbourName->text = TextHelper::GetText(quest.NameKey());
    says->text = TextHelper::GetText(quest.characterTextKey);
    prizes->Show(quest.jsonRewards);
    StartRoutine(Unveil());
}

// One reward after the other.
Routine UIPopupQuestClear::Unveil() {
    // All are shrunk before the first wait, so that none is seen ahead of its turn.
    for (auto& [item, icon] : prizes->Views()) icon->scale = {};
    co_await Seconds(0.3);
    for (auto& [item, icon] : prizes->Views()) {
        Tween::Scale(*icon, 1, 0.3f).With(Ease::OutBack);
        SoundManager::PlayEffect(SoundId::EFFECT_object_pop);
        if (icon == prizes->Views().back().icon) confetti->Play();
        co_await Seconds(0.25);
    }
    continueText->SetActive(true);
}

void UIPopupQuestClear::OnClickContinue() {
    if (!continueText->Active()) return;
    // Hidden at once, as this text is what lets a tap through: a second tap must not send the
    // rewards twice.
    continueText->SetActive(false);
    StartRoutine(GoOn());
}

Routine UIPopupQuestClear::GoOn() {
    auto flight = FlyingRewardManager::Instance()->Flying(RewardDisplayUtility::ToFlyingRewards(prizes->Views()),
                                                          {.delay = 0.1f, .dontOffGoodsUI = true});
    for (auto& [item, icon] : prizes->Views()) Tween::Scale(*icon, 0, 0.2f);
    co_await flight;
    UIManager::Instance()->SetGoodsUILayerAll(false);
    // The ban has to go first, or it would stand in the way of `Close`.
    ban.reset();
    Close();
}
