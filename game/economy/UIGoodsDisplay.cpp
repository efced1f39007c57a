/*
 * Keeps a HUD counter in step with GoodsManager. A change is shown at once, or queued while the
 * counter is paused, and rewards that arrive then take queued values one by one. WaitingCounters
 * holds such pauses for a list of kinds, and GoodsDisplaysAbovePopups lifts counters over popups;
 * both undo in their destructors what is still open. Pauses and liftings are counted, so several
 * holders can overlap. Subclasses supply the kind and draw the value.
 */
#include "game/economy/UIGoodsDisplay.h"

#include "engine/base/Background.h"
#include "engine/ui/Button.h"
#include "game/core/TextHelper.h"
#include "game/economy/EnergyManager.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/ShopShortcuts.h"
#include "game/platform/SoundManager.h"
#include "game/ui/TagRegistry.h"
#include "game/ui/UIManager.h"

REGISTER(UIGoodsDisplay, iconRect, touchPart, abovePart, OnClick)
REGISTER(UIGoodsDisplay_Text, goodsType, count)

static SoundId GainSound(UserGoodsKind kind) {
    switch (kind) {
        case UserGoodsKind::Exp:
            return SoundId::EFFECT_exp_get;
        case UserGoodsKind::Energy:
            return SoundId::EFFECT_energy_get;
        case UserGoodsKind::Coin:
            return SoundId::EFFECT_coin_get;
        case UserGoodsKind::Jewel:
            return SoundId::EFFECT_jewel_get;
        default:
            return SoundId::NONE;
    }
}

static SoundId LossSound(UserGoodsKind kind) {
    switch (kind) {
        case UserGoodsKind::Coin:
            return SoundId::EFFECT_coin_use;
        case UserGoodsKind::Jewel:
            return SoundId::EFFECT_jewel_use;
        default:
            return SoundId::NONE;
    }
}

void UIGoodsDisplay::Created() {
    // Lift puts the counter back under this parent.
    parent = object->Parent();
    TagRegistry::Register(NameOf(GoodsType()) + "_Display", *object);
}

// By then the scene has loaded what there is.
void UIGoodsDisplay::Started() {
    Refresh();
    RefreshTouch();
    auto& goods = GoodsManager::Instance();
    goods.AddChangeListener(GoodsType(), this, [this, &goods](int, int) {
        const int now = goods.GetGoods(GoodsType()); // an earlier listener may have spent some
        if (IsDisplayPause())
            changedValues.push(now);
        else
            Change(now);
    });
    goods.AddNotEnoughListener(GoodsType(), this, [this] {
        Play("Error");
        if (ShopShortcuts::CheckOnShopBtn()) OnClick(); // more of it is on sale
    });
    // An opened or closed popup can change whether a tap on the counter leads anywhere.
    if (auto ui = UIManager::Instance())
        for (auto event : {&ui->addPopupEvent, &ui->removePopupEvent}) event->Add(this, &UIGoodsDisplay::RefreshTouch);
}

void UIGoodsDisplay::Refresh() {
    // During a pause the old number stays, even when the counter is enabled again.
    if (!IsDisplayPause()) displayed = GoodsManager::Instance().GetGoods(GoodsType());
    ShowValue(displayed, false);
}

// From 100 to 120 plays the gain, from 100 to 80 the loss; an equal value is drawn without either.
void UIGoodsDisplay::Change(int to) {
    int before = std::exchange(displayed, to);
    ShowValue(to, true);
    if (to > before) GetAnimation();
    if (to >= before) return;
    Play("Sub");
    SoundManager::PlayEffect(LossSound(GoodsType()));
}

void UIGoodsDisplay::ApplyChangedValue() {
    if (changedValues.empty()) return;
    // The queue holds totals, not differences, so a value can be shown as it is.
    int next = changedValues.front();
    changedValues.pop();
    Change(next);
}

UIGoodsDisplay* UIGoodsDisplay::Find(UserGoodsKind kind) {
    return TagRegistry::Get<UIGoodsDisplay>(NameOf(kind) + "_Display");
}

void UIGoodsDisplay::SetPause(bool pause) {
    if (pause) {
        // Only the outermost pause empties the queue, and only the end of the last one applies
        // what is left. With 110, 120 and 150 waiting, the counter goes directly to 150, since the
        // newest total includes the others.
        if (pauses++ == 0) changedValues = {};
    } else if (pauses > 0 && --pauses == 0 && !changedValues.empty()) {
        Change(std::exchange(changedValues, {}).back());
    }
}

WaitingCounters::WaitingCounters(const std::vector<UserGoodsKind>& kinds) {
    for (auto kind : kinds) {
        const bool isInfinite = kind == UserGoodsKind::InfiniteEnergy;
        // Infinite energy has no counter of its own here and pauses that of energy. If both kinds
        // are listed, that counter is paused twice and goes on after both have arrived.
        auto display = UIGoodsDisplay::Find(isInfinite ? UserGoodsKind::Energy : kind);
        if (display) display->SetPause(true);
        // Kept even without a counter, so that the destructor still starts infinite energy that
        // has not arrived.
        waiting.emplace_back(kind, display);
    }
}

