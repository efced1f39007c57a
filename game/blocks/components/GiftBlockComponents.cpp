/*
 * Lets some merges bring an extra wrapped block, and runs the wrapping until it is opened or
 * becomes a coin. After its conditions are met, a merge has the block delivered and hands over
 * timer, price and film offer, which must arrive before the next frame, as the wrapping otherwise
 * removes itself. From then on the timer governs everything: it ends the offer when it runs out,
 * and while it is paused for a film it holds back the other ways out.
 */
#include "game/blocks/components/GiftBlockComponents.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/base/Random.h"
#include "game/blocks/BlockFactory.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/core/AppEventName.h"
#include "game/core/Features.h"
#include "game/core/GameManager.h"
#include "game/core/SaveDataManager.h"
#include "game/core/TextHelper.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/Pay.h"
#include "game/platform/RewardVideo.h"
#include "game/platform/SoundManager.h"
#include "game/ui/Effect.h"
#include "game/ui/UIManager.h"

MODULE(GiftDecoUserData)

MEMBERS(GiftDecoInfo, timer, jewelPrice, adAvailable)

REGISTER(CreateGiftBlockComponent)
REGISTER(GiftDecoBlockComponent)

static const auto Text = TextHelper::GetText;

// A gift made 9 seconds ago still blocks the next one, one made 10 seconds ago doesn't.
bool GiftDecoUserData::IsCreatedRecently() const { return (Instant::Now() - *lastCreation).TotalSeconds() < 10; }

// The fifth film opening of the day reaches the limit; later gifts are then made without a film
// offer.
bool GiftDecoUserData::IsAdLimitReached() const { return adOpenings->Get() >= 5; }

void CreateGiftBlockComponent::OnMergeSuccess(Block& made) {
    auto& gifts = GiftDecoUserData::Instance();
    const auto& its = *block->GetBlockInfo().GetComponentInfo<CreateGiftInfo>();
    // Settled once at creation and stored with the gift, so reaching the limit later doesn't take
    // the offer from gifts already lying there.
    const bool hasFilm = its.isAD && !gifts.IsAdLimitReached();
    // The roll comes last, so a random number is drawn only if nothing else forbids the gift. A
    // kind that opens by film alone is left out once the films are used up.
    if (!Features::isQuestCleared("Q_001_20") || gifts.IsCreatedRecently() ||
        GiftDecoBlockComponent::GiftDecoCount() >= GiftDecoBlockComponent::GiftDecoMaxCount ||
        (its.IsAdOnly() && !hasFilm) || Random::Shared().Range(0, 100) > its.percentage)
        return;
    // Without an empty cell the body never runs and nothing is recorded, so the next merge may try
    // again at once.
    for (GridPoint cell : made.Grid()->GetGridMap().GetEmptyGridPoints(*made.GetGridPoint(), 1)) {
        Block* gift = BlockFactory::CreateBlockWithDelivery(made.object->WorldPosition(), its.createBlockID, cell,
                                                            BlockAddCause::None, {DecoType::Gift});
        if (!gift) return;
        // Must happen in this same frame, before Watch looks for the info. It also relies on
        // DecoType::Gift having put the component on the block.
        gift->object->Get<GiftDecoBlockComponent>()->SetGiftDecoInfo(
            {CountdownTimer(its.deleteSecond), its.openJewel, hasFilm});
        gifts.RecordCreation();
        SoundManager::PlayEffect(SoundId::EFFECT_gift_appear);
        AppEventLog::SendEventAction(
            AppEventName::GIFT_APPEAR, gift->ID(),
            {{"energy", std::to_string(GoodsManager::Instance().GetGoods(UserGoodsKind::Energy))}});
    }
}

void GiftDecoBlockComponent::Initialize() {
    // Counts the living wrappings, which CreateGiftBlockComponent compares with GiftDecoMaxCount.
    ++count;
    Cover();
    Lower(block->mergeState, 100);
    Lower(block->waitState, 100);
    block->UIRoot().SetForcedActive(false);
    block->GetSprite().GetBlockRenderInfo()->AddSprite("DECO_GIFT", BlockRenderLayer::Deco);
    block->GetSprite().object->Add<AnimationPlayer>().Play("Bounce");
    StartRoutine(Watch());
}

void GiftDecoBlockComponent::Deinitialize() {
    // Comes before the early return, because a gift that vanishes with its block must free its
    // place in the count too.
    --count;
    if (block->IsGone()) return;
    block->UIRoot().SetSmoothActive(true);
    block->GetSprite().GetBlockRenderInfo()->RemoveSprite("DECO_GIFT", BlockRenderLayer::Deco);
    auto bounce = block->GetSprite().object->Get<AnimationPlayer>();
    // Back to the start of the clip first, or the sprite could stay in the middle of a bounce.
    bounce->Rewind();
    bounce->Destroy();
}

Routine GiftDecoBlockComponent::Watch() {
    // The info is set only after the block has been built, or by OnLoad, so it can't be expected
    // yet in Initialize.
    co_await NextFrame();
    // Nobody has said what it costs.
    if (!info) {
        DestroyNow();
        co_return;
    }
    while (!info->timer.IsFinished()) co_await Seconds(1);
    // The timer is looked at once a second, so the coin can come up to about a second late.
    TurnIntoCoin();
}

