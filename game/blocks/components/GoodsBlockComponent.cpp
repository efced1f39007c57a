/*
 * Offers the goods of a block in the inspector and pays them out once. Button and double tap both
 * end in Collect, which checks again, since the block may have changed after the button was made.
 */
#include "game/blocks/components/GoodsBlockComponent.h"

#include "game/blocks/BlockInfoManager.h"
#include "game/core/AppEventName.h"
#include "game/core/TextHelper.h"
#include "game/economy/Earn.h"
#include "game/economy/GoodsIconFlight.h"

REGISTER(GoodsBlockComponent)

void GoodsBlockComponent::OnSelect() {
    if (!BoardScene::inspector || !CanGetGoods()) return;
    // The cut keeps the underscore: "GAMBLE_POINT_XMAS_01" has 20 characters, so substr(12, 5)
    // adds "_XMAS".
    std::string picture = NameOf(Info().goodsType);
    // Those of an event bear its name between "GAMBLE_POINT_" and "_01".
    if (Info().goodsType == UserGoodsKind::GamblePoint && block->ID().size() > 16)
        picture += block->ID().substr(12, block->ID().size() - 15);
    std::string text = fmt::format("{} <sprite name={}> {}", TextHelper::GetText("goods_get"), picture, Info().count);
    AddButton(20, "Goods Button", ButtonColor::Green, text, [this] { Collect(); });
}

void GoodsBlockComponent::Collect() {
    if (!CanGetGoods()) return;
    const UserGoodsKind kind = Info().goodsType;
    auto take = [this] {
        // From here on CanGetGoods is false, so a second tap earns nothing.
        taken = true;
        block->Vanish();
        return true;
    };
    const Earned won = Earn({.goods = {{kind, Info().count}}}, EarnPlacement::INGAME_BLOCK, take, EarnSource::INGAME);
    // A level below 1 is passed to the flight as 1.
    const int level = BlockInfoManager::Instance().GetMergeChain().GetLevel(block->ID());
    GoodsIconFlight::PlayTo(kind, std::max(1, level), object->WorldPosition(), std::make_shared<Earned>(won));
}
