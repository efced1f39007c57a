/*
 * Puts marks over the town's workshops and keeps them up to date. The `Workshops` step clears the
 * old marks and makes new ones: a notice for a workshop that is only announced, a `BlockCreater`
 * or `BlockChanger` for an open one. These two look at their manager once a second and pass what
 * they find to the `WorkshopMark` on the same object, which does the drawing. A tap on a notice
 * says a few words; on the others it takes a block or opens a popup.
 */
#include "game/town/WorkshopMark.h"

#include "game/blocks/BlockInfoManager.h"
#include "game/board/BlockCountHelper.h"
#include "game/core/TextHelper.h"
#include "game/core/TimeFormatter.h"
#include "game/core/VisitSteps.h"
#include "game/economy/RewardDisplayUtility.h"
#include "game/platform/SoundManager.h"
#include "game/town/OutGameObjectRegistry.h"
#include "game/town/UIPopupBlockChanger.h"
#include "game/town/UIPopupBlockWait.h"
#include "game/ui/OutGameObjectUIRoot.h"
#include "game/ui/ShortMessage.h"
#include "game/ui/UIManager.h"
#include "game/ui/Widgets.h"

REGISTER(WorkshopMark, coming, done, making, work)
REGISTER(BlockCreaterAndChangerNotice, OnClick)
REGISTER(BlockCreater, OnClick)
REGISTER(BlockChanger, OnClick)

// Each workshop shows what it's doing, as far as the story has come.
VISIT_STEP(Workshops) {
    auto root = OutGameObjectUIRoot::Instance();
    // Without this, each further run of the step would lay new marks over the old ones.
    for (WorkshopMark* old : root->object->AllBelow<WorkshopMark>()) old->object->Destroy();
    auto mark = [&](const WorkshopInfo& workshop, const std::string& key) -> SceneObject* {
        // When the registry doesn't know the thing the result is null, and the callers make no
        // mark.
        auto thing = OutGameObjectRegistry::Instance().Find(workshop.outGameObjectID);
        return thing ? root->MakeUIObject(thing->UIRoot(), key) : nullptr;
    };
    auto announce = [&](const WorkshopInfo& workshop, const std::string& id, const std::string& blockID) {
        // `IsAnnounced` turns false once the workshop is open, so a notice and a working mark are
        // never made for the same one.
        if (!workshop.IsAnnounced()) return;
        if (auto notice = mark(workshop, "BlockCreaterAndChangerNotice"))
            notice->Get<BlockCreaterAndChangerNotice>()->Initialization(id, blockID);
    };
    for (auto& creater : BlockCreaterManager::Instance().GetBlockCreaterInfos()) {
        announce(creater, creater.blockCreaterID, creater.createBlockID);
        if (!creater.IsOpen()) continue;
        if (auto made = mark(creater, "BlockCreater")) made->Get<BlockCreater>()->Initialization(creater);
    }
    auto& changers = BlockChangerManager::Instance();
    for (auto& changer : changers.GetBlockChangerInfos()) {
        // The notice shows what the first recipe makes. `at(0)` is evaluated even if nothing is
        // announced, so each changer needs at least one recipe, or this throws.
        announce(changer, changer.blockChangerID, changers.GetRecipeInfos(changer).at(0)->changeBlockID);
        if (!changer.IsOpen()) continue;
        if (auto made = mark(changer, "BlockChanger")) made->Get<BlockChanger>()->Initialization(changer);
    }
    co_return;
}

// `state` picks the group of objects to show, such as 1 when idle and 2 while making. Both
// pictures get the block, whichever state it is.
void WorkshopMark::Show(int state, const std::string& blockID) {
    object->Get<ObjectGroupActivate>()->SetActive(state);
    for (auto& picture : {coming, done}) picture->SetPicture(BlockResourceResolver::GetResourceID(blockID));
}

void WorkshopMark::ShowIdle(bool hasWork) {
    Show(1);
    work->SetActive(hasWork);
}

void WorkshopMark::ShowMaking(const CountdownTimer& timer) {
    Show(2);
    // The share of the time that has passed: 30 of 120 seconds fill a quarter.
    making->SetValue(float(timer.GetElapsed().TotalSeconds() / timer.GetDuration().TotalSeconds()));
}

