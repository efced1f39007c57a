/*
 * Links the town's workshops with the popup about blocks and with the notices on the board.
 * WaysFor lists how a workshop makes or uses a block, and Notices lists what is being made and
 * when it will be finished. Both carry a function that leads to the workshop: it requests a Visit,
 * which moves the camera there and opens the fitting popup. Both are hooked in during static
 * initialization.
 */
#include "game/blocks/BlockInfoManager.h"
#include "game/board/InGameNotice.h"
#include "game/board/UIPopupBlockInfo.h"
#include "game/core/GameManager.h"
#include "game/core/TextHelper.h"
#include "game/town/CameraController.h"
#include "game/town/OutGameObjectRegistry.h"
#include "game/town/OutGamePopupRequest.h"
#include "game/town/workshops/UIPopupBlockChanger.h"
#include "game/town/workshops/WorkshopMark.h"
#include "game/ui/OutGameObjectUIRoot.h"
#include "game/ui/UIManager.h"

// What the popup about blocks and the board's notices say of the town's workshops, and the ways there.

static OutGameObject* LookAt(const WorkshopInfo& workshop) {
    // Null if the thing isn't found in the town. The visits end there, without a popup.
    auto thing = OutGameObjectRegistry::Instance().Find(workshop.outGameObjectID);
    if (thing) CameraController::Instance()->Move(thing->UIRoot().WorldPosition());
    return thing;
}

// What is ready there waits for a tap in the town.
static Routine Visit(const BlockCreaterInfo& creater) {
    if (!LookAt(creater)) co_return;
    // Infos are compared by address, so the creater must be the very object the bubble was given,
    // not a copy.
    for (auto mark : OutGameObjectUIRoot::Instance()->object->AllBelow<BlockCreater>())
        if (mark->Info() == &creater && !BlockCreaterManager::Instance().IsReady(creater))
            co_await WaitForPopupClose(mark->OpenPopup());
}

// The block's ID is taken by value because the routine goes on after its caller's string is gone.
// The changer is only referred to and has to last until the popup closes.
static Routine Visit(const BlockChangerInfo& changer, std::string changeBlockID) {
    if (!LookAt(changer)) co_return;
    auto open = [&](auto& popup) { popup.SetPopup(changer, changeBlockID); };
    co_await WaitForPopupClose(UIManager::Instance()->OpenPopup<UIPopupBlockChanger>(open));
}

static std::vector<BlockInTown> WaysFor(const std::string& blockID) {
    // Lower levels lead to it, too.
    auto chain = BlockInfoManager::Instance().GetMergeChain().GetGroupBlockIDs(blockID);
    // Cuts the chain off at the block itself: for the second of A, B, C only A stays, and the next
    // line puts B back. An ID that isn't in the chain cuts nothing and is simply added.
    chain.erase(std::ranges::find(chain, blockID), chain.end());
    chain.push_back(blockID);
    auto leadsToIt = [&](const std::string& id) { return std::ranges::count(chain, id) > 0; };

    std::vector<BlockInTown> ways;
    for (auto& creater : BlockCreaterManager::Instance().GetBlockCreaterInfos()) {
        if (!leadsToIt(creater.createBlockID)) continue;
        BlockInTown way{creater.Name(), creater.sign};
        way.product = creater.createBlockID;
        // A lower level that is ready doesn't count, though it is still listed as a way.
        way.isReady = creater.createBlockID == blockID && BlockCreaterManager::Instance().IsReady(creater);
        // For a closed workshop go stays empty, so the way is listed but leads nowhere. WayTo
        // relies on this.
        if (creater.IsOpen()) way.go = [&creater] { OutGamePopupRequest::Request([&] { return Visit(creater); }); };
        ways.push_back(way);
    }
    auto& changers = BlockChangerManager::Instance();
    for (auto& changer : changers.GetBlockChangerInfos())
        for (auto recipe : changers.GetRecipeInfos(changer)) {
            const bool isOpen = changer.IsOpen() && recipe->IsUnlocked();
            const bool takesIt = recipe->materialBlockID1 == blockID || recipe->materialBlockID2 == blockID;
            // A recipe is listed if it leads to the block, even while it is locked. One that
            // merely uses the block up is listed only when it can be used now.
            if (!leadsToIt(recipe->changeBlockID) && !(isOpen && takesIt)) continue;
            BlockInTown way{changer.Name(), changer.sign};
            way.materials = {recipe->materialBlockID1, recipe->materialBlockID2};
            way.product = recipe->changeBlockID;
            // Ready here means that this block can be put to use at once. A recipe that only makes
            // the block is never marked so, even with its materials at hand.
            way.isReady = isOpen && takesIt && recipe->HasMaterials();
            if (isOpen)
                way.go = [&changer, id = recipe->changeBlockID] {
                    OutGamePopupRequest::Request([&changer, id] { return Visit(changer, id); });
                };
            ways.push_back(way);
        }
    return ways;
}

// To the workshop that makes it.
static std::function<void()> WayTo(const std::string& blockID) {
    // Takes the first open way that makes exactly this block, as WaysFor also returns lower levels
    // and recipes that consume it. Without one the player just goes to the town.
    for (auto& way : WaysFor(blockID))
        if (way.product == blockID && way.go) return way.go;
    return [] { GameManager::GetManager()->GoOutGame(); };
}

// What the workshops will have done while the player is on the board.
static std::vector<InGameNoticeData> Notices() {
    std::vector<InGameNoticeData> notices;
    // Turns the seconds left into a point in time: 90 seconds left give a notice for 90 seconds
    // from now.
    auto add = [&](const std::vector<Finishing>& made, const char* textKey) {
        for (auto& [blockID, seconds] : made)
            notices.push_back({Instant(Instant::Now() + TimeSpan::FromSeconds(seconds)), "InGameNoticeItem_Blue",
                               BlockResourceResolver::GetResourceID(blockID),
                               TextHelper::GetFormatText(textKey, TextHelper::GetText("block_name_" + blockID)),
                               WayTo(blockID)});
    };
    add(BlockCreaterManager::Instance().GetProducingInfos(), "creater_complete");
    add(BlockChangerManager::Instance().GetProducingInfos(), "changer_complete");
    return notices;
}

// The variable exists only so that both functions are added at start. The second is added only if
// the first Add returns true.
static const bool connected = BlockInTown::ways.Add(WaysFor) && InGameNotice::underWay.Add(Notices);
