#pragma once

#include "engine/scene/Event.h"
#include "game/core/Saved.h"
#include "game/core/Singleton.h"
#include "game/core/UserGoodsKind.h"

#include <deque>
#include <map>

// What the player owns of each kind of goods. Whatever earns or pays does it here.
class GoodsManager : public Singleton<GoodsManager>, public ISaveLoad {
public:
    int GetGoods(UserGoodsKind kind) const;
    // In another town, by its saves.
    static int GetGoodsIn(const std::map<std::string, std::string>& town, UserGoodsKind kind);
    // Whether the player has ever had any.
    bool HasGoods(UserGoodsKind kind) const { return counts->contains(NameOf(kind)); }

    void SetGoods(UserGoodsKind kind, int count);
    // Both do nothing and return false if the player hasn't got enough.
    bool AddGoods(UserGoodsKind kind, int amount); // may be below 0
    // These also tell the player what is missing.
    bool CanUseGoods(UserGoodsKind kind, int amount);
    bool UseGoods(UserGoodsKind kind, int amount);

    // Listeners end with their owner, or with the run if they have none. Loading tells of changes too, before it makes
    // them.
    using OnChange = std::function<void(int before, int now)>;
    void AddChangeListener(UserGoodsKind kind, Object* owner, OnChange listener) { changed[kind].Add(owner, listener); }
    void RemoveChangeListener(UserGoodsKind kind, Object* owner) { changed[kind].Remove(owner); }
    void AddGainListener(UserGoodsKind kind, Object* owner, std::function<void(int amount)> listener) {
        gained[kind].Add(owner, listener);
    }
    void RemoveGainListener(UserGoodsKind kind, Object* owner) { gained[kind].Remove(owner); }
    void AddNotEnoughListener(UserGoodsKind kind, Object* owner, std::function<void()> listener) {
        notEnough[kind].Add(owner, listener);
    }
    void RemoveNotEnoughListener(UserGoodsKind kind, Object* owner) { notEnough[kind].Remove(owner); }

    void Load() override;

private:
    void Tell(UserGoodsKind kind, int before, int now);

    static constexpr const char* saveKey = "Main_Goods";
    Saved<std::map<std::string, int>> counts{*this, saveKey}; // by name, so that kinds of a later version stay
    std::map<UserGoodsKind, Event<int, int>> changed;
    std::map<UserGoodsKind, Event<int>> gained;
    std::map<UserGoodsKind, Event<>> notEnough;
    std::deque<std::tuple<UserGoodsKind, int, int>> untold;
};