void BlockCreaterAndChangerNotice::Initialization(const std::string& workshopID, const std::string& blockID) {
    id = workshopID;
    object->Get<WorkshopMark>()->ShowSoon(blockID);
}

static void Say(SceneObject& mark, const std::string& text) {
    ShortMessage::Show(text, 26, 2).SetWorldPosition(mark.WorldCentre() + Vec2{0, 0.8f});
}

void BlockCreaterAndChangerNotice::OnClick() { Say(*object, TextHelper::GetText(id + "_ready_text")); }

void BlockCreater::Initialization(const BlockCreaterInfo& creater) {
    // Only the address is kept, so the info has to outlive this mark.
    info = &creater;
    StartRoutine(Watch());
}

Routine BlockCreater::Watch() {
    for (;; co_await Seconds(1)) Refresh();
}

void BlockCreater::Refresh() {
    auto& creaters = BlockCreaterManager::Instance();
    auto& mark = *object->Get<WorkshopMark>();
    // Asked before the timer, so that a finished block wins over the bar. With neither, the mark
    // stays as it was.
    if (creaters.IsReady(*info))
        mark.ShowDone(info->createBlockID);
    else if (auto timer = creaters.GetTimer(*info))
        mark.ShowMaking(*timer);
}

void BlockCreater::OnClick() {
    auto& creaters = BlockCreaterManager::Instance();
    // This asks and takes in one call; if it returns false the tap opens the popup instead.
    if (creaters.ReceiveBlock(*info)) {
        SoundManager::PlayEffect(SoundId::EFFECT_object_pop);
        const Rewards block{.blockIDs = {info->createBlockID}};
        if (auto rewards = FlyingRewardManager::Instance())
            rewards->Flying(RewardDisplayUtility::ToFlyingRewards(block, object->WorldCentre(), {66, 66}));
        // Otherwise the mark would go on showing the taken block until the next look, up to a
        // second later.
        Refresh();
    } else {
        UIManager::Instance()->OpenPopup<UIPopupBlockWait>([this](auto& popup) {
            // The functions below live on in the popup, so they hold the info and not this mark,
            // which the `Workshops` step may destroy meanwhile. The info must outlast the popup.
            auto& its = *info;
            popup.SetRoof(its.face, its.roof);
            popup.Show(
                {TextHelper::GetText("block_creater_name_" + its.blockCreaterID),
                 TextHelper::GetFormatText("block_creater_popup_info", TimeFormatter::ToNonZeroText(its.createTime),
                                           TextHelper::GetText("block_name_" + its.createBlockID)),
                 its.createBlockID, its.pricePerMinute, SpendItem::CREATE_TIME_NOW, "CREATE_REDUCE",
                 [&its] { return BlockCreaterManager::Instance().GetTimer(its); },
                 [&its](double seconds) { return BlockCreaterManager::Instance().ReduceTime(its, seconds); }});
        });
    }
}

void BlockChanger::Initialization(const BlockChangerInfo& changer) {
    info = &changer;
    StartRoutine(Watch());
}

Routine BlockChanger::Watch() {
    for (;; co_await Seconds(1)) Refresh();
}

void BlockChanger::Refresh() {
    auto& changers = BlockChangerManager::Instance();
    auto& mark = *object->Get<WorkshopMark>();
    auto& queue = changers.GetSlotData(*info).infos;
    // Has to be asked first, as the other branches read `queue[0]`.
    if (queue.empty()) {
        auto canBeMade = [](auto recipe) { return recipe->IsUnlocked() && recipe->HasMaterials(); };
        mark.ShowIdle(std::ranges::any_of(changers.GetRecipeInfos(*info), canBeMade));
    } else if (queue[0].timer.IsFinished()) {
        // Only the first place counts: a finished block there is shown even if others behind it
        // are still to be made.
        mark.ShowDone(queue[0].changeBlockID);
    } else {
        mark.ShowMaking(queue[0].timer);
    }
}

void BlockChanger::OnClick() {
    UIManager::Instance()->OpenPopup<UIPopupBlockChanger>([this](auto& popup) { popup.SetPopup(*info); });
}
