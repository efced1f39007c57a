/*
 * Ties a component to its block from creation to destruction. Created enters it in the block's
 * registry, where a refused one destroys itself at once; the others initialise there or in
 * Started. Raise keeps a ledger of what the component has added to the block's states. Lower, Hold
 * and Cover go through it, and Destroyed uses it to take the sums back.
 */
#include "game/blocks/BlockComponentBase.h"

#include "game/core/TextHelper.h"
#include "game/ui/ShortMessage.h"

REGISTER(BlockComponentBase)

static const ComponentType& Family(const ComponentType& type) {
    // Climbs to the ancestor directly below BlockComponentBase: for B derived from A derived from
    // BlockComponentBase it gives A. The type has to derive from BlockComponentBase, or the climb
    // runs past the root.
    return type.base == &BlockComponentBase::StaticType() ? type : Family(*type.base);
}

bool BlockActionRegistry::Register(BlockComponentBase& component) {
    if (HasComponentType(Family(component.Type()))) return false;
    components.push_back(&component);
    return true;
}

bool BlockActionRegistry::HasComponentType(const ComponentType& type) const {
    return std::ranges::any_of(components, [&](auto component) { return component->Type().Is(type); });
}

void BlockComponentBase::Created() {
    block = object->Get<Block>();
    accepted = block->SubscriptionManager().Register(*this);
    if (!accepted) return DestroyNow();
    if (InitTiming() == ComponentInitTiming::Created) InitializeOnce();
}

void BlockComponentBase::Started() { InitializeOnce(); }

void BlockComponentBase::InitializeOnce() {
    // The flag is set before the call, so an Initialize that throws isn't tried again, yet
    // Deinitialize still follows in Destroyed.
    if (!std::exchange(initialized, true)) Initialize();
}

void BlockComponentBase::Destroyed() {
    if (!accepted) return;
    block->SubscriptionManager().Unregister(*this);
    if (initialized) Deinitialize();
    // The states of a block that goes as a whole concern nobody any more.
    if (!block->IsGone())
        for (auto& [state, by] : raised) state->Subtract(by);
}

void BlockComponentBase::Raise(BlockState& state, int by) {
    // One sum per state: a raise by 1 and a hold by 100 leave -99, which Destroyed then subtracts.
    raised[&state] += by;
    state.Add(by);
}

void BlockComponentBase::Hold(const std::vector<BlockState*>& states, int by) {
    for (BlockState* state : states) {
        Lower(*state, by);
        held.emplace_back(state, by);
    }
}

void BlockComponentBase::LetGo() {
    // The list is emptied first, so a second call gives nothing back twice.
    for (auto& [state, by] : std::exchange(held, {})) Raise(*state, by);
}

void BlockComponentBase::Cover() {
    Hold({&block->saleState, &block->goodsBlockGetState, &block->createBlockState, &block->questAndMaterialState,
          &block->useInventoryState, &block->boxState, &block->selectBoxState, &block->conditionLockState,
          &block->changeByEnergyState},
         100);
    // Not part of the hold: LetGo gives the nine states above their hundred back, while this one
    // stays raised until the component ends.
    Raise(block->decoState, 100);
}

void BlockComponentBase::ShowMessage(const std::string& textKey) const {
    Vec2 above = object->WorldPosition() + Vec2{0, 0.3f};
    ShortMessage::Show(TextHelper::GetText(textKey), 36, 2).SetWorldPosition(above);
}

void BlockComponentBase::RefreshInspector() const {
    if (auto inspector = BoardScene::inspector.Get(); inspector && inspector->IsConnectBlock(*block))
        inspector->Refresh();
}

UIButtonController& BlockComponentBase::AddButton(int priority, const std::string& name, ButtonColor color,
                                                  const std::string& text, std::function<void()> action) const {
    auto& button = *UIButtonController::MakeCommon(ButtonSize::MS, color, nullptr, text, {this, std::move(action)});
    button.object->name = name;
    BoardScene::inspector->AddButton(priority, *button.object);
    return button;
}
