/*
 * Keeps a stock of event points inside a block on the board. Points come in through AddCount and
 * go out through a double tap, which puts one down as a block of its own on a free cell nearby.
 * Each change of the number goes through SetCount, so the extra picture and the figure agree with
 * it. Saving writes the number alone, and loading brings it back into range before it is shown.
 */
#include "game/events/doors/GamblePointBoxBlockComponent.h"

#include "game/blocks/BlockFactory.h"
#include "game/core/GoodsIconHelper.h"
#include "game/core/TextHelper.h"
#include "game/economy/GoodsIconFlight.h"
#include "game/events/doors/GambleEventManager.h"
#include "game/platform/NativeManager.h"
#include "game/platform/SoundManager.h"
#include "game/ui/ShortMessage.h"
#include "game/ui/UIManager.h"

REGISTER(GamblePointBoxBlockComponent)
REGISTER(GamblePointTarget)

static constexpr const char* savedAs = "GamblePointBoxBlockComponent";

static GambleEventManager& Doors() { return GambleEventManager::Instance(); }

void GamblePointBoxBlockComponent::Initialize() {
    Lower(block->useInventoryState); // he doesn't fit into the bag
    SetCount(count);
}

// The field look holds the suffix of the extra sprite that lies there now. The main sprite's
// visible count changes only between the usual look and a special one. When a full box is loaded,
// "_empty" gives way to "_full" and the main sprite isn't hidden a second time.
void GamblePointBoxBlockComponent::SetCount(int to) {
    count = to;
    auto& shown = *block->GetSprite().GetBlockRenderInfo();
    const std::string next = count == 0 ? "_empty" : count == most ? "_full" : "";
    if (look != next) {
        if (!look.empty()) shown.RemoveSprite(block->ID() + look, BlockRenderLayer::Main);
        if (!next.empty()) shown.AddSprite(block->ID() + next, BlockRenderLayer::Main);
        if (look.empty() != next.empty())
            shown.AddSpriteVisibleCount(next.empty() ? 100 : -100, shown.MainSprite(), BlockRenderLayer::Main);
        look = next;
    }
    shown.RemoveText("GambleCountValue", BlockRenderLayer::Front1);
    const char* format = count == most ? "<color=red>{}</color>" : "{}";
    shown.AddText({"GambleCountValue", fmt::format(fmt::runtime(format), count), "BlockText_Nested"},
                  BlockRenderLayer::Front1);
}

bool GamblePointBoxBlockComponent::AddCount(Vec2 from) {
    if (count >= most) return false;
    SetCount(count + 1);
    // Only the step from 99 to 100 gets here with a full box, so the message comes once for each
    // filling.
    if (count == most)
        ShortMessage::Show(
            TextHelper::GetText("gambleevent_block_full_help_" + Doors().UserGambleEventInfo().resourceID), 36, 2)
            .SetFullScreenMode(ShortMessage::Bottom);
    GoodsIconFlight point;
    point.picture = GoodsIconHelper::GetGoodsIcon(UserGoodsKind::GamblePoint);
    point.from = from;
    point.to = object->WorldPosition();
    point.radius = 0.25f;
    // The number has risen already when the flight begins. Its end brings only the sound and the
    // bounce.
    point.onEnd = {this, [this] {
                       SoundManager::PlayEffect(SoundId::EFFECT_acorn_point);
                       block->Bounce();
                   }};
    GoodsIconFlight::Play(*UIManager::Instance(), std::move(point));
    return true;
}

void GamblePointBoxBlockComponent::OnDoubleTab() {
    const auto cell = block->GetGridPoint();
    if (!Doors().IsOn() || count == 0 || !cell) return;
    const auto free = block->Grid()->GetGridMap().GetEmptyGridPoints(*cell, 1);
    if (free.empty()) {
        ShowMessage("guide_message_board_full");
        NativeManager::HapticVibrate(HapticType::LightImpact);
        return;
    }
    // The number falls only if the block was created, so a failed delivery costs no point.
    if (BlockFactory::CreateBlockWithDelivery(object->WorldPosition(), Doors().PointID(), free[0], BlockAddCause::None))
        SetCount(count - 1);
}

int GamblePointBoxBlockComponent::CountIn(const ComponentSaveData& saved) {
    // A missing value counts as 0, and 250 would become 100. SetCount compares with exactly 0 and
    // most, so a number outside them would get the wrong look.
    return std::clamp(saved.Read<int>(savedAs).value_or(0), 0, most);
}

std::optional<ComponentSaveData> GamblePointBoxBlockComponent::OnSave() {
    return ComponentSaveData{{{savedAs, std::to_string(count)}}};
}

void GamblePointBoxBlockComponent::OnLoad(const ComponentSaveData& data) { SetCount(CountIn(data)); }
