/*
 * Two kinds of blocks that make the player wait, each driven by a countdown that is saved with the
 * block. A box stays closed until the player starts it, and one box opens at a time. A time lock
 * starts by itself and pauses while its block is parked or its wait state is unavailable. Both
 * hold back some of the block's abilities at first and let them go in Open or WakeUp.
 */
#include "game/blocks/components/TimedBlockComponents.h"

#include "game/blocks/BlockGuides.h"
#include "game/core/AppEventName.h"
#include "game/core/SaveDataManager.h"
#include "game/core/TextHelper.h"
#include "game/ui/UIManager.h"

REGISTER(BoxBlockComponent)
REGISTER(TimeLockBlockComponent)

static const auto Text = TextHelper::GetText;

BoxBlockComponent::BoxOpenState BoxBlockComponent::CurrentBoxState() const {
    // The timer is kept after it has run out: that is what tells an open box from a closed one.
    if (!opening.timer) return BoxOpenState::Closed;
    return opening.IsRunning() ? BoxOpenState::Opening : BoxOpenState::Open;
}

BoxBlockComponent* BoxBlockComponent::OpeningBox() {
    // Boxes without a grid are found as well, so one in the bag can block another on the board.
    auto found = std::ranges::find(all, BoxOpenState::Opening, &BoxBlockComponent::CurrentBoxState);
    return found == all.end() ? nullptr : *found;
}

void BoxBlockComponent::Initialize() {
    all.push_back(this);
    Raise(block->boxState);
    // This has to come before Continue: Open lets go of these three, and a hold placed after it
    // would keep an open box shut.
    Hold({&block->saleState, &block->createBlockState, &block->goodsBlockGetState}, 10);
    if (opening.timer) opening.Continue();
}

void BoxBlockComponent::BeginOpening() {
    // A box that has a timer is opening or open already and can't begin again.
    if (!block->boxState.IsAvailable() || opening.timer) return;
    auto other = OpeningBox();
    // Unless another box is opening, the start is saved at once. Otherwise the popup names that
    // box, with a text that depends on whether it is on a grid.
    if (!other) return SaveDataManager::Instance().SaveTogether([this] { opening.Begin(Info().openTime); });
    UIManager::Instance()->OpenPopup<UIPopupBoxOpenGuide>([&](UIPopupBoxOpenGuide& popup) {
        popup.SetTitle(Text("cant_open_box_title"));
        popup.SetPopup(Text(other->block->Grid() ? "cant_open_box_info" : "cant_open_box_info_inven"),
                       other->block->ID());
    });
}

void BoxBlockComponent::Open() {
    LetGo();
    // An open box no longer merges, while selling, creating and collecting are let go above.
    Lower(block->mergeState);
    auto& look = *block->GetSprite().GetBlockRenderInfo();
    look.AddSprite(block->ID() + "_open", BlockRenderLayer::Main);
    // The closed picture gets a count of -100, so that the open one takes its place.
    look.AddSpriteVisibleCount(-100, look.MainSprite(), BlockRenderLayer::Main);
}

void BoxBlockComponent::OnSelect() {
    auto inspector = BoardScene::inspector.Get();
    if (!inspector || !block->boxState.IsAvailable()) return;
    // A running countdown shows the time and an offer to end it, a closed box shows the start
    // button, and an open one adds nothing here.
    if (opening.IsRunning()) {
        opening.ShowTime(30, "expiry_time_info");
        opening.OfferEnd(40, "time_remove", Info().pricePerMinute, SpendItem::BLOCK_BOX_INSTANT, "Box Open With Jewel");
    } else if (!opening.timer) {
        AddButton(40, "Open Button", ButtonColor::Green, Text("box_open_start"), [this] { BeginOpening(); });
        inspector->SetText(30, Text(Info().closeInspectorTextKey));
    }
}

std::optional<ComponentSaveData> BoxBlockComponent::OnSave() {
    // A closed box has nothing to save, and without data it is closed again after loading.
    if (!opening.timer) return {};
    return ComponentSaveData{{{"BoxBlockComponent", ToText(*opening.timer)}}};
}

void BoxBlockComponent::OnLoad(const ComponentSaveData& data) {
    opening.Load(data.Read<CountdownTimer>("BoxBlockComponent"), Info().openTime);
}

void TimeLockBlockComponent::Initialize() {
    Hold({&block->createBlockState, &block->useItemState});
    auto& look = *block->GetSprite().GetBlockRenderInfo();
    look.AddSprite(block->ID() + "_asleep", BlockRenderLayer::Main);
    look.AddSpriteVisibleCount(-100, look.MainSprite(), BlockRenderLayer::Main);
    auto follow = [this](Block&) { FollowWaitState(); };
    // Both events lead to the same method, which looks at the state itself.
    block->waitState.enableEvent.Add(this, follow);
    block->waitState.disableEvent.Add(this, follow);
    // A loaded countdown goes on where a new block starts the full time.
    if (lock.timer)
        lock.Continue();
    else
        lock.Begin(block->GetBlockInfo().GetComponentInfo<TimeLockBlockInfo>()->unlockTime);
    // The events report changes alone, so the present state is applied once by hand.
    FollowWaitState();
}

void TimeLockBlockComponent::WakeUp() {
    LetGo();
    auto& look = *block->GetSprite().GetBlockRenderInfo();
    look.RemoveSprite(block->ID() + "_asleep", BlockRenderLayer::Main);
    // Makes up for the -100 of Initialize, so the two numbers must match.
    look.AddSpriteVisibleCount(100, look.MainSprite(), BlockRenderLayer::Main);
}

void TimeLockBlockComponent::FollowWaitState() {
    if (!lock.IsRunning()) return;
    // Either reason is enough to pause, and both must be gone to resume. A paused lock has to
    // count as running above, or it would never get here to resume.
    parked || !block->waitState.IsAvailable() ? lock.Pause() : lock.Resume();
}

void TimeLockBlockComponent::OnPause() {
    // Remembered apart from the wait state, so that an event of that state can't resume a parked
    // lock.
    parked = true;
    FollowWaitState();
}

void TimeLockBlockComponent::OnResume() {
    parked = false;
    FollowWaitState();
}

void TimeLockBlockComponent::OnSelect() {
    if (!lock.IsRunning()) return;
    lock.ShowTime(35, "time_lock_info");
    // The remaining time is shown even while the lock is held up, but ending it early isn't
    // offered then.
    if (block->waitState.IsAvailable())
        lock.OfferEnd(45, "time_remove", block->GetBlockInfo().GetComponentInfo<TimeLockBlockInfo>()->pricePerMinute);
}

std::optional<ComponentSaveData> TimeLockBlockComponent::OnSave() {
    if (!lock.timer) return {};
    return ComponentSaveData{{{"TimeLockBlockComponent", ToText(*lock.timer)}}};
}

void TimeLockBlockComponent::OnLoad(const ComponentSaveData& data) {
    lock.Load(data.Read<CountdownTimer>("TimeLockBlockComponent"),
              block->GetBlockInfo().GetComponentInfo<TimeLockBlockInfo>()->unlockTime);
}
