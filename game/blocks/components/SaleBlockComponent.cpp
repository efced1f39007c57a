/*
 * Sells blocks in two steps, so that a sale can be taken back. Sell pays and moves the state from
 * Unsold to Pending, in which the block is frozen. From there Cancel returns the coins and leads
 * back to Unsold, while OnDeselect leads through Complete to Gone. OnSelect offers the button that
 * fits the state, and for blocks of a high grade AskSale comes before Sell.
 */
#include "game/blocks/components/SaleBlockComponent.h"

#include "game/blocks/components/CreateBlockComponent.h"
#include "game/blocks/components/ItemBlockComponent.h"
#include "game/core/AppEventName.h"
#include "game/core/Features.h"
#include "game/core/SaveDataManager.h"
#include "game/core/TextHelper.h"
#include "game/economy/GoodsIconFlight.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/ui/UIManager.h"

REGISTER(SaleBlockComponent)
REGISTER(ItemSaleBlockComponent)

static const auto Text = TextHelper::GetText;

void SaleBlockComponent::Initialize() {
    const std::string& quest = block->GetBlockInfo().FindComponentInfo<SaleBlockInfo>()->openQuestID;
    if (quest.empty() || Features::isQuestCleared(quest)) Raise(block->saleState);
}

bool SaleBlockComponent::IsForSale() const {
    auto& info = block->GetBlockInfo();
    // A block with CreateBlockInfo_Delete doesn't count as a producer here, so it may go without
    // another one.
    const bool isProducer =
        info.FindComponentInfo<CreateBlockInfo>() && !info.GetComponentInfo<CreateBlockInfo_Delete>();
    return block->saleState.IsAvailable() && (!isProducer || hasAnother(*block));
}

// Presents that have been taken out of it are paid for already.
int SaleBlockComponent::GetSalePrice() const {
    const int price = block->GetBlockInfo().FindComponentInfo<SaleBlockInfo>()->price;
    // Fractions are dropped: a price of 25 with half of it left gives 12.
    return int(float(price) * CreateBlockComponent::ShareLeftIn(*block));
}

int ItemSaleBlockComponent::GetSalePrice() const {
    auto item = object->Get<ItemBlockComponent>();
    // The fraction is dropped before multiplying, so three items at 12.5 bring 36, not 37. A block
    // without an item component counts as one.
    return SaleBlockComponent::GetSalePrice() * (item ? item->NestedCount() : 1);
}

void SaleBlockComponent::OnSelect() {
    auto inspector = BoardScene::inspector.Get();
    // Freeze leaves saleState alone, so a sold block gets past this line to its cancel button.
    if (!inspector || state == State::Gone || !block->saleState.IsAvailable()) return;
    if (state == State::Pending) {
        inspector->SetText(10000, Text("sell_cancel_info"));
        // Before the new button is added, or that would be cleared too.
        inspector->ClearButtons();
        AddButton(10000, "Sale Cancel Button", ButtonColor::Green, Text("sell_cancel"), [this] { Cancel(); });
        return;
    }
    if (!IsForSale()) return;
    // For the label alone: Sell works the price out again when it is pressed.
    const int price = GetSalePrice();
    bool ask = block->GetBlockInfo().grade >= BlockGrade::Rare;
    AddButton(10, "Sale Button", ButtonColor::Sand,
              price > 0 ? fmt::format("{} <sprite name=Coin>\u00A0{}", Text("sell"), price) : Text("remove"),
              [=, this] { ask ? AskSale() : Sell(); });
}

void SaleBlockComponent::AskSale() {
    if (state != State::Unsold || !IsForSale()) return;
    Question question(Text("sell_ask"), "sell");
    question.title = "sell";
    question.no = "sell_cancel";
    UIManager::Instance()->Ask(question, {this, [this] { Sell(); }});
}

void SaleBlockComponent::Sell() {
    // Another finger may have put it into the bag while the player was asked.
    if (state != State::Unsold || !IsForSale() || !block->GetGridPoint()) return;
    // Remembered, so that Cancel takes back exactly what was paid, whatever the price would be by
    // then.
    paid = GetSalePrice();
    const auto waiting = std::make_shared<WaitingCounters>(std::vector{UserGoodsKind::Coin});
    // Freeze withdraws saveState in the same step that adds the coins, so that a save doesn't hold
    // both the coins and the block.
    SaveDataManager::Instance().SaveTogether([this] {
        GoodsManager::Instance().AddGoods(UserGoodsKind::Coin, paid);
        state = State::Pending;
        Freeze();
    });
    // One coin is passed on as 1, more as 2, and a block that was merely removed sends nothing.
    if (paid > 0) GoodsIconFlight::PlayTo(UserGoodsKind::Coin, std::min(paid, 2), object->WorldPosition(), waiting);
    SendSaleEvent(AppEventName::SELL_BLOCK, paid);
    // While a confirmation was open, the player may have touched something else.
    auto inspector = BoardScene::inspector.Get();
    // If the inspector still shows the block, the cancel button appears. Otherwise no later
    // deselection can be relied on to finish the sale, so it is finished here.
    inspector && inspector->IsConnectBlock(*block) ? OnSelect() : Complete();
}

// It doesn't do, merge or count for anything, and isn't saved any more.
void SaleBlockComponent::Freeze() {
    // Thaw undoes these steps in reverse order. Whatever is added here needs its counterpart
    // there.
    block->OnPause();
    block->GetSprite().object->Get<SmoothActiver>()->SetActiveAlpha(0.4f);
    block->UIRoot().SetSmoothActive(false);
    Hold({&block->saveState, &block->mergeState, &block->moveState, &block->questAndMaterialState,
          &block->createBlockState, &block->useItemState, &block->goodsBlockGetState, &block->selectBoxState,
          &block->changeByEnergyState, &block->repairState},
         100);
}

void SaleBlockComponent::Thaw() {
    LetGo();
    block->UIRoot().SetSmoothActive(true);
    block->GetSprite().object->Get<SmoothActiver>()->SetActiveAlpha(1);
    block->OnResume();
}

void SaleBlockComponent::Cancel() {
    if (state != State::Pending) return;
    SaveDataManager::Instance().SaveTogether([this] {
        // Leaving here changes neither state nor holds, so the block remains sold and the button
        // can be pressed again.
        if (!GoodsManager::Instance().UseGoods(UserGoodsKind::Coin, paid)) return;
        state = State::Unsold;
        Thaw();
    });
    if (state == State::Pending) return; // without the coins he may fetch some: so long it stays as it is
    if (auto inspector = BoardScene::inspector.Get()) inspector->Refresh();
    SendSaleEvent(AppEventName::SELL_BLOCK_CANCEL, -paid);
}

void SaleBlockComponent::OnDeselect() {
    // An unsold block, or one whose sale was cancelled, is left as it is.
    if (state == State::Pending) Complete();
}

void SaleBlockComponent::Complete() {
    // Set before the block vanishes, so that a deselection caused by that doesn't complete the
    // sale again.
    state = State::Gone;
    block->Vanish();
    SendSaleEvent(AppEventName::SELL_BLOCK_DESTROY, 0);
}

void SaleBlockComponent::SendSaleEvent(AppEventName event, int amount) const {
    // The unique ID links the events of one block, as in "EXP_01(57)". The last event adds 0,
    // because the coins were reported with the sale.
    AppEventLog::SendEventAction(event, fmt::format("{}({})", block->ID(), block->UniqueID()),
                                 {{"goods", "Coin"},
                                  {"current", std::to_string(GoodsManager::Instance().GetGoods(UserGoodsKind::Coin))},
                                  {"add", std::to_string(amount)}});
}
