/*
 * Puts a bubble over the town's workshops and answers taps on it. The visit step clears the old
 * bubbles and builds new ones from the workshop infos: a notice for a workshop that is announced,
 * a BlockCreater or a BlockChanger for one that is open. The latter two read their state from the
 * managers in Refresh and pass it to the WorkshopMark on the same object, which only displays it.
 * A tap on a BlockCreater collects what is done or else opens the waiting popup, while a tap on a
 * BlockChanger opens its workbench.
 */
#include "game/town/workshops/WorkshopMark.h"

#include "engine/scene/Time.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/board/BlockCountHelper.h"
#include "game/core/TextHelper.h"
#include "game/core/TimeFormatter.h"
#include "game/core/VisitSteps.h"
#include "game/platform/SoundManager.h"
#include "game/town/OutGameObjectRegistry.h"
#include "game/town/workshops/UIPopupBlockChanger.h"
#include "game/town/workshops/UIPopupBlockWait.h"
#include "game/ui/OutGameObjectUIRoot.h"
#include "game/ui/ShortMessage.h"
#include "game/ui/UIManager.h"
#include "game/ui/Widgets.h"

REGISTER(WorkshopMark, coming, done, making, work, fresh)
REGISTER(BlockCreaterAndChangerNotice, OnClick)
REGISTER(BlockCreater, OnClick)
REGISTER(BlockChanger, OnClick)

// Each workshop shows what it's doing, as far as the story has come.
VISIT_STEP(Workshops) {
    auto root = OutGameObjectUIRoot::Instance();
    // The step can run again on the same root, so the bubbles of the last run have to go first, or
    // a workshop would have two.
    for (WorkshopMark* old : root->object->AllBelow<WorkshopMark>()) old->object->Destroy();
    int marks = 0;
    // Gives null if the workshop's thing isn't found in the town, so callers must test the result.
    auto mark = [&](const WorkshopInfo& workshop, const std::string& key) -> SceneObject* {
        auto thing = OutGameObjectRegistry::Instance().Find(workshop.outGameObjectID);
        SceneObject* made = thing ? root->MakeUIObject(thing->UIRoot(), key) : nullptr;
        if (made) made->SetSiblingIndex(marks++); // behind what neighbours want and say
        return made;
    };
    auto announce = [&](const WorkshopInfo& workshop, const std::string& id, const std::string& blockID) {
        if (!workshop.IsAnnounced()) return;
        if (auto notice = mark(workshop, "BlockCreaterAndChangerNotice"))
            notice->Get<BlockCreaterAndChangerNotice>()->Initialization(id, blockID);
    };
    for (auto& creater : BlockCreaterManager::Instance().GetBlockCreaterInfos()) {
        announce(creater, creater.blockCreaterID, creater.createBlockID);
        // A workshop never gets both a notice and this bubble: being announced requires that the
        // start quest is not cleared, being open that it is.
        if (!creater.IsOpen()) continue;
        if (auto made = mark(creater, "BlockCreater")) made->Get<BlockCreater>()->Initialization(creater);
    }
    auto& changers = BlockChangerManager::Instance();
    for (auto& changer : changers.GetBlockChangerInfos()) {
        // The argument is evaluated even when nothing is announced, and at(0) throws on an empty
        // list, so a changer must have at least one recipe.
        announce(changer, changer.blockChangerID, changers.GetRecipeInfos(changer).at(0)->changeBlockID);
        if (!changer.IsOpen()) continue;
        if (auto made = mark(changer, "BlockChanger")) made->Get<BlockChanger>()->Initialization(changer);
    }
    co_return;
}

// The state is the index into the object group: 0 soon, 1 idle, 2 making, 3 done. The group's
// order has to match these numbers.
void WorkshopMark::Show(int state, const std::string& blockID) {
    object->Get<ObjectGroupActivate>()->SetActive(state);
    for (auto& picture : {coming, done}) picture->SetPicture(BlockResourceResolver::GetResourceID(blockID));
}

void WorkshopMark::ShowIdle(bool hasWork) {
    Show(1);
    work->SetActive(hasWork);
}

// The share is what is left, not what is done, so it falls from 1 towards 0: 30 seconds left of
// 120 give 0.25.
void WorkshopMark::ShowMaking(double shareLeft) {
    Show(2);
    making->Value() > 0 ? making->SetValue(float(shareLeft)) : making->ForceValue(float(shareLeft));
}

// Sets the bubble up once. Unlike the other two it is no Watcher, so it stays as it is until the
// visit step builds a new one.
void BlockCreaterAndChangerNotice::Initialization(const std::string& workshopID, const std::string& blockID) {
    id = workshopID;
    object->Get<WorkshopMark>()->ShowSoon(blockID);
    object->Get<WorkshopMark>()->SetNew(false);
}

static void Say(SceneObject& mark, const std::string& text) {
    ShortMessage::Show(text, 26, 2).SetWorldPosition(mark.WorldCentre() + Vec2{0, 0.8f});
}

