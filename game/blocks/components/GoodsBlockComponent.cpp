#include "game/blocks/components/GoodsBlockComponent.h"

#include "game/blocks/BlockInfoManager.h"
#include "game/core/GoodsIconHelper.h"
#include "game/core/TextHelper.h"
#include "game/economy/Earn.h"
#include "game/economy/GoodsIconFlight.h"
#include "game/economy/RewardIcons.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/ui/UIManager.h"

REGISTER(GoodsBlockComponent)

void GoodsBlockComponent::OnSelect() {
    if (!BoardScene::inspector || !CanGetGoods()) return;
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
        taken = true;
        block->Vanish();
        return true;
    };
    const Earned won = Earn({.goods = {{kind, Info().count}}}, EarnPlacement::INGAME_BLOCK, take, EarnSource::INGAME);
    auto display = UIGoodsDisplay::Find(kind);
    if (display && display->object->ActiveInTree()) FlyTo(*display, won);
}

void GoodsBlockComponent::FlyTo(UIGoodsDisplay& display, const Earned& won) const {
    GoodsIconFlight icons;
    icons.picture = GoodsIconHelper::GetGoodsIcon(display.GoodsType());
    icons.count = std::max(1, BlockInfoManager::Instance().GetMergeChain().GetLevel(block->ID()));
    icons.from = object->WorldPosition();
    icons.to = display.IconPosition();
    icons.radius = 0.25f;
    icons.interval = 0.05f;
    icons.onFirstEnd = {&display, [&display] { display.ApplyChangedValue(); }};
    icons.onEnd = {&display, [won] {}}; // so long its counter waits
    GoodsIconFlight::Play(*UIManager::Instance(), std::move(icons));
}
