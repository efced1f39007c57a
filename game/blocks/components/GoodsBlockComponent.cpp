#include "game/blocks/components/GoodsBlockComponent.h"

#include "game/core/TextHelper.h"
#include "game/economy/GoodsManager.h"

void GoodsBlockComponent::OnSelect() {
    if (!BoardScene::inspector || !CanGetGoods()) return;
    std::string picture = NameOf(Info().goodsType);
    // Those of an event bear its name between "GAMBLE_POINT_" and "_01".
    if (Info().goodsType == UserGoodsKind::GamblePoint && block->ID().size() > 16)
        picture += "_" + block->ID().substr(13, block->ID().size() - 16);
    std::string text = fmt::format("{} <sprite name={}> {}", TextHelper::GetText("goods_get"), picture, Info().count);
    AddButton(20, "Goods Button", ButtonColor::Lime, text, [this] { Collect(); });
}

void GoodsBlockComponent::Collect() {
    if (!CanGetGoods() || !GoodsManager::Instance().AddGoods(Info().goodsType, Info().count)) return;
    taken = true;
    block->Vanish();
}