void GiftDecoBlockComponent::OnSelect() {
    auto inspector = BoardScene::inspector.Get();
    if (!inspector || !CanOpen()) return;
    inspector->SetTitle(1000, Text("gift_deco_title"));
    inspector->SetExpiryTime(1000, info->timer, Text("gift_deco_info"));
    UIButtonController::Make("UIButton_GiftDelete", &inspector->VolatilityRoot(), "",
                             {this, [this] { AskToThrowAway(); }});
    // The two offers are independent: a gift can show both buttons, and a price of 0 leaves out
    // the one for jewels.
    if (info->adAvailable)
        AddButton(1000, "Film Button", ButtonColor::Green, RewardVideo::PriceText(" "),
                  [this] { StartRoutine(OpenWithAd()); });
    if (info->jewelPrice > 0)
        AddButton(1000, "Jewel Button", ButtonColor::Blue,
                  Text("gift_get_jewel") + " " + Price{UserGoodsKind::Jewel, info->jewelPrice}.ToText(),
                  [this] { AskForJewels(); });
}

// While a film is on, time stands still and nothing else can be done with it.
bool GiftDecoBlockComponent::CanOpen() const {
    return info && block->GetGridPoint() && !info->timer.IsPaused() && !info->timer.IsFinished();
}

Routine GiftDecoBlockComponent::OpenWithAd() {
    // Asked again, since the time may have run out between showing the button and pressing it.
    if (!CanOpen()) co_return;
    if (!RewardVideo::isReady()) {
        ShowMessage("ads_not_ready");
        co_return;
    }
    // From here CanOpen is false and TurnIntoCoin returns early, so the gift can't be lost or
    // opened twice during the film.
    info->timer.Pause();
    auto watched = co_await RewardVideo::show("GIFT_DECO_BLOCK_COMPONENT");
    // Before the result is looked at, so that the countdown also goes on after a film that was
    // broken off.
    info->timer.Resume();
    RefreshInspector();
    if (!*watched) co_return;
    // The count and the opening belong together and are handed over as one step.
    SaveDataManager::Instance().SaveTogether([this] {
        GiftDecoUserData::Instance().CountAdOpen();
        Open(BubbleGetKind::ADS);
    });
    AppEventLog::SendEventAction(AppEventName::GIFT_BUY_ADS, block->ID());
}

void GiftDecoBlockComponent::AskForJewels() {
    const Price price{UserGoodsKind::Jewel, info->jewelPrice};
    // Only an early look, so that nobody is asked about a price they can't pay. The payment itself
    // waits for the answer.
    if (!GoodsManager::Instance().CanUseGoods(price.kind, price.amount)) return;
    Question question(Text("can_you_buy"), "gift_get_jewel");
    question.title = "gift_deco_title";
    question.picture = BlockResourceResolver::GetResourceID(block->ID());
    question.price = price.ToText();
    UIManager::Instance()->Ask(question, {this, [this] { OpenWithJewels(); }});
}

void GiftDecoBlockComponent::OpenWithJewels() {
    const Price price{UserGoodsKind::Jewel, info->jewelPrice};
    auto open = [this] {
        // The timer may have run out while the question was open. Returning false tells Pay that
        // nothing was opened.
        if (!CanOpen()) return false;
        Open(BubbleGetKind::JEWEL);
        return true;
    };
    if (Pay(price, SpendItem::GET_WRAP_BLOCK, open))
        AppEventLog::SendEventAction(AppEventName::GIFT_BUY_JEWEL, block->ID(), {{"val", 1}, {"val2", price.amount}});
}

// The end of both the film and the jewel way: the wrapping goes, the block stays.
void GiftDecoBlockComponent::Open(BubbleGetKind by) {
    UserInfoSaveData::Instance().CountBubbleGet(by);
    ShowEffect("fx_GiftOpen", object->WorldPosition());
    SoundManager::PlayEffect(SoundId::EFFECT_gift_open);
    DestroyNow();
    block->Bounce();
    block->InspectorSetBlock();
}

void GiftDecoBlockComponent::AskToThrowAway() {
    Question question(Text("gift_throw_ask"), "gift_throw");
    question.title = "gift_deco_title";
    question.no = "sell_cancel";
    question.picture = block->ID();
    UIManager::Instance()->Ask(question, {this, [this] { TurnIntoCoin(); }});
}

void GiftDecoBlockComponent::TurnIntoCoin() {
    auto cell = block->GetGridPoint();
    // Reached from the countdown and from the player's answer, so it checks for itself. An answer
    // given during a film has no effect.
    if (!cell || info->timer.IsPaused()) return;
    SaveDataManager::Instance().SaveTogether([&] {
        // The cell was copied above because the block gives it up here, and the coin needs it
        // empty.
        block->Vanish();
        BlockFactory::CreateBlock("COIN_01", *cell, BlockAddCause::None)->Bounce();
    });
    SoundManager::PlayEffect(SoundId::EFFECT_object_pop);
}

std::optional<ComponentSaveData> GiftDecoBlockComponent::OnSave() {
    // Without info there is no offer to restore, so nothing is written.
    if (!info) return {};
    return ComponentSaveData{{{"GiftDecoBlockComponent", ToText(*info)}}};
}

// The game may have ended during a film.
void GiftDecoBlockComponent::OnLoad(const ComponentSaveData& data) {
    info = data.Read<GiftDecoInfo>("GiftDecoBlockComponent");
    // A timer left paused would keep CanOpen false and Watch waiting, and the gift could neither
    // be opened nor run out.
    if (info) info->timer.Resume();
}
