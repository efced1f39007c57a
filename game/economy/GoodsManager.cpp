#include "game/economy/GoodsManager.h"

#include "game/core/GameManager.h"
#include "game/core/SaveDataManager.h"
#include "game/ui/ShortMessage.h"

MODULE(GoodsManager)

static const char* const saveKey = "Main_Goods";

// What a new player begins with.
static const bool givesStartingGoods = [] {
    GameManager::sceneStarted.Add([](GameManager&) {
        auto& goods = GoodsManager::Instance();
        for (auto kind : {UserGoodsKind::Energy, UserGoodsKind::Coin, UserGoodsKind::Jewel})
            if (!goods.HasGoods(kind)) goods.AddGoods(kind, 100);
    });
    return true;
}();

static int CountIn(const std::map<UserGoodsKind, int>& counts, UserGoodsKind kind) {
    auto found = counts.find(kind);
    return found == counts.end() ? 0 : found->second;
}

static void ShowNotEnoughMessage(UserGoodsKind kind) {
    static const std::map<UserGoodsKind, std::string> texts{{UserGoodsKind::Energy, "guide_message_no_energy"},
                                                            {UserGoodsKind::Coin, "guide_message_no_coin"},
                                                            {UserGoodsKind::Jewel, "guide_message_no_jewel"}};
    if (auto text = texts.find(kind); text != texts.end()) ShortMessage::Refuse(text->second);
}

int GoodsManager::GetGoods(UserGoodsKind kind) const { return CountIn(counts, kind); }

void GoodsManager::SetGoods(UserGoodsKind kind, int count) {
    if (kind == UserGoodsKind::None) return;
    int before = std::exchange(counts[kind], count);
    if (before != count) changed[kind](before, count);
}

bool GoodsManager::AddGoods(UserGoodsKind kind, int amount) {
    int64_t sum = int64_t(GetGoods(kind)) + amount;
    if (sum < 0) {
        notEnough[kind]();
        return false;
    }
    SetGoods(kind, int(std::min<int64_t>(sum, INT32_MAX)));
    gained[kind](amount);
    return true;
}

bool GoodsManager::CanUseGoods(UserGoodsKind kind, int amount) {
    if (GetGoods(kind) >= amount) return true;
    notEnough[kind]();
    ShowNotEnoughMessage(kind);
    return false;
}

bool GoodsManager::UseGoods(UserGoodsKind kind, int amount) {
    if (!CanUseGoods(kind, amount)) return false;
    SetGoods(kind, GetGoods(kind) - amount);
    return true;
}

void GoodsManager::Save() { SaveDataManager::Instance().WriteRecord(saveKey, counts); }

void GoodsManager::Load() {
    std::map<UserGoodsKind, int> loaded;
    SaveDataManager::Instance().ReadRecord(saveKey, loaded);
    for (auto kind : EnumValues<UserGoodsKind>())
        if (int before = GetGoods(kind), now = CountIn(loaded, kind); before != now) changed[kind](before, now);
    counts = loaded;
}
