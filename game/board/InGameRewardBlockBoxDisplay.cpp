/*
 * Shows one block of the reward box with the count, and puts it on the board when clicked. A
 * change of the box leads to Refresh at the end of the frame; that compares what is wanted with
 * `isShown`, lets Appear open or close the button, and ShowNext set picture and count. While
 * `pauses` is above zero the button stays open, but picture and count wait. Known gives positions
 * in the box, which hold only until the box changes, so they are fetched anew for each use.
 */
#include "game/board/InGameRewardBlockBoxDisplay.h"

#include "engine/animation/Tween.h"
#include "game/blocks/BlockFactory.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/board/InGameGrid.h"
#include "game/core/GameManager.h"
#include "game/core/SaveDataManager.h"
#include "game/core/TextHelper.h"
#include "game/economy/RewardBlockBox.h"
#include "game/ui/MagicLayout.h"
#include "game/ui/ShortMessage.h"
#include "game/ui/UIManager.h"

REGISTER(InGameRewardBlockBoxDisplay, blockIcon, countBadge, rewardCountText, OnClick)

MODULE_BY(InGameRewardBlockBoxDisplay, scene) {
    scene.RegisterObject(scene.object->Parent()->GetBelow<InGameRewardBlockBoxDisplay>(true));
}

void InGameRewardBlockBoxDisplay::Initialization() {
    box = &RewardBlockBox::GetInstance(GameManager::GetManager()->gameName);
    // Whoever has put something in may let it fly here, which he says in the same frame.
    box->AddChangedListener(this, [this] { UIManager::Instance()->StartRoutine(RefreshLater(this)); });
    // Set before Refresh, so that a box filled from the start shows its button at once, without
    // the opening movement.
    isShown = !Known().empty();
    object->SetActive(isShown);
    Refresh();
}

// Null if there is no main manager, or its scene has no such display; callers must check.
InGameRewardBlockBoxDisplay* InGameRewardBlockBoxDisplay::OfRewards() {
    auto scene = GameManager::GetManager("Main");
    return scene ? scene->GetObject<InGameRewardBlockBoxDisplay>() : nullptr;
}

// Static and holding a Ref, since the display may be gone by the end of the frame.
Routine InGameRewardBlockBoxDisplay::RefreshLater(Ref<InGameRewardBlockBoxDisplay> display) {
    co_await EndOfFrame();
    if (display) display->Refresh();
}

void InGameRewardBlockBoxDisplay::SetDisplayPause(bool pause) {
    // A count, so that with two rewards on their way the end of the first (2 to 1) doesn't end the
    // pause for the other.
    pauses += pause ? 1 : -1;
    Refresh();
}

void InGameRewardBlockBoxDisplay::Refresh() {
    const bool isWanted = IsDisplayPause() || !Known().empty();
    if (isWanted != isShown) Appear(isWanted);
    // ShowNext needs at least one known block. Wanted without a pause means just that, while a
    // pause can hold the button open over an empty box.
    if (!IsDisplayPause() && isWanted) ShowNext();
}

std::vector<size_t> InGameRewardBlockBoxDisplay::Known() const {
    std::vector<size_t> known;
    for (size_t i = 0; i < box->GetBlockIDs().size(); ++i)
        if (BlockResourceResolver::GetBlockInfo(box->GetBlockIDs()[i])) known.push_back(i);
    return known;
}

void InGameRewardBlockBoxDisplay::ShowNext() {
    const auto known = Known();
    const int before = std::exchange(rewardCount, int(known.size()));
    // The last known block is the one OnClick takes, so the picture tells what a tap will give.
    blockIcon->SetBlockRenderInfo(std::make_shared<BlockRenderInfo>(box->GetBlockIDs()[known.back()]));
    countBadge->SetActive(true);
    rewardCountText->text = NumberFormatHelper::Format(rewardCount);
    // From 3 to 4 the icon swells to 1.25, from 3 to 2 it shrinks to 0.8, and then springs back.
    // An equal count leaves it still.
    if (rewardCount == before) return;
    SceneObject& icon = *blockIcon->object;
    Tween::Scale(icon, rewardCount > before ? 1.25f : 0.8f, 0.1f).Then([&icon] {
        Tween::Scale(icon, 1, 0.2f).With(Ease::OutBack);
    });
}

void InGameRewardBlockBoxDisplay::Appear(bool appear) {
    isShown = appear;
    // From zero, the next ShowNext sees a rise and lets the icon swell.
    rewardCount = 0;
    if (appear) {
        // If it is still active because its closing isn't over, it grows on from the size it has.
        if (!object->Active()) object->scale = {};
        object->SetActive(true);
        blockIcon->SetBlockRenderInfo(nullptr);
        countBadge->SetActive(false);
        World::Current().Arrange(*object->Parent()); // so that what flies here knows the place
    }
    Tween::Scale(*object, appear ? 1 : 0, 0.3f).With(appear ? Ease::OutBack : Ease::InBack);
    if (appear)
        LetLineGlide();
    else
        StartRoutine(CloseGap());
}

void InGameRewardBlockBoxDisplay::LetLineGlide() const {
    if (auto line = object->Parent()->Get<MagicLayout>()) line->Glide();
}

// Who has tapped it empty, however calmly, taps once more, and doesn't mean the wish that moves here.
Routine InGameRewardBlockBoxDisplay::CloseGap() {
    co_await Seconds(0.8);
    // Something may have come into the box during the wait; then the button stays.
    if (isShown) co_return;
    LetLineGlide();
    object->SetActive(false);
}

void InGameRewardBlockBoxDisplay::OnClick() {
    auto grid = InGameGrid::Instance();
    auto free = grid->GetGridMap().FindEmptyGridPoints(grid->CenterPoint(), 1);
    // Checked before anything is taken, so that on a full board the block stays in the box.
    if (free.empty()) return ShortMessage::Refuse("guide_message_board_full");
    const auto known = Known();
    if (known.empty()) return;
    // Both steps belong in one save, because between them the block is neither in the box nor on
    // the board.
    SaveDataManager::Instance().SaveTogether([&] {
        BlockFactory::CreateBlockWithDelivery(object->WorldPosition(), box->TakeBlockAt(known.back()), free[0],
                                              BlockAddCause::RewardBox);
    });
}
