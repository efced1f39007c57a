#include "game/board/InGameHints.h"

#include "game/blocks/components/FocusBlockComponent.h"
#include "game/board/InGameGrid.h"
#include "game/board/InGameInventory.h"
#include "game/core/SystemUserSetting.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/UserLevelManager.h"
#include "game/ui/UIManager.h"

void InGameHintModule::Play() {
    Stop();
    playing = StartRoutine(PlayAndReset());
}

Routine InGameHintModule::PlayAndReset() {
    co_await PlayRoutine();
    Reset();
}

void InGameHintModule::Stop() {
    if (!IsPlaying()) return;
    playing.Stop();
    Reset();
}

void InGameHintPlayer::Created() {
    controls.inGame.press.performed.Add(this, [this](Vec2) { StopHints(); });
    controls.inGame.press.canceled.Add(this, [this](Vec2) { RestartHints(); });
}

void InGameHintPlayer::Enabled() {
    controls.Enable();
    RestartHints();
}

void InGameHintPlayer::Disabled() {
    controls.Disable();
    StopHints();
}

void InGameHintPlayer::StopHints() {
    waiting.Stop();
    if (current) current->Stop();
    current = nullptr;
}

void InGameHintPlayer::RestartHints() {
    StopHints();
    if (object->ActiveInTree()) waiting = StartRoutine(WaitAndPlay());
}

Routine InGameHintPlayer::WaitAndPlay() {
    for (;;) {
        co_await Seconds(waitTime);
        if (!SystemUserSetting::Instance().GetHint() || UIManager::Instance()->IsOpenPopup()) continue;
        const auto modules = object->AllBelow<InGameHintModule>();
        const auto next = std::ranges::find_if(modules, [](auto module) { return module->CanPlay(); });
        if (next == modules.end()) continue;
        current = *next;
        current->Play();
        co_await Until([this] { return !current || !current->IsPlaying(); });
    }
}

static GridMap& Map() { return BoardScene::grid->GetGridMap(); }

void InGameHintMergeModule::Started() {
    Map().blockAddEvent.Add(this, [this](Block& block, BlockAddCause) {
        // Those that the scene begins with are no news.
        if (dynamic_cast<InGameGrid&>(*BoardScene::grid).IsLoaded()) recentBlockIDs.push_back(block.ID());
    });
}

bool InGameHintMergeModule::CanPlay() {
    for (; !recentBlockIDs.empty(); recentBlockIDs.pop_back())
        if (PickPair(recentBlockIDs.back())) return true;
    return std::ranges::any_of(Map().Blocks(), [this](auto& entry) { return PickPair(entry.block->ID()); });
}

// At least one of them has to go to the other.
bool InGameHintMergeModule::PickPair(const std::string& blockID) {
    first = nullptr;
    for (Block* block : Map().GetBlocks(blockID)) {
        if (!block->mergeState.IsAvailable()) continue;
        if (!first) {
            first = block;
        } else if (first->moveState.IsAvailable() || block->moveState.IsAvailable()) {
            second = block;
            return true;
        }
    }
    return false;
}

void InGameHintMergeModule::Lean(bool on) {
    for (auto [block, other] : {std::pair(first, second), std::pair(second, first)})
        if (block && (!on || block->moveState.IsAvailable()))
            block->object->Get<FocusBlockComponent>()->LeanTo(on ? other.Get() : nullptr);
}

Routine InGameHintMergeModule::PlayRoutine() {
    SoundManager::PlayEffect(SoundId::EFFECT_help);
    for (int times = 0; times < 3; ++times) {
        Lean(true);
        co_await Seconds(0.4);
        Lean(false);
        co_await Seconds(0.3);
    }
}

Routine InGameHintSwellModule::PlayRoutine() {
    swollen = Target();
    if (!swollen) co_return;
    swelling = Tween::Scale(*swollen, 1.12f, 0.25f).Yoyo(4);
    co_await Seconds(1);
}

void InGameHintSwellModule::Reset() {
    if (swelling) swelling->Stop();
    swelling.reset();
    if (swollen) swollen->scale = {1, 1};
}

bool InGameHintInventoryModule::CanPlay() {
    auto bag = dynamic_cast<InGameInventory*>(BoardScene::inventory.Get());
    return bag && bag->object->ActiveInTree() && bag->CanAdd() && Map().FindEmptyGridPoints({0, 0}, 1).empty();
}

SceneObject* InGameHintInventoryModule::Target() const {
    auto bag = dynamic_cast<InGameInventory*>(BoardScene::inventory.Get());
    return bag ? bag->object : nullptr;
}

bool InGameHintLevelModule::CanPlay() {
    return UserLevelManager::Instance().CanLevelUp(GoodsManager::Instance().GetGoods(UserGoodsKind::Exp));
}

SceneObject* InGameHintLevelModule::Target() const {
    auto display = UIManager::GetGoodsDisplay(UserGoodsKind::Exp);
    return display ? display->object : nullptr;
}
