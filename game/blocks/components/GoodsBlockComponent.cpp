#include "game/blocks/components/GoodsBlockComponent.h"

#include "engine/animation/Tween.h"
#include "game/core/TextHelper.h"
#include "game/economy/GoodsManager.h"
#include "game/ui/UIButtonController.h"

void GoodsBlockComponent::OnSelect() {
    auto inspector = BoardScene::inspector.Get();
    if (!inspector || !CanGetGoods()) return;
    std::string picture = NameOf(Info().goodsType);
    // Those of an event bear its name between "GAMBLE_POINT_" and "_01".
    if (Info().goodsType == UserGoodsKind::GamblePoint && block->ID().size() > 16)
        picture += "_" + block->ID().substr(13, block->ID().size() - 16);
    std::string text = fmt::format("{} <sprite name={}> {}", TextHelper::GetText("goods_get"), picture, Info().count);
    auto button =
        UIButtonController::MakeCommon(ButtonSize::MS, ButtonColor::Lime, nullptr, text, [this] { Collect(); });
    button->object->name = "Goods Button";
    inspector->AddButton(20, *button->object);
}

void GoodsBlockComponent::Collect() {
    if (!CanGetGoods() || !GoodsManager::Instance().AddGoods(Info().goodsType, Info().count)) return;
    taken = true;
    block->DisconnectGrid();
    Tween::Scale(*object, 0, 0.2f).Then([object = object] { object->Destroy(); });
}
