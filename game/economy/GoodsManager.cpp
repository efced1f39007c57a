/*
 * Keeps a count for each goods name and tells listeners when one changes, grows or falls short.
 * AddGoods and UseGoods both write through SetGoods, which passes real changes to Tell and its
 * queue. UseGoods asks CanUseGoods first, and a refusal there calls the not-enough listeners. Load
 * goes round SetGoods and calls the change listeners itself.
 */
#include "game/economy/GoodsManager.h"

#include "game/core/GameManager.h"
#include "game/ui/ShortMessage.h"
#include "game/ui/UIManager.h"

MODULE(GoodsManager)

static int CountIn(const std::map<std::string, int>& counts, UserGoodsKind kind) {
    auto found = counts.find(NameOf(kind));
    return found == counts.end() ? 0 : found->second;
}

static void ShowNotEnoughMessage(UserGoodsKind kind) {
    static const std::map<UserGoodsKind, std::string> texts{{UserGoodsKind::Energy, "guide_message_no_energy"},
                                                            {UserGoodsKind::Coin, "guide_message_no_coin"},
                                                            {UserGoodsKind::Jewel, "guide_message_no_jewel"}};
    if (auto text = texts.find(kind); text != texts.end()) ShortMessage::Refuse(text->second);
}

int GoodsManager::GetGoods(UserGoodsKind kind) const { return CountIn(*counts, kind); }

int GoodsManager::GetGoodsIn(const std::map<std::string, std::string>& town, UserGoodsKind kind) {
    const auto saved = town.find(saveKey);
    const auto counts = saved == town.end() ? std::nullopt : TryFromText<std::map<std::string, int>>(saved->second);
    return counts ? CountIn(*counts, kind) : 0;
}

void GoodsManager::SetGoods(UserGoodsKind kind, int count) {
    if (kind == UserGoodsKind::None) return;
    // A kind without an entry counts as 0 before. Even setting 0 leaves an entry, so HasGoods is
    // true from then on.
    int before = std::exchange((*counts)[NameOf(kind)], count);
    if (before != count) Tell(kind, before, count);
}

// A listener may earn or spend something himself. All hear of that after they have heard of the first change.
void GoodsManager::Tell(UserGoodsKind kind, int before, int now) {
    untold.emplace_back(kind, before, now);
    // The change being told stays in front until its listeners are done. A nested call therefore
    // finds two entries and leaves its own to the outer loop.
    if (untold.size() > 1) return;
    for (; !untold.empty(); untold.pop_front()) {
        auto [which, from, to] = untold.front();
        changed[which](from, to);
    }
}

bool GoodsManager::AddGoods(UserGoodsKind kind, int amount) {
    // In 64 bits, so that the sum can't overflow before it is capped: 2147483000 + 1000 is stored
    // as 2147483647, while the gain listeners still hear 1000.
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
    auto ui = UIManager::Instance();
    // A listener may answer by opening a popup; a different one on top afterwards shows that it
    // did.
    const auto before = ui ? ui->GetTopPopup() : nullptr;
    notEnough[kind]();
    const bool isOnSale = ui && ui->GetTopPopup() != before;
    if (!isOnSale || kind != UserGoodsKind::Energy) ShowNotEnoughMessage(kind); // the teapot says it itself
    return false;
}

bool GoodsManager::UseGoods(UserGoodsKind kind, int amount) {
    if (!CanUseGoods(kind, amount)) return false;
    SetGoods(kind, GetGoods(kind) - amount);
    return true;
}

void GoodsManager::Load() {
    auto before = *counts;
    ISaveLoad::Load();
    // A saved -5 becomes 0 and stays 0, since try_emplace fills in just the missing kinds.
    for (auto& [name, count] : *counts) count = std::max(0, count); // nobody owes any, whatever the save says
    // What a new player begins with.
    for (auto kind : {UserGoodsKind::Energy, UserGoodsKind::Coin, UserGoodsKind::Jewel})
        counts->try_emplace(NameOf(kind), 100);
    // The old counts are back in place while the listeners run, so GetGoods still gives them the
    // old number.
    auto loaded = std::exchange(*counts, before);
    for (auto kind : EnumValues<UserGoodsKind>())
        if (int had = GetGoods(kind), has = CountIn(loaded, kind); had != has) changed[kind](had, has);
    *counts = loaded;
}
