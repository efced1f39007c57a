#pragma once

#include "game/blocks/BlockComponentBase.h"
#include "game/core/AppEventLog.h"
#include "game/core/Hook.h"

// Lets the player sell a block from the inspector. It is paid at once, but stays, pale and still, until another block
// is selected: so long the player may keep it after all.
class SaleBlockComponent : public BlockComponentBase, public IOnSelect, public IOnDeselect {
    COMPONENT(SaleBlockComponent, BlockComponentBase)

public:
    void OnSelect() override;
    void OnDeselect() override;

    // Without the last producer of a kind the player would get stuck, so it stays.
    bool IsForSale() const;
    // Whether he has another one that makes as much; the board knows.
    inline static Hook<bool(const Block&)> hasAnother;

    virtual int GetSalePrice() const;
    void Sell();
    // The same, for what took a while to make, once the player has confirmed it.
    void AskSale();

private:
    void Initialize() override;
    void Freeze();
    void Thaw();
    void Cancel();
    void Complete();
    void SendSaleEvent(AppEventName event, int amount) const;

    enum class State { Unsold, Pending, Gone } state = State::Unsold;
    int paid = 0;
};

// The price counts for each of the items in the block.
class ItemSaleBlockComponent : public SaleBlockComponent {
    COMPONENT(ItemSaleBlockComponent, SaleBlockComponent)

public:
    int GetSalePrice() const override;
};