// The text's key is made from the workshop's ID, so an ID "X" needs a text "X_ready_text".
void BlockCreaterAndChangerNotice::OnClick() { Say(*object, TextHelper::GetText(id + "_ready_text")); }

// Asks whether something is ready before it asks for the timer. If there is neither, the bubble
// keeps the state it had.
void BlockCreater::Refresh() {
    auto& creaters = BlockCreaterManager::Instance();
    auto& mark = *object->Get<WorkshopMark>();
    mark.SetNew(!KeyValueSaveData::Instance().WasSeen(SeenKey()));
    if (creaters.IsReady(*info))
        mark.ShowDone(info->createBlockID);
    else if (auto timer = creaters.GetTimer(*info))
        mark.ShowMaking(timer->GetLeft().TotalSeconds() / timer->GetDuration().TotalSeconds());
}

// The key is set before Collect because Collect calls Refresh, which reads it to decide about the
// sign for something new.
void BlockCreater::OnClick() {
    KeyValueSaveData::Instance().SetSeen(SeenKey());
    // After a collection at 10.0, a tap at 10.4 finds nothing and does nothing, and one at 10.7
    // opens the popup. As collectedAt starts at -1, the very first tap isn't held back.
    if (!Collect() && Time::now - collectedAt > 0.6) OpenPopup(); // a quick second tap means the same as the first
}

// False if there was nothing to receive. The popup calls this too, once the player has hurried the
// work.
bool BlockCreater::Collect() {
    const Earned won = BlockCreaterManager::Instance().ReceiveBlock(*info);
    if (!won) return false;
    collectedAt = Time::now;
    SoundManager::PlayEffect(SoundId::EFFECT_object_pop);
    won.Fly(object->WorldCentre());
    Refresh();
    return true;
}

// The functions in the work hold the workshop's info rather than this bubble, since the popup may
// still be open when the visit step replaces the bubble. The infos have to outlive the popup.
UIPopupBase* BlockCreater::OpenPopup() {
    UIPopupBlockWait::Work work;
    work.workshopID = info->blockCreaterID;
    work.title = info->Name();
    const std::string fact =
        TextHelper::GetFormatText("block_creater_popup_info", TimeFormatter::ToNonZeroText(info->createTime),
                                  TextHelper::GetText("block_name_" + info->createBlockID));
    work.info = UIPopupBlockWait::Info(fact, info->blockCreaterID);
    work.blockID = info->createBlockID;
    work.seconds = info->createTime;
    work.pricePerMinute = info->pricePerMinute;
    // No timer means that nothing is under way, and 0 tells the popup that it's done. A time that
    // has run below 0 is raised to 0 as well.
    work.left = [&its = *info] {
        auto timer = BlockCreaterManager::Instance().GetTimer(its);
        return timer ? std::max(0., timer->GetLeft().TotalSeconds()) : 0;
    };
    work.reduceTime = [&its = *info](double seconds) {
        return BlockCreaterManager::Instance().ReduceTime(its, seconds);
    };
    // This one does need the bubble, for the place the goods fly from, so it checks that the
    // bubble still exists.
    work.hurried = [mark = Ref<BlockCreater>(this)] {
        if (mark) mark->Collect();
    };
    work.placement = "BLOCK_CREATER_REDUCE_TIME";
    return UIManager::Instance()->OpenPopup<UIPopupBlockWait>([&](auto& popup) {
        popup.SetRoof(info->face, info->roof);
        popup.Show(work);
    });
}

// Shows only the front of the queue, though more may be waiting behind it.
void BlockChanger::Refresh() {
    auto& changers = BlockChangerManager::Instance();
    auto& mark = *object->Get<WorkshopMark>();
    const auto recipes = changers.GetRecipeInfos(*info);
    mark.SetNew(std::ranges::any_of(recipes, &BlockChangerRecipeInfo::IsNew));
    auto& queue = changers.GetSlotData(*info).infos;
    if (queue.empty()) {
        auto canBeMade = [](auto recipe) { return recipe->IsUnlocked() && recipe->HasMaterials(); };
        // There is work to offer if the player has a universal material, or if some unlocked
        // recipe has its materials.
        mark.ShowIdle(BlockCountHelper::CountUsableBlocks(BlockChangerManager::universalMaterial) > 0 ||
                      std::ranges::any_of(recipes, canBeMade));
    } else if (queue[0].IsDone()) {
        mark.ShowDone(queue[0].changeBlockID);
    } else {
        mark.ShowMaking(queue[0].GetLeft() / queue[0].changeTime);
    }
}

// The bubble stays until the next visit step, so the workshop may have closed since it was made.
void BlockChanger::OnClick() {
    if (!info->IsOpen()) return; // no more
    UIManager::Instance()->OpenPopup<UIPopupBlockChanger>([this](auto& popup) { popup.SetPopup(*info); });
}
