#include "game/blocks/components/GoodsBlockComponent.h"

#include "game/blocks/BlockInfoManager.h"
#include "game/core/AppEventLog.h"
#include "game/core/TextHelper.h"
#include "game/economy/GoodsIconFlight.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/ui/UIManager.h"

REGISTER(GoodsBlockComponent)

void GoodsBlockComponent::OnSelect() {
    if (!BoardScene::inspector || !CanGetGoods()) return;
    std::string picture = NameOf(Info().goodsType);
    // Those of an event bear its name between "GAMBLE_POINT_" and "_01".
    if (Info().goodsType == UserGoodsKind::GamblePoint && block->ID().size() > 16)
        picture += "_" + block->ID().substr(13, block->ID().size() - 16);
    std::string text = fmt::format("{} <sprite name={}> {}", TextHelper::GetText("goods_get"), picture, Info().count);
    AddButton(20, "Goods Button", ButtonColor::Green, text, [this] { Collect(); });
}

void GoodsBlockComponent::Collect() {
    if (!CanGetGoods()) return;
    taken = true;
    const UserGoodsKind kind = Info().goodsType;
    auto display = UIGoodsDisplay::Find(kind);
    if (display && display->object->ActiveInTree()) FlyTo(*display); // which waits for them with the new count
    GoodsManager::Instance().AddGoods(kind, Info().count);
    AppEventLog::SendEarnVirtualCurrency(kind, Info().count, EarnPlacement::INGAME_BLOCK, EarnSource::INGAME);
    block->Vanish();
}

void GoodsBlockComponent::FlyTo(UIGoodsDisplay& display) const {
    UIGoodsDisplay::SetDisplayPause(display.GoodsType(), true);
    GoodsIconFlight icons;
    icons.kind = display.GoodsType();
    icons.count = std::max(1, BlockInfoManager::Instance().GetMergeChain().GetLevel(block->ID()));
    icons.from = object->WorldPosition();
    icons.to = display.IconPosition();
    icons.radius = 0.25f;
    icons.interval = 0.05f;
    icons.onFirstEnd = {&display, [&display] {
                            display.ApplyChangedValue();
                            UIGoodsDisplay::SetDisplayPause(display.GoodsType(), false);
                        }};
    GoodsIconFlight::Play(*UIManager::Instance(), std::move(icons));
}
