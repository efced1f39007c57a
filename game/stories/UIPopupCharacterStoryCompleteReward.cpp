/*
 * Fills the popup that ends a story and then plays its whole course as one routine. Show sets up
 * picture, teller and prizes at once and hands the winnings on to Celebrate, which stops twice in
 * WaitForTap. The click handler does no more than raise isTapped, and the routine looks at that
 * flag whenever it wants to know about the player.
 */
#include "game/stories/UIPopupCharacterStoryCompleteReward.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Layout.h"
#include "engine/ui/Box.h"
#include "game/core/TextHelper.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/economy/UIPopupExploreDirection.h"
#include "game/platform/SoundManager.h"
#include "game/stories/CharacterStoryManager.h"

REGISTER(UIPopupCharacterStoryCompleteReward, sky, picture, teller, prizes, pictureTitle, colours, confetti,
         continueText, OnClickContinue)

void UIPopupCharacterStoryCompleteReward::Show(const CharacterStoryQuestInfo& quest, Earned won) {
    Styles::Apply(*sky->Get<Box>(), "StorySky/" + quest.chapterID);
    teller->SetFigure(CharacterStoryManager::Instance().GetChapterInfo(quest.chapterID)->FigureName());
    teller->Play("explore_complete", Skeleton::Loop);
    prizes->Show(won.rewards);
    pictureTitle->text = TextHelper::GetText(quest.AlbumTitleKey());
    Layouts::Create(quest.PictureName(), colours->object);
    UIPopupExploreDirection::Report("CharacterStoryClear_" + quest.AlbumKey(), won.rewards);
    // The winnings are moved away here, so whatever else needs them has to stand above.
    StartRoutine(Celebrate(std::move(won)));
}

Routine UIPopupCharacterStoryCompleteReward::WaitForTap() {
    // A tap that hurried the prizes along must not also answer the text that now appears.
    isTapped = false;
    continueText->SetActive(true);
    co_await Until([this] { return isTapped; });
    continueText->SetActive(false);
}

Routine UIPopupCharacterStoryCompleteReward::Celebrate(Earned won) {
    // Both are optionals so that they can end before the routine does: the counters once the
    // flight is over, the ban just before Close.
    std::optional<CloseBan> ban(*this);
    std::optional<GoodsDisplaysAbovePopups> counters(std::in_place);
    for (auto& [item, icon] : prizes->Views()) icon->scale = {};
    teller->object->scale = {};
    co_await Seconds(0.5);
    Tween::Scale(*teller->object, 1.14f, 0.35f).With(Ease::OutBack);
    for (auto& [item, icon] : prizes->Views()) {
        Tween::Scale(*icon, 1, 0.3f).With(Ease::OutBack);
        SoundManager::PlayEffect(SoundId::EFFECT_object_pop);
        // Three prizes take 0.75 seconds; after a tap the rest pop up within one frame.
        if (!isTapped) co_await Seconds(0.25); // whoever is in a hurry sees all at once
    }
    co_await WaitForTap();

    auto flight = won.Fly(prizes->Views());
    for (auto& [item, icon] : prizes->Views()) Tween::Scale(*icon, 0, 0.2f);
    Tween::Scale(*teller->object, 0, 0.3f).With(Ease::InBack);
    co_await flight;
    counters.reset();

    // The picture rises pale and takes on its colours.
    SetTitle(TextHelper::GetText("new_picture"));
    SoundManager::PlayEffect(SoundId::EFFECT_popup_explore_open);
    picture->SetActive(true);
    picture->scale = {0.3f, 0.3f};
    Tween::Scale(*picture, 1, 0.5f).With(Ease::OutBack);
    co_await Tween::Move(*picture, {0, 250}, 0.5f).With(Ease::OutBack);
    SoundManager::PlayEffect(SoundId::EFFECT_album_appear);
    // Both changes last one second, so waiting for the second covers the first.
    Tween::To(*colours, colours->alpha, 1, 1);
    co_await Tween::To(*colours, colours->grey, 0, 1);
    confetti->Play();
    co_await WaitForTap();
    ban.reset();
    Close();
}