static void StartInfiniteEnergy() {
    if (auto energy = EnergyManager::Instance()) energy->FlushInfinityTime();
}

void WaitingCounters::Arrive(UserGoodsKind kind) {
    // Takes out one entry only: a kind that is listed twice needs two arrivals. The erased entry
    // is also what keeps the destructor from ending the same pause again.
    auto counter = std::ranges::find(waiting, kind, [](auto& one) { return one.first; });
    if (counter != waiting.end()) {
        if (counter->second) counter->second->SetPause(false);
        waiting.erase(counter);
    }
    if (kind == UserGoodsKind::InfiniteEnergy) StartInfiniteEnergy();
}

WaitingCounters::~WaitingCounters() {
    for (auto& [kind, display] : waiting) {
        // Reached by what has not arrived, for example when the routine that owns this is cut
        // short.
        if (display && !display->object->Destroying()) display->SetPause(false);
        if (kind == UserGoodsKind::InfiniteEnergy) RunOnMainThread(StartInfiniteEnergy); // this scene may be ending
    }
}

void UIGoodsDisplay::GetAnimation() {
    Play("Get");
    SoundManager::PlayEffect(GainSound(GoodsType()));
}

void UIGoodsDisplay::Play(std::string_view trigger) {
    if (auto animator = object->Get<Animator>(); animator && animator->Working()) animator->SetTrigger(trigger);
}

void UIGoodsDisplay::RefreshTouch() {
    const bool canTouch = CanTouch();
    if (touchPart) touchPart->SetActive(canTouch);
    if (abovePart) abovePart->SetActive(IsAbovePopup());
    if (auto button = object->Get<Button>()) button->SetEnabled(canTouch);
}

void UIGoodsDisplay::Lift(int by) {
    auto ui = UIManager::Instance();
    const bool wasAbove = IsAbovePopup();
    liftings += by;
    // Moves only when the count leaves or reaches 0. A second holder changes nothing, and the
    // first to let go does not drop the counter while the other still holds it.
    if (IsAbovePopup() != wasAbove && ui && !object->Destroying())
        object->SetParent(IsAbovePopup() ? ui->FlyingParent() : parent.Get(), SceneObject::Keep::World);
    RefreshTouch();
}

GoodsDisplaysAbovePopups::GoodsDisplaysAbovePopups(const std::vector<UserGoodsKind>& kinds) {
    for (auto kind : kinds)
        if (auto display = UIGoodsDisplay::Find(kind)) {
            display->Lift(1);
            lifted.push_back(display);
        }
}

GoodsDisplaysAbovePopups::~GoodsDisplaysAbovePopups() {
    for (auto& display : lifted)
        if (display) display->Lift(-1);
}

bool UIGoodsDisplay::IsOverPopup() const {
    auto ui = UIManager::Instance();
    return IsAbovePopup() && ui && ui->IsOpenPopup();
}

bool UIGoodsDisplay::CanTouch() const {
    // Over a popup a tap counts only if the topmost is the shop. IsOverPopup has already made sure
    // that there is a UIManager.
    if (IsOverPopup() && !dynamic_cast<IPopupShop*>(UIManager::Instance()->GetTopPopup())) return false;
    return ShopShortcuts::CheckOnShopBtn();
}

void UIGoodsDisplay::OnClick() {
    switch (GoodsType()) {
        case UserGoodsKind::Jewel:
            ShopShortcuts::ShowPopupShop(ShopType::JEWEL);
            break;
        case UserGoodsKind::Coin:
            ShopShortcuts::ShowPopupShop(ShopType::COIN);
            break;
        case UserGoodsKind::Energy:
            // With the shop open a tap moves it to the energy section; ShowPopupEnergyCharge would
            // put another popup on top.
            if (UIManager::Instance()->FindPopup<IPopupShop>())
                ShopShortcuts::ShowPopupShop(ShopType::ENERGY);
            else
                ShopShortcuts::ShowPopupEnergyCharge();
            break;
        default:
            break;
    }
}

void UIGoodsDisplay_Text::ShowValue(int value, bool animated) {
    if (counting) counting->Stop();
    // A hidden counter gets its final number at once.
    if (!animated || !object->ActiveInTree()) return Write(value);
    // Shares, since large numbers would lose their last digits on the way.
    counting = Tween::Value(*this, 0, 1, 1 / 3.f, [this, value, from = written](float share) {
        Write(int(Mix(double(from), double(value), double(share))));
    });
    counting->With(Ease::Linear);
}

void UIGoodsDisplay_Text::Write(int value) {
    written = value;
    count->text = NumberFormatHelper::Format(value);
}
